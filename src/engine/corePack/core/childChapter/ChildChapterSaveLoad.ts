import { ScriptCode } from '../../../../../codec/ScriptCode';
import { PathPlace } from '../../../decodeChapterData/PathPlace';
import { AudioMgr } from '../../../root/AudioMgr';
import { NqCommon } from '../../../sal/NqCommon';
import { upper } from '../../../upper';
import { findLast } from '../../../utils/lists';
import { firstIdOf } from '../../createScript/DecodeData';
import { copyOf } from '../../data/storyValues';
import { NqModel } from '../../NqModel';
import type { SavedMusic, StoredRecord } from '../../SaveLoad/SaveRecord';
import { StoryChange } from '../../StoryChange';
import type { BaseCore } from '../BaseCore';
import type { ChildPlot, WayChoice } from '../rebuild/readerPath';
import { filmRebuiltNode } from '../rebuild/recordedStart';

/** No node has more side commands. */
const ALL = Number.MAX_SAFE_INTEGER;

/** A save from before the reader's path held child chapters: it carries its parent's save along. */
interface ParentRecord {
  curSid: string;
  dataStore?: unknown;
  childPlot?: Record<string, { way: unknown } | undefined>;
}

interface ChildRecord {
  way?: string | WayChoice[];
  dataStore?: unknown;
  childPlot?: ParentRecord['childPlot'];
  parentChapter?: ParentRecord;
}

/** Leads back from a child chapter to its parent, and keeps what a save in a child chapter needs. */
export class ChildChapterSaveLoad {
  private static _instance?: ChildChapterSaveLoad;
  private _parentChapter: ParentRecord | null = null;

  static get instance(): ChildChapterSaveLoad {
    ChildChapterSaveLoad._instance ??= new ChildChapterSaveLoad();
    return ChildChapterSaveLoad._instance;
  }

  /** Notes the parent's open loops in the path; call it when the reader has entered the child chapter. */
  keepLoops(core: BaseCore, childId: string): void {
    const plot = PathPlace.of(upper.gloablData._wayKey, childId)?.plot;
    // The jump may stand beside the exit from one.
    core.closeLeftLoops();
    if (!plot) return;
    plot.whileStack = core.saveWhileStack();
    plot.music = musicNow();
    if (!core.isWhole) return;
    plot.stoodAt = core.currentSid;
    plot.jumps = core.heldJumps;
    plot.scrolled = core.scrolled;
  }

  /** The reader comes back to the parent's page; call it when the child chapter gets another one. */
  keepPage({ pastChoices }: BaseCore, childId: string): void {
    const plot = PathPlace.of(upper.gloablData._wayKey, childId)?.plot;
    if (plot && pastChoices) plot.pastChoices = pastChoices;
  }

  /**
   * Goes on after the jump that led into a child chapter, or where nothing follows that, after the one into its parent.
   * False when the story ends here. Should that turn out only when open loops have answered, `atEnd` is called.
   */
  jumpMainPlot(core: BaseCore, atEnd: () => void): boolean {
    return this._goOnAfter(PathPlace.of(upper.gloablData._wayKey, core.chapterId), core, true, atEnd);
  }

  /** Keeps the parent's save of an older save, if it carries one. */
  restore(record?: ChildRecord | null): void {
    if (record?.childPlot) this._parentChapter = record as ParentRecord;
    else if (record?.parentChapter) this._parentChapter = record.parentChapter;
  }

  /** Writes a new save's values and path into the parent's save, and adds that one to it. */
  refreshSaveDataByChildData(record: ChildRecord): void {
    const parent = this._parentChapter;
    if (!parent) return;
    parent.dataStore = record.dataStore;
    const plot = parent.childPlot?.[parent.curSid];
    if (plot) plot.way = record.way;
    record.parentChapter = parent;
  }

  clearChildChapter(): void {
    this._parentChapter = null;
  }

  private _goOnAfter(
    child: PathPlace | null,
    core: BaseCore,
    isInItsCore: boolean,
    atEnd: () => void,
  ): boolean {
    const left: ChildPlot[] = [];
    let isSameCore = isInItsCore && core.isAutoEndChapterFinish;
    for (let place = child; place?.plot && place.parent; place = place.parent) {
      const { plot, parent } = place;
      // The author may have taken away the line at which the reader had left: the load finds the nearest one.
      const stoodAt = plot.stoodAt ?? plot.parentCurSid;
      const isGone = !core.getCmd(stoodAt) && core.getCmd(firstIdOf(parent.chapterId)) !== null;
      isSameCore &&=
        !isGone && Boolean(plot.isIndependent) && modeOf(parent.chapterId) === modeOf(place.chapterId);
      if (!isSameCore) core.restoreWhileStack(plot.whileStack);
      left.push(plot);
      const next = isGone ? stoodAt : nextAfter(plot, core);
      if (!next) continue;
      this._leave(left, core);
      if (isSameCore) {
        core.refreshDataByChapterId(parent.chapterId);
        core.initSkipData();
        if (NqCommon.model === NqModel.RECORD) core.videoModeRunCmdSq(next);
        else core.runCmdSq(next);
        return true;
      }
      // Chapters that were told on one page have left it together.
      const { pastChoices } = findLast(left, each => each.pastChoices) ?? {};
      const back = { ...plot, pastChoices };
      if (plot.stoodAt) {
        core.isSendAutoSave = false;
        this._rebuildParent(parent.chapterId, core, next, back);
      } else this._goOnInParent(parent, core, next, back, atEnd);
      return true;
    }
    return false;
  }

  /** Brings the core back to the jump that led into the last of these chapters; they are over. */
  private _leave(plots: ChildPlot[], core: BaseCore): void {
    for (const plot of plots.slice(0, -1)) {
      plot.isOver = true;
      core.decodeCoreData = core.decodeCoreData?.parentPlotDecodeViewBase;
    }
    core.decodeCoreData = core.decodeCoreData?.getParentDecodeViewBase();
    // The loops are left from where the parent stood.
    core.standOn(plots.at(-1)!.parentCurSid);
  }

  private _goOnInParent(
    parent: PathPlace,
    core: BaseCore,
    next: string,
    plot: ChildPlot,
    atEnd: () => void,
  ): void {
    // It stands between two chapters.
    core.isSendAutoSave = false;
    const change = StoryChange.begin();
    const passed = new Promise<string | null>(resolve => core.passLoops(next, resolve));
    change.wait(passed).then(sid => {
      if (sid) {
        this._rebuildParent(parent.chapterId, core, sid, plot);
        return;
      }
      change.end();
      if (parent.plot) parent.plot.pastChoices ??= plot.pastChoices;
      if (!this._goOnAfter(parent, core, false, atEnd)) atEnd();
    });
  }

  /** Puts the parent chapter on the stage at the node after its jump, as loading a save there would. */
  private _rebuildParent(chapterId: string, core: BaseCore, sid: string, plot: ChildPlot): void {
    const { saveLoad, coreMgrFun } = upper;
    const { stoodAt, jumps, scrolled, music, isIndependent, pastChoices } = plot;
    // A linked child chapter leaves its music behind, but no page takes that over.
    const musicBefore = isIndependent && !stoodAt ? musicNow() : music;
    // The node was never run in the parent, whose page has run everything.
    const moment = stoodAt ? { isWhole: true, jumps, scrolled, waitingSide: 0 } : { waitingSide: ALL };
    const record = { ...this._returnRecord(chapterId, core, sid), musicBefore, pastChoices, ...moment };
    saveLoad.returnTo(record, coreMgrFun.getGameView()).then(
      parentCore => {
        coreMgrFun.setCurrentCore(parentCore);
        upper.rolesCardView?.follow();
        // An article that is there as a whole only has to be left.
        if (parentCore.isWhole) upper.skipReadData.closeSkipRead();
        upper.skipReadData.cheakSid(parentCore.currentSid);
        if (NqCommon.model === NqModel.RECORD) filmRebuiltNode(parentCore);
      },
      () => coreMgrFun.errorRestoreChapter(),
    );
  }

  private _returnRecord(chapterId: string, core: BaseCore, sid: string): StoredRecord {
    const store = upper.gloablData;
    store.pushDataStoreById(sid, upper.dataStore!.save());
    return {
      chapterId,
      allDataStore: copyOf(store._allDataStore),
      curSid: sid,
      cmdCode: ScriptCode.SWITCH_CHAPTER_LIST,
      chapterType: core.chapterType,
      way: upper.coreMgrFun.getCoreWay(core.coreId),
      progressView: upper.dataProgressMgr?.save(),
      playBackArr: upper.replayViewData.replayList,
      showSceneBtn: NqCommon.isShowSceneButton ? 1 : 0,
      version: 1,
      whileStack: core.saveWhileStack(),
      lockedTerm: upper.termModel.lockedTermArr.slice(),
    };
  }
}

function musicNow(): SavedMusic | null {
  const music = upper.audioMgr.getAudioSrc(AudioMgr.BGM1);
  return music?.src ? { ...music } : null;
}

/**
 * Where the parent goes on. An article has told everything already: only other jumps may follow the one at its end, as in
 * a loop.
 */
export function nextAfter({ parentCurSid, stoodAt, jumps }: ChildPlot, core: BaseCore): string | null {
  if (stoodAt) return stoodAt === parentCurSid && !jumps?.length ? null : stoodAt;
  return core.getNextSId(parentCurSid);
}

function modeOf(chapterId: string): number | undefined {
  return upper.chapterInfoList?.getChapterInfo(chapterId)?.expressionId;
}

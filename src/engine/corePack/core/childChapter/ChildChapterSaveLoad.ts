import { NqCommon } from '../../../sal/NqCommon';
import { upper } from '../../../upper';
import { ScriptCode } from '../../createScript/ScriptCode';
import { ScriptMaker } from '../../createScript/ScriptMaker';
import type { BaseCore } from '../BaseCore';
import type { WayChapter, WayChoice } from '../coreServices';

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
  /** Holds the story while the parent chapter is rebuilt. */
  private _pause: unknown = null;

  static get instance(): ChildChapterSaveLoad {
    ChildChapterSaveLoad._instance ??= new ChildChapterSaveLoad();
    return ChildChapterSaveLoad._instance;
  }

  /** Whether child chapters were entered from the path's last chapter. */
  checkHasChildPlotWay(): boolean {
    return Boolean(upper.gloablData?._wayKey?.at(-1)?.childPlot);
  }

  /** Notes the parent's open loops in the path; call it when the reader has entered the child chapter. */
  keepLoops(core: BaseCore): void {
    const plot = upper.gloablData?._wayKey?.at(-1)?.childPlot?.at(-1);
    if (plot) plot.whileStack = core.saveWhileStack();
  }

  /**
   * Goes on after the parent's jump; false when nothing follows it there. Should that turn out only when the
   * parent's loops have answered, `atEnd` is called.
   */
  jumpMainPlot(chapter: WayChapter, core: BaseCore, atEnd?: () => void): boolean {
    const plot = chapter.childPlot?.at(-1);
    const jump = plot && core.getCmd(plot.parentCurSid);
    if (!plot || !jump) return false;
    const parent = upper.chapterInfoList?.getChapterInfo(chapter.chapterId);
    const isSameCore = Boolean(plot.isIndependent) && parent?.expressionId === core.coreType;
    if (!isSameCore) {
      core._whileStack = [];
      core.restoreWhileStack(plot.whileStack);
    }
    const next = core.getNextSId(plot.parentCurSid);
    if (!next) return false;
    core.decodeCoreData = core.decodeCoreData?.getParentDecodeViewBase();
    // The loops are left from where the parent stood.
    core.standOn(jump.s_id);
    if (isSameCore) {
      core.refreshDataByChapterId(chapter.chapterId);
      core.initSkipData();
      upper.skipReadData?.getBackSid();
      core.runCmdSq(next);
      return true;
    }
    this._pause = upper.coreMgrFun?.parseGameView();
    core.passLoops(next, sid => {
      if (sid) this._rebuildParent(chapter, core, sid);
      else {
        this.releasePause();
        atEnd?.();
      }
    });
    return true;
  }

  /** Lets the story go on; the way out when the parent chapter can't be rebuilt. */
  releasePause(): void {
    if (this._pause) upper.coreMgrFun?.resumeGameView(this._pause);
    this._pause = null;
  }

  /** Sees to it that the scripts of a save's chapter and of its parent are at hand. */
  checkAndRequestChapterDetial(chapterId: string, done: () => void): void {
    const last = upper.gloablData?._wayKey?.findLast(chapter => chapter)?.chapterId;
    const chapters = last && last !== chapterId ? [chapterId, last] : [chapterId];
    if (upper.gloablData) upper.gloablData.addChapterDetial(chapters, done);
    else done();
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

  /** Puts the parent chapter on the stage at the node after its jump, as loading a save there would. */
  private _rebuildParent(chapter: WayChapter, core: BaseCore, sid: string): void {
    const { saveLoad, coreMgrFun } = upper;
    if (!saveLoad || !coreMgrFun) return;
    this._applyValues(core, sid);
    saveLoad.restoreToData(this._returnRecord(chapter, core, sid), coreMgrFun.getGameView()).then(
      parentCore => {
        coreMgrFun.setCurrentCore(parentCore);
        this.releasePause();
      },
      () => {
        this.releasePause();
        coreMgrFun.errorRestoreChapter();
      },
    );
  }

  private _returnRecord(chapter: WayChapter, core: BaseCore, sid: string): object {
    const store = upper.gloablData!;
    store.pushDataStoreById(sid, upper.dataStore?.save());
    return {
      chapterId: chapter.chapterId,
      allDataStore: structuredClone(store._allDataStore),
      curSid: sid,
      cmdCode: ScriptCode.SWITCH_CHAPTER_LIST,
      chapterType: core.chapterType,
      way: upper.coreMgrFun?.getCoreWay(core.coreId),
      progressView: upper.dataProgressMgr?.save(),
      playBackArr: upper.replayViewData?.replayList,
      showSceneBtn: NqCommon.isShowSceneButton ? 1 : 0,
      childData: null,
      version: 1,
      whileStack: core.saveWhileStack(),
      lockedTerm: upper.termModel?.lockedTermArr.slice(),
    };
  }

  /**
   * The node was never run in the parent: its values are still to be set. Its texts and conditions are read as soon as
   * the screen is rebuilt.
   */
  private _applyValues(core: BaseCore, sid: string): void {
    const copy = core.getCmd(sid)?.clone();
    copy?.initEvent();
    for (const command of copy?.getBeforeCmd() ?? []) {
      if (ScriptMaker.isVarCmd(command.code)) core.runEvent(command);
    }
  }
}

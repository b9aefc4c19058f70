import { ScriptCode } from '../../../../codec/ScriptCode';
import { GloablData } from '../../decodeChapterData/GloablData';
import { PathPlace } from '../../decodeChapterData/PathPlace';
import { PublicWatch } from '../../root/PublicWatch';
import { NqCommon } from '../../sal/NqCommon';
import { SYSInterface } from '../../sal/SYSInterface';
import { upper } from '../../upper';
import type { BaseCore } from '../core/BaseCore';
import { nextAfter } from '../core/childChapter/ChildChapterSaveLoad';
import { leaveChapter } from '../core/dispatch/chapterJumps';
import { CustomUIStatic } from '../customMenuUI/CustomUIStatic';
import { ChapterTypeEnum } from '../file/ChapterTypeEnum';
import { SaveLoad } from '../SaveLoad/SaveLoad';
import type { SaveRecord } from '../SaveLoad/SaveRecord';

/** Nodes that run once more when the reader comes back to them. */
const OPEN_NODES: ReadonlySet<number | undefined> = new Set([
  ScriptCode.SHOW_TEXT_DIFF,
  ScriptCode.COMPARE_IF,
]);

/**
 * Leads back from the side story of a role. Entering one and every jump inside it leave a save here; the end of a
 * chapter goes back to the last one, and at last to the main story, with the role's page open over it.
 */
export class RoleStoreRestoreData {
  private static _instance?: RoleStoreRestoreData;
  /** A side story is read. */
  _start = false;
  /** The way back; the first one leads into the main story. */
  _childData: SaveRecord[] = [];
  /** Waits for the menu to close while the reader is shown the role's page. */
  backTiMainFun: (() => void) | null = null;

  static get instance(): RoleStoreRestoreData {
    RoleStoreRestoreData._instance ??= new RoleStoreRestoreData();
    return RoleStoreRestoreData._instance;
  }

  start(): void {
    this._start = true;
  }

  stop(): void {
    this._start = false;
  }

  /** The reader opens a role's story, maybe from within another one: then he comes back to that one only. */
  addMainStory(roleId?: string | number): void {
    if (!this._start) return;
    NqCommon.isUseFadeScenceAni = true;
    const { getCurrentCore, recordWithScenes } = upper.coreMgrFun;
    const core = getCurrentCore()!;
    const record = placeIn(recordWithScenes(core));
    if (roleId) {
      record.selectRoleId = roleId;
      this._stopWaiting();
    }
    this._childData = [record];
    SYSInterface.sys_reset();
    PublicWatch.instance.observe.notice('destroyCard');
    leaveChapter(core);
  }

  /** The reader leaves a chapter of the side story, maybe through a scene, which is over then. */
  addSubStory(): void {
    if (!this._start) return;
    const record = SaveLoad.instance.getCurrentData(upper.coreMgrFun.getCurrentCore()!);
    this._childData.push({ ...placeIn(record), sceneAfter: 1 });
  }

  /** Goes back from a chapter that ends; false when it ends as in the main story. */
  endStory(chapterId: string): boolean {
    if (!this._start || this._goesOnInParent(chapterId)) return false;
    const chapter = upper.chapterInfoList?.getChapterInfo(chapterId);
    if (chapter?.chapterType === ChapterTypeEnum.ENDING) {
      upper.coreMgrFun.uploadEnd(chapterId, chapter.endSetting?.end_type);
    }
    const record = this._childData.pop();
    if (!record) {
      this.stop();
      return false;
    }
    if (this._childData.length === 0) this._openRolePage(record.selectRoleId);
    this.restoreData({ ...record, childData: [...this._childData] });
    return true;
  }

  restoreData(record: SaveRecord): void {
    const stage = upper.coreMgrFun;
    SaveLoad.instance.restoreToData(record, stage.getGameView()).then(
      core => {
        stage.setCurrentCore(core);
        this._goOn(core);
      },
      () => stage.errorRestoreChapter(),
    );
  }

  save(): SaveRecord[] | null {
    return this._childData.length > 0 ? [...this._childData] : null;
  }

  restore(records?: SaveRecord[] | null): void {
    if (!records) return;
    this._childData = [...records];
    this._start = records.length > 0;
  }

  dispose(): void {
    this._childData = [];
    this.stop();
    this._stopWaiting();
  }

  /**
   * A child chapter that plays in its parent's core left no save here: its parent goes on by itself. So does an article,
   * which is there as a whole again; what it left isn't needed.
   */
  private _goesOnInParent(chapterId: string): boolean {
    const savedSid = this._childData.at(-1)?.curSid;
    const core = upper.coreMgrFun.getCurrentCore();
    let place = PathPlace.of(GloablData.instance._wayKey, chapterId);
    for (; place?.plot; place = place.parent) {
      const { parentCurSid, stoodAt } = place.plot;
      if (core && stoodAt && stoodAt === savedSid && nextAfter(place.plot, core)) {
        this._childData.pop();
        return true;
      }
      if (parentCurSid === savedSid) return false;
      if (core?.getNextSId(parentCurSid)) return true;
    }
    return false;
  }

  /** Shows the role whose story was read. The main story comes back under the page, without a curtain. */
  private _openRolePage(roleId?: string | number): void {
    if (NqCommon.isQuickSkip) NqCommon.isQuickSkip = false;
    this._stopWaiting();
    this.backTiMainFun = () => this._stopWaiting();
    upper.customFunc?.observe.watch?.(CustomUIStatic.CLOSE_ALL, this.backTiMainFun);
    upper.customFunc?.openType({ type: CustomUIStatic.SHOW_ROLE_STORE, data: { roleId } });
    this.stop();
    NqCommon.isUseFadeScenceAni = false;
  }

  private _stopWaiting(): void {
    if (!this.backTiMainFun) return;
    upper.customFunc?.observe.removeWatch?.(CustomUIStatic.CLOSE_ALL, this.backTiMainFun);
    this.backTiMainFun = null;
    NqCommon.isUseFadeScenceAni = true;
  }

  private _goOn(core: BaseCore): void {
    const { currentSid } = core;
    if (this._childData.length === 0 || OPEN_NODES.has(core.getCmd(currentSid)?.core?.[0].code)) return;
    const next = core.getNextSId(currentSid);
    if (next) core.startRun(next);
    else core.chapterFinish();
  }
}

/** A place on the way back doesn't carry the others along. */
function placeIn({ childData, ...record }: SaveRecord): SaveRecord {
  return record;
}

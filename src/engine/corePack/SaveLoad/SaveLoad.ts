import { ScriptCode } from '../../../../codec/ScriptCode';
import type { ADecodeViewBase } from '../../decodeChapterData/exeCmdCore/ADecodeViewBase';
import { GloablData, type VariableSnapshot } from '../../decodeChapterData/GloablData';
import { STATIC_RES } from '../../resources/STATIC_RES';
import type { LDisplayObject } from '../../root/LDisplayObject';
import { PublicWatch } from '../../root/PublicWatch';
import { NqCommon } from '../../sal/NqCommon';
import { SYSInterface } from '../../sal/SYSInterface';
import { isOnWorkPage } from '../../sal/workPage';
import { upper } from '../../upper';
import { CoreObserver } from '../CoreObserver';
import type { BaseCore } from '../core/BaseCore';
import type { CoreCanvas } from '../core/coreRegistry';
import type { CorePath } from '../core/rebuild/readerPath';
import { BiweeklyData } from '../data/BiweeklyData';
import { DataStore } from '../data/DataStore';
import { ProjectMgr } from '../data/ProjectMgr';
import { SkipReadData } from '../data/SkipReadData';
import type { WayOn } from '../file/loadFailure';
import { NqModel } from '../NqModel';
import { StoryChange } from '../StoryChange';
import { buildRecord } from './buildRecord';
import { chaptersOf } from './chaptersOf';
import { restoreRecord } from './restoreRecord';
import type { SaveRecord, StoredRecord } from './SaveRecord';
import { SlotFile } from './SlotFile';

/** Milliseconds. */
const MESSAGE_TIME = 2000;
/** Size of the pictures in the lists of saves. */
const PICTURE_WIDTH = 162;
const PICTURE_HEIGHT = 288;

/**
 * Saves where the reader is, and brings him back there: after each command that he finishes for the first time, and in
 * the slots that he chooses.
 */
export class SaveLoad extends SlotFile {
  private static _instance?: SaveLoad;

  static get instance(): SaveLoad {
    SaveLoad._instance ??= new SaveLoad();
    return SaveLoad._instance;
  }

  /** The next work has saves of its own. */
  dispose(): void {
    if (SaveLoad._instance === this) SaveLoad._instance = undefined;
  }

  getCurrentData(core: BaseCore, isAutoSave = false): SaveRecord {
    return buildRecord(core, isAutoSave);
  }

  // The automatic save

  /** Keeps the variables at places that a screen is rebuilt from, and saves where the work is read, not written. */
  autoSave(core: BaseCore): void {
    // Between two cores path and values don't belong to this one any more, or not yet.
    if (NqCommon.isRealPreview || StoryChange.current) return;
    takeGoods();
    const { currentSid: sid, decodeCoreData } = core;
    const node = core.getCmd(sid);
    const tracker = decodeCoreData as ADecodeViewBase | null | undefined;
    const isChoice = node?.core?.[0]?.code === ScriptCode.SHOW_TEXT_DIFF;
    // Conditions and loops would push out what the reader can be led back to.
    const isKeyFrame = node?.isCoreDiff ? tracker?.checkShowFrame(sid) : tracker?.checkKeyFrame(sid);
    if (isChoice || isKeyFrame || sid.includes('first')) {
      const values: VariableSnapshot = DataStore.instance.save();
      if (isChoice && core.heldJumps) values.page = { stoodAt: sid, jumps: core.heldJumps };
      GloablData.instance.pushDataStoreById(sid, values, null, isChoice);
    }
    if (isReading()) this.autoSaveData(core);
  }

  autoSaveData(core: BaseCore): void {
    SkipReadData.instance.readSid(core.currentSid);
    this.writeAutoSave(this.getCurrentData(core, true));
  }

  /** A scene opens over the line on show: what is bought there is kept beside the values of this moment. */
  saveBeforeScene(): void {
    const core = upper.coreMgrFun.getCurrentCore();
    // Where a scene is open already, the save has the values of its opening.
    if (!core || !isReading() || StoryChange.current || SYSInterface.sys_isActive()) return;
    this.writeAutoSave(this.getCurrentData(core, true));
  }

  /** The automatic save stays as it was made, but for what the reader has ordered since. */
  keepOrders(): void {
    if (isTelling(upper.coreMgrFun.getCurrentCore())) takeGoods();
    BiweeklyData.instance.writeWaiting();
    const record = this.lastAutoSave;
    if (record) this.writeAutoSave({ ...record, orders: SYSInterface.sys_ordersSinceAutoSave() });
  }

  /** The chapters that it takes to go on from a place, or the automatic save; none where there is nothing to go on from. */
  async findChaptersToGoOn(place?: SaveRecord | null): Promise<string[]> {
    const record = place ?? (isReading() ? await this.readAutoSave() : null);
    return record ? chaptersOf(record) : [];
  }

  /** Goes on from a place, or the automatic save. Answers whether there was one, and then whether that went wrong. */
  async autoRead(canvas: CoreCanvas, place?: SaveRecord | null): Promise<[found: boolean, failed?: boolean]> {
    if (!place && !isReading()) return [false];
    PublicWatch.instance.observe.notice('loadAssets', [STATIC_RES.get('engine/img/black.png')]);
    const change = StoryChange.begin();
    const automatic = isReading() ? await change.wait(this.readAutoSave()) : null;
    const record = place ?? automatic;
    if (!record) {
      change.end();
      return [false];
    }
    try {
      upper.coreMgrFun.setCurrentCore(await this.restoreToData(record, canvas, null, change));
      return [true, false];
    } catch {
      upper.coreMgrFun.errorRestoreChapter();
      return [true, true];
    }
  }

  // Back to a save

  /** A core that stands where the save was made; the caller puts it on the stage. See `restoreRecord`. */
  restoreToData(
    record: StoredRecord,
    canvas: CoreCanvas,
    path?: CorePath | null,
    change?: StoryChange,
    instead?: WayOn,
  ): Promise<BaseCore> {
    NqCommon.stopSid = '';
    return restoreRecord(record, canvas, path, change, instead);
  }

  /** The same where the story itself leads back to a place: whoever hurries on does so there, too. */
  returnTo(record: StoredRecord, canvas: CoreCanvas): Promise<BaseCore> {
    return restoreRecord(record, canvas);
  }

  /** Goes on from a slot, without the page that shows them, as tests do; fails with null when the slot is empty. */
  async restore(index: number): Promise<BaseCore> {
    const change = StoryChange.begin();
    return this.goOnFrom(await this._recordAt(index, change), change);
  }

  /** When that goes wrong the reader is told, and is where he was before. */
  async goOnFrom(record: StoredRecord, change = StoryChange.begin()): Promise<BaseCore> {
    const stage = upper.coreMgrFun;
    stage.restoreClearView();
    stage.closeAutoReadTips();
    SYSInterface.sys_reset();
    const instead = { title: '返回原处', go: () => void this._goBack() };
    try {
      const core = await this.restoreToData(record, stage.getGameView(), null, change, instead);
      stage.setCurrentCore(core);
      return core;
    } catch (reason) {
      instead.go();
      throw reason;
    }
  }

  /** The automatic save still has the place that the reader has left for a broken one. */
  private async _goBack(): Promise<void> {
    const stage = upper.coreMgrFun;
    const place = this.lastAutoSave;
    if (!place) {
      stage.errorRestoreChapter();
      return;
    }
    CoreObserver.instance.toast('书签信息异常,已回到您刚才读到的位置。', MESSAGE_TIME);
    try {
      stage.setCurrentCore(await this.restoreToData(place, stage.getGameView()));
    } catch {
      stage.errorRestoreChapter();
    }
  }

  private async _recordAt(index: number, change: StoryChange): Promise<SaveRecord> {
    try {
      const record = (await change.wait(this.getAllSaveData()))?.[index];
      if (!record) throw null;
      return record;
    } catch (reason) {
      change.end();
      throw reason;
    }
  }

  /** A picture of the story with its system scenes, which the host keeps under the id. */
  getScreenShot(id: number, width = PICTURE_WIDTH, height = PICTURE_HEIGHT): Promise<string> {
    const stage = upper.coreMgrFun;
    const view = stage.getCurrentCore()?.cmdMgr?.viewMgr as Partial<LDisplayObject> | undefined;
    const nodes = [view, stage.getCulCore()].filter((each): each is LDisplayObject => Boolean(each?.node));
    return new Promise(resolve => stage.screenShotGl(nodes, width, height, resolve, id));
  }
}

/** The story gets goods that were paid for and came to no scene, since that one had gone or another story had begun. */
function takeGoods(): void {
  if (SYSInterface.sys_handOutGoods()) CoreObserver.instance.toast('购买成功', MESSAGE_TIME);
}

/** Whether the story stands at something to read or do. Before that a chapter may still set its values. */
function isTelling(core?: BaseCore | null): boolean {
  const main = core?.current_sq?.core?.[0];
  return !StoryChange.current && main !== undefined && core!.current_cmd === main;
}

/**
 * Whether somebody reads here who wants to go on next time: in a package of the work, on its page or the mobile site. A
 * recording plays by itself, from the start.
 */
function isReading(): boolean {
  if (NqCommon.model === NqModel.RECORD) return false;
  return ProjectMgr.isAlone || NqCommon.isMPlat || isOnWorkPage();
}

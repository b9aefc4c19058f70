import { JUMP_CODES, ScriptCode } from '../../../../codec/ScriptCode';
import type { ADecodeViewBase } from '../../decodeChapterData/exeCmdCore/ADecodeViewBase';
import { GloablData, type SnapshotList } from '../../decodeChapterData/GloablData';
import { NqCommon } from '../../sal/NqCommon';
import { SYSInterface } from '../../sal/SYSInterface';
import { wallTime } from '../../sal/wallTime';
import { upper } from '../../upper';
import type { BaseCore } from '../core/BaseCore';
import { ChildChapterSaveLoad } from '../core/childChapter/ChildChapterSaveLoad';
import type { BaseEvent } from '../core/cmdEvent/BaseEvent';
import type { BranchCommand } from '../createScript/CmdSquecence';
import { DataStore } from '../data/DataStore';
import { ReplayViewData } from '../data/ReplayViewData';
import { copyOf } from '../data/storyValues';
import { ChapterTypeEnum } from '../file/ChapterTypeEnum';
import type { SaveLabel, SaveRecord } from './SaveRecord';

const MUSIC_CHANNEL = 0;

/** The save of a core at its current node. */
export function buildRecord(core: BaseCore, isAutoSave: boolean): SaveRecord {
  const main = core.getCmd(core.currentSid)?.core?.[0];
  const isSceneCall = main?.code === ScriptCode.SHOW_SCENE;
  const time = wallTime();
  const music = upper.audioMgr.getAudioSrc(MUSIC_CHANNEL);
  const systemData = SYSInterface.sys_getStaticData();
  const record: SaveRecord = {
    chapterId: core.chapterId,
    allDataStore: snapshots(core, !isAutoSave || isSceneCall),
    curSid: core.currentSid,
    chapterType: core.chapterType,
    selectIndex: chosenOption(main),
    bgm: music ? { ...music } : null,
    way: wayOf(core) ?? JSON.stringify(GloablData.instance._wayKey ?? []),
    oldStartId: GloablData.instance.oldStartId,
    viewData: labelOf(core, time),
    playBackArr: [...ReplayViewData.instance.replayList],
    childData: upper.roleStoreRestoreData.save() ?? null,
    lockedTerm: [...(upper.termModel.lockedTermArr ?? [])],
    version: 1,
    isForceSave: false,
    showSceneBtn: NqCommon.isShowSceneButton ? 1 : 0,
    cultivateStaticData: systemData && copyOf(systemData),
    time,
    // A loop that has just been entered is entered again after a load.
    whileStack: core.saveWhileStack().filter(({ sid }) => sid !== core.currentSid),
    imgEventArr: core.imageLayer.eventCmd,
  };
  if (isSceneCall && main.finish) record.sceneAfter = 1;
  else if (isSceneCall && isAutoSave) record.sceneAfter = 0;
  const progressView = upper.dataProgressMgr?.save();
  if (progressView) record.progressView = progressView;
  const orders = SYSInterface.sys_saveOrders(isAutoSave);
  if (orders) record.orders = orders;
  if (core.heldJumps) record.jumps = core.heldJumps;
  if (core.scrolled) record.scrolled = core.scrolled;
  if (core.pastChoices?.length) record.pastChoices = core.pastChoices;
  if (core.isWhole) record.isWhole = true;
  else if (core.current_sq?.isBeforeMain) record.waitingSide = core.current_sq.waitingBefore.length;
  const chapters = core.getCmd(core.currentSid)?.getAfterChapterList;
  // Behind a choice of chapters that was made anew the line hasn't been told once more.
  const isLineRead = main?.finish || JUMP_CODES.has(core.current_cmd?.code);
  if (isLineRead && chapters?.isFreeSelect === 1) record.isLineRead = true;
  if (core.chapterType === ChapterTypeEnum.CHILD) addParent(record);
  return record;
}

/** The last choice is made again after a load, unless everything behind it is there already. */
function wayOf({ decodeCoreData, currentSid, isWhole }: BaseCore): string | undefined {
  return isWhole ? decodeCoreData?.getWay() : decodeCoreData?.getWayTo(currentSid);
}

/** A choice that is offered once more still knows the last answer, and a fork goes on as it has decided. */
function chosenOption(main?: BaseEvent): number {
  const isKept = main?.code === ScriptCode.SHOW_TEXT_DIFF || main?.code === ScriptCode.COMPARE_IF;
  return isKept && main.finish ? (main as BranchCommand).selectIndex : -1;
}

/** A manual save at a place that readers can be led back to stays there for the rewind, too. */
function snapshots({ currentSid, decodeCoreData }: BaseCore, isKept: boolean): SnapshotList {
  const store = GloablData.instance;
  const values = DataStore.instance.save();
  const tracker = decodeCoreData as ADecodeViewBase | null | undefined;
  if (!isKept || !tracker?.checkShowFrame(currentSid)) return store.cloneCurAllDataStore(currentSid, values);
  store.pushDataStoreById(currentSid, values);
  return copyOf(store._allDataStore);
}

function labelOf({ chapterId }: BaseCore, time: number): SaveLabel {
  const title = upper.chapterInfoList?.getChapterInfo(chapterId)?.chapter_name ?? '';
  return { currentSrc: '', title, ...ReplayViewData.instance.lastNameWord, time: String(time), src: null };
}

function addParent(record: SaveRecord): void {
  ChildChapterSaveLoad.instance.refreshSaveDataByChildData(record);
  // The keeper goes on writing into its own.
  if (record.parentChapter) record.parentChapter = copyOf(record.parentChapter);
}

import { ScriptCode, TELLING_CODES } from '../../../../codec/ScriptCode';
import type { ADecodeViewBase } from '../../decodeChapterData/exeCmdCore/ADecodeViewBase';
import type { FrameRecord } from '../../decodeChapterData/exeCmdCore/FrameRecord';
import { isImageCommand } from '../../decodeChapterData/exeCmdCore/ImageCommands';
import { GloablData } from '../../decodeChapterData/GloablData';
import { PathPlace } from '../../decodeChapterData/PathPlace';
import { NqCommon } from '../../sal/NqCommon';
import { SYSInterface } from '../../sal/SYSInterface';
import { upper } from '../../upper';
import type { BaseCore } from '../core/BaseCore';
import { ChildChapterSaveLoad } from '../core/childChapter/ChildChapterSaveLoad';
import type { BaseEvent } from '../core/cmdEvent/BaseEvent';
import type { ImageEvent } from '../core/cmdEvent/ImageEvent';
import type { ShowText } from '../core/cmdEvent/ShowText';
import type { ShowTextDiff } from '../core/cmdEvent/ShowTextDiff';
import type { CoreCanvas } from '../core/coreRegistry';
import { fillTitles } from '../core/dispatch/choices';
import { fillText } from '../core/dispatch/storyText';
import { noticeEndingTip } from '../core/endingTip';
import type { CorePath } from '../core/rebuild/readerPath';
import { TELLERS } from '../core/takenOff';
import type { ChapterDetail } from '../createScript/chapterScript';
import { ScriptMaker } from '../createScript/ScriptMaker';
import type { StoreForm } from '../data/BaseDataStore';
import { DataStore } from '../data/DataStore';
import { ReplayViewData } from '../data/ReplayViewData';
import { copyOf } from '../data/storyValues';
import { describeFailure, type WayOn } from '../file/loadFailure';
import { START_OVER } from '../leavePlace';
import { StoryChange } from '../StoryChange';
import { barAfter, barOf, barValue } from './barOf';
import { fetchChapter, isUnknownChapter } from './fetchChapter';
import { mendPath, mendReturn } from './mendPath';
import { nearestPlace } from './nearestPlace';
import type { SavedBar, StoredRecord } from './SaveRecord';

const MUSIC_CHANNEL = 0;
/** Snapshot lists without a snapshot. */
const EMPTY_LISTS: readonly unknown[] = ['[]', '[[]]'];

/**
 * Builds a core that stands where a save was made. Until it's on the stage the story stands still; it goes on when the
 * save's chapters can't be had, and the promise fails. When the save doesn't fit its chapter, `instead` says what comes
 * in its place. The promise stays open then, as it does when the load is given up: nobody is to go on with that core.
 */
export async function restoreRecord(
  original: StoredRecord,
  canvas: CoreCanvas,
  path?: CorePath | null,
  change = StoryChange.begin(),
  instead: WayOn = { title: START_OVER, go: () => upper.coreMgrFun.errorRestoreChapter() },
): Promise<BaseCore> {
  let record = copyOf(original);
  upper.audioMgr.stopAll();
  let way: CorePath | null;
  let detail: ChapterDetail;
  try {
    // The story that is on the stage keeps its own path: this load may still fail.
    way = record.way && !path ? JSON.parse(record.way) : copyOf(path ?? GloablData.instance._wayKey);
    detail = await fetchChapter(record.chapterId, change, instead.title);
    record = nearestPlace(record, way ?? [], detail);
    if (way) mendPath(way, detail, record.curSid);
    await prepareReturn(record.chapterId, way, change, instead.title);
    // The rebuilt screen goes by that of the record.
    if (record.way) record.way = JSON.stringify(way);
  } catch (reason) {
    console.warn(`chapter ${record.chapterId} of a save can't be had: ${describeFailure(reason)}`);
    change.end();
    throw [reason];
  }
  try {
    return await buildCore(record, way, detail, canvas, change);
  } catch (reason) {
    console.warn(`a save doesn't fit the work: ${describeFailure(reason)}`);
    instead.go();
    return new Promise(() => {});
  }
}

/** What lies around the core: the music of older saves, the backlog, and where the reader can go back to. */
export function restoreAround(record: StoredRecord): void {
  if (record.version !== 1) playMusic(record);
  ReplayViewData.instance.clearHistory();
  ReplayViewData.instance.replayList = [...(record.playBackArr ?? [])];
  if (record.endingRestoreData) upper.endingRestoreData?.restore(record.endingRestoreData);
  // A save of the main story ends the side story that the reader leaves with it.
  if (record.childData !== undefined) upper.roleStoreRestoreData.restore(record.childData ?? []);
  NqCommon.isShowSceneButton = Boolean(record.showSceneBtn);
}

/** The frame of the nearest key frame on the reader's path to a node; null when the path doesn't lead there. */
export function nearNode(tracker: ADecodeViewBase, sid: string): FrameRecord | null {
  let frame = tracker.getNearNode(sid);
  while (!frame && tracker.setWayToSid()) frame = tracker.getNearNode(sid);
  return frame;
}

/** The way back from a child chapter needs its parent's script, and the line there to which it leads. */
async function prepareReturn(
  chapterId: string,
  way: CorePath | null,
  change: StoryChange,
  wayOut: string,
): Promise<void> {
  for (let place = PathPlace.of(way, chapterId); place?.parent; place = place.parent) {
    try {
      mendReturn(place, await fetchChapter(place.parent.chapterId, change, wayOut));
    } catch (reason) {
      if (!isUnknownChapter(reason)) throw reason;
      // The child chapter still plays.
      console.warn(`the work has no chapter ${place.parent.chapterId}`);
    }
  }
}

/** From here on the old story's values, path and backlog give way to those of the save. */
async function buildCore(
  record: StoredRecord,
  way: CorePath | null,
  detail: ChapterDetail,
  canvas: CoreCanvas,
  change: StoryChange,
): Promise<BaseCore> {
  const left = upper.coreMgrFun.getCurrentCore();
  if (left) left.isLeft = true;
  noticeEndingTip(false);
  if (record.orders) SYSInterface.sys_restoreOrders(record.orders);
  const store = GloablData.instance;
  store._wayKey = way;
  // Left from an earlier start in this run, it would hide what lies before it.
  store.oldStartId = null;
  ChildChapterSaveLoad.instance.restore(record);
  // Before the core, whose view introduces the terms that aren't on the list.
  upper.termModel.restore(record.lockedTerm);
  const core = createCore(detail, canvas);
  change.whenGivenUp(() => core.dispose());
  restartPath(core, record);
  upper.coreMgrFun.fadeInSence();
  if (!core.getCmd(record.curSid)) throw new Error(`chapter ${core.chapterId} has no node ${record.curSid}`);
  record.$config = { isLastCmd: restoreValues(core, record) };
  const ahead = waitingCommands(core, record);
  if (ahead.length > 0) {
    const before = barValue();
    const waiting = changeValues(core, ahead);
    if (waiting) await change.wait(waiting);
    const { progressView: bar } = record;
    if (bar) record.progressView = barAfter(bar, ahead, barValue() !== before);
  }
  if (record.cultivateStaticData) SYSInterface.sys_saveStaticData(record.cultivateStaticData);
  SYSInterface.sys_handOutGoods();
  // The values may still have to change.
  if (record.waitingSide !== undefined && !record.isWhole) core.cmdMgr.inTurn(() => tellFirst(core, record));
  core.initSkipData();
  // Else the next save would find the music of the story that was left.
  if (isSilent(record) || record.musicBefore === null) upper.audioMgr.clear(MUSIC_CHANNEL);
  else if (record.musicBefore) upper.audioMgr.playReadFileAudio(MUSIC_CHANNEL, record.musicBefore);
  await change.wait(showMoment(core, record, ahead));
  adjustBacklog(core, record);
  // While the screen was rebuilt, what lies ahead was looked up in the core that is still on the stage.
  upper.preloadAssets.start(core.currentSid, core);
  return core;
}

function createCore(detail: ChapterDetail, canvas: CoreCanvas): BaseCore {
  const stage = upper.coreMgrFun;
  const mode = Number(detail.chapter_expression.s_id);
  const coreClass = stage.getCoreClass(mode);
  if (!coreClass) throw new Error(`nothing shows the presentation mode ${mode}`);
  NqCommon.readingFile = true;
  try {
    return stage.createCore(canvas, coreClass, detail);
  } finally {
    NqCommon.readingFile = false;
  }
}

/** The path of a story that began in the middle of a chapter begins there, too. */
function restartPath(core: BaseCore, record: StoredRecord): void {
  const loader = upper.loadWorkFile;
  const isFirst = String(loader?.getClientModuleFirstChapterId()) === String(record.chapterId);
  const starts = [
    record.version ? null : record.curSid,
    record.oldStartId,
    isFirst ? loader?.getClientModuleStartSid() : null,
  ];
  for (const sid of starts) if (sid && core.getCmd(sid)) core.decodeCoreData?.reStart(sid);
}

/** True when the variables are those of the node itself, and not of a key frame before it. */
function restoreValues(core: BaseCore, record: StoredRecord): boolean {
  const { allDataStore, dataStore, curSid } = record;
  const store = GloablData.instance;
  const endings = upper.coreMgr?.autoEndings;
  endings?.restore([], core);
  if (allDataStore && !EMPTY_LISTS.includes(allDataStore)) {
    store.restoreAllDataStore(allDataStore);
    const near = nearSid(core, curSid);
    const own = store.getDataStoreBySid(curSid);
    const values = own ?? store.getDataStoreBySid(near);
    if (values) DataStore.instance.restore(values as StoreForm);
    endings?.restore(values?.openEndings, core);
    record.showSceneBtn = values?.isShowSceneBtn ?? record.showSceneBtn;
    record.progressView ??= barOf(values);
    return Boolean(own);
  }
  if (dataStore && !allDataStore) {
    DataStore.instance.restore(dataStore);
    keepValues(record);
  }
  return false;
}

/** The core isn't on the stage yet: the record tells which loops are open. */
function keepValues({ curSid, whileStack }: StoredRecord): void {
  const values = { ...DataStore.instance.save(), whileStack: whileStack ?? [] };
  GloablData.instance.pushDataStoreById(curSid, values);
}

/**
 * Of the side commands that hadn't ended when the save was made, the rebuilt screen shows all but changes of values; the
 * pictures take up theirs in between. Some values only the platform knows: the load waits for them.
 */
function changeValues(core: BaseCore, commands: readonly BaseEvent[]): Promise<void> | undefined {
  for (const [at, command] of commands.entries()) {
    if (isImageCommand(command.code)) (command as ImageEvent).settle();
    if (!ScriptMaker.isVarCmd(command.code)) continue;
    core.runEvent(command);
    if (command.finish) continue;
    const known = new Promise<void>(done => command.addFinishCallBack(done));
    return known.then(() => changeValues(core, commands.slice(at + 1)));
  }
}

const waitingCommands = (core: BaseCore, { curSid, waitingSide }: StoredRecord): BaseEvent[] =>
  waitingSide ? (core.getCmd(curSid)!.getBeforeCmd()?.slice(-waitingSide) ?? []) : [];

/** The story was saved before its line was told: that happens now, and is part of the path to the screen. */
function tellFirst(core: BaseCore, record: StoredRecord): void {
  const main = core.getCmd(record.curSid)!.core?.[0];
  if (main?.code === ScriptCode.SHOW_TEXT_DIFF) fillTitles(main as ShowTextDiff, false);
  else if (main && 'text' in main) fillText(main as ShowText, false);
  record.way = core.decodeCoreData?.getWay() ?? record.way;
}

function nearSid({ decodeCoreData }: BaseCore, sid: string): string {
  const tracker = decodeCoreData as ADecodeViewBase | null | undefined;
  const near = tracker && nearNode(tracker, sid);
  if (near) return near.sid;
  if (tracker?.frames.size) throw new Error(`the saved path doesn't lead to node ${sid}`);
  return sid;
}

/**
 * The view calls back when the screen stands; only then the core goes on with music and scenes. Of what was `ahead` in the
 * save, the rebuilt screen lacks the scene button, too.
 */
async function showMoment(core: BaseCore, record: StoredRecord, ahead: readonly BaseEvent[]): Promise<void> {
  let restored: Promise<void> | undefined;
  const switches = ahead.filter(({ code }) => code === ScriptCode.SCENE_SUSPENSION_SWITCH);
  await new Promise<void>((resolve, reject) => {
    const finish = () => {
      // The load was given up.
      if (core.isDispose) return;
      try {
        restoreValueBar(record.progressView);
        restoreAround(record);
        for (const command of switches) core.runEvent(command);
        if (ahead.length > 0) keepValues(record);
        resolve();
      } catch (error) {
        reject(error);
      }
    };
    restored = core.restore(record, undefined, finish);
    restored?.catch(reject);
  });
  await restored;
}

/**
 * The story may have been saved before its line was told, which is on show now, or once an option was chosen that it asks
 * for again.
 */
function adjustBacklog(
  core: BaseCore,
  { curSid, waitingSide, selectIndex = -1, isLineRead, isWhole }: StoredRecord,
): void {
  const node = core.getCmd(curSid)!;
  const main = node.core?.[0];
  if (waitingSide !== undefined && main && isToldBy(core, main)) {
    ReplayViewData.instance.addReplayItem((main as ShowText).text, main);
    return;
  }
  const isChosen = selectIndex >= 0 && !isWhole && main?.code === ScriptCode.SHOW_TEXT_DIFF;
  const choice = isChosen ? (main as ShowTextDiff) : null;
  const chapters = isLineRead ? node.getAfterChapterList : null;
  const options = [...(choice?.data ?? []), ...(chapters?.data ?? [])];
  const titles = options.map(({ title }) => title ?? '');
  ReplayViewData.instance.askAgain(titles, core.chapterId);
}

function isToldBy({ cmdMgr }: BaseCore, { code }: BaseEvent): boolean {
  return TELLING_CODES.has(code) && Boolean(cmdMgr.viewMgr[TELLERS[code as keyof typeof TELLERS]]);
}

function restoreValueBar(saved?: SavedBar | null): void {
  if (saved && (saved._currentValue ?? '') === '')
    throw new Error('the value bar was saved without its value');
  upper.dataProgressMgr?.restore(saved ?? null);
}

/** Records of other builders say nothing of the music: there the path brings it back. */
function isSilent({ bgm }: StoredRecord): boolean {
  return bgm !== undefined && !bgm?.src && !bgm?.resId;
}

function playMusic({ bgm }: StoredRecord): void {
  if (bgm) upper.audioMgr.playReadFileAudio(MUSIC_CHANNEL, bgm);
  else upper.audioMgr.clear(MUSIC_CHANNEL);
}

import { ScriptCode } from '../../../../../codec/ScriptCode';
import type { VideoMgr } from '../../../../video/VideoMgr';
import type { VariableSnapshot } from '../../../decodeChapterData/GloablData';
import { LEventListener } from '../../../root/LEventListener';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import type { StoryJump } from '../../../sal/SYSInterface';
import { upper } from '../../../upper';
import { CoreObserver } from '../../CoreObserver';
import { makeEvent } from '../../createScript/makeEvent';
import { DataStore } from '../../data/DataStore';
import { ProjectMgr } from '../../data/ProjectMgr';
import { SkipReadData } from '../../data/SkipReadData';
import type { ChapterInfoDetail } from '../../file/ChapterInfoDetail';
import { ChapterTypeEnum } from '../../file/ChapterTypeEnum';
import { NqModel } from '../../NqModel';
import type { BaseCmdMgr } from '../BaseCmdMgr';
import type { BaseCore } from '../BaseCore';
import { ChildChapterSaveLoad } from '../childChapter/ChildChapterSaveLoad';
import { CompareAll } from '../cmdEvent/CompareAll';
import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';
import type { SwitchChapter } from '../cmdEvent/SwitchChapter';
import type { SwitchChapterList } from '../cmdEvent/SwitchChapterList';
import { noticeEndingTip } from '../endingTip';
import { offerChoice } from './choices';

/** How long the music takes to fade at a chapter's end, in milliseconds. */
const MUSIC_FADE = 2000;

// Jumps

export function switchEnd(mgr: BaseCmdMgr, jump: SwitchChapter): void {
  mgr.viewMgr.clear_diff?.(jump, true);
  switchChapter(mgr, jump);
}

/** Jumps, unless the view holds the jump back, once narrations and illustrations have gone. */
export function switchChapter(mgr: BaseCmdMgr, jump: SwitchChapter): void {
  const view = mgr.viewMgr;
  const go = () => {
    if (!mgr.isDisposed) jumpChapter(mgr, jump);
  };
  if (view.switch_chapter) view.switch_chapter(jump);
  else if (view.fade_message) view.fade_message(go);
  else go();
}

/** Makes the jump. The command never finishes: another core, or another node, takes over. */
export function jumpChapter(mgr: BaseCmdMgr, jump: SwitchChapter): void {
  const target = upper.chapterInfoList?.getChapterInfo(jump.chapterId);
  if (!target) {
    console.warn(`The work has no chapter ${jump.chapterId}, to which node ${jump.sid} jumps`);
    jump.finish = true;
    return;
  }
  const recorder = theRecorder();
  if (!recorder) {
    jumpTo(mgr, jump, target);
    return;
  }
  recorder.recordEnd(() => {
    const isChosen = jump.parent?.isFreeSelect === 1 || jump.parent?.isRecorded;
    const isLast = !isChosen && recorder.getSeleceIndex({ sid: jump.sid, canChoose: [0] }) === -1;
    if (isLast) upper.coreMgrFun.getCurrentCore()?.chapterFinish();
    else jumpTo(mgr, jump, target);
  });
}

const theRecorder = () => (NqCommon.model === NqModel.RECORD ? upper.videoMgr : undefined);

function jumpTo(mgr: BaseCmdMgr, jump: SwitchChapter, target: ChapterInfoDetail): void {
  if (target.chapterType === ChapterTypeEnum.ENDING && ProjectMgr.isAlone)
    reportEnding(jump.chapterId, target);
  mgr.viewMgr.clear_diff?.(jump, true);
  // Not before: a save that is made until then offers the chapters once more.
  const { parent: list, sid } = jump;
  if (list?.isFreeSelect === 1) mgr.viewMgr.viewCore.decodeCoreData?.setWay(sid, list.selectIndex);
  if (target.chapterType === ChapterTypeEnum.CHILD) enterChild(mgr, jump, target);
  else {
    upper.roleStoreRestoreData.addSubStory();
    leaveChapter(mgr.viewMgr.viewCore, jump.sid);
    changeChapter(jump);
  }
}

/** Writes the exit into the reader's path and makes room for the next chapter. */
export function leaveChapter(core: BaseCore, sid = core.current_sid): void {
  core.decodeCoreData?.setWay('jumpChapter', sid ?? '');
  upper.gloablData._allDataStore.push([]);
  upper.gloablData.clearOtherDetail();
}

function changeChapter({ chapterId, fadeInTime, fadeOutTime }: SwitchChapter): void {
  // A jump outside a list has no times, and gets the usual ones.
  const fade = fadeInTime == null || fadeOutTime == null ? undefined : { fadeInTime, fadeOutTime };
  CoreObserver.instance.dispachChangerChange(chapterId, undefined, undefined, fade);
}

function enterChild(mgr: BaseCmdMgr, jump: SwitchChapter, target: ChapterInfoDetail): void {
  const core = mgr.viewMgr.viewCore;
  core.decodeCoreData?.saveChildChapterData(jump);
  ChildChapterSaveLoad.instance.keepLoops(core, jump.chapterId);
  const enter = () => {
    if (mgr.isDisposed) return;
    const isLinked = Boolean(jump.isIndependent) && target.expressionId === core.coreType;
    // A core that has stopped at the end of its chapter tells no other one.
    if (isLinked && core.isAutoEndChapterFinish && goOnInChild(mgr, jump)) return;
    ChildChapterSaveLoad.instance.keepPage(core, jump.chapterId);
    upper.roleStoreRestoreData.addSubStory();
    changeChapter(jump);
  };
  // The way back needs the parent's script.
  upper.gloablData.addChapterDetial([core.chapterId], enter);
}

/** Plays a child chapter in its parent's core, on the screen as it stands; false without its script. */
function goOnInChild(mgr: BaseCmdMgr, { chapterId, sid }: SwitchChapter): boolean {
  const core = mgr.viewMgr.viewCore;
  const detail = upper.gloablData.getChapterDetialByChapterId(chapterId);
  if (!detail) return false;
  const parent = core.decodeCoreData;
  if (parent) {
    core.decodeCoreData = parent.getChildDecodeViewBase(sid);
    core.decodeCoreData?.restoreWay(JSON.parse(parent.getWay()));
  }
  core.refreshDataByChapterId(chapterId);
  core.decodeData(detail);
  core.initSkipData();
  core.startRun();
  return true;
}

/** A jump that a system scene orders. */
export function systemJumpStory(mgr: BaseCmdMgr, storyId: number | string, fade: StoryJump): boolean {
  upper.coreMgrFun.restoreClearView();
  const chapterId = upper.chapterInfoList?.getChapterIdByNumId(storyId);
  const target = chapterId && upper.chapterInfoList?.getChapterInfo(chapterId);
  if (!target) return false;
  if (target.chapterType === ChapterTypeEnum.ENDING && fade.isShowEndingTip) noticeEndingTip(true);
  upper.roleStoreRestoreData.addSubStory();
  leaveChapter(mgr.viewMgr.viewCore);
  mgr.viewMgr.visible = false;
  const { fadeInTime, fadeOutTime } = fade;
  CoreObserver.instance.dispachChangerChange(chapterId, undefined, undefined, { fadeInTime, fadeOutTime });
  return true;
}

// Jump lists: the node makes the jump of the entry that is chosen

export function switchChapterList(mgr: BaseCmdMgr, list: SwitchChapterList): unknown {
  if (mgr.viewMgr.switch_chapter_list) return mgr.viewMgr.switch_chapter_list(list);
  runSwitchChapterList(mgr, list);
  return undefined;
}

export function runSwitchChapterList(mgr: BaseCmdMgr, list: SwitchChapterList): void {
  const recorder = theRecorder();
  list.isRecorded = false;
  if (list.isFreeSelect === 1) offerChapters(mgr, list);
  else if (recorder && String(recorder.getCurNodeSid()) === list.sid) followRecorder(list, recorder);
  else if (list.conditionItem) findChapter(mgr, list);
  else list.finish = true;
}

/** Every chapter is recorded in its turn, whatever the conditions say. */
function followRecorder(list: SwitchChapterList, recorder: VideoMgr): void {
  recorder.recordEnd(() => {
    const index = recorder.getSeleceIndex({ sid: list.sid, canChoose: [...list.data.keys()] });
    list.isRecorded = true;
    if (index === -1) upper.coreMgrFun.getCurrentCore()?.chapterFinish();
    else choose(list, index);
  });
}

/** Offers the chapters like the options of a choice. */
function offerChapters(mgr: BaseCmdMgr, list: SwitchChapterList): void {
  SkipReadData.instance.closeSkipRead();
  const record = { code: ScriptCode.SHOW_TEXT_DIFF, argv: { data: list.data } };
  const choice = makeEvent(record, list.core, list.sid) as ShowTextDiff;
  choice.isSwitchChapter = true;
  choice.selectedCallBack = (index: number) => {
    const { isStory, isWhole, currentSid, heldJumps } = mgr.viewMgr.viewCore;
    if (isStory && !list.checkTipEndChapter(index)) noticeEndingTip(false);
    choose(list, index);
    if (!isStory) return;
    const values: VariableSnapshot = DataStore.instance.save();
    if (isWhole && heldJumps) values.page = { stoodAt: currentSid, jumps: heldJumps };
    upper.gloablData.pushDataStoreById(list.sid, values, null, true);
  };
  const offer = () => {
    if (!mgr.isDisposed) offerChoice(mgr, choice);
  };
  if (upper.videoMgr) upper.videoMgr.recordEnd(offer);
  else offer();
}

/** Takes the first chapter whose conditions hold; the test goes one step further in each frame. */
function findChapter(mgr: BaseCmdMgr, list: SwitchChapterList): void {
  stopTest(mgr);
  const record = { code: ScriptCode.SHOW_TEXT_DIFF, argv: { data: list.conditionItem } };
  const test = new CompareAll(record, list.core, list.core?.buttonDataStore);
  test.observer?.watch('resetNull', (index: number) => {
    stopTest(mgr);
    choose(list, index);
  });
  mgr.compareAll = test;
  mgr.viewMgr.addEventListener(LEventListener.ENTER_FREAM, mgr.stepTest);
}

/** Drops the test of a jump list, if one is going on. */
export function stopTest(mgr: BaseCmdMgr): void {
  const test = mgr.compareAll;
  if (!test) return;
  mgr.viewMgr.removeEventListener(LEventListener.ENTER_FREAM, mgr.stepTest);
  test.dispose();
  mgr.compareAll = null;
}

function choose(list: SwitchChapterList, index: number): void {
  list.selectIndex = index;
  list.finish = true;
}

// Endings

export function showTheEnd(chapterId: string): void {
  upper.audioMgr.fadeout(MUSIC_FADE);
  const info = upper.chapterInfoList?.getChapterInfo(chapterId);
  if (info?.chapterType !== ChapterTypeEnum.ENDING) return;
  upper.coreMgrFun.uploadEnd(chapterId, info.endSetting?.end_type);
}

/** Tells the app around the work which ending the reader reaches. */
function reportEnding(chapterId: string, { chapter_name, endSetting }: ChapterInfoDetail): void {
  const data = {
    event_name: 'end_event',
    c_id: chapterId,
    p_id: ProjectMgr.wIndex,
    p_name: ProjectMgr.projectName,
    c_name: chapter_name,
    c_type: endSetting?.end_type,
  };
  SALInterface.SAL_sendMessage(JSON.stringify({ type: 'nqum', data }));
}

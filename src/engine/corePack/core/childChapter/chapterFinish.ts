import { PublicWatch } from '../../../root/PublicWatch';
import { TweenMgr } from '../../../root/TweenMgr';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import { upper } from '../../../upper';
import { ChapterTypeEnum } from '../../file/ChapterTypeEnum';
import { NqModel } from '../../NqModel';
import { StoryChange } from '../../StoryChange';
import type { BaseCore } from '../BaseCore';
import { leaveNode } from '../rebuild/recordedStart';
import { ChildChapterSaveLoad } from './ChildChapterSaveLoad';

/** The host's place for the picture of a chapter's end. */
const SCREENSHOT = 999;
/** The picture covers at least this many pixels. */
const PICTURE_WIDTH = 675;
const PICTURE_HEIGHT = 1200;

/** Ends a chapter once: back to where a side story or child chapter was entered, or on to the page of its end. */
export function chapterFinish(core: BaseCore): void {
  if (core._finish) return;
  core.setFinish(true);
  // Every branch is recorded: what follows a side story or child chapter belongs to another film.
  if (upper.videoMgr?.isWayOver) {
    endChapter(core);
    return;
  }
  if (upper.roleStoreRestoreData.endStory(core.chapterId)) return;
  // Without a tracker nobody knows the way back.
  const isEntered = core.chapterType === ChapterTypeEnum.CHILD && core.decodeCoreData;
  const end = () => endChapter(core);
  const goBack = () => {
    if (!ChildChapterSaveLoad.instance.jumpMainPlot(core, end)) end();
  };
  if (!isEntered) end();
  else if (NqCommon.model === NqModel.RECORD) leaveNode(core.currentSid, goBack, end);
  else goBack();
}

function endChapter(core: BaseCore): void {
  if (NqCommon.model === NqModel.RECORD) {
    console.log('章节结束');
    upper.videoMgr?.recordEnd(() => upper.videoMgr!.restoreData(), true);
    return;
  }
  if (!core.cmdMgr || upper.coreMgr?.autoEndings.enter(core)) return;
  const { chapterId } = core;
  PublicWatch.instance.observe.notice(PublicWatch.CHAPTER_FINISH_ING);
  // The page of the end offers to start over, too.
  upper.coreMgrFun.closeAutoReadTips();
  upper.topLeftLayerTip?.setRebackView(true);
  core.cmdMgr.showTheEnd(chapterId);
  upper.shakeTool.stop();
  TweenMgr.end();
  NqCommon.clearStatus();
  // The ended tweens show on the picture only after the host has drawn them.
  SALInterface.SAL_setTimeout(() => showEnd(core, chapterId), 1);
}

function showEnd(core: BaseCore, chapterId: string): void {
  const { width, height } = pictureSize();
  const show = (picture: string) => {
    PublicWatch.instance.observe.notice(PublicWatch.CHAPTER_FINISH_END);
    // The reader may have opened a save before the picture was there.
    if (core.isDispose || StoryChange.current || !upper.endView) return;
    upper.coreMgrFun.addCustomViewChild(new upper.endView(chapterId, picture));
  };
  upper.saveLoad.getScreenShot(SCREENSHOT, width, height).then(show);
}

function pictureSize(): { width: number; height: number } {
  const ratio = WindowStatic.SCREEN_WIDTH / WindowStatic.SCREEN_HEIGHT;
  const height = PICTURE_WIDTH / ratio;
  if (height >= PICTURE_HEIGHT) return { width: PICTURE_WIDTH, height };
  return { width: PICTURE_HEIGHT * ratio, height: PICTURE_HEIGHT };
}

import { PublicWatch } from '../root/PublicWatch';
import { NqCommon } from '../sal/NqCommon';
import { SYSInterface } from '../sal/SYSInterface';
import { upper } from '../upper';
import { CoreMgr } from './CoreMgr';
import type { ChapterFade } from './CoreObserver';
import type { BaseCore } from './core/BaseCore';
import { type CoreCanvas, type CoreClass, coreRegistry } from './core/coreRegistry';
import { noticeEndingTip } from './core/endingTip';
import type { CorePath } from './core/rebuild/readerPath';
import type { ChapterDetail } from './createScript/chapterScript';
import { UIData } from './file/UIData';
import { StoryChange } from './StoryChange';

/** How long each leg of the curtain takes unless told otherwise, in milliseconds. */
const FADE = 800;

/** The core class of a presentation mode. */
export function getCoreClass(type: number | string): CoreClass | undefined {
  return coreRegistry.get(Number(type));
}

export function createCore(
  parent: CoreCanvas,
  coreClass: CoreClass,
  data: ChapterDetail,
  way?: CorePath | null,
): BaseCore {
  UIData.startChapter(data.chapter_id);
  return new coreClass(parent, data, way);
}

/**
 * Changes to another chapter behind the curtain. Resolves once the chapter plays and the curtain begins to lift;
 * rejects when its core can't be made, and then the old one stays. `isAuto` false leaves the start to the caller.
 */
export async function useCore(
  coreClass: CoreClass | null | undefined,
  data: ChapterDetail,
  isRead = false,
  isAuto = true,
  fadeObj: ChapterFade = { fadeInTime: FADE, fadeOutTime: FADE },
  isDelayDisposeCore = false,
  change = StoryChange.begin(),
): Promise<void> {
  if (!coreClass) {
    change.end();
    throw new Error(`chapter ${data.chapter_id} is of a mode that this player doesn't have`);
  }
  const { fadeInTime, fadeOutTime } = fadeObj;
  if (getCurrentCore()) {
    await change.wait(new Promise<void>(closed => fadeOutSence(closed, fadeOutTime)));
  }
  try {
    NqCommon.isShowBlackGround = fadeOutTime !== 0;
    const core = createCore(getGameView(), coreClass, data);
    NqCommon.readingFile = false;
    // No scene of the last chapter lies over this one, whoever has ordered the change.
    SYSInterface.sys_reset();
    noticeEndingTip(false);
    setCurrentCore(core, isDelayDisposeCore);
    upper.rolesCardView?.follow();
    const { startCmdSid, startSelectIndex } = CoreMgr.instance;
    if (isAuto) CoreMgr.instance.runCmqId(startCmdSid, isRead, startSelectIndex);
  } finally {
    // Whatever went wrong, nobody is left behind a closed curtain.
    change.end();
    fadeInSence(undefined, fadeInTime);
  }
}

/** Puts a core on the stage; with that the change that has made it is over. */
export function setCurrentCore(core: BaseCore, isDelayDisposeCore = true): void {
  StoryChange.current?.end();
  if (NqCommon.isQuickSkip) PublicWatch.instance.observe.notice(PublicWatch.STAGE_SHOW);
  CoreMgr.instance.setCurrentCore(core, isDelayDisposeCore);
  core.cmdMgr.insertJumpFun();
  core.initSkipData();
}

export function getCurrentCore(): BaseCore | null | undefined {
  return CoreMgr.instance.core;
}

/** Where cores build their views. */
export function getGameView(): CoreCanvas {
  return CoreMgr.instance.gameView!;
}

export function getCoreById(id: number | string): BaseCore | undefined {
  return CoreMgr.instance.coreDir.getValue(id);
}

/** The reader's path as that core knows it, as JSON text. */
export function getCoreWay(coreId: number | string): string | undefined {
  return getCoreById(coreId)?.decodeCoreData?.getWay();
}

export function disposeAllCore(): void {
  CoreMgr.instance.disposeAllCore();
}

/** The stage leaves: the curtain comes, in milliseconds. */
export function fadeOutSence(callBack?: (() => void) | null, time = FADE): void {
  moveCurtain('fadeInSence', time, callBack);
}

/** The stage is shown: the curtain goes, in milliseconds. */
export function fadeInSence(callBack?: (() => void) | null, time = FADE): void {
  moveCurtain('fadeOutSence', time, callBack);
}

function moveCurtain(
  way: 'fadeInSence' | 'fadeOutSence',
  time: number,
  callBack?: (() => void) | null,
): void {
  const curtain = CoreMgr.instance.stageFall;
  if (!curtain) {
    callBack?.();
    return;
  }
  curtain.visible = true;
  curtain[way](NqCommon.isUseFadeScenceAni ? curtain.paced(time) : 0).then(() => {
    // Another leg may have taken over.
    if (!curtain.isFading) curtain.visible = false;
    callBack?.();
  });
}

import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import { OText } from '../display/OText';
import { IMain } from '../interpreter/IMain';
import { IStoryList } from '../interpreter/IStoryList';
import { TempVar } from '../interpreter/TempVar';
import { Splash } from '../loading/Splash';
import { UnauditedText } from '../overlays/UnauditedText';
import { CountServer } from '../services/CountServer';
import { WebConfig } from '../services/WebConfig';
import { CHintMessage } from '../stage/CHintMessage';
import { GloableData } from './GloableData';
import { beginRun, endRun, rt } from './globals';
import { get16Color } from './helpers';
import { host } from './host';
import {
  endTouchFrame,
  isPaused,
  removeEvent,
  stopSpeedRead,
  TOUCH_LEVEL,
  visibleChangeCallback,
} from './input';
import { int } from './int';
import { OAudio } from './OAudio';
import { maintainingTime } from './playTime';
import { initAddresses, initGameFitURL, paths } from './ResPaths';
import { leaveScene, sceneOf, scenes } from './scenes';

/** Which work is played, and how large it is. */
export interface StartRecord {
  index: string;
  /** Quality of its pictures; "0" stands for the originals. */
  q: string;
  aVer: string;
  aGuid: string;
  canvasWidth: number | string;
  canvasHeight: number | string;
  /** Voices that are recorded apart from the work. */
  gid: string;
  gver: string;
}

/** What a page may say before the start. */
interface PageSettings {
  timerPublish?: boolean;
  publishVersion?: number;
  localProjectPath?: string;
  /** For thumbs. */
  isM?: boolean;
}

const ORIGINALS = '32';
const A_SECOND = 1000;

/** Levels on the canvas, from below. */
const SPLASH_LEVEL = 100_000;
const BANNER_LEVEL = 110_000;

/** Files from here on have floating controls. */
const WITH_CONTROLS = 104;

export function startEngine(record: StartRecord, canvas: string, branch: string): void {
  // A page may start a work twice: two players would share one state.
  exitGame();
  rt.isM = (globalThis as PageSettings).isM ?? rt.isM;
  beginRun(workOf(record));
  initAddresses();
  rt.account.refreshUserData();
  rt.account.refreshGameInfo();
  rt.webConfig = new WebConfig(branch);
  rt.countServer = new CountServer(rt.gIndex);
  rt.countServer.gamePlayTime();
  rt.countServer.gameDuration();
  askServerTime();
  initGameFitURL();
  rt.oaudio = new OAudio();
  rt.tv = new TempVar();
  rt.g = host.SAL_getCanvas(canvas, true, rt.gGameWidth, rt.gGameHeight);
  host.SAL_setVisibleChangeListener(visibleChangeCallback);
  rt.splash = new Splash();
  rt.splash.parent = rt.g;
  rt.splash.setIndex(SPLASH_LEVEL);
  rt.gLoadAssets = new scenes.LoadAssets();
  rt.tv.scene = rt.gLoadAssets;
  rt.hintMessage = new CHintMessage();
  if (GloableData.getInstance().getIsUnaudited()) new UnauditedText();
  rt.eventContainer = host.SALContainer(rt.gGameWidth, rt.gGameHeight);
  host.SAL_setElementSize(rt.eventContainer, rt.gGameWidth, rt.gGameHeight);
  host.SAL_setElementBlockTouch(rt.eventContainer, false);
  host.SAL_setElementIndex(rt.g, rt.eventContainer, TOUCH_LEVEL);
  host.SAL_globalUpdate(rt.g, run);
  if (!rt.maintainingTimeID) rt.maintainingTimeID = host.SAL_setInterval(maintainingTime, A_SECOND);
}

/** What a page and its start call say of the work. */
function workOf(record: StartRecord) {
  const { timerPublish = false, publishVersion = -1, localProjectPath = '' } = globalThis as PageSettings;
  return {
    quality: record.q === '0' ? ORIGINALS : record.q,
    guid: record.aGuid,
    gIndex: record.index,
    gGameWidth: int(record.canvasWidth),
    gGameHeight: int(record.canvasHeight),
    groupid: record.gid,
    groupVer: record.gver,
    timerPublish,
    publishVersion,
    localProjectPath,
    ver: timerPublish ? String(publishVersion) : record.aVer,
  };
}

/** Once in the life of the page: a timer moves the time on. */
function askServerTime(): void {
  if (rt.serverTime !== null) return;
  rt.countServer.getServerTime(
    time => {
      rt.serverTime = time;
    },
    () => {
      rt.serverTime ??= -1;
    },
  );
}

/** One frame. */
export function run(): void {
  if (isPaused()) return;
  const { sVLoadImg, gLoadAssets, sLoading, hintMessage, tv } = rt;
  if (sVLoadImg?.isLoad) sVLoadImg.update();
  if (gLoadAssets?.bloadAssets) gLoadAssets.update();
  else if (sLoading?.loading) sLoading.update();
  else tv.scene.update();
  // A scene may have ended the player.
  if (!rt.tv) return;
  if (hintMessage.message) hintMessage.update();
  if (tv.DataVer >= WITH_CONTROLS) tv.canvas?.sFloatButton?.update();
  rt.oaudio.update();
  endTouchFrame();
}

/** Leaves the player. */
export function exitGame(): boolean {
  if (!rt.tv) return true;
  // The next reader may be somebody else, and the next work another one.
  rt.tv.system?.varsEx.flushExData();
  host.SAL_globalUpdate(rt.g, null);
  removeEvent();
  // Nobody will hear the finger leave the screen.
  stopSpeedRead();
  host.SAL_setVisibleChangeListener(null);
  rt.countServer.dispose();
  rt.splash?.dispose();
  rt.gLoadAssets?.dispose();
  rt.sLoading?.dispose();
  rt.tv.dispose();
  rt.sVLoadImg?.dispose();
  rt.oaudio.dispose();
  rt.hintMessage.dispose();
  GloableData.getInstance().forgetReader();
  host.SAL_destroyElement(rt.g);
  endRun();
  return true;
}

/** Back to the start screen, with nothing left of the story but what outlives a playthrough. */
export function backToMainMenu(): void {
  const { tv } = rt;
  sceneOf(tv.scene, 'SCUI')?.dispose();
  tv.canvas.sFloatButton?.clear();
  tv.canvas.isShowTextStyle = 0;
  tv.canvas.clear();
  tv.system.clear();
  tv.storyList = new IStoryList();
  tv.inter = new IMain();
  tv.storyList.addStory(tv.inter);
  for (const box of tv.canvas.message) box.msgBoxFadeOut();
  tv.scene = new scenes.SStart();
}

/** Says in a strip at the bottom that this build isn't for readers. */
export function setTestVer(): void {
  if (!rt.isTestVer) return;
  const { gGameWidth: width, gGameHeight: height } = rt;
  const banner = new OContainer(width, 50);
  banner.parent = rt.g;
  banner.setIndex(BANNER_LEVEL);
  banner.setPosition(0, height - 50);
  const text = new OText(`此为内部版效果 工具版本：${rt.toolVer}`);
  if (text.textWidth > width) text.setTextSize(18);
  text.setColor(get16Color('#ffd023'));
  text.setPosition((width - text.textWidth) >> 1, 15);
  const ground = new OBitmap(paths.autoSaveMaskPath);
  ground.setAlpha(0.5);
  ground.setSize(text.textWidth + 30, 50);
  ground.setPosition((width - text.textWidth - 30) >> 1, 0);
  banner.addChild(ground);
  banner.addChild(text);
}

// Keys

const KEY_C = 67;
const KEY_Z = 90;
const CONTROL = 17;

/** Z, and Ctrl on a PC, hurry the story on. */
export function OnKeyDown({ keyCode }: { keyCode: number }): void {
  const isFast = keyCode === KEY_Z || (keyCode === CONTROL && GloableData.getInstance().gameInfo.isPc);
  if (isFast && rt.tv?.scene?.kind === 'SGame') rt.onTouchLong = true;
}

/** C opens the menu. */
export function OnKeyUp({ keyCode }: { keyCode: number }): void {
  if (keyCode === KEY_Z || keyCode === CONTROL) rt.onTouchLong = false;
  if (keyCode === KEY_C && rt.tv?.scene?.kind === 'SGame' && rt.tv.canvas.menuShow) rt.tv.canvas.clickMenu();
}

/** These know by themselves what lies behind them. */
const RETURNING = [
  'SMenu',
  'SSavefile',
  'SCG',
  'TempSCG',
  'SBGM',
  'SSystem',
  'SReplay',
  'SGameMall',
  'SGameNewMall',
];

/** The device's way back, one step each time. */
export function SCUIExternalGoBack(): void {
  const scene = rt.tv?.scene;
  // What leads away from it, perhaps to the title, must come to its end.
  if (sceneOf(scene, 'SCUI')?.isLeaving) return;
  if (rt.errorMessageView?.parent) rt.errorMessageView.dispose();
  else if (scene?.stepBack?.()) return;
  else if (scene && RETURNING.includes(scene.kind)) scene.dispose();
  else if (scene?.kind === 'SCUI') {
    leaveScene(scene);
    rt.tv.scene = new scenes.SGame();
  } else host.SAL_exitOrFullScreen(false);
}

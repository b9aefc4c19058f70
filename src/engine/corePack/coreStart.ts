import type { TouchCallback } from '../../../host/HostApi';
import type { LDisplayObject } from '../root/LDisplayObject';
import { PublicWatch } from '../root/PublicWatch';
import { NqCommon } from '../sal/NqCommon';
import { SALInterface } from '../sal/SALInterface';
import { SYSInterface } from '../sal/SYSInterface';
import { upper } from '../upper';
import { CoreMgr } from './CoreMgr';
import { CoreObserver } from './CoreObserver';
import type { BaseCore } from './core/BaseCore';
import { noticeEndingTip } from './core/endingTip';
import type { CorePath } from './core/rebuild/readerPath';
import { disposeAllCore, getGameView, setCurrentCore } from './coreLifecycle';
import { recordWithScenes } from './coreReports';
import { CustomUIStatic } from './customMenuUI/CustomUIStatic';
import { CommonAutoTips } from './customUI/CommonAutoTips';
import type { SceneButtonSettings } from './customUI/SceneButton';
import { describeFailure } from './file/loadFailure';
import { askOverStory, hasPlace, START_OVER } from './leavePlace';
import { ParseGameView } from './ParseGameView';
import { StoryChange } from './StoryChange';
import { TurnedScreen } from './TurnedScreen';

/** The sound channel of the story's music. */
const MUSIC = 0;

// Start

/** Builds the stage on the host's canvas of this name. */
export function main(key: string): void {
  CoreMgr.instance.initCanvas(key);
}

/** Where the next core starts: at a node, and with an option of it chosen beforehand. */
export function startRun(cmqId?: string | null, selectIndex?: number | string | null): void {
  CoreMgr.instance.startRun(cmqId, selectIndex);
}

/** Goes on where the reader stopped last time; false when there is nothing to go on from. Asked once a run. */
export async function checkAutoLoadData(): Promise<boolean> {
  const stage = CoreMgr.instance;
  if (stage.hasLookedForSave) return false;
  stage.hasLookedForSave = true;
  const place = TurnedScreen.takePlace();
  const [isFound, hasFailed] = (await upper.saveLoad.autoRead(getGameView(), place)) ?? [false];
  if (!isFound) return false;
  if (!hasFailed && !place) autoReadTips();
  PublicWatch.instance.observe.notice(PublicWatch.FILE_LOAD_FINISH);
  return true;
}

/** Tells the reader that the story goes on from last time, and offers to start over. */
export function autoReadTips(): void {
  closeAutoReadTips();
  CommonAutoTips.eventTimes = 0;
  upper.topLeftLayerTip?.setRebackView(true);
  const begin = () => {
    rebackTitle();
    noticeEndingTip(false);
  };
  // It lies beside the button that only closes the line: a slip would cost the reader his place.
  const startOver = () => {
    closeAutoReadTips();
    if (hasPlace()) askOverStory(begin);
    else begin();
  };
  CoreMgr.instance.resumePrompt = CoreObserver.instance.confirm(
    '提示',
    '记忆您上次读到此处',
    START_OVER,
    '',
    startOver,
    closeAutoReadTips,
  );
}

export function closeAutoReadTips(): void {
  const stage = CoreMgr.instance;
  if (!stage.resumePrompt) return;
  stage.resumePrompt.show = false;
  stage.resumePrompt = null;
  upper.topLeftLayerTip?.setRebackView(false);
}

// Back to where the reader was

/** Builds the story's state anew after a login, since what the reader owns may have changed with it. */
export function refreshRestoreCmd(): void {
  const { saveLoad } = upper;
  const { core } = CoreMgr.instance;
  saveLoad.clearAllData();
  // What is on its way to the stage meets the new owner there, and the path leads there already.
  const record = core && !StoryChange.current && recordWithScenes(core);
  if (record) {
    saveLoad.restoreToData(record, getGameView()).then(
      rebuilt => setCurrentCore(rebuilt),
      ([reason]) => {
        console.warn(`the story could not be built anew after the login: ${describeFailure(reason)}`);
        // The old core plays on, with the music that was paused for the new one.
        upper.audioMgr.resume(MUSIC, true);
      },
    );
  }
  upper.endingFun?.observe?.notice('closeAll');
  upper.customFunc?.observe?.notice(CustomUIStatic.CLOSE_ALL);
}

export function errorRestoreCmd(): void {
  CoreMgr.instance.errorRestoreCmd(rebackTitle);
}

export function errorRestoreChapter(): void {
  CoreMgr.instance.errorRestoreChapter(rebackTitle);
}

/** What a view needs to show a node as it was, on the way that the reader took to it. */
export function getRestoreData(sid: string, way: CorePath, core: BaseCore) {
  return core.decodeCoreData?.restore(sid, way);
}

/** Takes the reader back to the start of the work and begins it afresh. */
export function rebackTitle(): void {
  const stage = CoreMgr.instance;
  StoryChange.giveUp();
  dropStartNode();
  SYSInterface.sys_reset();
  upper.commonAlert?.clearAllAlert();
  clearFlags();
  closeOverlays();
  disposeAllCore();
  upper.roleStoreRestoreData.dispose();
  stage.clearCore();
  stage.forgetReading();
  upper.audioMgr.clear();
  upper.dataProgressMgr?.reBackTitle();
  CoreObserver.instance.dispachChangerChange(undefined, undefined, true);
  restoreClearView();
  upper.preloadAssets.rebackTitle();
  closeAutoReadTips();
}

/** A preview that began in the middle of a chapter begins at its start from now on. */
function dropStartNode(): void {
  const source = upper.scriptDataMgr;
  if (source.CURRENT_PLAT !== source.PLAT_CLIENTPREVIEW) return;
  if (!upper.loadWorkFile?.getClientModuleStartSid()) return;
  startRun('');
  upper.loadWorkFile.clearStartSid?.();
}

function clearFlags(): void {
  NqCommon.isSkipRead = false;
  NqCommon.isRealView = false;
  NqCommon.stopSid = '';
}

function closeOverlays(): void {
  const { observe } = PublicWatch.instance;
  upper.endingFun?.observe?.notice('closeAll');
  upper.customFunc?.openType(CustomUIStatic.CLOSE_ALL);
  observe.notice('destroyCard');
  observe.notice('destroyTermModal');
}

// Holding the story

export const { parseGameView, resumeGameView, checkParseGame } = ParseGameView;

export function checkGameViewUpdate(): boolean {
  return CoreMgr.instance.checkGameViewUpdate();
}

export function getStatus(): string {
  return CoreMgr.instance.status;
}

// The stage for the rest of the engine

/** The layer of the system scenes. */
export function getCulCore() {
  return CoreMgr.instance.cultivateLayer;
}

export function LoadWorkFileInstance() {
  return upper.loadWorkFile;
}

export function initAutoEndChapter(): void {
  CoreMgr.instance.initAutoEndChapter();
}

/** Hands the system package the data that has been loaded. */
export function initSceneView(): void {
  CoreMgr.instance.initCultivate();
}

export function loadCultivateData(done: () => void): void {
  const loader = upper.loadWorkFile;
  if (loader) loader.loadCultivateData(done);
  else done();
}

/** Fetches the pictures of a system scene ahead. */
export function preloadSystemScene(sceneCode?: string | number, isSys?: boolean): void {
  upper.resMgr.loadSystemScene(sceneCode, isSys);
}

export function initProgress(): void {
  CoreMgr.instance.customUIView?.initProgress();
}

export function addCustomViewChild(node: LDisplayObject): void {
  CoreMgr.instance.addTopChild(node);
}

export function setSceneButtonVisible(shown: boolean): void {
  CoreMgr.instance.customUIView?.isShowSceneButton(shown);
}

export function initSceneButton(data?: SceneButtonSettings | null): void {
  CoreMgr.instance.customUIView?.initSceneButton(data);
}

export function resetSceneButton(): void {
  NqCommon.isShowSceneButton = false;
  CoreMgr.instance.customUIView?.clearSceneButtonData();
}

/** Takes away what waits for a gesture. */
export function restoreClearView(): void {
  const wait = CoreMgr.instance._WaitOperator;
  wait?.clearGifs();
  wait?.stopRun();
}

/** Takes a picture of one node or several, which the host keeps under a number. */
export function screenShotGl(
  nodes: LDisplayObject | LDisplayObject[],
  w: number,
  h: number,
  callBack: (picture: string) => void,
  index?: number,
): void {
  const elements = [nodes].flat().map(({ node }) => node);
  SALInterface.SAL_screenShotGL(elements, w, h, callBack, index);
}

/** Lets two fingers zoom the stage; without width and height it ends. */
export function setFingerScale(x: number, y: number, w: number, h: number, callback?: TouchCallback): void {
  SALInterface.SAL_setFingerScale(CoreMgr.instance.MLCanvas?.canvas, x, y, w, h, callback);
}

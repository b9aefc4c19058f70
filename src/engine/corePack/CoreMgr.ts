import { ScriptCode } from '../../../codec/ScriptCode';
import { Dictionary } from '../../lib/Dictionary';
import { ToolMgr } from '../../preview/ToolMgr';
import { RedirectRequestUrl } from '../config/RedirectRequestUrl';
import { GloablData } from '../decodeChapterData/GloablData';
import { LCanvas } from '../root/LCanvas';
import type { LDisplayObject } from '../root/LDisplayObject';
import { LSprite } from '../root/LSprite';
import { PublicWatch } from '../root/PublicWatch';
import { Timer } from '../root/Timer';
import { WindowStatic } from '../root/WindowStatic';
import { NqCommon } from '../sal/NqCommon';
import { SALInterface } from '../sal/SALInterface';
import { SYSInterface } from '../sal/SYSInterface';
import { isOnWorkPage } from '../sal/workPage';
import { upper } from '../upper';
import { Utils } from '../utils/Utils';
import { AutoEndings } from './AutoEndings';
import { type Confirm, CoreObserver } from './CoreObserver';
import { checkUrlLegal } from './checkUrlLegal';
import type { BaseCore } from './core/BaseCore';
import { ChildChapterSaveLoad } from './core/childChapter/ChildChapterSaveLoad';
import type { WaitOperate } from './core/cmdEvent/WaitOperate';
import type { LivePreviewRecord } from './core/ViewManager';
import { BiweeklyData } from './data/BiweeklyData';
import type { DataObserver } from './data/DataObserver';
import { DataStore } from './data/DataStore';
import { ReplayViewData } from './data/ReplayViewData';
import { SkipReadData } from './data/SkipReadData';
import { UploadInterval } from './data/UploadInterval';
import { ChapterInfoList } from './file/ChapterInfoList';
import { CultivateData } from './file/CultivateData';
import { FileMap } from './file/FileMap';
import { LoadWorkFile } from './file/LoadWorkFile';
import { type EditorMessage, IN_HISTORY } from './file/livePreview';
import { RoleList } from './file/RoleList';
import { UIData } from './file/UIData';
import { ClickLayer } from './layer/ClickLayer';
import { DebugLayer } from './layer/DebugLayer';
import { type GestureWait, type ReadingHud, stageLayers } from './layer/stageLayers';
import { TopLayer } from './layer/TopLayer';
import { tellChapterAnew } from './leavePlace';
import { RatioMgr } from './mgr/RatioMgr';
import { NqModel } from './NqModel';
import { ParseGameView } from './ParseGameView';
import { SaveLoad } from './SaveLoad/SaveLoad';
import { StageFall } from './StageFall';
import { StoryChange } from './StoryChange';
import { SystemInterface } from './SystemInterface';
import { TurnedScreen } from './TurnedScreen';

/** How long the old core stays behind the lifting curtain, in milliseconds. */
const OLD_CORE_TIME = 100;
/** Makes all waits and tweens of the engine end within a frame. */
const QUICK_TIME_SCALE = 99999;
/** In a recording the menu opens after so many quick taps, each within this many milliseconds of the last one. */
const MENU_TAPS = 5;
const TAP_PAUSE = 1000;
/** A weak device gets smaller pictures; it's known by its small screen. */
const LOW_SCREEN = { width: 1080, height: 1920 };

/** How long a message about a broken bookmark stays, in milliseconds. */
const MESSAGE_TIME = 2000;

type LivePreviewNotice = {
  data: LivePreviewRecord & { data: { isOtherView?: number; sid?: string; sidArr?: unknown[] } };
};

// biome-ignore lint/suspicious/noExplicitAny: every notice has arguments of its own
type Watcher = (...args: any[]) => void;

/**
 * The stage: its layers over the host's canvas, the core that plays on it, and the step that takes the story on
 * from frame to frame. Apps find it on `windowInfo`, and with it whatever is on show: some of it is public for them alone.
 */
export class CoreMgr {
  private static _instance?: CoreMgr;

  MLCanvas?: LCanvas;
  /** Fills the screen and holds every layer. */
  comCanvas?: LSprite;
  /** The cores build their views here. */
  gameView?: LSprite;
  /** The scenes of the system package. */
  cultivateLayer?: LSprite;
  loadingView?: LDisplayObject;
  customUIView?: ReadingHud;
  stageFall?: StageFall;
  topLayer?: TopLayer;
  debugViewLayer?: DebugLayer;
  _WaitOperator?: GestureWait;
  /** Every core that lives; a core comes and goes by itself. */
  coreDir = new Dictionary<BaseCore>();
  nextCoreId = 0;
  /** Where the next core starts; without a node, at its first one. */
  startCmdSid?: string | null;
  startSelectIndex?: number | string | null;
  readonly status = WindowStatic.RUNING;
  readonly autoEndings = new AutoEndings();
  /** Whether this run has looked for a save to go on from. */
  hasLookedForSave = false;
  /** The prompt that leads back to the beginning, while it's open. */
  resumePrompt: Confirm | null = null;
  /** Taps until the menu opens in a recording. */
  _clickCount = MENU_TAPS;
  timeOut = -1;
  private _currentCore?: BaseCore | null;
  /** The core before the current one, until it is disposed. */
  private _lastCore?: BaseCore | null;
  private readonly _missingPictures: string[] = [];
  private _isAlertOpen = false;
  private readonly _turnedScreen = new TurnedScreen();
  private readonly _watched: [bus: DataObserver, name: string, watcher: Watcher][] = [];

  /** Made on first use; the host can reach it from then on. */
  static get instance(): CoreMgr {
    if (!CoreMgr._instance) {
      CoreMgr._instance = new CoreMgr();
      upper.coreMgr = CoreMgr._instance;
    }
    return CoreMgr._instance;
  }

  private constructor() {
    const { observe } = PublicWatch.instance;
    this._watch(observe, 'checkAutoSameOperate', (key: string) => {
      this.autoEndings.checkAutoSameOperate(key, this.core);
    });
    this._watch(observe, PublicWatch.REAL_VIEW_DATA, (notice: LivePreviewNotice) => this._preview(notice));
    const { parseGameView, resumeGameView } = ParseGameView;
    Object.assign(windowInfo, { NqCommon, Utils, coreMgr: this, parseGameView, resumeGameView });
  }

  get core(): BaseCore | null | undefined {
    return this._currentCore;
  }

  /** The looks of modes and pages, for apps. */
  get systemUI(): typeof UIData {
    return UIData;
  }

  // The stage

  /** Builds the stage on the host's canvas of this name. */
  initCanvas(key: string): void {
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    upper.endingRestoreData?.init();
    const root = new LCanvas(key, SCREEN_WIDTH, SCREEN_HEIGHT);
    const stage = new LSprite();
    this.MLCanvas = root;
    this.comCanvas = stage;
    stage.resizeWidthHeight(SCREEN_WIDTH, SCREEN_HEIGHT);
    root.addChild(stage);
    // Menu and ending pages stand on the package's widgets, also in works without scenes.
    SYSInterface.sys_set_sal(SALInterface);
    this._addLayers();
    upper.audioMgr.startPlayInitMusic();
    stage.addEventListener(LSprite.ENTER_FREAM, this.update, this);
    this._watch(NqCommon.observer, 'quickSkipStatus', (isQuick: boolean) => {
      Timer.instance.timeScale = isQuick ? QUICK_TIME_SCALE : 1;
    });
    if (NqCommon.model === NqModel.RECORD) this._openMenuByTaps();
    NqCommon.pixMgr = new RatioMgr();
    if (isLowPhone()) {
      NqCommon.isLowPhone = true;
      NqCommon.setPix(RatioMgr.MID);
    }
    this.onFocus(true);
    this._watch(NqCommon.observer, 'set_focus', (focused: boolean) => this.onFocus(focused));
  }

  /** One frame of the story. The display tree has had its own by now. */
  update(): void {
    if (!this.checkGameViewUpdate()) return;
    this._turnedScreen.follow(this.core);
    if (this.waitJumpChpaterId) this._stepToEnding();
    else if (!this.checkAutoFinish()) this.autoEndings.update();
    else {
      if (!this._isBelowScene) this.core?.update();
      SYSInterface.sys_update();
    }
  }

  /** Whether the story goes on: no menu is open, and nobody holds it. */
  checkGameViewUpdate(): boolean {
    return !this.customUIView?.updateStatus() && !ParseGameView.checkParseGame();
  }

  /** Without the reader's attention no frames are drawn. */
  onFocus(focused: boolean): void {
    SALInterface.SAL_setFPS(this.MLCanvas?.canvas, focused ? NqCommon.getFps() : 0);
  }

  addChildToTopLayer(node: LDisplayObject): void {
    this.topLayer?.addChild(node);
  }

  getTopLayer(): TopLayer | undefined {
    return this.topLayer;
  }

  /** Adds to the buttons around the story, or above it where there are none. */
  addTopChild(node: LDisplayObject): void {
    (this.customUIView ?? this.topLayer)?.addChild(node);
  }

  videoModelOpenCustomView(): void {
    this.customUIView?.showMenuView();
  }

  // The core

  startRun(cmqId?: string | null, selectIndex?: number | string | null): void {
    this.startCmdSid = cmqId;
    this.startSelectIndex = selectIndex;
  }

  /** Starts the current core. With an option chosen beforehand, the chapter's first command is shown first. */
  runCmqId(sid?: string | null, read = false, selectIndex?: number | string | null): void {
    if (this.startSelectIndex != null) this.core?.startCmq();
    this.core?.startRun(sid, read, selectIndex);
  }

  /** The core before leaves at once, or when the curtain has begun to lift. */
  setCurrentCore(core: BaseCore, isDelayDisposeCore = false): void {
    this.disposeLastCore();
    this.customUIView?.initMenu();
    this._currentCore?.leaveStage();
    this._lastCore = this._currentCore;
    if (isDelayDisposeCore) SALInterface.SAL_setTimeout(() => this.disposeLastCore(), OLD_CORE_TIME);
    else this.disposeLastCore();
    this._currentCore = core;
  }

  disposeLastCore(): void {
    this._lastCore?.dispose();
    this._lastCore = null;
  }

  /** Leaves the stage without a story. */
  clearCore(): void {
    this._currentCore?.leaveStage();
    this._currentCore?.dispose();
    this._currentCore = null;
  }

  disposeAllCore(): void {
    for (const core of [...this.coreDir.values]) core.dispose();
    this.coreDir = new Dictionary();
  }

  // Endings that the story enters by itself

  get waitJumpChpaterId(): string | false | null {
    return this.autoEndings.waitJumpChpaterId;
  }

  set waitJumpChpaterId(chapterId: string | false | null) {
    this.autoEndings.waitJumpChpaterId = chapterId;
  }

  initAutoEndChapter(): void {
    this.autoEndings.initAutoEndChapter();
  }

  checkAutoFinish(): boolean {
    return this.autoEndings.checkAutoFinish();
  }

  // The system package

  /** Hands the system package its data, its nodes and the way to the story. */
  initCultivate(): void {
    const source = upper.scriptDataMgr;
    SYSInterface.sys_setCheckUrlLegalHandler(checkUrlLegal);
    SYSInterface.sys_init_system(
      CultivateData.instance.getAllData(),
      this.comCanvas?.node,
      request => upper.audioMgr.playCultivateAudio(request),
      this.cultivateLayer?.node,
      (request, answer) => SystemInterface.instance.getMessage(request, answer),
      source.SYS_PLAT,
      source.PLAT,
    );
    SYSInterface.sys_stop_quick(() => NqCommon.setQuickSkipEnd());
  }

  // What the host may ask for

  /** Names the pictures that couldn't be found, one after another. */
  alertNotFountImage(paths: string[]): void {
    this._missingPictures.push(...paths);
    this._alertNextPicture();
  }

  cleanAllSaveData(): void {
    SALInterface.SAL_setStorage('coreFile', '[]');
  }

  /** Starts the work over, without touching what lies around the story. */
  rebackTitle(): void {
    StoryChange.giveUp();
    SYSInterface.sys_reset();
    NqCommon.isRealView = false;
    upper.endingFun?.observe?.notice('closeAll');
    this.clearCore();
    this.forgetReading();
    upper.dataProgressMgr?.reBackTitle();
    CoreObserver.instance.dispachChangerChange(undefined, undefined, true);
  }

  /** A bookmark names a node that isn't there: its chapter begins again, or the work when there is none. */
  errorRestoreCmd(startOver = () => this.rebackTitle()): void {
    tellChapterAnew();
    if (this.core) this.core.startRun();
    else startOver();
  }

  /** A bookmark can't be read at all. */
  errorRestoreChapter(startOver = () => this.rebackTitle()): void {
    CoreObserver.instance.toast('书签信息异常,已为您重新开始。', MESSAGE_TIME);
    startOver();
  }

  /** Forgets all that the reader has done in this reading. */
  forgetReading(): void {
    NqCommon.isShowSceneButton = false;
    this.autoEndings.clear();
    DataStore.instance.dispose();
    ReplayViewData.instance.clearAllReplayInfo();
    ChildChapterSaveLoad.instance.clearChildChapter();
    upper.endingRestoreData?.dispose();
    upper.audioMgr.fadeout(0);
    GloablData.instance.rebackTitle();
  }

  /** Ends the engine; the next use of `instance` begins a new one. */
  destroy(): void {
    StoryChange.giveUp();
    SYSInterface.sys_reset();
    ParseGameView.releaseAll();
    UploadInterval.instance.destroy();
    this.startCmdSid = null;
    this.clearCore();
    this.disposeLastCore();
    this.autoEndings.clear();
    SYSInterface.sys_leaveStage();
    NqCommon.isShowSceneButton = false;
    this.customUIView?.dispose();
    this.comCanvas?.dispose();
    this.MLCanvas?.dispose();
    ReplayViewData.instance.clearAllReplayInfo();
    ChildChapterSaveLoad.instance.clearChildChapter();
    upper.roleStoreRestoreData.dispose();
    upper.endingRestoreData?.dispose();
    PublicWatch.instance.observe.notice('destroyTermModal');
    upper.audioMgr.dispose();
    upper.preloadAssets.rebackTitle();
    SkipReadData.instance.dispose();
    SaveLoad.instance.dispose();
    GloablData.instance.dispose();
    LoadWorkFile.instance.dispose();
    ChapterInfoList.instance.dispose();
    FileMap.instance.dispose();
    RoleList.instance.dispose();
    DataStore.instance.dispose();
    BiweeklyData.instance.dispose();
    CoreObserver.instance.dispose();
    CultivateData.instance.dispose();
    upper.endingFun?.dispose();
    RedirectRequestUrl.instance.dispose();
    upper.dataProgressMgr?.dispose();
    NqCommon.dispose();
    SYSInterface.sys_dispose();
    for (const [bus, name, watcher] of this._watched) bus.removeWatch(name, watcher);
    if (CoreMgr._instance !== this) return;
    CoreMgr._instance = undefined;
    upper.coreMgr = undefined;
  }

  /** Whether a scene is open for which the story doesn't wait: the reader has opened it in the middle of a line. */
  private get _isBelowScene(): boolean {
    return SYSInterface.sys_isActive() && this.core?.current_cmd?.code !== ScriptCode.SHOW_SCENE;
  }

  /** One frame of the story while an ending is due. In fast-forward a node may begin and end within it. */
  private _stepToEnding(): void {
    const { core } = this;
    const node = core?.current_sq;
    const wasRunning = node?.finish === false;
    core?.update();
    const hasRun = this.core === core && (wasRunning || core?.current_sq !== node);
    this.autoEndings.checkJump(this.core, hasRun);
  }

  /** From the lowest layer up; where two have the same place, the later one lies above. */
  private _addLayers(): void {
    this.gameView = this._addLayer(new LSprite());
    this._addGestureWait(stageLayers.waitOperator?.());
    this.cultivateLayer = this._addLayer(new LSprite(), 1);
    if (!NqCommon.isRealView) this.loadingView = this._addLayer(stageLayers.loadingView?.(), 5);
    this.customUIView = this._addLayer(stageLayers.customUIView?.(), 2);
    this.stageFall = this._addLayer(new StageFall(), 3);
    // Above the views that come.
    this.gameView.addChild(this.stageFall.shield);
    this.stageFall.shield.zIndex = 1;
    this.stageFall.visible = false;
    this.topLayer = this._addLayer(new TopLayer(), 4);
    this._addLayer(new ClickLayer(), 5).init();
    const debug = this._addLayer(new DebugLayer(), 5);
    this.debugViewLayer = debug;
    CoreObserver.instance.watchdebugViewTouch(state => debug.changeTouchState(state));
  }

  private _addGestureWait(layer?: GestureWait): void {
    if (!layer) return;
    this._WaitOperator = this._addLayer(layer);
    layer.visible = false;
    this._watch(PublicWatch.instance.observe, 'showWaitOperator', (wait: WaitOperate) => {
      // It could lie on the hint, or on what is to be touched.
      upper.coreMgrFun?.closeAutoReadTips();
      layer.startRun();
      layer.showTips(wait.data);
      layer.setCondition(wait);
    });
  }

  private _addLayer<T extends LDisplayObject | undefined>(layer: T, zIndex = 0): T {
    if (!layer) return layer;
    this.comCanvas!.addChild(layer);
    // Only a node with a parent tells the host its place.
    if (zIndex) layer.zIndex = zIndex;
    return layer;
  }

  private _openMenuByTaps(): void {
    const top = this.topLayer!;
    top.mouseEnable = true;
    SALInterface.SAL_addClick(top.container, () => {
      SALInterface.SAL_clearTimeout(this.timeOut);
      if (--this._clickCount > 0) {
        this.timeOut = SALInterface.SAL_setTimeout(() => {
          this._clickCount = MENU_TAPS;
        }, TAP_PAUSE);
      } else {
        this._clickCount = MENU_TAPS;
        this.videoModelOpenCustomView();
      }
    });
  }

  /** What the live preview shows. */
  private _preview({ data: record }: LivePreviewNotice): void {
    if (record.name === 'realDestroy') this.clearCore();
    else if (record.name === 'realRender') this._showPreview(record);
    else if (record.name === 'changePreviewData' && record.data?.isOtherView === IN_HISTORY) {
      if (upper.loadWorkFile?.livePreview.holdsBack(record as EditorMessage)) return;
      record.data.sidArr = [record.data.sid];
      this._showPreview(record);
    }
  }

  private _showPreview(record: LivePreviewRecord): void {
    ChapterInfoList.instance.curChapterId = record.chapterId ?? '';
    void upper.loadWorkFile?.livePreview.show(record);
  }

  private _alertNextPicture(): void {
    if (this._isAlertOpen) return;
    const path = this._missingPictures.shift();
    if (!path) return;
    this._isAlertOpen = true;
    const next = () => {
      this._isAlertOpen = false;
      this._alertNextPicture();
    };
    Utils.alert('警告-找不到素材', `#c[255,0,0]${path}`, '确定', next);
  }

  private _watch(bus: DataObserver, name: string, watcher: Watcher): void {
    bus.watch(name, watcher);
    this._watched.push([bus, name, watcher]);
  }
}

/** Whether the device is better served with smaller pictures. */
function isLowPhone(): boolean {
  return (
    Boolean(Utils.getIsCompressImage()) &&
    ToolMgr.GetPlat() === ToolMgr.XIAOCHENGXU &&
    WindowStatic.SCREEN_WIDTH <= LOW_SCREEN.width &&
    WindowStatic.SCREEN_HEIGHT <= LOW_SCREEN.height &&
    isOnWorkPage()
  );
}

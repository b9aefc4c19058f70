import type { MaybeElement } from '../../../host/HostApi';
import type { SystemPackageData } from '../../engine/corePack/file/systemDocument';
import type { SceneSound } from '../../engine/root/AudioMgr';
import type {
  RequestCallback,
  SceneClosed,
  SceneFlag,
  SceneParameter,
  StoryJump,
  SystemPack,
} from '../../engine/sal/SYSInterface';
import { findLast } from '../../engine/utils/lists';
import { NormalAlert } from '../alert/NormalAlert';
import { TipAlert } from '../alert/TipAlert';
import { SystemRES } from '../assert/SystemRES';
import { SystemAudioManager } from '../audio/SystemAudioManager';
import { registerWidgets } from '../customView/registerWidgets';
import { EventConfig } from '../eventManager/EventConfig';
import { EventFactory } from '../eventManager/EventFactory';
import type { AlertClass, AlertText, DebugAlert } from '../interface/CultivateInterface';
import { Purchase } from '../purchase/Purchase';
import { SceneData } from '../SceneData';
import { SceneInterfaceFunc } from '../SceneInterfaceFunc';
import { DataManager, type StoreSave } from '../systemData/DataManager';
import { ValueNotice } from '../systemData/ValueNotice';
import { CultivatePool } from '../tool/CultivatePool';
import { AuthorLog } from '../tool/error/AuthorLog';
import { SystemErrorWatch } from '../tool/error/SystemErrorWatch';
import { SystemLog } from '../tool/SystemLog';
import { SystemTimer } from '../tool/SystemTimer';
import { SystemTweenMgr } from '../tool/SystemTweenMgr';
import { SystemViewStatic } from '../tool/SystemViewStatic';
import { Tools } from '../tool/Tools';
import { sysDictionary } from '../tool/utils/sysDictionary';
import { upper } from '../upper';
import type { BuyTipView } from './BuyTipView';
import { Layers } from './Layers';
import { type InParameter, SceneManager, type SceneSave } from './SceneManager';
import { type ClosedSave, NOTHING_SHOWN, Opener, SceneWaits } from './SceneWaits';

const SHOP = 1;

/** Scenes above each other. */
const MOST_SCENES = 30;

/** Milliseconds of a frame. Scenes never skip one, however late it comes. */
const FRAME = 1000 / 60;

/** Where the package is drawn on the canvas: below the story's own buttons, or above all for a shop. */
const BELOW = 1;
const ABOVE_ALL = 99;

/** The root of the package: its layers, the open scenes, their clock, and the values that outlive them. */
export class SysMainManager {
  private static _instance?: SysMainManager;
  /** The open scenes in the order in which they came: each gets its frame. */
  readonly updateModel: SceneManager[] = [];
  readonly tipPool: TipAlert[] = [];
  readonly sceneWaits = new SceneWaits();
  startTime = 0;
  staticDataManager = new DataManager();
  private _sceneInterfaceManager = new SceneInterfaceFunc();
  private readonly _shownAlerts = new Set<string>();
  private readonly _sceneList = new sysDictionary<SceneManager>();
  private _jumpChapterFun?: (storyId: number | string, how: StoryJump) => boolean;
  /** Made with the first scene: most works have none. */
  private _layers?: Layers;
  private _makeLayers?: () => Layers;

  static get instance(): SysMainManager {
    SysMainManager._instance ??= new SysMainManager();
    return SysMainManager._instance;
  }

  constructor() {
    registerWidgets();
    SystemTimer.instance.addTickUpdate((interval: number) => {
      SystemTweenMgr.update(interval);
      for (const scene of [...this.updateModel]) scene.update();
      ValueNotice.instance.tellAll();
    });
  }

  /** Runs again for another work, or for the same one loaded anew: what was open goes. */
  initSystem(
    data: SystemPackageData | undefined,
    canvas: MaybeElement,
    audioCallback: (sound: SceneSound) => void,
    parent: MaybeElement,
    requestCallback: RequestCallback,
    plat: number,
    interPlat: number,
  ): void {
    this.reset();
    this.leaveStage();
    AuthorLog.forget();
    this._shownAlerts.clear();
    SystemViewStatic.onResize();
    SystemAudioManager.instance.init(audioCallback);
    EventFactory.instance.init(EventConfig);
    SystemLog.instance;
    this.staticDataManager = new DataManager();
    SceneData.sceneData = data;
    SceneData.plat = plat;
    SceneData.inter_plat = interPlat;
    this._sceneInterfaceManager = new SceneInterfaceFunc();
    this._sceneInterfaceManager.initInterFunc(requestCallback);
    SystemRES.instance.init(canvas);
    SystemTimer.instance.start();
    this._makeLayers = () => new Layers(canvas, parent);
    upper.mainManager = this;
    upper.normalAlert = NormalAlert;
    if (SceneData.isPreview) SystemErrorWatch.instance.open();
    else SystemErrorWatch.instance.close();
  }

  get isActive(): boolean {
    return this._sceneList.length > 0;
  }

  hasHoverButton(): boolean {
    return this._sceneList.values.some(({ isSys }) => isSys);
  }

  /** The way to the story for whoever belongs to no scene. */
  get requests(): SceneInterfaceFunc {
    return this._sceneInterfaceManager;
  }

  get buyTipView(): BuyTipView {
    return this._needLayers().buyTips;
  }

  // Scenes

  /** Opens a scene for the story. One that fails at its very beginning counts as closed. */
  openScene(...call: Parameters<SystemPack['show_scene']>): void {
    const [, code, , , onClosed] = call;
    const others = new Set(this.updateModel);
    try {
      this.showScene(...call)?.init();
    } catch (error) {
      AuthorLog.tell(`scene ${code} can't be opened:`, error);
      for (const scene of [...this.updateModel]) if (!others.has(scene)) this.destroyScene(scene.id);
      onClosed?.(null, null, true);
    }
  }

  /** Puts a scene above the others; `init` starts it. Where there is none, or no room, its opener goes on at once. */
  showScene(
    kind: SceneFlag,
    code: string | number,
    inData: readonly SceneParameter[],
    outKeys: string[],
    onClosed?: SceneClosed | null,
    interfaceClass?: RequestCallback | null,
  ): SceneManager | undefined {
    const isSys = Number(kind);
    const entry = SceneData.getSceneDataByIndex(code, isSys);
    const isTooMany = this.updateModel.length >= MOST_SCENES;
    if (!entry?.scene_code || isTooMany) {
      if (isTooMany) AuthorLog.tell(`scenes open each other without end, scene ${code} too`);
      else AuthorLog.tell('scene 不存在 请检查', code);
      onClosed?.(...NOTHING_SHOWN);
      return undefined;
    }
    const scene = this._addScene(code, inData, outKeys, interfaceClass, isSys);
    if (isSys) {
      this._layers?.raise(ABOVE_ALL);
      scene.stage.zIndex = ABOVE_ALL;
    }
    scene.awkeData(entry, onClosed);
    scene.sceneType = isSys;
    return scene;
  }

  /** Brings a scene back above those that came back before it. `onClosed` is the story's, for the scene that it opened. */
  restoreScene(
    save: SceneSave | ClosedSave,
    onClosed?: SceneClosed | null,
    interfaceClass?: RequestCallback | null,
  ): void {
    const record: Partial<SceneSave & ClosedSave> = Tools.depCopy(save) ?? {};
    const { opener: script, closed } = record;
    const below = this.updateModel.at(-1);
    const isStorys = script === undefined ? !below : script === Opener.STORY;
    const report = isStorys ? onClosed : this.sceneWaits.expect({ script, scene: below });
    const entry = record.sceneId === undefined ? undefined : SceneData.getSceneDataByIndex(record.sceneId);
    if (!entry?.scene_code) {
      report?.(closed ?? null, null, true);
      return;
    }
    // Older saves say only that a scene stood still, or not even that.
    const stopped = findLast(this.updateModel, ({ wasStopped }) => wasStopped) ?? below;
    const { inData, outKey = [], number, scriptData } = record;
    const values = Array.isArray(inData) ? inData.filter(each => each?.paramsInItem) : [];
    const scene = this._addScene(record.sceneId!, values, outKey, interfaceClass, 0);
    scene.opener = script ?? (below ? Opener.NOBODY : Opener.STORY);
    const saveId = number ?? scriptData?.scriptStack?.saveId;
    if (saveId) scene.baseEventManagerT.$saveId = saveId;
    scene.restore(record as SceneSave, entry, report);
    scene.stops = number || !scene.isModal || isStorys ? record.stops : stopped?.number;
  }

  destroyScene(id: string): void {
    const scene = this._sceneList.getValue(id);
    if (!scene) return;
    const waiting = scene.takeUIComplete();
    const isShop = scene.sceneType === SHOP;
    scene.isDispose = true;
    this.updateModel.splice(this.updateModel.indexOf(scene), 1);
    this._sceneList.remove(id);
    scene.dispose();
    // Whoever has asked is gone.
    if (!Purchase.isUnderWay) this._layers?.closeDialogs();
    const top = this.updateModel.at(-1);
    if (!top) {
      this._layers?.showScenes(false);
      // It may have gone while it was still coming.
      this.closeLoading();
    } else if (isShop) top.redrawAllItem();
    this._layers?.raise(BELOW);
    // Whoever waited for this scene to be complete waits no longer: the scene that it replaces goes now.
    waiting?.();
  }

  /** Closes all scenes, the latest first; their openers go on without being finished. */
  closeAllScene(): void {
    for (const scene of [...this.updateModel].reverse()) {
      if (!scene.isDispose) scene.closeScene([], false, true);
    }
    this._layers?.closeDialogs();
  }

  /** Ends all scenes; nobody hears of it. */
  reset(): void {
    this.sceneWaits.clear();
    if (!this.isActive) return;
    this._clearAlert();
    this._layers?.closeDialogs();
    this.closeLoading();
    CultivatePool.instance.reset();
    for (const { id } of [...this.updateModel]) this.destroyScene(id);
  }

  /** Takes along all that lies on the stage, which may end then. The next scene makes it anew. */
  leaveStage(): void {
    this._layers?.dispose();
    this._layers = undefined;
  }

  update(): void {
    this.startTime += FRAME;
    this.sceneWaits.settle();
    SystemTimer.instance.update(this.startTime);
    this._layers?.sceneStage.update();
    SystemTimer.instance.exeCallLater();
    this._holdTaps(Purchase.isUnderWay);
    for (const scene of this.updateModel) scene.endFrame();
  }

  // Saving

  /** The scenes that the story opened; shops aren't saved. */
  save(): (SceneSave | ClosedSave)[] | undefined {
    ValueNotice.instance.tellAll();
    const scenes = this.updateModel.filter(({ isSys }) => !isSys);
    const saves = scenes.map(scene => scene.getSaveData()).filter(save => save !== undefined);
    if (saves.length === 0) return undefined;
    return JSON.parse(JSON.stringify([...saves, ...this.sceneWaits.getSaveData()]));
  }

  getStaticData(): StoreSave {
    return this.staticDataManager.getSaveData();
  }

  saveStaticData(data: StoreSave): void {
    this.staticDataManager.restoreData(data);
    ValueNotice.instance.sharedChanged('this.static_');
  }

  // The story

  /** Every write of a story value comes by here while a scene is open. */
  dipatchChangeRootData(key: string, value: unknown): void {
    ValueNotice.instance.sharedChanged(key);
    for (const scene of [...this.updateModel]) scene.storyValueChanged(key, value);
  }

  setJumpChapterFun(jump: (storyId: number | string, how: StoryJump) => boolean): void {
    this._jumpChapterFun = jump;
  }

  JumpStory(storyId: number | string, how: StoryJump): boolean {
    return this._jumpChapterFun?.(storyId, how) ?? false;
  }

  // Alerts

  showAlert({ nameType, name, key, value }: DebugAlert, callback?: () => void): void {
    let alert = this.tipPool.pop();
    if (!alert) {
      alert = new TipAlert();
      this._needLayers().alerts.addChild(alert);
      alert.init({ title: '' });
    }
    alert.showAlert({ nameType, name, key, value }, callback, this.tipPool);
  }

  /** Unless somebody waits for its close, each is shown once: scripts may run into the same fault in every frame. */
  errAlert(Alert: AlertClass, data: AlertText, callback?: () => void): void {
    const text = `${data.title} ${data.tipText}`;
    if (!callback && this._shownAlerts.has(text)) return;
    this._shownAlerts.add(text);
    const alert = new Alert();
    this._needLayers().stage.addChild(alert);
    alert.init(data, callback);
  }

  showLoading(): void {
    this._layers?.loading.showLoading();
  }

  closeLoading(): void {
    this._layers?.loading.closeLoading();
  }

  onResize(): void {
    SystemViewStatic.onResize();
  }

  setUsePixScale(scale: number): void {
    SystemViewStatic.USE_PIX_SCALE = scale;
  }

  dispose(): void {
    this.reset();
    SystemTimer.instance.stop();
    SystemTimer.instance.clearAll();
    SystemTweenMgr.removeAllTweens();
    EventFactory.instance.dispose();
    this.leaveStage();
    this._makeLayers = undefined;
    this._sceneInterfaceManager.dispose();
    SystemErrorWatch.instance.dispose();
    upper.mainManager = undefined;
    upper.normalAlert = undefined;
    SysMainManager._instance = undefined;
  }

  private _needLayers(): Layers {
    if (!this._makeLayers) throw new Error('scenes can be shown only after `initSystem`');
    this._layers ??= this._makeLayers();
    return this._layers;
  }

  private _addScene(
    code: string | number,
    inData: readonly InParameter[],
    outKeys: string[],
    interfaceClass: RequestCallback | null | undefined,
    kind: number,
  ): SceneManager {
    const id = `${code}_${Tools.passwords()}`;
    const layers = this._needLayers();
    this.showLoading();
    layers.showScenes(true);
    let adapter = this._sceneInterfaceManager;
    if (interfaceClass) {
      adapter = new SceneInterfaceFunc();
      adapter.initInterFunc(interfaceClass);
    }
    const scene = new SceneManager(this, id, inData, outKeys, adapter, kind);
    layers.sceneStage.addChild(scene.stage);
    this._sceneList.insert(id, scene);
    this.updateModel.push(scene);
    return scene;
  }

  /** Nobody buys twice with two taps: none reaches a scene, and those that wait for their turn are dropped. */
  private _holdTaps(isHeld: boolean): void {
    if (isHeld) for (const scene of this.updateModel) scene.dropTaps();
    this._layers?.coverScenes(isHeld);
  }

  private _clearAlert(): void {
    const alerts = this._layers?.alerts;
    for (const alert of [...(alerts?.childList ?? [])]) alert.dispose();
    this.tipPool.length = 0;
  }
}

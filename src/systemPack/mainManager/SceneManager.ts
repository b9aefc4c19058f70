import type { EventGroup, SceneEntry, ScriptRecord } from '../../engine/corePack/file/systemDocument';
import type { SceneClosed, SceneFlag, SceneParameter, StoryJump } from '../../engine/sal/SYSInterface';
import { findLast } from '../../engine/utils/lists';
import { SystemRES } from '../assert/SystemRES';
import { SystemSceneView } from '../customView/SystemSceneView';
import { BaseEventManagerT, type InterpreterSave } from '../eventManager/BaseEventManagerT';
import { EventLib, eventsOf } from '../eventManager/EventLib';
import {
  type AlertClass,
  type AlertText,
  type DebugAlert,
  type OpenedScene,
  type SceneStatus,
  SceneStatusEnum,
} from '../interface/CultivateInterface';
import { Container } from '../middleWidget/Container';
import type { SceneInterfaceFunc } from '../SceneInterfaceFunc';
import { RestoreTemplate } from '../saveload/save/RestoreTemplate';
import { SceneTreeSaver, type WidgetSave } from '../saveload/save/SceneTreeSaver';
import type { StoreSave } from '../systemData/DataManager';
import { DataModule } from '../systemData/DataModule';
import { CultivatePool } from '../tool/CultivatePool';
import { AuthorLog } from '../tool/error/AuthorLog';
import { SystemViewStatic } from '../tool/SystemViewStatic';
import { type LayoutNode, Tools } from '../tool/Tools';
import { letterbox } from './letterbox';
import { NOTHING_SHOWN, Opener } from './SceneWaits';
import type { SysMainManager } from './SysMainManager';
import { WayOut } from './WayOut';

/** A value that a scene was opened with, and the scene's own variable that holds it. */
export interface InParameter extends SceneParameter {
  tempKey?: string;
}

/** An open scene as the story's saves keep it. */
export interface SceneSave {
  sceneId: string;
  status: SceneStatus;
  children: WidgetSave[];
  dataStore: StoreSave;
  outKey: string[];
  inData: InParameter[];
  version: number;
  /** Who goes on when the scene closes. Older saves don't say: it's the scene below, or the story. */
  opener?: number;
  /** By which the scenes above know it. */
  number?: number;
  /** The scene that stands still as long as this one is open. */
  stops?: number;
  /** Older saves only: a scene above lets it stand still. */
  isStopped?: boolean;
  /** Event lists of taps that haven't begun yet. */
  taps?: string[];
  scriptData?: { scriptStack?: InterpreterSave; clickStack?: InterpreterSave };
}

/**
 * An open scene: its variables, its widgets, and two interpreters, one for the scripts of its life and one for taps.
 * It goes from AWAKE, before there is a layout, through INIT to UPDATE, and hands its out values to whoever opened it.
 */
export class SceneManager implements OpenedScene {
  /** How the scene was opened, once it is: 0 by the story, 1 as a shop, 2 by the floating button. */
  sceneType = 0;
  isDispose = false;
  /** The number of the scene that stands still as long as this one is open. */
  stops?: number;
  /** In a save of an older player, which doesn't say by whom. */
  wasStopped = false;
  opener: number = Opener.STORY;
  status: SceneStatus = SceneStatusEnum.AWAKE;
  readonly view: SystemSceneView;
  readonly stage = new Container();
  readonly _dataManager: DataModule;
  readonly baseEventManagerT = new BaseEventManagerT();
  private readonly _scene = new Container();
  private readonly _bands: Container[];
  /** Lies over the scene, and takes its taps, while the scene stands still. */
  private readonly _cover = new Container();
  private readonly _event_lib = new EventLib();
  private _clickBaseEventManagerT: BaseEventManagerT | null = null;
  private _clickStackEvents: string[] = [];
  private _inData: InParameter[];
  /** What the scene comes back from, until all of it is there again. */
  private _restored?: SceneSave;
  private _closeKey: string[] = [];
  private _closeCallBack: SceneClosed | null = null;
  private _uiCompleteCallback: (() => void) | null = null;
  private _awkeData!: SceneEntry;
  private _isClosed = false;
  private readonly _wayOut: WayOut;

  constructor(
    readonly mainManger: SysMainManager,
    readonly id: string,
    inData: readonly InParameter[],
    private readonly _outKey: string[],
    readonly sceneInterfaceFunc: SceneInterfaceFunc,
    readonly isSys: SceneFlag,
  ) {
    this._inData = inData.map(copyOf);
    this._dataManager = CultivatePool.instance.get(DataModule, this);
    this._dataManager.isCallerType = 1;
    this.baseEventManagerT.init(this);
    this.view = new SystemSceneView(this);
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE } = SystemViewStatic;
    this.stage.width = SCREEN_WIDTH / BASE_RATIO_SCALE;
    this.stage.height = SCREEN_HEIGHT / BASE_RATIO_SCALE;
    this._bands = this._fillRect();
    this._scene.addChild(this.view);
    this.stage.addChild(this._scene);
    this._wayOut = new WayOut(this);
    this.stage.addChild(this._cover);
    this._cover.setWH(this.stage.width, this.stage.height);
    this._cover.mouseThrough = false;
    this._cover.visible = false;
  }

  /** The code by which the work knows the scene. */
  get code(): string {
    return this.id.slice(0, this.id.lastIndexOf('_'));
  }

  get title(): string {
    return `scene ${this.code}`;
  }

  /** In the author's log, of the layout. */
  get place(): string {
    return this.title;
  }

  /** The scene that its scripts open, close and leave. */
  get sceneManager(): this {
    return this;
  }

  get number(): number {
    return this.baseEventManagerT.$saveId;
  }

  /** While true, its scripts stand still and it takes no taps. */
  get isStopAllEvent(): boolean {
    const isAbove = ({ stops, _isClosed }: SceneManager) => stops === this.number && !_isClosed;
    return this._isClosed || this.mainManger.updateModel.some(isAbove);
  }

  get isRebuilding(): boolean {
    return this._restored !== undefined;
  }

  /** Whether the scene that opened it stands still meanwhile. */
  get isModal(): boolean {
    return this._awkeData.scene_code.property?.model === 1;
  }

  get closeCallBack(): SceneClosed | null {
    return this._closeCallBack;
  }

  // Opening

  /** Prepares the scene; `init` starts it. */
  awkeData(data: SceneEntry, callback?: SceneClosed | null): void {
    if (callback) this._closeCallBack = callback;
    this._take(data);
    this.initData(data);
    this.view.completeCallback = () => this._onLayoutComplete();
    this.status = SceneStatusEnum.AWAKE;
  }

  init(): void {
    this.baseEventManagerT.onInitData(this._awkeData.scene_code.scripts?.scripts_before_ui, 0, 'awake');
  }

  /** Puts what the scene was opened with into its variables. */
  initData({ scene_code: { params, variables_area } }: SceneEntry): void {
    const inKeys = params?.in_key ?? [];
    const definitions = params?.in ?? [];
    this._inData.forEach((record, at) => {
      if (definitions[at]) record.tempKey = inKeys[at];
      if (!definitions[at] || !isShared(record.key)) record.paramsInItem.syncUpdate = 0;
    });
    const given = this._inData.map(({ value }) => value);
    const values = this._dataManager.cheakDefaultIndata(given, definitions);
    this._dataManager.registRootData(values, inKeys, variables_area);
  }

  initUI({ scene_code: { ui } }: SceneEntry): void {
    this._scene.w = SystemViewStatic.BASE_UI_WIDTH;
    this._scene.h = SystemViewStatic.BASE_UI_HEIGHT;
    this._scene.scale = 1;
    this._scene.horizontal = 0;
    if (ui?.theme?.backgroundColor) this.setFillColor(ui.theme.backgroundColor);
    AuthorLog.within(this, () => {
      const layout = this._readLayout(ui?.content);
      if (layout) this.view.skin = layout;
      else this._giveUp();
    });
  }

  onUIComplete(callback: () => void): this {
    this._uiCompleteCallback = callback;
    return this;
  }

  /** What waits for this scene's layout; it waits no longer. */
  takeUIComplete(): (() => void) | null {
    const callback = this._uiCompleteCallback;
    this._uiCompleteCallback = null;
    return callback;
  }

  // Each frame

  update(): void {
    if (this.isStopAllEvent || this.isDispose || this.isRebuilding) return;
    this.baseEventManagerT.onUpdate();
    if (!this.isDispose) this._runTaps();
  }

  /** Scenes may have come and gone above. */
  endFrame(): void {
    const isStopped = this.isStopAllEvent;
    if (this._cover.visible !== isStopped) this._cover.visible = isStopped;
    this._wayOut.endFrame();
  }

  // Taps and calls of showcases: one list after another

  addClickStackEvents(eventType: string): void {
    if (this.getEvent(eventType) && !this.isStopAllEvent) this._clickStackEvents.push(eventType);
  }

  /** What has begun goes on. */
  dropTaps(): void {
    this._clickStackEvents = [];
  }

  private _beginNextTap(): void {
    this._clickBaseEventManagerT?.dispose();
    this._clickBaseEventManagerT = null;
    const name = this._clickStackEvents.shift();
    if (name === undefined) return;
    const manager = this._makeTapInterpreter();
    manager.eventName = name;
    manager.onInitData(eventsOf(this.getEvent(name), name), 0, 'click');
  }

  /** Whether it's there, and its own scripts have run. */
  get isAtRest(): boolean {
    return this.status === SceneStatusEnum.UPDATE && this.baseEventManagerT.finish;
  }

  /** Whether it still does what taps have asked for. */
  get isAnswering(): boolean {
    return this._clickStackEvents.length > 0 || this._clickBaseEventManagerT?.finish === false;
  }

  /** Whether nothing follows what a script is doing, its own or one of a showcase in it. */
  endsWith(script: BaseEventManagerT): boolean {
    const { scripts } = this._awkeData.scene_code;
    const goesOn = script === this.baseEventManagerT && scripts?.scripts_update?.length;
    return !goesOn && !script.isWaitedFor && script.isAtItsEnd;
  }

  private _runTaps(): void {
    if (this._clickBaseEventManagerT?.finish ?? true) this._beginNextTap();
    this._clickBaseEventManagerT?.onUpdate();
  }

  private _makeTapInterpreter(): BaseEventManagerT {
    const manager = new BaseEventManagerT();
    manager.type = 'click';
    manager.init(this);
    this._clickBaseEventManagerT = manager;
    return manager;
  }

  /** Runs an event list for a showcase, which waits for its end. */
  runPublicEvents(gameManager: BaseEventManagerT, eventName: string, indexEvent?: ScriptRecord): void {
    const scripts = eventsOf(this.getEvent(eventName));
    const events = indexEvent ? [indexEvent, ...scripts] : scripts;
    let manager = this._clickBaseEventManagerT;
    if (!manager) {
      manager = this._makeTapInterpreter();
      // Until a call runs on it, it must not keep the queue of taps waiting.
      manager.finish = true;
    }
    manager.callPublickFunc(gameManager, events, eventName);
    manager.onUpdate();
  }

  // Story values that the scene shares

  storyValueChanged(key: string, value: unknown): void {
    for (const record of this._inData) {
      if (record.key !== key || !record.paramsInItem.syncUpdate || !record.tempKey) continue;
      this._dataManager.setValue(record.tempKey, value, false);
    }
  }

  syncUpdateRootData(key: string, value: unknown): void {
    for (const record of this._inData) {
      if (record.tempKey === key && record.paramsInItem.syncUpdate)
        this._dataManager.setValue(record.key, value);
    }
  }

  /** The story's own key for a variable that the scene shares with it. */
  cheackRootKey(key: string): string {
    const shared = findLast(
      this._inData,
      ({ tempKey, paramsInItem }) => tempKey === key && paramsInItem.syncUpdate,
    );
    return shared?.key ?? key;
  }

  // Closing

  /** Tells whoever opened the scene, once, what it hands back. */
  closeScene(outKey?: string[] | null, isFinish = false, isDestory = true): void {
    if (this._isClosed || this.isDispose) {
      if (isDestory) this.destroyScene();
      return;
    }
    this._isClosed = true;
    const values = this._dataManager.getOutData(outKey?.length ? outKey : this._closeKey);
    const callback = this._closeCallBack;
    if (isDestory) this.destroyScene();
    if (this.isSys) this.sceneInterfaceFunc.notice('close_scene');
    callback?.(values, this._outKey, isFinish);
  }

  // Saving

  /** Absent once the scene has closed: then it only waits for its successor. */
  getSaveData(): SceneSave | undefined {
    if (this._isClosed) return undefined;
    if (this._restored) return { ...this._restored, dataStore: this._dataManager.getSaveData() };
    const scriptData = {};
    Tools.saveDataToObj(scriptData, 'scriptStack', this.baseEventManagerT.save());
    Tools.saveDataToObj(scriptData, 'clickStack', this._clickBaseEventManagerT?.save());
    const record: SceneSave = {
      sceneId: this.code,
      status: this.status,
      children: SceneTreeSaver.instance.save(this.view),
      dataStore: this._dataManager.getSaveData(),
      outKey: this._outKey,
      inData: this._inData,
      version: 1,
      opener: this.opener,
      number: this.number,
    };
    Tools.saveDataToObj(record, 'stops', this.stops);
    Tools.saveDataToObj(record, 'taps', this._clickStackEvents);
    Tools.saveDataToObj(record, 'scriptData', scriptData);
    return record;
  }

  /** A scene whose record is damaged counts as closed. */
  restore(restoreData: SceneSave, data: SceneEntry, closeCallback?: SceneClosed | null): void {
    if (closeCallback) this._closeCallBack = closeCallback;
    this._take(data);
    this._attempt(() => this._restore(restoreData, data));
  }

  private _attempt(act: () => void): void {
    try {
      act();
    } catch (error) {
      console.error(`${this.title} can't come back from its save: ${error}`);
      this._giveUp();
    }
  }

  private _restore(restoreData: SceneSave, data: SceneEntry): void {
    this.wasStopped = restoreData.isStopped ?? false;
    this._clickStackEvents = (restoreData.taps ?? []).filter(name => this.getEvent(name));
    const template = new RestoreTemplate();
    template.scriptEventMgr = this.baseEventManagerT;
    if (restoreData.scriptData?.clickStack) template.clickEventMgr = this._makeTapInterpreter();
    template.target = this.view;
    template.restoreData = restoreData;
    template.scripts = data.scene_code.scripts ?? {};
    template.status = restoreData.status;
    template.mgr = this;
    this._dataManager.restoreData(restoreData.dataStore, data.scene_code.variables_area);
    const execute = () => {
      this.view.completeCallback = () => this._onLayoutComplete();
      template.execute();
      BaseEventManagerT.restoreAllEventManagerParentMgr();
    };
    if (restoreData.status === SceneStatusEnum.AWAKE) {
      execute();
      return;
    }
    this._restored = restoreData;
    this.view.completeCallback = () => {
      this._attempt(execute);
      if (this.isDispose) return;
      this._restored = undefined;
      // It hadn't been complete yet.
      if (this.view.isBuilding) this.view.visible = false;
      else this.closeLoading();
    };
    this.initUI(data);
  }

  restoreShowSceneCallback(callback: SceneClosed, script: number): void {
    this.mainManger.sceneWaits.wait({ script, scene: this, callback });
  }

  dispose(): void {
    this.isDispose = true;
    this.stage.dispose();
    this._dataManager.dispose();
    this.baseEventManagerT.dispose();
    this._clickBaseEventManagerT?.dispose();
    this._clickBaseEventManagerT = null;
    this._clickStackEvents = [];
    this._closeCallBack = null;
  }

  // What events ask for

  getEvent(name: string): EventGroup | undefined {
    return this._event_lib.getValue(name);
  }

  getEventsById(id: string | number): EventGroup | undefined {
    return this._event_lib.getEventsById(id);
  }

  /** Colours the screen beside the scene. */
  setFillColor(color: string): void {
    for (const band of this._bands) band.backgroundColor = color;
  }

  redrawAllItem(): void {
    this.view.childItems.forEach((_id, item) => void item.reDraw());
  }

  showScene(
    isSys: SceneFlag,
    index: string | number,
    inData: SceneParameter[],
    outKeys: string[],
    onClosed?: SceneClosed | null,
  ): OpenedScene | undefined {
    const scene = this.mainManger.showScene(isSys, index, inData, outKeys, onClosed);
    if (scene?.isModal) scene.stops = this.number;
    return scene;
  }

  closeAllScene(): void {
    this.mainManger.closeAllScene();
  }

  destroyScene(): void {
    this.mainManger.destroyScene(this.id);
  }

  JumpStory(storyId: number | string, how: StoryJump): boolean {
    return this.mainManger.JumpStory(storyId, how);
  }

  closeLoading(): void {
    this.mainManger.closeLoading();
  }

  alert(data: DebugAlert, callback?: () => void): void {
    this.mainManger.showAlert(data, callback);
  }

  showErrAlert(Alert: AlertClass, data: AlertText, callback?: () => void): void {
    this.mainManger.errAlert(Alert, data, callback);
  }

  /** What the scene's entry tells, for a new scene and for one from a save. */
  private _take(data: SceneEntry): void {
    this._awkeData = data;
    this._closeKey = data.scene_code.params?.out_key ?? [];
    this._event_lib.init(data.scene_code.event_lib ?? []);
    this.baseEventManagerT.onFinishCallBack(life => this._onLifeFinished(life));
  }

  private _onLifeFinished(life: string): void {
    if (this.isDispose) return;
    if (life === 'awake') {
      this.status = SceneStatusEnum.INIT;
      this.initUI(this._awkeData);
    } else if (life === 'init') {
      this.closeLoading();
      SystemRES.instance.loadRES(this._dataManager.getPreLoadData());
      this.status = SceneStatusEnum.UPDATE;
      this.baseEventManagerT.onInitData(this._awkeData.scene_code.scripts?.scripts_update, 0, 'update');
    } else if (this._wayOut.isNeeded && this.view.childList.length === 0) this._wayOut.take();
  }

  private _onLayoutComplete(): void {
    this.closeLoading();
    this.takeUIComplete()?.();
    if (this.isDispose) return;
    this.baseEventManagerT.onInitData(this._awkeData.scene_code.scripts?.scripts_init, 0, 'init');
  }

  private _readLayout(content?: string): LayoutNode | undefined {
    if (!content) return { name: '', attribute: {} };
    try {
      const layout = Tools.xmlBase64ToJSON(content);
      // A scene is as large as the screen, whatever its author's canvas was.
      const { w, h, ...attribute } = layout.attribute;
      return w && h ? { ...layout, attribute } : layout;
    } catch (error) {
      AuthorLog.tell("cultivate.bin: the layout can't be read:", error);
      return undefined;
    }
  }

  private _giveUp(): void {
    this.closeLoading();
    const callback = this._closeCallBack;
    this._isClosed = true;
    this.destroyScene();
    callback?.(...NOTHING_SHOWN);
  }

  private _fillRect(): Container[] {
    const { isTall, bands } = letterbox(this.stage.width, this.stage.height);
    if (isTall) this._scene.vertical = 0;
    return bands.map(({ x, y, width, height }) => {
      const band = new Container();
      this.stage.addChild(band);
      return Object.assign(band, { x, y, width, height, visible: width > 0 });
    });
  }
}

/** What a scene changes of a record is its own; the record belongs to the script that opened it. */
function copyOf(record: InParameter): InParameter {
  return { ...record, paramsInItem: { ...record.paramsInItem } };
}

/** Whether a value lies outside the scenes, so that it can be kept in step. */
function isShared(key: unknown): boolean {
  return typeof key === 'string' && (/^(sys_)?root[.-]/.test(key) || key.includes('static_'));
}

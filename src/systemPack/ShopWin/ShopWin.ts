import type {
  EventGroup,
  LifeScripts,
  ShowcaseEntry,
  VariableNames,
} from '../../engine/corePack/file/systemDocument';
import { SystemSceneView } from '../customView/SystemSceneView';
import { BaseEventManagerT, type InterpreterSave } from '../eventManager/BaseEventManagerT';
import { PublicEventManager } from '../eventManager/PublicEventManager';
import {
  ComponentTypeEnum,
  type DataListener,
  type SceneStatus,
  SceneStatusEnum,
  type ScriptOwner,
} from '../interface/CultivateInterface';
import { ImgView } from '../middleWidget/picture/ImgView';
import type { UIBaseView } from '../middleWidget/UIBaseView';
import { SceneData } from '../SceneData';
import type { SceneInterfaceFunc } from '../SceneInterfaceFunc';
import { RestoreTemplate } from '../saveload/save/RestoreTemplate';
import { SceneTreeSaver, type WidgetSave } from '../saveload/save/SceneTreeSaver';
import type { StoreSave } from '../systemData/DataManager';
import { DataModule } from '../systemData/DataModule';
import { CultivatePool } from '../tool/CultivatePool';
import { AuthorLog } from '../tool/error/AuthorLog';
import { type LayoutNode, Tools } from '../tool/Tools';

/** A showcase as its scene's save keeps it. */
export interface ShowcaseSave {
  id: number;
  type: number;
  status: SceneStatus;
  children: WidgetSave[];
  attributes: object;
  dataStore: StoreSave;
  /** What it was last given, as JSON; older saves don't tell. */
  inputs?: string;
  scriptData?: { scriptStack?: InterpreterSave; publicStack?: InterpreterSave };
}

/** An attribute that holds JSON; texts of two characters are what editors write for nothing. */
function jsonList<T>(text: string | undefined): T[] {
  const list = text && text.length > 2 ? Tools.readJson<T[]>(text, []) : [];
  return Array.isArray(list) ? list : [];
}

function ownMember(table: Record<string, string>, id: unknown): string | undefined {
  return Object.hasOwn(table, String(id)) ? table[String(id)] : undefined;
}

/** Showcases within each other. */
const DEEPEST = 12;

/** Pictures take touches for the looks that they may have, other elements because their author says so. */
function stopsTaps(dom: UIBaseView): boolean {
  return dom instanceof ImgView || Boolean(Number(dom.getDataSource()?.interceptEvent));
}

/** After a load a showcase waits so many frames for its record, which a list hands on only as it draws its rows. */
const FRAMES_FOR_RECORD = 2;

/**
 * A piece of a scene with variables and scripts of its own, placed as often as the author likes. For all that it
 * doesn't do itself it turns to the scene that it stands in.
 */
export class ShopWin extends SystemSceneView implements ScriptOwner {
  /** Its place in a list; 0 when it was placed by itself. */
  _shopwinIndex = 0;
  status: SceneStatus = SceneStatusEnum.AWAKE;
  /** Whether the first init scripts are over. */
  isInit = false;
  readonly _dataManager: DataModule;
  baseEventManagerT!: BaseEventManagerT;
  readonly publicEventManager = new PublicEventManager();

  protected _layout?: LayoutNode;
  protected _typeId = '';
  protected _scripts: LifeScripts = {};
  protected _names?: VariableNames;
  protected _inKeys: string[] = [];
  /** For an element's id the scene's event list that a tap on it runs. */
  protected _bindEvents: Record<string, string> = {};
  /** For an interface's id the scene's event list behind it. */
  protected _interfaceEvents: Record<string, string> = {};
  /** Variables of the scene, or values that the author wrote down. */
  private _inputs: unknown[] = [];
  private _isLiteral: unknown[] = [];
  /** Variables of the scene that learn which element was tapped. */
  private _dataIndex: string[] = [];
  private _lastInputs?: string;
  private _record?: ShowcaseSave;
  /** Counts frames after a load; absent while none is awaited. */
  private _framesWaited?: number;

  constructor() {
    super();
    this.$type = ComponentTypeEnum.SHOPWIN;
    this._dataManager = CultivatePool.instance.get(DataModule, this);
    this.publicEventManager.type = 'public';
    this.publicEventManager.init(this);
    this.makeInterpreter();
  }

  protected makeInterpreter(): void {
    const manager = new BaseEventManagerT();
    manager.type = 'shopwin';
    manager.init(this);
    manager.onFinishCallBack(life => this.onLifeFinished(life));
    this.baseEventManagerT = manager;
  }

  /** It has a scene only once it's placed. */
  protected override onCreate(): void {}

  /** Takes the manager of the scene that it came to. */
  override addToStage(): void {
    const scene = this.scene as SystemSceneView | undefined;
    if (!scene) return;
    this.sceneManager = scene.sceneManager;
    this._dataManager.bineManger = this.sceneManager._dataManager;
  }

  // Its life

  init(layout: LayoutNode): void {
    this._layout = layout;
    this.$initAttribute(layout.attribute);
    this.begin();
  }

  override beforeInitAttribute(attribute: LayoutNode['attribute']): void {
    this._typeId = attribute.typeId;
    this._bindEvents = Tools.readJson(attribute.bindEvents, {});
    this._interfaceEvents = Tools.readJson(attribute.interfaceEvents, {});
    this._inputs = jsonList(attribute.data);
    this._dataIndex = jsonList(attribute.dataIndex);
    this._isLiteral = jsonList(attribute.paramsInCustom);
    const entry = SceneData.getItemLayoutByAlias(attribute.typeId, this.isSys);
    if (entry) this.takeEntry(entry);
    this.refreshDataManager();
  }

  protected takeEntry({
    event_lib,
    variables_area,
    scripts,
    params_1,
  }: Omit<ShowcaseEntry, 'alias' | 'content'>): void {
    this.publicEventManager.setEventLib(event_lib);
    this._names = variables_area;
    this._scripts = scripts ?? {};
    this._inKeys = params_1?.in_key ?? [];
  }

  /** Runs the scripts before the layout; in a scene that comes back from a save the layout comes at once. */
  protected begin(): void {
    this.status = SceneStatusEnum.AWAKE;
    if (this._isEndless()) {
      AuthorLog.tell(`showcase "${this._typeId}" stands within itself without end`);
      this._layout = { ...this._layout!, children: [] };
    }
    if (this.isRebuilding) {
      this._framesWaited = 0;
      this.buildChildren(this._layout!);
      return;
    }
    if (this.isBuilt) this.disposeChild();
    this.baseEventManagerT.onInitData(this._scripts.scripts_before_ui, 0, 'awake');
  }

  /** Whether a showcase around it is the same and shows the same, or there are more than anybody would want. */
  private _isEndless(): boolean {
    let depth = 0;
    for (let around = this.parent; around; around = around.parent) {
      if (!(around instanceof ShopWin)) continue;
      if (++depth > DEEPEST) return true;
      if (around._typeId === this._typeId && around.shown === this.shown) return true;
    }
    return false;
  }

  protected onLifeFinished(life: string): void {
    if (this.isDispose) return;
    if (life === 'awake') {
      this.status = SceneStatusEnum.INIT;
      this.buildChildren(this._layout!);
    } else if (life === 'init') {
      this._markInit();
      this.status = SceneStatusEnum.UPDATE;
      this.baseEventManagerT.onInitData(this._scripts.scripts_update, 0, 'update');
    }
  }

  override childrenCreated(): void {
    if (this.isRebuilding) this._markInit();
    else this._runInitScripts();
    if (!this.isDispose) super.childrenCreated();
  }

  /** Its author may say himself whether it shows. */
  protected override showBuilt(): void {
    if (this._layout?.attribute.visible === undefined) this.visible = true;
  }

  /** Elements run the scene's event lists that the placement binds to them. */
  override onAddParted(dom: UIBaseView): void {
    const events = ownMember(this._bindEvents, dom.id);
    if (events) dom.clickEvents = events;
    if (!stopsTaps(dom)) return;
    dom.click(() => {
      if (!dom.clickEvents && !dom.mouseThrough) this.takeIdleTap();
    });
  }

  /** A tap that an element stops, but does nothing with, is one on the row around it. */
  takeIdleTap(): void {
    if (this.scene instanceof ShopWin) this.scene.takeIdleTap();
  }

  /** Runs the update scripts once more, then no more. */
  updateOnce(): void {
    if (this.isInit) this.baseEventManagerT.onInitData(this._scripts.scripts_update, 0, 'update_once');
  }

  /** Whether its scripts have nothing to do until somebody asks for something. */
  protected get isIdle(): boolean {
    const isBegun = this.isInit && this._framesWaited === undefined;
    return isBegun && this.baseEventManagerT.isIdle && this.publicEventManager.isIdle;
  }

  override update(): void {
    if (this._framesWaited !== undefined) this._awaitRecord();
    this.baseEventManagerT.onUpdate();
    this.publicEventManager.onUpdate();
    if (!this.isDispose) super.update();
  }

  /** Whether its layout isn't complete yet. */
  get isPreparing(): boolean {
    return this.status === SceneStatusEnum.AWAKE || this.isBuilding;
  }

  /** Whether its pictures are on their way, or a script of its own is under way. */
  get isWorking(): boolean {
    return this.isBuilding || !this.baseEventManagerT.isIdle || this.publicEventManager.eventScence !== null;
  }

  // Its inputs

  /** What it shows, as JSON; absent without any input. */
  protected get shown(): string | undefined {
    return this._lastInputs;
  }

  /** Reads the inputs anew; whether they have changed. */
  refreshDataManager(): boolean {
    if (this._inputs.length === 0) {
      this._dataManager.registRootData([], [], this._names);
      return false;
    }
    const host = this.sceneManager._dataManager;
    const values = this._inputs.map((input, at) =>
      this._isLiteral[at] ? input : host.getValue(String(input)),
    );
    const text = JSON.stringify(values);
    if (text === this._lastInputs) return false;
    this._lastInputs = text;
    this._dataManager.registRootData(values, this._inKeys, this._names);
    return true;
  }

  override reDraw(): void {
    if (this.refreshDataManager()) this.followInputs();
  }

  protected followInputs(): void {
    this.publicEventManager.callRedrawFunc(this._scripts.scripts_follow_parameters);
  }

  // Taps

  override notice(eventName?: string): void {
    this.dispatchWith('selectitem', this.tapIndex);
    if (!eventName || this.isDispose) return;
    this.changBineOutData();
    this.sceneManager.addClickStackEvents(eventName);
  }

  /** What a tap tells the list around it. */
  protected get tapIndex(): number | undefined {
    return undefined;
  }

  /** Tells the scene which elements of its lists stand behind the inputs, counted from 1. */
  protected changBineOutData(): void {
    const indexes = Tools.getIndexByKey(this._inputs);
    this._dataIndex.forEach((key, at) => {
      if (key && indexes[at] !== undefined) this._dataManager.bineManger.setValue(key, indexes[at] + 1);
    });
  }

  // What its scripts ask for

  get title(): string {
    return `showcase "${this._typeId}" in ${this.sceneManager.title}`;
  }

  get view(): this {
    return this;
  }

  getEvent(name: string): EventGroup | undefined {
    return this.publicEventManager.getEventByName(name);
  }

  getEventsById(id: string | number): EventGroup | undefined {
    return this.publicEventManager.getEventById(id);
  }

  getInterfaceEventNameById(id: string | number): string | null {
    return ownMember(this._interfaceEvents, id) ?? null;
  }

  callPublicEventLib(caller: BaseEventManagerT, id: string | number): void {
    this.publicEventManager.callPublicEventListById(caller, id);
  }

  get sceneInterfaceFunc(): SceneInterfaceFunc {
    return this.sceneManager.sceneInterfaceFunc;
  }

  // Its elements follow its own variables, but lists in it show those of the scene

  protected override get ownData(): DataModule {
    return this._dataManager;
  }

  override registBindObj(key: string, listener: DataListener): void {
    this.sceneManager.view.registBindObj(key, listener);
  }

  override removeBindObj(key: string, listener: DataListener): void {
    this.sceneManager.view.removeBindObj(key, listener);
  }

  override getValueFromDataManager(key: string, listener?: DataListener): unknown {
    return this.sceneManager.view.getValueFromDataManager(key, listener);
  }

  override setValueToDataManager(key: string, value: unknown, listener?: DataListener): void {
    this.sceneManager.view.setValueToDataManager(key, value, listener);
  }

  // Saving

  getSaveData(): ShowcaseSave {
    const scriptData = {};
    Tools.saveDataToObj(scriptData, 'scriptStack', this.baseEventManagerT.save());
    Tools.saveDataToObj(scriptData, 'publicStack', this.publicEventManager.save());
    const record: ShowcaseSave = {
      id: this.id as number,
      type: ComponentTypeEnum.SHOPWIN,
      status: this.status,
      children: SceneTreeSaver.instance.save(this),
      attributes: this.$dataComponent?.getChangeData() ?? {},
      dataStore: this._dataManager.getSaveData(),
    };
    Tools.saveDataToObj(record, 'inputs', this._lastInputs);
    Tools.saveDataToObj(record, 'scriptData', scriptData);
    return record;
  }

  /** Goes on as it was saved, as soon as its layout stands. */
  override restore(record: ShowcaseSave): void {
    this._framesWaited = undefined;
    this._record = record;
    if (this.isInit) this._restoreFunc();
  }

  override dispose(): void {
    if (this.isDispose) return;
    super.dispose();
    this.baseEventManagerT.dispose();
    this.publicEventManager.dispose();
    this._dataManager.dispose();
  }

  private _runInitScripts(): void {
    this.baseEventManagerT.onInitData(this._scripts.scripts_init, 0, 'init');
  }

  private _markInit(): void {
    if (this.isInit) return;
    this.isInit = true;
    this.dispatch('init');
    if (this._record) this._restoreFunc();
  }

  private _restoreFunc(): void {
    const record = this._record!;
    this._record = undefined;
    try {
      this._takeRecord(record);
    } catch (error) {
      console.error(`${this.title} can't come back from its save: ${error}`);
      this._framesWaited = 0;
    }
    // The scene links the interpreters of all that comes back with it; who comes later does it himself.
    if (!this.isRebuilding) BaseEventManagerT.restoreAllEventManagerParentMgr();
  }

  private _takeRecord(record: ShowcaseSave): void {
    this._dataManager.restoreData(record.dataStore, this._names);
    this._lastInputs = record.inputs ?? this._lastInputs;
    const template = new RestoreTemplate();
    template.scriptEventMgr = this.baseEventManagerT;
    template.publicEventMgr = this.publicEventManager;
    template.target = this;
    template.restoreData = record;
    template.scripts = this._scripts;
    template.status = record.status;
    template.mgr = this;
    // It comes after the scripts that go on now.
    if (record.status === SceneStatusEnum.AWAKE) this.disposeChild();
    template.execute();
    this.isInit = record.status === SceneStatusEnum.UPDATE;
  }

  /** What has no record, or a damaged one, begins its life anew. */
  private _awaitRecord(): void {
    if (this.isRebuilding || ++this._framesWaited! <= FRAMES_FOR_RECORD) return;
    this._framesWaited = undefined;
    this.begin();
  }
}

import type { SceneFlag } from '../../engine/sal/SYSInterface';
import type { DataListener, WidgetScene } from '../interface/CultivateInterface';
import type { SceneManager } from '../mainManager/SceneManager';
import type { UIBaseView } from '../middleWidget/UIBaseView';
import { unfollow } from '../systemData/BindViewExample';
import type { DataModule } from '../systemData/DataModule';
import { ValueNotice } from '../systemData/ValueNotice';
import { SystemComponent } from './SystemComponent';

/** The root of a scene's widgets: through it they reach the scene's variables and event lists. */
export class SystemSceneView extends SystemComponent implements WidgetScene {
  protected _mediator: SceneManager | null;
  /** In which store each list was bound: that of a function lives only while it runs. */
  private readonly _bound = new Map<DataListener, DataModule>();
  /** Whose variables texts name that an event is giving to widgets. */
  private _writer?: DataModule;

  constructor(mediator?: SceneManager) {
    super();
    this._mediator = mediator ?? null;
    this.onCreate();
  }

  get sceneManager(): SceneManager {
    return this._mediator!;
  }

  set sceneManager(mediator: SceneManager) {
    this._mediator = mediator;
  }

  override get isSys(): SceneFlag {
    return this._mediator?.isSys ?? 0;
  }

  get isRebuilding(): boolean {
    return this._mediator?.isRebuilding ?? false;
  }

  /** A scene's view is what its widgets take for their scene. */
  protected onCreate(): void {
    this.scene = this;
  }

  protected override get innerScene(): this {
    return this;
  }

  notice(eventName?: string): void {
    if (eventName) this.sceneManager.addClickStackEvents(eventName);
  }

  /** The variables of the event that writes, or the scene's own. */
  protected get currentData(): DataModule {
    return this._writer ?? this.ownData;
  }

  protected get ownData(): DataModule {
    return this.sceneManager._dataManager;
  }

  writeFrom(store: DataModule, write: () => void): void {
    const around = this._writer;
    this._writer = store;
    try {
      write();
    } finally {
      this._writer = around;
    }
  }

  /** Who looks for a widget finds it with all that has changed. */
  override getTargetByName(name: string): UIBaseView | undefined {
    ValueNotice.instance.tellAll();
    return super.getTargetByName(name);
  }

  replaceI(text: string): string {
    return text.includes('#i') ? this.currentData.replaceI(text, '#i') : text;
  }

  bindValue(text: string, target: UIBaseView, attribute: string, frozen?: string): void {
    this.currentData.registBindView(text, target, attribute, frozen);
  }

  contactBinding(target: UIBaseView): void {
    unfollow(target);
  }

  refreshVDataById(id: number): void {
    const followed = this.childItems.getValue(id)?.$followed;
    for (const example of [...(followed?.values() ?? [])]) example?.redraw();
  }

  registBindObj(key: string, listener: DataListener): void {
    const data = this.currentData;
    this._bound.set(listener, data);
    data.registListenerObj(key, listener);
    listener();
  }

  removeBindObj(key: string, listener: DataListener): void {
    this._dataOf(listener).removeListenerObj(key, listener);
    this._bound.delete(listener);
  }

  getValueFromDataManager(key: string, listener?: DataListener): unknown {
    return this._dataOf(listener).getValue(key);
  }

  setValueToDataManager(key: string, value: unknown, listener?: DataListener): void {
    this._dataOf(listener).setValue(key, value);
  }

  restore(_data: unknown): void {}

  override dispose(): void {
    super.dispose();
    this._bound.clear();
    this._mediator = null;
  }

  private _dataOf(listener?: DataListener): DataModule {
    const data = listener && this._bound.get(listener);
    return data?.hasListener(listener!) ? data : this.ownData;
  }
}

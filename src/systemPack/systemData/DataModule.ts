import type { VariableNames } from '../../engine/corePack/file/systemDocument';
import type { DataListener, ScriptOwner } from '../interface/CultivateInterface';
import type { UIBaseView } from '../middleWidget/UIBaseView';
import { CultivatePool } from '../tool/CultivatePool';
import { Tools } from '../tool/Tools';
import { Audience, type Viewer } from './Audience';
import { BindViewExample, type FollowedText, unfollow } from './BindViewExample';
import { DataManager, type StoreSave } from './DataManager';
import { readKey } from './sceneKeys';
import { ValueNotice } from './ValueNotice';

/** A list that shows a variable. Others may name its place in the key, as in "this.list-#v{this.int-0}". */
class Watched implements Viewer {
  /** The variable, and those that name its place. */
  followed: readonly string[] = [];

  constructor(
    readonly key: string,
    private readonly _store: DataModule,
    /** Absent once it's removed: it may wait for a notice meanwhile. */
    public listener?: DataListener,
  ) {}

  reread(): void {
    if (!this.listener) return;
    this.follow();
    this.listener();
  }

  follow(): void {
    const { key, _store: store } = this;
    const keys = [...Tools.SplitBineStr(key, '#v{', '}'), store.cheakBineText(key)];
    this.followed = store.follow(this, this.followed, keys, true);
  }
}

/** The store of a function that is running, with the attributes that follow it. */
interface FunctionSave extends StoreSave {
  shown?: (FollowedText & { id?: string | number; attribute: string })[];
}

/** Variables that widgets follow. */
export class DataModule extends DataManager {
  private readonly _audience = new Audience();
  private readonly _examples = new Set<BindViewExample>();
  private _watched: Watched[] = [];

  constructor(owner?: ScriptOwner) {
    super(owner);
    this.watch(DataManager.CHANGE_VALUE, this.onChangeData, this);
  }

  override reset(owner?: ScriptOwner): void {
    super.reset(owner);
    for (const example of [...this._examples]) example.dispose();
    for (const { key, listener } of this._watched) if (listener) this.removeListenerObj(key, listener);
  }

  /** The next scene, showcase or function may take it. */
  override dispose(): void {
    this._handOn();
    super.dispose();
    CultivatePool.instance.add(this);
  }

  // Attributes

  /**
   * Keeps an attribute at what the text says, in place of what it followed before. `frozen` is the text with the values
   * of its "#v{key}" parts, where they aren't to be read anew.
   */
  registBindView(text: string, widget: UIBaseView, attribute: string, frozen?: string): void {
    unfollow(widget, attribute);
    const example = new BindViewExample(widget, text, attribute, this);
    this._examples.add(example);
    widget.$followed ??= new Map();
    widget.$followed.set(attribute, example);
    if (frozen === undefined) example.redraw();
    else example.show(frozen);
  }

  forget(example: BindViewExample): void {
    this._examples.delete(example);
  }

  // Lists

  hasListener(listener: DataListener): boolean {
    return this._watched.some(watched => watched.listener === listener);
  }

  registListenerObj(key: string, listener: DataListener): void {
    const watched = new Watched(key, this, listener);
    this._watched.push(watched);
    watched.follow();
  }

  removeListenerObj(key: string, listener: DataListener): void {
    const gone = this._watched.find(watched => watched.key === key && watched.listener === listener);
    if (!gone) return;
    gone.listener = undefined;
    this._watched = this._watched.filter(watched => watched !== gone);
    this.follow(gone, gone.followed, []);
  }

  // Changes

  /** A list hears of its elements too, an attribute only of its own value and of what that lies in. */
  onChangeData(changedKey: string): void {
    ValueNotice.instance.changed(this._audience.of(readKey(changedKey)));
  }

  /** From now on a viewer hears of these keys, in place of those before. */
  follow(
    viewer: Viewer,
    before: readonly string[],
    keys: readonly string[],
    isOfWhole = false,
  ): readonly string[] {
    if (keys.length === before.length && keys.every((key, at) => key === before[at])) return before;
    const { shared } = ValueNotice.instance;
    for (const place of before.map(readKey)) {
      this._audience.leave(viewer, place);
      if (place.home !== 'own') shared.leave(viewer, place);
    }
    for (const place of keys.map(readKey)) {
      this._audience.join(viewer, place, isOfWhole);
      if (place.home !== 'own') shared.join(viewer, place, isOfWhole);
    }
    return keys;
  }

  // Saves

  override getSaveData(): FunctionSave {
    const save = super.getSaveData();
    if (!this.isFunctions) return save;
    const shown = [...this._examples].map(({ target, key, followed }) => ({
      id: target?.id,
      attribute: key,
      ...followed,
    }));
    return shown.length > 0 ? { ...save, shown } : save;
  }

  override restoreData(save?: FunctionSave | null, names?: VariableNames): void {
    super.restoreData(save, names);
    for (const { id, attribute, text, frozen } of save?.shown ?? []) {
      const widget = id === undefined ? undefined : this._owner?.view?.getTargetById(id);
      if (widget) this.registBindView(text, widget, attribute, frozen);
    }
  }

  /** Whether it ends with a function that is running. */
  get isFunctions(): boolean {
    return this._heir !== undefined;
  }

  /** Who goes on with what a function has shown when the function ends: the store of its scene or showcase. */
  private get _heir(): DataModule | undefined {
    const { _dataManager: own, isDispose } = this._owner ?? {};
    return own === this || isDispose ? undefined : own;
  }

  private _handOn(): void {
    const heir = this._heir;
    if (!heir) return;
    for (const { target, key, lasting } of [...this._examples]) {
      if (target) heir.registBindView(lasting, target, key);
    }
    for (const { key, listener, followed } of this._watched) {
      const isShared = followed.every(each => readKey(each).home !== 'own');
      if (listener && isShared) heir.registListenerObj(key, listener);
    }
  }
}

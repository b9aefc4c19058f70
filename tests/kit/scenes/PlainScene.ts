/*
 * Holds values in a map and writes them into widget attributes, so that widgets can be tested
 * without a real scene. A bound text is filled in once when it's bound and again when a value it
 * names with "{{key}}" changes; data listeners run at the same two moments. Names, ids and child
 * items are plain registries that widgets enter and leave by themselves. Taps end in a list that a
 * test can read.
 */
import {
  AttributeKind,
  type DataListener,
  type WidgetScene,
} from '../../../src/systemPack/interface/CultivateInterface';
import type { UIBaseView } from '../../../src/systemPack/middleWidget/UIBaseView';
import { sysDictionary } from '../../../src/systemPack/tool/utils/sysDictionary';

/**
 * Matches `#i{key}`, `#v{key}` and `{{key}}` and captures the key. The match is lazy, so
 * "{{a}}/{{b}}" gives a and b and not one long key.
 */
const CODE = /(?:#[iv]\{|\{\{)(.*?)\}\}?/g;

/** A scene for widgets without scripts or a layout: it knows its widgets, holds values and writes taps down. */
export class PlainScene implements WidgetScene {
  isRebuilding = false;
  /** The event lists that taps have asked for. */
  readonly taps: string[] = [];
  readonly childItems = new sysDictionary<UIBaseView>();
  private readonly _names = new sysDictionary<UIBaseView>();
  private readonly _ids = new sysDictionary<UIBaseView>();
  private readonly _values = new Map<string, unknown>();
  private readonly _listeners: { key: string; listener: DataListener }[] = [];
  /**
   * Not readonly, since `contactBinding` puts a filtered array in its place.
   */
  private _bindings: { text: string; target: UIBaseView; attribute: string }[] = [];

  /** Changes a value; attributes with "{{key}}" and lists follow it. */
  setValueToDataManager(key: string, value: unknown): void {
    // The value must be stored first, because `_put` and the listeners read it back from the map.
    // Both loops run over filtered copies, so a listener that removes itself doesn't make the loop
    // skip the next one. A text that names the key just as `#i{key}` isn't refreshed here.
    this._values.set(key, value);
    for (const binding of this._bindings.filter(({ text }) => text.includes(`{{${key}}}`)))
      this._put(binding);
    for (const each of this._listeners.filter(each => each.key === key)) each.listener();
  }

  getValueFromDataManager(key: string): unknown {
    return this._values.get(key);
  }

  registBindObj(key: string, listener: DataListener): void {
    this._listeners.push({ key, listener });
    // The listener runs at once, even if the key has no value yet, so a list needn't wait for the
    // first change.
    listener();
  }

  removeBindObj(_key: string, listener: DataListener): void {
    const at = this._listeners.findIndex(each => each.listener === listener);
    // Without the check, an unknown listener would give -1 and `splice` would take out the last
    // entry.
    if (at >= 0) this._listeners.splice(at, 1);
  }

  notice(eventName?: string): void {
    if (eventName) this.taps.push(eventName);
  }

  replaceI(text: string): string {
    // Fills in `#i{key}` alone and leaves "{{key}}" as it is, unlike `_put`. A missing or null
    // value becomes an empty text, but 0 stays "0".
    return text.replace(/#i\{(.*?)\}/g, (_, key) => String(this._values.get(key) ?? ''));
  }

  bindValue(text: string, target: UIBaseView, attribute: string): void {
    const binding = { text, target, attribute };
    this._bindings.push(binding);
    this._put(binding);
  }

  contactBinding(target: UIBaseView): void {
    this._bindings = this._bindings.filter(binding => binding.target !== target);
  }

  writeFrom(_store: unknown, write: () => void): void {
    // Writes at once and ignores which store asked for it.
    write();
  }

  refreshVDataById(id: number): void {
    for (const binding of this._bindings) if (binding.target.$id === id) this._put(binding);
  }

  insertDomByName(name: string, target: UIBaseView): void {
    this._names.insert(name, target);
  }

  getTargetByName(name: string): UIBaseView | undefined {
    return this._names.getValue(name);
  }

  removeDomByName(name: string): void {
    this._names.remove(name);
  }

  pushChildItemById(id: number, item: UIBaseView): void {
    this.childItems.insert(id, item);
  }

  removeDomById(id: number): void {
    this.childItems.remove(id);
  }

  insertTargetById(id: string | number, target: UIBaseView): void {
    this._ids.insert(id, target);
  }

  getTargetById(id: string | number): UIBaseView | undefined {
    return this._ids.getValue(id);
  }

  removeTargetById(id: string | number): void {
    this._ids.remove(id);
  }

  /**
   * Attributes receive text whatever the value's type: with hp at 3, "{{hp}}/10" is set as "3/10".
   * Keys without a value leave nothing in their place.
   */
  private _put({ text, target, attribute }: { text: string; target: UIBaseView; attribute: string }): void {
    target.setAttr(
      attribute,
      text.replace(CODE, (_, key) => String(this._values.get(key) ?? '')),
      AttributeKind.SHOWN,
    );
  }
}

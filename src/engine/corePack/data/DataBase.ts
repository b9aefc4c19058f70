import { Dictionary } from '../../../lib/Dictionary';
import { DataObserver } from './DataObserver';

/** How older builds saved a table. */
export interface OldTableForm<V> {
  _data?: { _keys?: string[]; _values?: V[] };
}

type Key = string | number;

/** A table of values by key that can be watched. Values go in and out without a copy. */
// biome-ignore lint/suspicious/noExplicitAny: tables hold any JSON value unless their owner names one kind
export class DataBase<V = any> {
  private readonly _data = new Dictionary<V>();
  private readonly _observer = new DataObserver();

  /** The kind names the notices of the table's own bus. */
  constructor(private readonly _type: string) {}

  /** Tells nobody: the owner raises the notice. */
  setValue(key: Key, value: V): void {
    this._data.insert(key, value);
  }

  getValue(key: Key): V | null {
    return this._data.getValue(key) ?? null;
  }

  deleteValue(key: Key): void {
    this._data.remove(key);
  }

  getKeys(): string[] {
    return [...this._data.keys];
  }

  getAllValue(): V[] {
    return [...this._data.values];
  }

  getData(): Dictionary<V> {
    return this._data;
  }

  /** Drops the values; who watches stays. */
  init(): void {
    this._data.clear();
  }

  /** Drops the values and the watchers. */
  clear(): void {
    this._data.clear();
    this._observer.removeAllWatch();
  }

  /** The values by key, or null when there are none. */
  saveVer2(): Record<string, V> | null {
    return this._data.JSONOBJ() ?? null;
  }

  /** Adds saved values to those in the table. */
  restoreDaveVer2(saved?: Record<string, V> | null): void {
    for (const [key, value] of Object.entries(saved ?? {})) this.setValue(key, value);
  }

  /** Replaces all values by those that an older build saved. */
  setData(saved?: OldTableForm<V> | null): void {
    this._data.clear();
    const { _keys, _values } = saved?._data ?? {};
    if (!_keys || !_values) return;
    _keys.forEach((key, at) => {
      this.setValue(key, _values[at]);
    });
  }

  /** The callback gets whatever the owner notices, by custom the key and its new value. */
  // biome-ignore lint/suspicious/noExplicitAny: watchers type the arguments of their table
  watch(callback: (...args: any[]) => void): void {
    this._observer.watch(this._type, callback);
  }

  removeWatch(): void {
    this._observer.removeAllWatch();
  }

  notice(...args: unknown[]): void {
    this._observer.notice(this._type, ...args);
  }

  /** The values at the positions that their keys number; keys that are no position are left out. */
  getArrayData(): V[] {
    const list: V[] = [];
    this._data.forEach((key, value) => {
      if (/^\d+$/.test(key)) list[Number(key)] = value;
    });
    return list;
  }
}

/** Below this many keys a plain search is faster than a lookup table. */
const SEARCH_LIMIT = 16;

interface Entries<V> {
  keys: string[];
  values: V[];
  /** Position of each key; null until a long dictionary needs it, and again after positions moved. */
  places: Map<string, number> | null;
}

type Key = string | number | null | undefined;

/** An ordered map from text keys to values; a number and its decimal text are the same key. */
export class Dictionary<V = unknown> {
  private _entries: Entries<V> = { keys: [], values: [], places: null };

  /** A second dictionary over the same entries: a change through either is seen by both. */
  deepClone(): Dictionary<V> {
    const clone = new Dictionary<V>();
    clone._entries = this._entries;
    return clone;
  }

  /** The entries as a plain record in key order; absent when there are none. */
  JSONOBJ(): Record<string, V> | undefined {
    if (this.length === 0) return undefined;
    const record: Record<string, V> = {};
    this.forEach((key, value) => {
      record[key] = value;
    });
    return record;
  }

  /** Replaces the value of a present key in place, else puts key and value first. */
  insertBefore(key: Key, value: V): void {
    if (!key) return;
    const text = String(key);
    const at = this._find(text);
    if (at >= 0) {
      this.values[at] = value;
      return;
    }
    this.keys.unshift(text);
    this.values.unshift(value);
    this._entries.places = null;
  }

  /** Replaces the value of a present key in place, else appends key and value. */
  insert(key: Key, value: V): void {
    if (key == null) return;
    const text = String(key);
    const at = this._find(text);
    if (at >= 0) {
      this.values[at] = value;
      return;
    }
    this._entries.places?.set(text, this.keys.length);
    this.keys.push(text);
    this.values.push(value);
  }

  forEach(callback: (key: string, value: V) => void): void {
    const { keys, values } = this._entries;
    for (let i = 0; i < keys.length; i++) callback(keys[i], values[i]);
  }

  /** Replaces the value of a present key; a missing one is only logged. */
  replace(key: Key, value: V): void {
    if (!key) return;
    const at = this._find(String(key));
    if (at >= 0) this.values[at] = value;
    else console.warn(`not find this key =>${key}`);
  }

  remove(key: Key): void {
    const at = this._find(key == null ? '' : String(key));
    if (at < 0) return;
    this.keys.splice(at, 1);
    this.values.splice(at, 1);
    this._entries.places = null;
  }

  /** Starts over with new lists; a dictionary made by `deepClone` keeps the old ones. */
  clear(): void {
    this._entries = { keys: [], values: [], places: null };
  }

  /** Drops the lists; the dictionary is not used afterwards. */
  dispose(): void {
    this._entries = { keys: [], values: [], places: null };
  }

  getValueByIndex(index: number): V | undefined {
    return this.values[index];
  }

  getValue(key: Key): V | undefined {
    if (key == null) return undefined;
    const at = this._find(String(key));
    return at < 0 ? undefined : this.values[at];
  }

  /** Rebuilds the keys from the `chapterId` of each present value. */
  updateKey(): void {
    this.keys = this.values
      .filter(value => value != null)
      .map(value => (value as unknown as { chapterId: string }).chapterId);
  }

  get keys(): string[] {
    return this._entries.keys;
  }

  set keys(keys: string[]) {
    this._entries.keys = keys;
    this._entries.places = null;
  }

  get values(): V[] {
    return this._entries.values;
  }

  set values(values: V[]) {
    this._entries.values = values;
  }

  get length(): number {
    return this._entries.keys.length;
  }

  private _find(key: string): number {
    const entries = this._entries;
    if (entries.keys.length <= SEARCH_LIMIT) {
      entries.places = null;
      return entries.keys.indexOf(key);
    }
    entries.places ??= new Map(entries.keys.map((name, at) => [name, at]));
    return entries.places.get(key) ?? -1;
  }
}

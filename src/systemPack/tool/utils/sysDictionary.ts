/**
 * A map from texts to values; a number and its decimal text are the same key. Whole numbers come first, ascending,
 * then the other keys in the order in which they came: that's the order of a plain object.
 */
export class sysDictionary<V> {
  private _entries: Record<string, V> = Object.create(null);

  insert(key: string | number, value: V): void {
    this._entries[key] = value;
  }

  getValue(key: string | number): V | undefined {
    return this._entries[key];
  }

  remove(key: string | number): void {
    delete this._entries[key];
  }

  find(fits: (value: V, key: string) => unknown): V | null {
    for (const key in this._entries) {
      if (fits(this._entries[key], key)) return this._entries[key];
    }
    return null;
  }

  /** Takes the keys of the moment; what goes meanwhile is passed over. */
  forEach(callback: (key: string, value: V) => void): void {
    for (const key of this.keys) {
      if (key in this._entries) callback(key, this._entries[key]);
    }
  }

  clear(): void {
    this._entries = Object.create(null);
  }

  dispose(): void {
    this.clear();
  }

  get keys(): string[] {
    return Object.keys(this._entries);
  }

  get values(): V[] {
    return Object.values(this._entries);
  }

  get length(): number {
    return this.keys.length;
  }
}

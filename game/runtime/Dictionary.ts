/** A map that keeps the order of its keys and finds them by their text: 7 and "7" are one key. */
export class Dictionary<V> {
  readonly keys: (string | number)[] = [];
  readonly values: V[] = [];
  private readonly _places = new Map<string, number>();

  get length(): number {
    return this.keys.length;
  }

  set(key: string | number, value: V): void {
    const place = this._places.get(String(key));
    if (place === undefined) {
      this._places.set(String(key), this.keys.length);
      this.keys.push(key);
      this.values.push(value);
    } else {
      this.values[place] = value;
    }
  }

  get(key: string | number | undefined): V | undefined {
    const place = this._places.get(String(key));
    return place === undefined ? undefined : this.values[place];
  }

  remove(key: string | number): void {
    const removed = this._places.get(String(key));
    if (removed === undefined) return;
    this.keys.splice(removed, 1);
    this.values.splice(removed, 1);
    this._places.delete(String(key));
    for (const [text, place] of this._places) if (place > removed) this._places.set(text, place - 1);
  }

  clear(): void {
    this.keys.length = 0;
    this.values.length = 0;
    this._places.clear();
  }

  /** The value of the first key; null when there is none, or when it is 0 or an empty text. */
  fristValue(): V | null {
    return this.values[0] || null;
  }
}

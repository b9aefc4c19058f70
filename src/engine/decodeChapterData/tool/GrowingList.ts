/**
 * A list that grows at its end. To mark what it holds costs nothing, however long it is, so every node of a
 * chapter can have its mark. Taking something out starts a new list and leaves the marks as they were.
 */
export class GrowingList<T> {
  private _items: T[];
  private _mark?: () => T[];

  constructor(items: readonly T[] = []) {
    this._items = [...items];
  }

  push(item: T): void {
    this._items.push(item);
    this._mark = undefined;
  }

  keep(isKept: (item: T) => boolean): void {
    this._items = this._items.filter(isKept);
    this._mark = undefined;
  }

  read(): T[] {
    return [...this._items];
  }

  /** Answers what the list holds now, whenever it's asked. */
  mark(): () => T[] {
    const items = this._items;
    const { length } = items;
    this._mark ??= () => items.slice(0, length);
    return this._mark;
  }
}

interface NqOneWayLinkListItem<T> {
  data: T;
  next: NqOneWayLinkListItem<T> | null;
}

/** A first-in-first-out queue. */
export class NqOneWayLinkList<T> {
  private _first: NqOneWayLinkListItem<T> | null = null;
  private _last: NqOneWayLinkListItem<T> | null = null;
  private _count = 0;

  get count(): number {
    return this._count;
  }

  push(data: T): void {
    const item = { data, next: null };
    if (this._last) this._last.next = item;
    else this._first = item;
    this._last = item;
    this._count++;
  }

  /** Takes the item at the front; callers check `count` first. */
  shift(): T {
    const item = this._first!;
    this._first = item.next;
    if (!this._first) this._last = null;
    this._count--;
    return item.data;
  }
}

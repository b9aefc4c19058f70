import type { LListItem } from './LListItem';
import { WindowStatic } from './WindowStatic';

/**
 * Shows the items of a scrolling list that are in view and hides the others. Once all others are hidden, a frame
 * costs what is on show, however long the list: items lie in order, so the first one in view is found quickly.
 */
export class ItemsInView {
  /** Indexes of the items on show, ascending. */
  private _shown: number[] = [];
  /** What the next frame gathers its indexes in; the two lists take turns. */
  private _gathered: number[] = [];
  private _isSwept = false;

  private _isVertical = true;
  // As fractions of the screen
  private _x = 0;
  private _y = 0;
  private _width = 0;
  private _height = 0;
  private _beyond = 0;

  /** A copy, for owners to keep. */
  get indexes(): number[] {
    return this._shown.slice();
  }

  /** Sizes in screen pixels; `beyond`: how far items are seen outside the view, as a fraction of the screen. */
  setView(isVertical: boolean, width: number, height: number, beyond = 0): void {
    this._isVertical = isVertical;
    this._width = width / WindowStatic.SCREEN_WIDTH;
    this._height = height / WindowStatic.SCREEN_HEIGHT;
    this._beyond = beyond;
  }

  /** Looks at every item again next time: some came, went or were placed anew. */
  lookAnew(): void {
    this._isSwept = false;
  }

  /** Takes where the scroll view stands, as fractions of the screen; answers whether other items are on show now. */
  update(items: readonly LListItem[], x: number, y: number): boolean {
    this._x = x;
    this._y = y;
    this._gathered.length = 0;
    if (this._isSwept) this._showNearby(items);
    else this._sweep(items);
    if (this.cheakCurrentItem(this._gathered)) return false;
    [this._shown, this._gathered] = [this._gathered, this._shown];
    return true;
  }

  /** For a list that has come to fit: nothing is hidden in it. */
  showAll(items: readonly LListItem[]): void {
    if (!this._shown.length) return;
    for (const item of items) if (item.isAddChild) item.visible = true;
    this._shown.length = 0;
    this._isSwept = false;
  }

  /** Whether these are the items on show already. */
  cheakCurrentItem(indexes: readonly number[]): boolean {
    const { _shown } = this;
    if (indexes.length !== _shown.length) return false;
    for (let i = 0; i < indexes.length; i++) if (indexes[i] !== _shown[i]) return false;
    return true;
  }

  /** Items that no layout has placed yet stay hidden, and have to be looked at again. */
  private _sweep(items: readonly LListItem[]): void {
    this._isSwept = true;
    for (let at = 0; at < items.length; at++) {
      if (items[at].isAddChild) this._showOrHide(items[at], at);
      else this._isSwept = false;
    }
  }

  private _showNearby(items: readonly LListItem[]): void {
    const from = this._findFirst(items);
    let at = from;
    while (at < items.length && !this._isBehind(items[at], this._isVertical)) {
      this._showOrHide(items[at], at);
      at++;
    }
    for (const index of this._shown) if (index < from || index >= at) items[index].visible = false;
  }

  private _showOrHide(item: LListItem, index: number): void {
    item.visible = !(
      this._isBefore(item, true) ||
      this._isBehind(item, true) ||
      this._isBefore(item, false) ||
      this._isBehind(item, false)
    );
    if (item.visible) this._gathered.push(index);
  }

  private _findFirst(items: readonly LListItem[]): number {
    let low = 0;
    let high = items.length;
    while (low < high) {
      const middle = (low + high) >> 1;
      if (this._isBefore(items[middle], this._isVertical)) low = middle + 1;
      else high = middle;
    }
    return low;
  }

  /** Above the view, or left of it. */
  private _isBefore(item: LListItem, vertically: boolean): boolean {
    return vertically
      ? item.y + this._y + item.itemHeight / WindowStatic.SCREEN_HEIGHT < -this._beyond
      : item.x + this._x + item.itemWidth / WindowStatic.SCREEN_WIDTH < -this._beyond;
  }

  /** Below the view, or right of it. */
  private _isBehind(item: LListItem, vertically: boolean): boolean {
    return vertically
      ? item.y + this._y > this._height + this._beyond
      : item.x + this._x > this._width + this._beyond;
  }
}

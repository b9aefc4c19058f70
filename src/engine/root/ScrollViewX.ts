/*
 * Gives the shared scrolling of ScrollAxis its horizontal terms: x, widths and the touch's x. The
 * base computes every move and limit through these members; a drag comes in by _drag and goes back
 * to the base's _dragBy.
 */
import type { HostTouch } from '../../../host/HostApi';
import type { LListItem } from './LListItem';
import { ScrollAxis } from './ScrollAxis';
import { WindowStatic } from './WindowStatic';

/** Scrolls a list left and right. */
export class ScrollViewX extends ScrollAxis {
  getBottomX(): number {
    return this._endPosition();
  }

  setViewPortX(delta: number, scale: number): void {
    // With the limit 0, only a step to the left is stopped at the end; a step to the right is
    // checked against the start alone.
    this._dragBy(delta, scale, 0);
  }

  protected get _position(): number {
    return this._scrollView.x;
  }

  protected set _position(position: number) {
    this._scrollView.x = position;
  }

  protected get _contentSize(): number {
    return this.contentWidth;
  }

  protected get _screenSize(): number {
    return WindowStatic.SCREEN_WIDTH;
  }

  protected _measure(): number {
    return this._scrollView.width;
  }

  protected _pointOf(touch: HostTouch): number {
    return touch.x;
  }

  protected _sizeOf(item: LListItem): number {
    return item.itemWidth;
  }

  protected _firstItemPosition(marginLeft: number): number {
    return marginLeft;
  }

  protected _place(item: LListItem, position: number, marginTop: number): void {
    item.x = position;
    item.y = marginTop;
  }

  protected _drag(delta: number, scale: number): void {
    this.setViewPortX(delta, scale);
  }
}

/*
 * Gives the shared scrolling of ScrollAxis its vertical terms: y, heights and the touch's y. The
 * base computes every move and limit through these members, and a drag returns to it through
 * setViewPortY.
 */
import type { HostTouch } from '../../../host/HostApi';
import type { LListItem } from './LListItem';
import { ScrollAxis } from './ScrollAxis';
import { WindowStatic } from './WindowStatic';

/** Scrolls a list up and down. */
export class ScrollViewY extends ScrollAxis {
  get srcollViewY(): number {
    return this._scrollView.y;
  }

  set srcollViewY(y: number) {
    this._scrollView.y = y;
  }

  getBottomY(): number {
    return this._endPosition();
  }

  setViewPortY(delta: number, scale: number): void {
    // The limit is the resting place, not 0: with a rest of 0.1, even a step of 0.05 downward that
    // still lies beyond the end is set to the end.
    this._dragBy(delta, scale, this._rest);
  }

  protected get _position(): number {
    return this._scrollView.y;
  }

  protected set _position(position: number) {
    this._scrollView.y = position;
  }

  protected get _contentSize(): number {
    return this.contentHeight;
  }

  protected get _screenSize(): number {
    return WindowStatic.SCREEN_HEIGHT;
  }

  protected _measure(): number {
    return this._scrollView.height;
  }

  protected _pointOf(touch: HostTouch): number {
    return touch.y;
  }

  protected _sizeOf(item: LListItem): number {
    return item.itemHeight;
  }

  /** The padding counts twice: the scroll view itself stands below it too. */
  protected _firstItemPosition(): number {
    return this._rest;
  }

  protected _place(item: LListItem, position: number, _marginTop: number, marginLeft: number): void {
    // The top margin isn't used, as the vertical start comes from _firstItemPosition.
    item.x = marginLeft;
    item.y = position;
  }

  protected _drag(delta: number, scale: number): void {
    this.setViewPortY(delta, scale);
  }
}

import type { HostTouch } from '../../../../../../host/HostApi';
import type { Point } from '../../../../root/LDisplayObject';
import { WindowStatic } from '../../../../root/WindowStatic';
import type { ExButton } from '../../ExButton/ExButton';
import type { BookOptionsItem } from '../BookItem/BookOptionsItem';

/** How far a thumb that rests strays from tap to tap, in design pixels. */
const REACH = 60;

/**
 * The thumb with which the reader has chosen an option. As long as it rests there, or follows that option, it reads on:
 * the page rolls, and other options come under it.
 */
export class RestingThumb {
  /** The choice that it has made last. */
  choice: BookOptionsItem | null = null;
  private _press: Point = { x: 0, y: 0 };
  private _place: Point | null = null;
  private _option: ExButton | null = null;

  press({ x, y }: HostTouch): void {
    this._press = { x, y };
  }

  /** The last touch has chosen an option. */
  rest(option: ExButton, choice: BookOptionsItem): void {
    this.choice = choice;
    this._place = this._press;
    this._option = option;
  }

  /** Whether the last touch came from there, with the option that it was on. After one from elsewhere, none does. */
  isResting(option?: ExButton): boolean {
    if (!this._place) return false;
    const way = Math.hypot(this._press.x - this._place.x, this._press.y - this._place.y);
    const isThere = way <= REACH * WindowStatic.BASE_RATIO_SCALE || option === this._option;
    this._place = isThere ? this._press : null;
    return isThere;
  }

  lift(): void {
    this._place = null;
  }
}

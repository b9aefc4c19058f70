import type { HostTouch } from '../../../host/HostApi';
import { WindowStatic } from './WindowStatic';

/** How far a tap may stray from where it began, in design pixels. */
const SLACK = 30;

/** Tells a tap from a drag: a tap stays near where it began, and doesn't stop a glide. */
export class TapWatch {
  private _x = 0;
  private _y = 0;
  private _isTap = false;

  /** Whether the last touch has been a tap so far. */
  get isTap(): boolean {
    return this._isTap;
  }

  press({ x, y }: HostTouch, stopsGlide = false): void {
    this._x = x;
    this._y = y;
    this._isTap = !stopsGlide;
  }

  /** Hears of every move, and of the end. */
  follow({ x, y }: HostTouch): void {
    const way = Math.hypot(x - this._x, y - this._y);
    if (way > SLACK * WindowStatic.BASE_RATIO_SCALE) this._isTap = false;
  }
}

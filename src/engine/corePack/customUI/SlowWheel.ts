import { LSprite } from '../../root/LSprite';

/** Degrees a frame, and the angle from which on it's slow. */
const FAST_TURN = 5;
const SLOW_TURN = 2;
const SLOW_FROM = 290;
const FULL_TURN = 360;

/** A wheel that turns until the last of what loads slowly has come. */
export class SlowWheel extends LSprite {
  /** By the keys of `sendSlowNetWork`. */
  private readonly _slow: (number | string)[] = [];
  private _angle = 0;

  awaitLoad(key: number | string): void {
    if (key !== '') this._slow.push(key);
  }

  endLoad(key: number | string): void {
    const at = this._slow.indexOf(key);
    if (at >= 0) this._slow.splice(at, 1);
    if (this._slow.length > 0 || !this.visible) return;
    this.visible = false;
    this._angle = 0;
  }

  override __update(): void {
    super.__update();
    if (!this.visible) return;
    this._angle += this._angle > SLOW_FROM ? SLOW_TURN : FAST_TURN;
    if (this._angle > FULL_TURN) this._angle = 0;
    this.rotate(this._angle);
  }
}

import { wallTime } from '../sal/wallTime';
import { Tween } from './Tween';

/** A tween on the host's time: fast-forward doesn't shorten it. */
export class HostTween extends Tween {
  private _last = wallTime();

  override update(): void {
    const now = wallTime();
    const passed = now - this._last;
    this._last = now;
    super.update(passed);
  }

  protected override get _endsAtOnce(): boolean {
    return false;
  }
}

import { Tween } from './Tween';

/** A frame that claims to have lasted longer than this many ms moves nothing. */
const LONGEST_FRAME = 10000;

/** A tween that doesn't jump after a break, and that leaves the registry when it is ended. */
export class SuperTween extends Tween {
  override update(delta: number): void {
    super.update(delta > LONGEST_FRAME ? 0 : delta);
  }

  override end(): void {
    super.end();
    this.remove();
  }
}

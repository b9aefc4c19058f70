/*
 * Holds a tween's queue until enough milliseconds have added up, then hands the surplus on to the
 * next step.
 */
import type { TweenEvent } from './TweenEvent';

/** Lets time pass. */
export class TweenWaitEvent implements TweenEvent {
  finish = false;
  private _time = 0;

  constructor(private readonly _length: number) {}

  exe(_target: object, delta: number): number | undefined {
    this._time += delta;
    // Equality ends the wait, so a length of 0 finishes even on a delta of 0.
    if (this._time < this._length) return undefined;
    this.finish = true;
    return this._time - this._length;
  }

  end(): void {
    this.finish = true;
  }

  reset(): void {
    this._time = 0;
    this.finish = false;
  }

  dispose(): void {}
}

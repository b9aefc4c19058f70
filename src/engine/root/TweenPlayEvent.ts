import type { TweenEvent } from './TweenEvent';

/** Tells a function frame by frame how much of a time has passed, from 0 to 1. */
export class TweenPlayEvent implements TweenEvent {
  finish = false;
  private _time = 0;

  constructor(
    private readonly _play: (done: number) => void,
    private readonly _duration: number,
  ) {}

  exe(_target: object, delta: number): number {
    this._time += delta;
    const rest = this._time - this._duration;
    if (rest >= 0) this.end();
    else this._play(this._time / this._duration);
    return Math.max(rest, 0);
  }

  end(): void {
    this.finish = true;
    this._play(1);
  }

  reset(): void {
    this._time = 0;
    this.finish = false;
  }

  dispose(): void {}
}

import type { TweenEvent } from './TweenEvent';

/** Calls a function with the target as its receiver; takes no time. */
export class TweenCallEvent implements TweenEvent {
  finish = false;
  private _callBack: (() => void) | null;

  constructor(callBack: () => void) {
    this._callBack = callBack;
  }

  exe(target: object, delta: number): number {
    this.end(target);
    return delta;
  }

  /** Also calls a function that has run before: whoever waits for the tween's end hears of it. */
  end(target: object): void {
    // Marked first, so that a function that throws isn't called again in every frame.
    this.finish = true;
    this._callBack?.call(target);
  }

  reset(): void {
    this.finish = false;
  }

  dispose(): void {
    this._callBack = null;
  }
}

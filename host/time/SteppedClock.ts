import type { HostClock } from '../Machine';

/** Milliseconds from one frame to the next. */
export const FRAME = 1000 / 60;

/** Where wall time begins: noon of a quiet day, in UTC. */
export const FIRST_DAY = Date.UTC(2027, 0, 4, 12);

/** Sums of frame times are off by less than this; a timer due with a frame still fires before it. */
const ROUNDING = 1e-6;

/** As in a browser or in Node, a timer that sets itself again can't stop time. */
const SHORTEST_DELAY = 1;

interface Timer {
  readonly id: number;
  readonly callback: () => void;
  /** Milliseconds between calls; absent for a single one. */
  readonly period?: number;
  due: number;
}

/** A clock that moves only by hand, so that a run is the same every time. */
export class SteppedClock implements HostClock {
  private _now = 0;
  private _frames = 0;
  private _lastId = 0;
  /** In the order in which they fire. */
  private readonly _timers: Timer[] = [];
  private _onFrame: (() => void)[] = [];

  now(): number {
    return this._now;
  }

  wallTime(): number {
    return FIRST_DAY + Math.floor(this._now);
  }

  setTimeout(callback: () => void, delay: number): number {
    return this._add(callback, Math.max(delay || 0, SHORTEST_DELAY));
  }

  setInterval(callback: () => void, period: number): number {
    const every = Math.max(period || 0, SHORTEST_DELAY);
    return this._add(callback, every, every);
  }

  clear(id: number): void {
    const at = this._timers.findIndex(timer => timer.id === id);
    if (at >= 0) this._timers.splice(at, 1);
  }

  onFrame(callback: () => void): () => void {
    const own = () => callback();
    this._onFrame = [...this._onFrame, own];
    return () => {
      this._onFrame = this._onFrame.filter(each => each !== own);
    };
  }

  /** When the next frame is drawn. */
  get nextFrame(): number {
    return (this._frames + 1) * FRAME;
  }

  /** Fires the next timer before the coming frame; false when there is none left. */
  fireTimer(): boolean {
    const timer = this._timers[0];
    if (!timer || timer.due > this.nextFrame + ROUNDING) return false;
    this._timers.shift();
    this._now = Math.max(this._now, timer.due);
    if (timer.period !== undefined) {
      timer.due += timer.period;
      this._queue(timer);
    }
    timer.callback();
    return true;
  }

  /** Moves on to the coming frame and draws it. */
  drawFrame(): void {
    this._now = this.nextFrame;
    this._frames++;
    for (const callback of this._onFrame) callback();
  }

  /** One whole frame: the timers that fall into it, in order, then the frame itself. */
  frame(): void {
    while (this.fireTimer());
    this.drawFrame();
  }

  private _add(callback: () => void, delay: number, period?: number): number {
    const timer: Timer = { id: ++this._lastId, callback, period, due: this._now + delay };
    this._queue(timer);
    return timer.id;
  }

  private _queue(timer: Timer): void {
    let at = this._timers.length;
    while (at > 0 && this._timers[at - 1].due > timer.due) at--;
    this._timers.splice(at, 0, timer);
  }
}

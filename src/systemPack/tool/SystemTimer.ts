import { SystemObserver } from './SystemObserver';

type Callback = () => void;

interface Deferred {
  callback: Callback;
  receiver: unknown;
}

interface Wait extends Deferred {
  id: number;
  /** Milliseconds. */
  period: number;
  isOnce: boolean;
  /** The time that it counts from; -1 while the clock has none. */
  start: number;
}

const NOT_YET = -1;

/** A length of time from a script; what is no number is none. */
const milliseconds = (time: unknown) => Number(time) || 0;

/**
 * The clock of system scenes. It's stepped once a frame while one is open, and stands still otherwise. What is put off
 * runs last come, first served.
 */
export class SystemTimer extends SystemObserver {
  private static _instance?: SystemTimer;

  /** Multiplies the time that tickers get; timeouts and intervals go by the clock. */
  timeScale = 1;
  private _isStarted = false;
  private _time = NOT_YET;
  private _lastId = 0;
  /** In the order in which they are looked at. Each change puts a new list in place. */
  private _waits: readonly Wait[] = [];
  private _onTick?: (elapsed: number) => void;
  private readonly _later: Deferred[] = [];
  private readonly _next: Deferred[] = [];

  static get instance(): SystemTimer {
    SystemTimer._instance ??= new SystemTimer();
    return SystemTimer._instance;
  }

  start(): void {
    if (this._isStarted) return;
    this._isStarted = true;
    this._time = NOT_YET;
  }

  stop(): void {
    this._isStarted = false;
    this._time = NOT_YET;
  }

  /** One frame, with its time in milliseconds. */
  update(timeStamp: number): void {
    if (!this._isStarted) return;
    this.exeCallNexter();
    const elapsed = this._time === NOT_YET ? 0 : (timeStamp - this._time) * this.timeScale;
    this._time = timeStamp;
    this.notice('ticker', elapsed);
    this._onTick?.(elapsed);
    this._runWaits(timeStamp);
    this.exeCallLater();
  }

  /** The time of the last frame; -1 before the first. */
  getTime(): number {
    return this._time;
  }

  /** There is one callback for each frame. */
  addTickUpdate(callback: (elapsed: number) => void): void {
    this._onTick = callback;
  }

  /** Calls back once. Without a time to wait it does so before it returns, and answers nothing. */
  setTimeout(callback: Callback, receiver: unknown, period: unknown): number | undefined {
    if (milliseconds(period) !== 0) return this._wait(callback, receiver, period, true);
    callback.call(receiver);
    return undefined;
  }

  /** Calls back again and again, at most once a frame. */
  setInterval(callback: Callback, receiver: unknown, period: unknown): number {
    return this._wait(callback, receiver, period, false);
  }

  clearTimeout(id: number | null | undefined): void {
    if (this._waits.some(wait => wait.id === id)) this._waits = this._waits.filter(wait => wait.id !== id);
  }

  clearInterval(id: number | null | undefined): void {
    this.clearTimeout(id);
  }

  clearAll(): void {
    this._waits = [];
  }

  /** Puts a call off to the end of this frame's step. */
  callLater(callback: Callback, receiver?: unknown): void {
    this._later.push({ callback, receiver });
  }

  /** Puts a call off to the beginning of the next frame's step. */
  callNexter(callback: Callback, receiver?: unknown): void {
    this._next.push({ callback, receiver });
  }

  exeCallLater(): void {
    drain(this._later);
  }

  exeCallNexter(): void {
    drain(this._next);
  }

  private _wait(callback: Callback, receiver: unknown, time: unknown, isOnce: boolean): number {
    const period = milliseconds(time);
    const wait = { id: ++this._lastId, callback, receiver, period, isOnce, start: this._time };
    // Before the last one that waits longer.
    const waits = [...this._waits];
    let at = waits.length;
    while (at > 0 && waits[at - 1].period <= period) at--;
    waits.splice(at > 0 ? at - 1 : waits.length, 0, wait);
    this._waits = waits;
    return wait.id;
  }

  /** Those that are added on the way have their first turn in the next frame. */
  private _runWaits(now: number): void {
    for (const wait of this._waits) {
      if (!this._waits.includes(wait)) continue;
      if (wait.start === NOT_YET) wait.start = now;
      if (!(now - wait.start >= wait.period)) continue;
      if (wait.isOnce) this.clearTimeout(wait.id);
      else wait.start = now;
      wait.callback.call(wait.receiver);
    }
  }
}

function drain(calls: Deferred[]): void {
  for (let call = calls.pop(); call; call = calls.pop()) call.callback.call(call.receiver);
}

import { Dictionary } from '../../lib/Dictionary';
import { DataObserver } from '../corePack/data/DataObserver';
import { NqOneWayLinkList } from '../corePack/new/NqOneWayLinkList';

const NOT_YET = -1;

interface Wait {
  fun: () => void;
  /** Milliseconds still to wait. */
  time: number;
}

interface Later {
  callback: () => void;
  thisObj: unknown;
}

interface Interval {
  /** None once the interval is cleared. */
  callback: (() => void) | null;
  /** The period, in milliseconds. */
  time: number;
  /** Milliseconds until the next call. */
  curTime: number;
}

/**
 * The engine's clock. It reads no wall time: the stage feeds it once a frame, and everything that counts engine
 * time hangs on it. A large time scale makes all of that end within a frame.
 */
export class Timer extends DataObserver {
  private static _instance: Timer | null = null;

  private _lastTime = NOT_YET;
  private _start = false;
  readonly waitObj: Wait[] = [];
  private _timeScale = 1;
  private readonly callLaterLink = new NqOneWayLinkList<Later>();
  private _intervalCallback: Dictionary<Interval> | null = null;
  private _lastInterval = 0;

  static get instance(): Timer {
    Timer._instance ??= new Timer();
    return Timer._instance;
  }

  /** Multiplies the time that passes. */
  get timeScale(): number {
    return this._timeScale;
  }

  set timeScale(scale: number) {
    this._timeScale = scale;
  }

  /** Runs a callback at the end of this frame's or the next frame's step. */
  callLater(callback: () => void, thisObj?: unknown): void {
    this.callLaterLink.push({ callback, thisObj });
  }

  /** Empties the queue, with what its callbacks add to it. */
  runCallLater(): void {
    while (this.callLaterLink.count > 0) {
      const { callback, thisObj } = this.callLaterLink.shift();
      callback.call(thisObj);
    }
  }

  start(): void {
    if (this._start) return;
    this._start = true;
    this._lastTime = NOT_YET;
  }

  /** Takes the stage's time in milliseconds and notices "ticker" with the scaled time since the last step. */
  update(timeStamp: number): void {
    if (!this._start) return;
    if (this._lastTime === NOT_YET) this._lastTime = timeStamp;
    const delta = (timeStamp - this._lastTime) * this._timeScale;
    this.exeInterval(delta);
    this.notice('ticker', delta);
    this._lastTime = timeStamp;
    this._runWaits(delta);
    this.runCallLater();
  }

  /** Calls each interval once for every period that has passed. */
  exeInterval(delta: number): void {
    if (!this._intervalCallback?.length) return;
    for (const interval of this._intervalCallback.values.slice()) {
      interval.curTime -= delta;
      while (interval.callback && interval.curTime <= 0) {
        interval.curTime += interval.time;
        interval.callback();
        // Without a period there is no next time to reach: once a frame is as often as it gets.
        if (interval.time <= 0) break;
      }
    }
  }

  /** Calls back every `time` milliseconds; answers the number that ends it. */
  setInterval(callback: () => void, time: number): number {
    this._intervalCallback ??= new Dictionary();
    const id = ++this._lastInterval;
    this._intervalCallback.insert(id, { callback, time, curTime: time });
    return id;
  }

  clearInterval(id: number | null | undefined): void {
    const interval = this._intervalCallback?.getValue(id);
    if (!interval) return;
    interval.callback = null;
    this._intervalCallback!.remove(id);
  }

  stop(): void {
    if (!this._start) return;
    this._start = false;
    this._lastTime = NOT_YET;
  }

  /** The stage's time at the last step, not scaled; -1 before the first. */
  getTime(): number {
    return this._lastTime;
  }

  /** Calls back when so many milliseconds have passed; with 0 before this returns. */
  wait(callback: () => void, time: number): void {
    if (time === 0) callback();
    else this.waitObj.push({ fun: callback, time });
  }

  /** Waits that a callback adds start counting in the next step. */
  private _runWaits(delta: number): void {
    const waits = this.waitObj;
    let left = waits.length;
    for (let at = 0; left > 0; left--) {
      const wait = waits[at];
      wait.time -= delta;
      if (wait.time > 0) {
        at++;
        continue;
      }
      // Out of the queue first: should the callback fail, the next step must not run it again.
      waits.splice(at, 1);
      wait.fun();
    }
  }
}

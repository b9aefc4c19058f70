const OPEN = 0;
const TRIPPED = 1;

/**
 * Guards a frame against scripts that never wait: after so many steps, counted over all scripts, the one at hand
 * gives the rest of the frame away.
 */
export class Counter {
  private static _instance?: Counter;
  private _count = 0;
  private readonly _max = 400;
  private _status: typeof OPEN | typeof TRIPPED = OPEN;

  static get instance(): Counter {
    Counter._instance ??= new Counter();
    return Counter._instance;
  }

  add(): void {
    if (this._status === TRIPPED) return;
    if (++this._count >= this._max) this.lock();
  }

  lock(): void {
    this._status = TRIPPED;
  }

  isLock(): boolean {
    return this._status === TRIPPED;
  }

  unLock(): void {
    this._status = OPEN;
    this._count = 0;
  }
}

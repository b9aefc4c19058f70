type Settle<T> = (data?: T) => void;

const RUNNING = 1;
const RESOLVED = 2;
const REJECTED = 3;

/**
 * A result that settles in the same turn: a handler runs inside the call that completes the pair, so a value
 * is there within the frame that asked for it. It can't be chained or awaited.
 */
// biome-ignore lint/suspicious/noExplicitAny: callers that don't care for the value leave its type out
export class NPromise<T = any> {
  private _status = 0;
  private _resolveData?: T;
  private _rejectData?: unknown;
  private _resolveFunc?: (data: T) => void;
  private _rejectFunc?: (data: unknown) => void;

  constructor(starter: (resolve: Settle<T>, reject: Settle<unknown>) => void) {
    this._status = RUNNING;
    starter(
      data => {
        this._status = RESOLVED;
        this._resolveData = data;
        this._resolveFunc?.(data as T);
      },
      data => {
        this._status = REJECTED;
        this._rejectData = data;
        this._rejectFunc?.(data);
      },
    );
  }

  /** Stores the handlers in place of earlier ones; runs the fitting one at once when the result is there. */
  // biome-ignore lint/suspicious/noThenProperty: the engine never awaits these results
  then(onResolved: (data: T) => void, onRejected?: (data: unknown) => void): void {
    this._resolveFunc = onResolved;
    this._rejectFunc = onRejected;
    if (this._status === RESOLVED) onResolved(this._resolveData as T);
    else if (this._status === REJECTED) onRejected?.(this._rejectData);
  }

  /** Resolves with all results, in order, once every member has resolved; rejections aren't observed. */
  static all<T>(members: NPromise<T>[]): NPromise<T[]> {
    return new NPromise<T[]>(resolve => {
      const results: T[] = [];
      let open = members.length;
      if (open === 0) resolve(results);
      members.forEach((member, at) => {
        member.then(data => {
          results[at] = data;
          if (--open === 0) resolve(results);
        });
      });
    });
  }
}

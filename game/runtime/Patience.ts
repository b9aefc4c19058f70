import { host } from './host';
import { inThisRun } from './inThisRun';
import { whenAll } from './whenAll';

/** Milliseconds without anything new, after which nobody waits any more for what the story can do without. */
const LONGEST = 5000;
/** The same for what a shop shows: without it the reader can't buy anything. */
export const FOR_SHOP = 15_000;

/** Somebody who waits, but not for long: he goes on when all is there, or when nothing more comes. */
export class Patience {
  /** Nobody waits any more. */
  isOver = false;
  private readonly _goOn: () => void;
  private _timer: number | null = null;

  constructor(
    goOn: () => void,
    private readonly _longest = LONGEST,
  ) {
    this._goOn = inThisRun(goOn);
    this.renew();
  }

  /** Something has come, and more may. */
  renew(): void {
    if (this.isOver) return;
    host.SAL_clearTimeout(this._timer);
    this._timer = host.SAL_setTimeout(() => this.end(), this._longest);
  }

  end(): void {
    if (this.isOver) return;
    this.isOver = true;
    host.SAL_clearTimeout(this._timer);
    this._goOn();
  }
}

/** Somebody who waits for several errands. */
export function awaitAll<T>(
  items: Iterable<T>,
  run: (item: T, done: () => void) => void,
  goOn: () => void,
): void {
  const patience = new Patience(goOn);
  const runOne = (item: T, done: () => void) =>
    run(item, () => {
      patience.renew();
      done();
    });
  whenAll(items, runOne, () => patience.end());
}

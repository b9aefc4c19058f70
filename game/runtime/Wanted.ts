import { rt } from './globals';
import { host } from './host';
import { once } from './once';

/** Milliseconds until something that got lost is asked for again. Each time the pause is twice as long. */
const FIRST_PAUSE = 1000;
const LONGEST_PAUSE = 30_000;

/** Milliseconds in which small requests are answered. */
export const SILENCE = 15_000;

interface Circumstances {
  /** It has just got lost: it's asked for after a pause. */
  isLost?: boolean;
  /** Milliseconds without an answer, after which it's asked for once more; then twice as many. Large files take their time. */
  silence?: number;
}

/** Answers once, with what was asked for or that it got lost. */
type Ask<T> = (come: (found: T) => void, lost: () => void) => void;

/** Of all that is wanted: asks at once for what has got lost. */
const hurries = new Set<() => void>();

export function networkIsBack(): void {
  for (const hurry of [...hurries]) hurry();
}

/**
 * Something that is asked for until it comes: after longer and longer pauses, and at once when the network is back. It
 * comes once, and not at all when nobody wants it any more, or in another run.
 */
export class Wanted<T = void> {
  private readonly _run = rt.tv;
  private _pause = FIRST_PAUSE;
  private _silence: number;
  /** Runs until the next request. */
  private _next: number | null = null;
  private readonly _hurry = () => {
    this._pause = FIRST_PAUSE;
    if (this._next !== null) this._askNow();
  };

  private readonly _askAnew = () => {
    this._silence *= 2;
    this._askNow();
  };

  constructor(
    private readonly _ask: Ask<T>,
    private readonly _take: (found: T) => void,
    { isLost = false, silence = 0 }: Circumstances = {},
  ) {
    this._silence = silence;
    hurries.add(this._hurry);
    if (isLost) this._wait();
    else this._askNow();
  }

  end(): void {
    hurries.delete(this._hurry);
    host.SAL_clearTimeout(this._next);
    this._next = null;
  }

  private get _isWanted(): boolean {
    return hurries.has(this._hurry) && rt.tv === this._run;
  }

  private _askNow(): void {
    host.SAL_clearTimeout(this._next);
    this._next = null;
    if (!this._isWanted) {
      this.end();
      return;
    }
    const answered = once((answer: () => void) => {
      if (this._isWanted) answer();
      else this.end();
    });
    if (this._silence) this._next = host.SAL_setTimeout(this._askAnew, this._silence);
    this._ask(
      found =>
        answered(() => {
          this.end();
          this._take(found);
        }),
      () => answered(() => this._wait()),
    );
  }

  private _wait(): void {
    host.SAL_clearTimeout(this._next);
    this._next = host.SAL_setTimeout(() => this._askNow(), this._pause);
    this._pause = Math.min(this._pause * 2, LONGEST_PAUSE);
  }
}

import { host } from './host';

/** Milliseconds until what got lost is asked for again. Each time the pause is twice as long. */
const FIRST_PAUSE = 1000;
const LONGEST_PAUSE = 60_000;
/** The same where the reader sees that something is missing. */
export const WHILE_SEEN = 5000;

/** Those that wait until they ask again. */
const waiting = new Set<Wish>();

/** Something from the network that got lost on the way is asked for again until it comes, or nobody wants it any more. */
export class Wish {
  private _isLost = false;
  private _pause = FIRST_PAUSE;
  private _timer: number | undefined;

  constructor(
    private readonly _ask: () => void,
    private readonly _longestPause = LONGEST_PAUSE,
  ) {}

  /** Whether it has been missed since it was wanted. */
  get isLost(): boolean {
    return this._isLost;
  }

  /** It got lost, for the first time or once more. */
  lose(): void {
    this._stopWaiting();
    this._isLost = true;
    waiting.add(this);
    this._timer = host.SAL_setTimeout(() => this.askAgain(), this._pause);
    this._pause = Math.min(this._pause * 2, this._longestPause);
  }

  /** It's there. If it had been lost the connection is back, and all others ask at once. */
  come(): void {
    const wasLost = this._isLost;
    this.end();
    if (!wasLost) return;
    // One that comes before its call returns has asked the others itself.
    for (const other of [...waiting]) if (waiting.has(other)) other.askAgain();
  }

  /** Nobody wants it any more, or something else in its place. */
  end(): void {
    this._stopWaiting();
    this._isLost = false;
    this._pause = FIRST_PAUSE;
  }

  askAgain(): void {
    this._stopWaiting();
    this._ask();
  }

  private _stopWaiting(): void {
    if (waiting.delete(this)) host.SAL_clearTimeout(this._timer);
  }
}

import type { HostElement, MaybeElement } from '../../../host/HostApi';
import { host } from './host';

type Callback = (() => void) | null | undefined;

/** Milliseconds until a lost picture is asked for again. Each time the pause is twice as long. */
const FIRST_PAUSE = 1000;
const LONGEST_PAUSE = 60_000;

const wishes = new WeakMap<object, PictureWish>();
/** Those that wait until they ask again. */
const waiting = new Set<PictureWish>();

/**
 * The picture that an element is to show. One that got lost on the way is asked for again until it comes, another one is
 * wanted in its place, or the element has gone: whoever has been told of the loss hears of the picture then.
 */
export class PictureWish {
  private _url = '';
  private _element: HostElement | undefined;
  /** Answers that are still to come: each request gets one. */
  private _open = 0;
  private _isLost = false;
  private _pause = FIRST_PAUSE;
  private _timer: number | undefined;

  private constructor(
    private readonly _onLoaded: Callback,
    private readonly _onFailed: Callback,
  ) {}

  /** Makes a picture element. */
  static make(url: string, onLoaded: Callback, onFailed: Callback, revert: boolean): HostElement {
    const wish = new PictureWish(onLoaded, onFailed);
    wish._want(url);
    const [come, lose] = [() => wish._come(), () => wish._lose()];
    const element = host.SALSprite(url, come, lose, revert);
    wish._element = element;
    if (isRecord(element)) wishes.set(element, wish);
    return element;
  }

  /** The element is to show another picture, or none. */
  static change(element: MaybeElement, url: unknown): void {
    if (isRecord(element)) wishes.get(element)?._want(url);
  }

  private _want(url: unknown): void {
    this._stopWaiting();
    this._url = typeof url === 'string' ? url : '';
    this._isLost = false;
    this._pause = FIRST_PAUSE;
    if (this._url) this._open++;
  }

  private _come(): void {
    this._open--;
    const wasLost = this._isLost;
    this._isLost = false;
    this._onLoaded?.();
    // The connection is back.
    if (wasLost) for (const other of [...waiting]) other._askAgain();
  }

  private _lose(): void {
    this._open--;
    const isKnown = this._isLost;
    if (this._open <= 0 && this._url) {
      this._isLost = true;
      waiting.add(this);
      this._timer = host.SAL_setTimeout(() => this._askAgain(), this._pause);
      this._pause = Math.min(this._pause * 2, LONGEST_PAUSE);
    }
    if (!isKnown) this._onFailed?.();
  }

  private _askAgain(): void {
    this._stopWaiting();
    this._open++;
    host.SAL_resetElement(this._element, this._url);
  }

  private _stopWaiting(): void {
    if (waiting.delete(this)) host.SAL_clearTimeout(this._timer);
  }
}

/** Hosts may name their elements with numbers or texts; those can't be told from others that come later. */
function isRecord(element: MaybeElement): element is HostElement {
  return typeof element === 'object' && element !== null;
}

import type { HostElement, MaybeElement } from '../../../host/HostApi';
import { host } from './host';
import { Wish } from './Wish';

type Callback = (() => void) | null | undefined;

const wishes = new WeakMap<object, PictureWish>();

/** While the host is asked for a picture: some hosts answer before that call returns. */
let isAsking = false;

/**
 * The picture that an element is to show. One that got lost on the way is asked for again until it comes, another one is
 * wanted in its place, or the element has gone: whoever has been told of the loss hears of the picture then. Whoever asks
 * has the element, and the time to listen to it, before he hears anything.
 */
export class PictureWish {
  private _url = '';
  private _element: HostElement | undefined;
  /** Answers that are still to come: each request gets one. */
  private _open = 0;
  private _isOver = false;
  private readonly _wish = new Wish(() => this._askAgain());

  private constructor(
    private readonly _onLoaded: Callback,
    private readonly _onFailed: Callback,
  ) {}

  /** Makes a picture element. */
  static make(url: string, onLoaded: Callback, onFailed: Callback, revert: boolean): HostElement {
    const wish = new PictureWish(onLoaded, onFailed);
    wish._want(url);
    const [come, lose] = [() => wish._hear(wish._come), () => wish._hear(wish._lose)];
    isAsking = true;
    try {
      const element = host.SALSprite(url, come, lose, revert);
      wish._element = element;
      if (isRecord(element)) wishes.set(element, wish);
      return element;
    } finally {
      isAsking = false;
    }
  }

  /** The element is to show something else, or nothing. */
  static change(element: MaybeElement, content: unknown): void {
    if (isRecord(element)) wishes.get(element)?._want(content);
    PictureWish._reset(element, content);
  }

  /** The element is about to go. */
  static end(element: MaybeElement): void {
    const wish = isRecord(element) && wishes.get(element);
    if (!wish) return;
    wish._want('');
    wish._isOver = true;
    // Else the table would keep room for each element that there has ever been, until it's looked over.
    wishes.delete(element);
  }

  private static _reset(element: MaybeElement, content: unknown): void {
    isAsking = true;
    try {
      host.SAL_resetElement(element, content);
    } finally {
      isAsking = false;
    }
  }

  private _hear(answer: () => void): void {
    if (!isAsking) answer.call(this);
    else
      Promise.resolve().then(() => {
        if (!this._isOver) answer.call(this);
      });
  }

  private _want(url: unknown): void {
    this._wish.end();
    this._url = typeof url === 'string' ? url : '';
    if (this._url) this._open++;
  }

  private _come(): void {
    this._open--;
    this._wish.come();
    this._onLoaded?.();
  }

  private _lose(): void {
    this._open--;
    const isKnown = this._wish.isLost;
    if (this._open <= 0 && this._url) this._wish.lose();
    if (!isKnown) this._onFailed?.();
  }

  private _askAgain(): void {
    this._open++;
    PictureWish._reset(this._element, this._url);
  }
}

/** Hosts may name their elements with numbers or texts; those can't be told from others that come later. */
function isRecord(element: MaybeElement): element is HostElement {
  return typeof element === 'object' && element !== null;
}

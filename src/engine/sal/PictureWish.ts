import type { HostElement, MaybeElement } from '../../../host/HostApi';
import { host } from './host';
import { Wish } from './Wish';

type Callback = (() => void) | null | undefined;

const wishes = new WeakMap<object, PictureWish>();

/**
 * The picture that an element is to show. One that got lost on the way is asked for again until it comes, another one is
 * wanted in its place, or the element has gone: whoever has been told of the loss hears of the picture then.
 */
export class PictureWish {
  private _url = '';
  private _element: HostElement | undefined;
  /** Answers that are still to come: each request gets one. */
  private _open = 0;
  private readonly _wish = new Wish(() => this._askAgain());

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

  /** The element is about to go. */
  static end(element: MaybeElement): void {
    if (!isRecord(element)) return;
    wishes.get(element)?._want('');
    // Else the table would keep room for each element that there has ever been, until it's looked over.
    wishes.delete(element);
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
    host.SAL_resetElement(this._element, this._url);
  }
}

/** Hosts may name their elements with numbers or texts; those can't be told from others that come later. */
function isRecord(element: MaybeElement): element is HostElement {
  return typeof element === 'object' && element !== null;
}

import { LSprite } from '../../../root/LSprite';
import { SALInterface } from '../../../sal/SALInterface';
import type { ArticleView } from './ArticleView';

/** How long the top and the end of the page stay, in milliseconds. */
const AT_TOP = 1000;
const AT_END = 2000;
/** How far a frame scrolls, as a fraction of the screen's height. */
const STEP = 0.002;

/** Scrolls a page to its end and leaves it: in a recording nobody else does. */
export class PageTour {
  private _isOnWay = false;

  constructor(private readonly _view: ArticleView) {}

  start(): void {
    if (this._isOnWay) return;
    this._isOnWay = true;
    this._after(AT_TOP, () => {
      this._view.body.srcollViewY = 0;
      this._view.body.addEventListener(LSprite.ENTER_FREAM, this._scroll, this);
    });
  }

  private _scroll(): void {
    const { body } = this._view;
    const end = Math.min(body.getBottomY(), 0);
    body.srcollViewY = Math.max(body.srcollViewY - STEP, end);
    if (body.srcollViewY > end) return;
    body.removeEventListener(LSprite.ENTER_FREAM, this._scroll, this);
    this._after(AT_END, () => {
      this._isOnWay = false;
      this._view.end.start();
    });
  }

  private _after(milliseconds: number, next: () => void): void {
    SALInterface.SAL_setTimeout(() => {
      if (!this._view._isDispose) next();
    }, milliseconds);
  }
}

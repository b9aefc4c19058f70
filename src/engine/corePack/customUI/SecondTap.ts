import type { HostTouch } from '../../../../host/HostApi';
import { LSprite } from '../../root/LSprite';
import { WindowStatic } from '../../root/WindowStatic';
import { SALInterface } from '../../sal/SALInterface';

/** A second tap comes within so many milliseconds, and so near to the first, in design pixels. */
const TIME = 300;
const REACH = 60;

/**
 * Readers in a hurry tap twice. When the first tap has brought another page, or the story, the second one would meet what
 * lies there under the finger: it's caught for a moment. All other touches pass.
 */
export class SecondTap extends LSprite {
  private readonly _catcher = new LSprite();
  private _pageBefore = '';
  private _end?: number;

  /** `page` names what is on show. */
  constructor(private readonly _page: () => string) {
    super();
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE } = WindowStatic;
    this.resizeWidthHeight(SCREEN_WIDTH, SCREEN_HEIGHT);
    this.mouseEnable = true;
    this.mouseThrough = true;
    const size = 2 * REACH * BASE_RATIO_SCALE;
    this._catcher.resizeWidthHeight(size, size);
    this._catcher.mouseEnable = true;
    this._catcher.visible = false;
    this.addChild(this._catcher);
    SALInterface.SAL_addTouchDown(this.container, this._press, undefined, this);
    SALInterface.SAL_addTouchUp(this.container, this._release, undefined, this);
  }

  private _press(): void {
    this._pageBefore = this._page();
  }

  /** What is tapped hears of it after this. */
  private _release(touch: HostTouch): void {
    SALInterface.SAL_setTimeout(() => {
      if (!this._isDispose && this._page() !== this._pageBefore) this._catchAt(touch);
    }, 0);
  }

  private _catchAt({ x, y }: HostTouch): void {
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE } = WindowStatic;
    this._catcher.x = (x - REACH * BASE_RATIO_SCALE) / SCREEN_WIDTH;
    this._catcher.y = (y - REACH * BASE_RATIO_SCALE) / SCREEN_HEIGHT;
    this._catcher.visible = true;
    SALInterface.SAL_clearTimeout(this._end);
    this._end = SALInterface.SAL_setTimeout(() => {
      if (!this._isDispose) this._catcher.visible = false;
    }, TIME);
  }
}

import type { HostTouch } from '../../../../host/HostApi';
import { LSprite } from '../../root/LSprite';
import { WindowStatic } from '../../root/WindowStatic';
import { SALInterface } from '../../sal/SALInterface';
import { wallTime } from '../../sal/wallTime';

/** A second tap comes within so many milliseconds, and so near to the first, in design pixels. */
const TIME = 300;
const REACH = 60;

/**
 * Readers in a hurry tap twice. When the first tap has brought another page, a scene or the story, the second one would
 * meet what lies there under the finger: it's caught for a moment. All other touches pass.
 */
export class SecondTap extends LSprite {
  private readonly _catcher = new LSprite();
  private _shown = '';
  private _tap: HostTouch = { x: 0, y: 0 };
  private _tapTime = Number.NEGATIVE_INFINITY;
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
    SALInterface.SAL_addTouchUp(this.container, this._release, undefined, this);
  }

  override __update(): void {
    super.__update();
    const shown = this._page();
    if (shown === this._shown) return;
    this._shown = shown;
    if (wallTime() - this._tapTime < TIME) this._catch();
  }

  private _release(touch: HostTouch): void {
    this._tap = touch;
    this._tapTime = wallTime();
  }

  private _catch(): void {
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE } = WindowStatic;
    this._catcher.x = (this._tap.x - REACH * BASE_RATIO_SCALE) / SCREEN_WIDTH;
    this._catcher.y = (this._tap.y - REACH * BASE_RATIO_SCALE) / SCREEN_HEIGHT;
    this._catcher.visible = true;
    SALInterface.SAL_clearTimeout(this._end);
    this._end = SALInterface.SAL_setTimeout(() => {
      if (!this._isDispose) this._catcher.visible = false;
    }, TIME);
  }
}

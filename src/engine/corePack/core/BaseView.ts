import { STATIC_RES } from '../../resources/STATIC_RES';
import { LSprite } from '../../root/LSprite';
import { WindowStatic } from '../../root/WindowStatic';
import { NqCommon } from '../../sal/NqCommon';
import type { BaseCore } from './BaseCore';
import { tapScene } from './tapScene';

/** A mode's view: fills the screen, with a backdrop that covers what lies behind it, and takes the reader's taps. */
export abstract class BaseView extends LSprite {
  /** The core whose commands it shows. */
  abstract readonly viewCore: BaseCore;
  readonly bg: LSprite;

  constructor(width?: number, height?: number) {
    super(width, height);
    const bg = new LSprite();
    this.bg = bg;
    bg.addEventListener(LSprite.LOAD_COMPLETE, () => {
      bg.scaleX = WindowStatic.SCREEN_WIDTH / bg.width;
      bg.scaleY = WindowStatic.SCREEN_HEIGHT / bg.height;
    });
    if (NqCommon.isShowBlackGround || NqCommon.isStoreBack) bg.src = STATIC_RES.get('engine/img/black.png');
    // Only a chapter that is entered without a curtain does without it.
    NqCommon.isShowBlackGround = true;
    this.addChild(bg);
    this.mouseEnable = true;
    this.addEventListener(LSprite.CLICK, this._tdown, this);
  }

  override get isRestoring(): boolean {
    return this.viewCore?.isRestoring ?? false;
  }

  override get isRebuilt(): boolean {
    return this.viewCore?.isRebuilt ?? super.isRebuilt;
  }

  /** Long texts and options keep their touches to themselves, and hand the taps on here. */
  _tdown(): void {
    tapScene(this.viewCore);
  }
}

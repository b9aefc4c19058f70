import { STATIC_RES } from '../../resources/STATIC_RES';
import { LSprite } from '../../root/LSprite';
import { WindowStatic } from '../../root/WindowStatic';
import { NqCommon } from '../../sal/NqCommon';

/** A mode's view: fills the screen, with a backdrop that covers what lies behind it. */
export class BaseView extends LSprite {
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
  }
}

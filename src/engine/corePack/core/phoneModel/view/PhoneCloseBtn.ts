/*
 * Cuts the button's picture out of the look's atlas, centres it on the sprite's own position and
 * joins it to the shakes that move the call's texts. The constructor subscribes to the shared
 * shake tool and dispose() unsubscribes, so the button must be disposed to leave that tool.
 */
import { HTTPURL } from '../../../../config/HTTPURL';
import { LSprite } from '../../../../root/LSprite';
import { WindowStatic } from '../../../../root/WindowStatic';
import { type ShakeRequest, ShakeTool } from '../../Shake/ShakeTool';
import type { PhoneLook } from '../phoneLook';
import { shakeWithTexts } from './shakeWithTexts';

/** The button that would end the call. It belongs to the picture: a tap on it reads on, as everywhere. */
export class PhoneCloseBtn extends LSprite {
  readonly closeSp = new LSprite();

  constructor(readonly uiData: PhoneLook) {
    super();
    const { x, y, w, h } = uiData.phone.closeBtn.src;
    this.closeSp.scale = WindowStatic.BASE_RATIO_SCALE;
    this.closeSp.setAtlas(HTTPURL.CDN_URL + uiData.pic_src, [x, y, w, h]);
    this.closeSp.setAnchor(0.5, 0.5);
    this.addChild(this.closeSp);
    ShakeTool.getInstance().addEventListener(ShakeTool.SHAKE_EVENT, this.addShake, this);
  }

  addShake(requests: readonly ShakeRequest[]): void {
    shakeWithTexts(this, requests);
  }

  override dispose(): void {
    // A second call must not run the parent's disposal again.
    if (this._isDispose) return;
    ShakeTool.getInstance().removeTarget(this.addShake, this);
    super.dispose();
  }
}

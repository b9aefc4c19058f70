import { OText } from '../display/OText';
import { rt } from '../runtime/globals';
import { get16Color } from '../runtime/helpers';
import { host } from '../runtime/host';
import { ShopDialog } from './ShopDialog';

/** Says what has come of a purchase. */
export class PurchaseResultMessage extends ShopDialog {
  /** A second button leads to the top-up of flowers. */
  constructor(message: string, btn1: string, btn2?: string, callback?: () => void) {
    super();
    this._addPanel();
    const text = new OText(message);
    text.setColor(get16Color('#000000'));
    text.setPosition((rt.gGameWidth - text.textWidth) / 2, (rt.gGameHeight - text.textHeight) / 2);
    this.addChild(text);
    const close = () => {
      callback?.();
      this.dispose();
    };
    this._addCancel(btn1, close, !btn2);
    if (btn2) this._addConfirm(btn2, () => host.SAL_recharge());
  }
}

import { Panel } from '../display/Panel';
import { host } from '../runtime/host';

/** Says what has come of a purchase. */
export class PurchaseResultMessage extends Panel {
  /** A second button leads to the top-up of flowers. */
  constructor(message: string, btn1: string, btn2?: string, callback?: () => void) {
    super(360, 220);
    this.center(this.addText(message, 0), 0);
    const close = () => {
      callback?.();
      this.dispose();
    };
    this.addButton('dark', btn1, btn2 ? [-160, 40, 145, 46] : [-80, 40, 160, 46], close);
    if (btn2) this.addButton('lit', btn2, [15, 40, 145, 46], () => host.SAL_recharge());
  }
}

import type { OText } from '../display/OText';
import { Panel } from '../display/Panel';
import { paths } from '../runtime/ResPaths';

const LEVEL = 15_000;
const ICON = 72;

/** Tells that a payment has failed, and why. */
export class FailMessageUI extends Panel {
  private readonly _text: OText;

  constructor(callback?: () => void) {
    super(390, 300, paths.SHOP_LOCK_BG);
    this.addPicture(paths.SHOP_FAIL_ICON, [-ICON / 2, -114, ICON, ICON]);
    this._text = this.addText('', -18, 18);
    this.addButton('dark', '好的', [-93, 70, 186, 45], () => {
      this.dispose();
      callback?.();
    });
    this.showAt(LEVEL);
  }

  /** Why it failed. */
  update(text: string): void {
    this._text.setText(text);
    this.center(this._text);
  }
}

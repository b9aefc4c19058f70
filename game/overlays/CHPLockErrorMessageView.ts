import { Panel } from '../display/Panel';
import { paths } from '../runtime/ResPaths';

const LEVEL = 8000;
const TEXT_SIZE = 18;

/** Tells the reader that the network is gone. Nothing waits for it: both buttons close it. */
export class CHPLockErrorMessageView extends Panel {
  constructor() {
    super(480, 320, paths.SHOP_LOCK_BG);
    this.addPicture(paths.hpErrorIcon, [-40, -116, 80, 80]);
    this.addText('网络异常', -14, TEXT_SIZE);
    this.addText('请检查或打开网络后重试', 24, TEXT_SIZE);
    this.addButton('lit', '重试', [-72, 82, 145, 46], () => this.continueView());
    this.addButton('cross', '', [198, -136, 42, 42], () => this.closeView());
    this.showAt(LEVEL);
  }

  continueView(): void {
    this.dispose();
  }

  closeView(): void {
    this.dispose();
  }
}

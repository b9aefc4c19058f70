import type { MaybeElement } from '../../../host/HostApi';
import { SALInterface } from '../sal/SALInterface';
import { LEventListener } from './LEventListener';
import { WindowStatic } from './WindowStatic';

/** As wide as the screen: it cuts off what reaches above and below it, but nothing at the sides. */
export class LClipBand extends LEventListener {
  /** In screen pixels. */
  setHeight(height: number): void {
    this.resizeWidthHeight(WindowStatic.SCREEN_WIDTH, height);
  }

  /** Its area follows as soon as it has its height. */
  protected override _createContainer(): MaybeElement {
    return SALInterface.SALShowContainer(1, 1);
  }
}

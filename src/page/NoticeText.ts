import type { MaybeElement } from '../../host/HostApi';
import { LDisplayObject } from '../engine/root/LDisplayObject';
import { WindowStatic } from '../engine/root/WindowStatic';
import { SALInterface } from '../engine/sal/SALInterface';

/** One plain line of a notice, centred on its place. Sizes are design pixels. */
export class NoticeText extends LDisplayObject {
  constructor(text: string, size: number, colour: readonly [number, number, number], x: number, y: number) {
    super();
    const element = this.container;
    SALInterface.SAL_setTextFontSize(element, size * WindowStatic.BASE_RATIO_SCALE);
    SALInterface.SAL_setTextColor(element, SALInterface.SALColor(...colour, 255));
    SALInterface.SAL_resetElement(element, text);
    const [width] = SALInterface.SAL_getTextSize(element);
    this.innerX = x - width / WindowStatic.BASE_RATIO_SCALE / 2;
    this.innerY = y;
  }

  protected override _createContainer(): MaybeElement {
    return SALInterface.SALText('');
  }
}

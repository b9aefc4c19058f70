import { LCustomText } from '../../../root/LCustomText';
import { WindowStatic } from '../../../root/WindowStatic';
import type { ExGroup } from './ExGroup';

/** A text of a performance. Its font has the size of the screen already, so its scale begins at 1. */
export class ExText extends LCustomText {
  constructor(readonly id: number) {
    super();
  }

  set group(group: ExGroup) {
    if (this.parent !== group) group.addChild(this);
  }

  setScaleX(scale: number): void {
    this.scaleX = scale * WindowStatic.BASE_RATIO_SCALE;
  }

  setScaleY(scale: number): void {
    this.scaleY = scale * WindowStatic.BASE_RATIO_SCALE;
  }
}

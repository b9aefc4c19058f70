import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import type { ExGroup } from './ExGroup';

/** A picture of a performance. It's on the stage once it has a group. */
export class ExSprite extends LSprite {
  constructor(readonly id: number) {
    super();
    this.scale = WindowStatic.BASE_RATIO_SCALE;
  }

  set group(group: ExGroup) {
    if (this.parent !== group) group.addChild(this);
  }

  /** Takes the scale that the picture has in the design. */
  setScaleX(scale: number): void {
    this.scaleX = scale * WindowStatic.BASE_RATIO_SCALE;
  }

  setScaleY(scale: number): void {
    this.scaleY = scale * WindowStatic.BASE_RATIO_SCALE;
  }
}

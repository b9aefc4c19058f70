import { down } from '../../../root/designPixels';
import type { Point } from '../../../root/LDisplayObject';
import { WindowStatic } from '../../../root/WindowStatic';
import { get_scale } from '../../../utils/misc';
import { Portrait } from '../HalfCoreView/Portrait';
import type { PortraitLook } from './bustLook';
import { Side } from './speakerSides';

/** The portrait of a bust speaker: it stands on its foot, and gets smaller rather than leave the screen. */
export class BustPortrait extends Portrait {
  /** Its lower outer corner, in design pixels. */
  private _foot: Point = { x: 0, y: 0 };

  /** Turns the speaker to the middle of the screen. */
  stand(foot: Point, side: Side, zoom: number, look: PortraitLook): void {
    const { back_x, back_y, head_x, head_y, head_anchor_y } = look;
    const { BASE_RATIO_SCALE } = WindowStatic;
    const isRight = side === Side.RIGHT;
    this._foot = foot;
    this.innerX = foot.x;
    this.innerY = foot.y;
    // Roles look to the left by themselves.
    this.head.setAnchor(side, 1);
    this.head.mirrorType = isRight ? 0 : 1;
    this.head.scale = BASE_RATIO_SCALE * zoom * get_scale();
    this.frame.setAnchor(side, head_anchor_y);
    this.frame.mirrorType = isRight ? 1 : 0;
    this.frame.scale = BASE_RATIO_SCALE;
    this.frame.innerX = isRight ? head_x - back_x : back_x - head_x;
    this.frame.innerY = back_y - head_y;
  }

  /** How far the speaker is from his usual place when his head is at the top of the screen, as a fraction of it. */
  get wayToTop(): number {
    return this._headHeight * this.scaleY - this._footY;
  }

  /** The scale when the speaker stands so much lower, as a fraction of the screen. */
  scaleAt(y: number): number {
    const room = this._footY + y - WindowStatic.BASE_RATIO_Y;
    return Math.min(Math.max(room, 0) / this._headHeight || 1, 1);
  }

  /** Where it ends on the screen when the speaker stands in his usual place, whatever shakes it. */
  private get _footY(): number {
    return WindowStatic.BASE_RATIO_Y + down(this._foot.y);
  }

  /** As the head is drawn at full scale, as a fraction of the screen. */
  private get _headHeight(): number {
    return this.head.spHeight / WindowStatic.SCREEN_HEIGHT;
  }
}

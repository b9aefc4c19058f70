import type { MaybeElement } from '../../../../../host/HostApi';
import { LSprite } from '../../../root/LSprite';
import { SALInterface } from '../../../sal/SALInterface';

/** A frame in which a large background comes in: it shows the part of the picture that the camera begins with. */
export class ImgScrollView extends LSprite {
  private _target!: LSprite;

  /** The rest of the picture would be on the screen before its time. */
  protected override _createContainer(): MaybeElement {
    return SALInterface.SALShowContainer(1, 1);
  }

  /** The picture in the frame. */
  get target(): LSprite {
    return this._target;
  }

  set target(picture: LSprite) {
    this._target = picture;
    this.addChild(picture);
  }

  /** Makes the frame as large as its picture, so that the camera can go over all of it. */
  resetWidthHeight(): void {
    const { target } = this;
    this.resizeWidthHeight(target.width * target.scaleX, target.height * target.scaleY);
    target.x = 0;
    target.y = 0;
  }
}

import { LSprite } from '../../../root/LSprite';

/** A frame as large as the usual background, in which a larger picture shows the part that the camera begins with. */
export class ImgScrollView extends LSprite {
  private _target!: LSprite;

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

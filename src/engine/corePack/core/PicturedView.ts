import type { LSprite } from '../../root/LSprite';
import { PublicWatch } from '../../root/PublicWatch';
import { ImageLayer } from '../layer/ImageLayer';
import type { BaseEvent } from './cmdEvent/BaseEvent';
import type { GradualImage } from './cmdEvent/GradualImage';
import type { ImageChange } from './cmdEvent/ImageEvent';
import type { MirrorImage } from './cmdEvent/MirrorImage';
import type { MoveImage } from './cmdEvent/MoveImage';
import type { RotateImage } from './cmdEvent/RotateImage';
import type { ScaleImage } from './cmdEvent/ScaleImage';
import { OverlaidView } from './OverlaidView';

/** Where image commands find their picture; 2, 3 and 4 are the roles on the left, in the centre and on the right. */
export const ImageTarget = {
  NUMBERED: 0,
  BACKGROUND: 1,
  LEFT_ROLE: 2,
  RIGHT_ROLE: 4,
  FOREGROUND: 5,
  ILLUSTRATION: 6,
} as const;

/** A scene over which the story lays pictures; what it does to them, it may do to parts of the scene as well. */
export abstract class PicturedView extends OverlaidView {
  add_image(command: BaseEvent): void {
    this._noticeImages(ImageLayer.ADDIMAGE, command);
  }

  delete_image(command: BaseEvent): void {
    this._noticeImages(ImageLayer.DELETEIMAGE, command);
  }

  move_image(command: MoveImage): void {
    this._changeImage(command, ImageLayer.MOVEIMAGE, ImageLayer.move_sprite);
  }

  gradual_image(command: GradualImage): void {
    this._changeImage(command, ImageLayer.GRADUALIMAGE, ImageLayer.gradualImageBySprite);
  }

  scale_image(command: ScaleImage): void {
    this._changeImage(command, ImageLayer.SCALEIMAGE, ImageLayer.scale_image);
  }

  rotate_image(command: RotateImage): void {
    this._changeImage(command, ImageLayer.ROTATEIMAGE, ImageLayer.rotate_image);
  }

  mirror_image(command: MirrorImage): void {
    this._changeImage(command, ImageLayer.MIRRORIMAGE, ImageLayer.mirror_image);
  }

  /** The parts of the scene that image commands of a type change; none where the mode has no such part. */
  partsOf(type: number): LSprite[] {
    if (type === ImageTarget.BACKGROUND) return [this.backGround];
    if (type === ImageTarget.FOREGROUND) return [this.foreGround];
    if (type === ImageTarget.ILLUSTRATION) return [this.current_cg.cgSprit];
    return [];
  }

  protected get _images(): ImageLayer {
    return this._core.imageLayer;
  }

  protected _changeParts<C extends ImageChange>(
    command: C,
    change: (picture: LSprite, command: C) => void,
  ): void {
    for (const picture of this.partsOf(command.imageType)) change(picture, command);
  }

  private _noticeImages(notice: string, command: BaseEvent): void {
    PublicWatch.instance.observe.notice(notice, command, this._images.id);
  }

  protected _changeImage<C extends ImageChange>(
    command: C,
    notice: string,
    change: (picture: LSprite, command: C) => void,
  ): void {
    if (command.imageType === ImageTarget.NUMBERED) {
      this._noticeImages(notice, command);
      return;
    }
    command.init();
    this._changeParts(command, change);
    command.finish = true;
  }
}

import type { LSprite } from '../../root/LSprite';
import { PublicWatch } from '../../root/PublicWatch';
import { ImageLayer } from '../layer/ImageLayer';
import type { BaseView } from './BaseView';
import type { BaseEvent } from './cmdEvent/BaseEvent';
import type { GradualImage } from './cmdEvent/GradualImage';
import type { ImageChange } from './cmdEvent/ImageEvent';
import type { MirrorImage } from './cmdEvent/MirrorImage';
import type { MoveImage } from './cmdEvent/MoveImage';
import type { RotateImage } from './cmdEvent/RotateImage';
import type { ScaleImage } from './cmdEvent/ScaleImage';

// biome-ignore lint/suspicious/noExplicitAny: the language asks it of a class that extends whatever it's given
type ViewClass = abstract new (...args: any[]) => BaseView;

/** A view over which the story lays numbered pictures: what commands do to them, the image layer of its core does. */
export function withPictures<Base extends ViewClass>(View: Base) {
  abstract class WithPictures extends View {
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

    /** `_change` does the same to a picture of the view itself, where it has some that commands may be about. */
    protected _changeImage<C extends ImageChange>(
      command: C,
      notice: string,
      _change: (picture: LSprite, command: C) => void,
    ): void {
      this._noticeImages(notice, command);
    }

    private _noticeImages(notice: string, command: BaseEvent): void {
      PublicWatch.instance.observe.notice(notice, command, this.viewCore.imageLayer.id);
    }
  }
  return WithPictures;
}

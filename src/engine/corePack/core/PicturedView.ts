import type { LSprite } from '../../root/LSprite';
import type { ImageLayer } from '../layer/ImageLayer';
import type { ImageChange } from './cmdEvent/ImageEvent';
import { OverlaidView } from './OverlaidView';
import { withPictures } from './withPictures';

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
export abstract class PicturedView extends withPictures(OverlaidView) {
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

  protected override _changeImage<C extends ImageChange>(
    command: C,
    notice: string,
    change: (picture: LSprite, command: C) => void,
  ): void {
    if (command.imageType === ImageTarget.NUMBERED) {
      super._changeImage(command, notice, change);
      return;
    }
    command.init();
    this._changeParts(command, change);
    command.finish = true;
  }
}

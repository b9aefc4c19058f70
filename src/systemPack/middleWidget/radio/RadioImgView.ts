import { ImgView } from '../picture/ImgView';
import { PictureState } from '../picture/PictureTouches';

/** A picture that a tap selects and the next one lets go. It needs a look for that: a focused picture or colour. */
export class RadioImgView extends ImgView {
  private _select = false;

  get select(): boolean {
    return this._select;
  }

  override changeStatus(status: number): void {
    super.changeStatus(status);
    if (status === PictureState.PRESSED) return;
    this._select = status === PictureState.FOCUSED;
    this._finger.isFocused = this._select;
    this.dispatch('dataChange', { target: this, select: this._select });
  }
}

import type { ImgView } from './ImgView';

/** What the reader's finger does to a picture. */
export const PictureState = { NORMAL: 0, FOCUSED: 1, PRESSED: 2 } as const;

/** Gives a picture the look that it has while it's held down, and the one that each second tap takes away. */
export class PictureTouches {
  /** Turned by each tap. */
  isFocused = false;
  private _isPressedHere = false;

  constructor(private readonly _picture: ImgView) {
    _picture.touchDown(this._onDown, this);
    _picture.touchUp(this._onUp, this);
    _picture.touchCancel(this._onCancel, this);
  }

  private _onDown(): void {
    const { pressed, pressedColor } = this._picture;
    this._isPressedHere = true;
    if (pressed || pressedColor) this._picture.changeStatus(PictureState.PRESSED);
  }

  /** A finger may come from elsewhere and be lifted here: that's no tap. */
  private _onUp(): void {
    if (!this._isPressedHere) return;
    const { focused, focusedColor, status } = this._picture;
    this._isPressedHere = false;
    this.isFocused = !this.isFocused;
    if (this.isFocused && (focused || focusedColor)) this._picture.changeStatus(PictureState.FOCUSED);
    else if (status !== PictureState.NORMAL) this._picture.changeStatus(PictureState.NORMAL);
  }

  /** The finger has left, or drags what the picture stands in. */
  private _onCancel(): void {
    this._isPressedHere = false;
    if (this._picture.status !== PictureState.PRESSED) return;
    this._picture.changeStatus(this.isFocused ? PictureState.FOCUSED : PictureState.NORMAL);
  }
}

import { asOpacity, ImageChange } from './ImageEvent';

/** Fades a picture. */
export class GradualImage extends ImageChange {
  startAlpha?: number;
  targetAlpha?: number;

  override init(): void {
    this._readPicture();
    this._read(['startAlpha', 'targetAlpha'], asOpacity);
    this._readTime();
  }
}

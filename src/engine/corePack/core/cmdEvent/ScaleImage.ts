import { asFactor, ImageChange } from './ImageEvent';

/** Makes a picture larger or smaller. */
export class ScaleImage extends ImageChange {
  /** The point that stays in place, in fractions of the picture; 0, 0 is the picture's own anchor. */
  scaleCenter = [0, 0];
  startScaleX?: number;
  startScaleY?: number;
  targetScaleX?: number;
  targetScaleY?: number;

  override init(): void {
    this._readPicture();
    this.scaleCenter = [...(this.argv.scaleCenter ?? [0, 0])];
    this._read(['startScaleX', 'startScaleY', 'targetScaleX', 'targetScaleY'], asFactor);
    this._readTime();
  }
}

import { ImageChange } from './ImageEvent';

/** Turns a picture. */
export class RotateImage extends ImageChange {
  /** The point around which it turns, in fractions of the picture. */
  rotateCenter = [0, 0];
  /** In degrees. */
  startAngle?: number;
  targetAngle?: number;

  override init(): void {
    this._readPicture();
    this.rotateCenter = [...(this.argv.rotateCenter ?? [0, 0])];
    this._read(['startAngle', 'targetAngle']);
    this._readTime();
  }
}

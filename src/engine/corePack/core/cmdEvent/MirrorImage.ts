import { ImageChange } from './ImageEvent';

/** Mirrors a picture. */
export class MirrorImage extends ImageChange {
  /** 1: left and right change places. */
  mirror = 0;

  override init(): void {
    this._readPicture();
    this._read(['mirror']);
  }
}

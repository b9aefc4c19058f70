import { ImageChange } from './ImageEvent';

/** Moves a picture. */
export class MoveImage extends ImageChange {
  /** Where the picture is put first; in pixels of the design, like the target. */
  startX?: number;
  startY?: number;
  targetX?: number;
  targetY?: number;

  /** 1: the target is a distance. */
  get type(): number {
    return Number(this.argv.targetPos);
  }

  override init(): void {
    this._readPicture();
    this._read(['startX', 'startY', 'targetX', 'targetY']);
    this._readTime();
  }
}

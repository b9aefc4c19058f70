import { asFactor, asOpacity, ImageEvent, readNumber } from './ImageEvent';
import type { Operand } from './operations';

const LAYERS = 30;

/** Puts a picture on an image layer. */
export class AddImage extends ImageEvent {
  /** In pixels of the design. */
  x = 0;
  y = 0;
  scaleX = 1;
  scaleY = 1;
  alpha = 1;
  /** Left, top, width and height of the part to show; without all four the whole picture is shown. */
  clipArr: number[] = [];
  /** 1: left and right change places. */
  mirror = 0;

  override init(): void {
    this._read(['x', 'y']);
    this._read(['scaleX', 'scaleY'], asFactor);
    this._read(['alpha'], asOpacity);
    this._readClip();
    this._read(['mirror']);
    this._readPicture();
    if (this.layer !== undefined) this.layer = Math.min(Math.max(this.layer, 1), LAYERS);
  }

  private _readClip(): void {
    const operands: Operand[] = this.argv.clipArr ?? [];
    this.clipArr = [];
    if (operands.length !== 4) return;
    for (const operand of operands) readNumber(operand, value => this.clipArr.push(value));
  }
}

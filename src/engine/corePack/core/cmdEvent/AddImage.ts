import { asFactor, asOpacity, ImageEvent, layerOf, readNumber } from './ImageEvent';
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
    // Scripts have the layer beside the picture's operand or in it.
    const layer = layerOf(this.argv) ?? this.layer;
    if (layer !== undefined) this.layer = Math.min(Math.max(layer, 1), LAYERS);
  }

  private _readClip(): void {
    const operands: Operand[] = this.argv.clipArr ?? [];
    this.clipArr = [];
    if (operands.length !== 4) return;
    for (const operand of operands) readNumber(operand, value => this.clipArr.push(value));
  }
}

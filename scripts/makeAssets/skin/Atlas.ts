import type { AtlasRect } from '../../../src/engine/corePack/file/UIData';
import { at, type Context, type Paint, picture } from '../draw';

/** Between two parts, so that scaled pictures don't bleed into each other. */
const GAP = 4;

/** Collects the parts of an interface in one picture, in rows from the top. */
export class Atlas {
  private readonly _parts: [rect: AtlasRect, paint: Paint][] = [];
  private _x = 0;
  private _y = 0;
  private _rowHeight = 0;

  constructor(
    readonly width: number,
    readonly height: number,
  ) {}

  /** Answers where the part lies. It's painted from its own corner. */
  add(w: number, h: number, paint: Paint): AtlasRect {
    if (this._x + w > this.width) {
      this._x = 0;
      this._y += this._rowHeight + GAP;
      this._rowHeight = 0;
    }
    if (this._y + h > this.height) throw new Error(`the atlas has no room for a part of ${w} by ${h}`);
    const rect = { x: this._x, y: this._y, w, h };
    this._parts.push([rect, paint]);
    this._x += w + GAP;
    this._rowHeight = Math.max(this._rowHeight, h);
    return rect;
  }

  /** The picture with all parts. */
  get file(): Buffer {
    return picture(this.width, this.height, context => this._paint(context), 'png');
  }

  private _paint(context: Context): void {
    for (const [{ x, y, w, h }, paint] of this._parts) {
      at(context, x, y, () => {
        context.beginPath();
        context.rect(0, 0, w, h);
        context.clip();
        paint(context, w, h);
      });
    }
  }
}

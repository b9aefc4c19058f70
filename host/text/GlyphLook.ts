import type { PageGlyph } from './GlyphStore';
import type { Pen } from './Pen';
import type { TextFont } from './TextFont';

/** How a text is painted, beside its font. Colours are as a canvas takes them, widths and offsets in pixels. */
export interface Paint {
  color: string;
  outline?: { width: number; color: string };
  shadow?: { blur: number; color: string; offsetX: number; offsetY: number };
  underline: boolean;
}

/** Room for a glyph around the point where the pen stands on the baseline, in whole pixels. */
export interface GlyphBox {
  left: number;
  right: number;
  up: number;
  down: number;
}

/** Where the baseline lies below the top of a character, as a fraction of the size: one for all fonts. */
const ASCENT = 0.88;

/** What an ordinary character reaches above and below the baseline, as fractions of the size. */
const REACH_UP = 1;
const REACH_DOWN = 0.3;

/** Soft edges and thickened strokes go beyond what the font tells. */
const MARGIN = 0.04;

const UNDERLINE_DEPTH = 0.12;
const UNDERLINE_WEIGHT = 1 / 18;

/** A font with its colour and effects: characters of one look have the same pixels wherever they stand. */
export class GlyphLook {
  /** Whole pixels from the top of a character to the baseline. */
  readonly ascent: number;
  /** Those drawn so far, by character. */
  readonly glyphs = new Map<string, PageGlyph>();

  constructor(
    readonly font: TextFont,
    readonly paint: Paint,
    /** Pixels that the underline goes on after a character, to meet the next one's. */
    private readonly _spacing: number,
  ) {
    this.ascent = Math.round(font.size * ASCENT);
  }

  /** Texts with equal keys look the same. */
  static keyOf(font: TextFont, paint: Paint, spacing: number): string {
    const { outline, shadow } = paint;
    let key = `${font.css}|${paint.color}`;
    if (outline) key += `|o${outline.width},${outline.color}`;
    if (shadow) key += `|s${shadow.blur},${shadow.color},${shadow.offsetX},${shadow.offsetY}`;
    if (paint.underline) key += `|u${spacing}`;
    return key;
  }

  boxOf(character: string): GlyphBox {
    const { font, paint } = this;
    const { size } = font;
    const ink = font.ruler.measure(character, font.css);
    const outline = paint.outline?.width ?? 0;
    const margin = 1 + size * MARGIN + outline;
    const box = {
      left: Math.max(ink.actualBoundingBoxLeft, 0) + margin,
      right: Math.max(ink.actualBoundingBoxRight, font.widthOf(character) + this._spacing) + margin,
      up: Math.max(ink.actualBoundingBoxAscent, size * REACH_UP) + outline,
      down: Math.max(ink.actualBoundingBoxDescent, size * REACH_DOWN) + outline,
    };
    const { shadow } = paint;
    if (shadow) {
      box.left += Math.max(shadow.blur - shadow.offsetX, 0);
      box.right += Math.max(shadow.blur + shadow.offsetX, 0);
      box.up += Math.max(shadow.blur - shadow.offsetY, 0);
      box.down += Math.max(shadow.blur + shadow.offsetY, 0);
    }
    return {
      left: Math.ceil(box.left),
      right: Math.ceil(box.right),
      up: Math.ceil(box.up),
      down: Math.ceil(box.down),
    };
  }

  /** Draws a character from the pen's point on the baseline. */
  draw(pen: Pen, character: string, x: number, y: number): void {
    const { font, paint } = this;
    const { context } = pen;
    pen.setFont(font.css);
    const { outline, shadow } = paint;
    if (shadow) this._castShadow(context, shadow);
    if (outline) {
      context.lineJoin = 'round';
      // Half of the line lies under the letter.
      context.lineWidth = outline.width * 2;
      context.strokeStyle = outline.color;
      context.strokeText(character, x, y);
      if (shadow) context.shadowColor = 'transparent';
    }
    context.fillStyle = paint.color;
    context.fillText(character, x, y);
    if (paint.underline) this._underline(context, character, x, y);
    if (shadow) context.shadowColor = 'transparent';
  }

  private _castShadow(context: CanvasRenderingContext2D, shadow: NonNullable<Paint['shadow']>): void {
    context.shadowColor = shadow.color;
    context.shadowBlur = shadow.blur;
    context.shadowOffsetX = shadow.offsetX;
    context.shadowOffsetY = shadow.offsetY;
  }

  private _underline(context: CanvasRenderingContext2D, character: string, x: number, y: number): void {
    const { size } = this.font;
    // A whole pixel too long rather than a gap: each character is rounded to its own place.
    const length = Math.ceil(this.font.widthOf(character) + this._spacing);
    const weight = Math.max(Math.round(size * UNDERLINE_WEIGHT), 1);
    context.fillRect(x, y + Math.round(size * UNDERLINE_DEPTH), length, weight);
  }
}

import type { Look, PageGlyph } from './GlyphStore';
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

/**
 * What every glyph has room for above and below the baseline, as fractions of the size. Few need more, so nearly
 * all glyphs of a size fit the same cells.
 */
const REACH_UP = 0.88;
const REACH_DOWN = 0.22;

/** Soft edges and thickened strokes go beyond what the font tells. */
const MARGIN = 0.02;

const UNDERLINE_DEPTH = 0.12;
const UNDERLINE_WEIGHT = 1 / 18;

/** A font with its colour and effects: characters of one look have the same pixels wherever they stand. */
export class GlyphLook implements Look {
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

  shows(character: string): boolean {
    return this.paint.underline || character.trim() !== '';
  }

  boxOf(character: string): GlyphBox {
    const { font } = this;
    const { size } = font;
    const { outline, shadow } = this.paint;
    const ink = font.ruler.measure(character, font.cssOf(character));
    const width = font.widthOf(character) + this._spacing;
    const box = {
      left: Math.max(ink.actualBoundingBoxLeft, 0),
      right: Math.max(ink.actualBoundingBoxRight, width),
      up: Math.max(ink.actualBoundingBoxAscent, size * REACH_UP),
      down: Math.max(ink.actualBoundingBoxDescent, size * REACH_DOWN),
    };
    const margin = Math.ceil(1 + size * MARGIN + (outline?.width ?? 0));
    const { blur = 0, offsetX = 0, offsetY = 0 } = shadow ?? {};
    return {
      left: Math.ceil(box.left + Math.max(blur - offsetX, 0)) + margin,
      right: Math.ceil(box.right + Math.max(blur + offsetX, 0)) + margin,
      up: Math.ceil(box.up + Math.max(blur - offsetY, 0)) + margin,
      down: Math.ceil(box.down + Math.max(blur + offsetY, 0)) + margin,
    };
  }

  /** Draws a character from the pen's point on the baseline. */
  draw(pen: Pen, character: string, x: number, y: number): void {
    const { font, paint } = this;
    const { context } = pen;
    pen.setFont(font.cssOf(character));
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
    // Shadows alone don't grow with the canvas.
    const { a: zoom } = context.getTransform();
    context.shadowColor = shadow.color;
    context.shadowBlur = shadow.blur * zoom;
    context.shadowOffsetX = shadow.offsetX * zoom;
    context.shadowOffsetY = shadow.offsetY * zoom;
  }

  private _underline(context: CanvasRenderingContext2D, character: string, x: number, y: number): void {
    const { size } = this.font;
    // A whole pixel too long rather than a gap: each character is rounded to its own place.
    const length = Math.ceil(this.font.widthOf(character) + this._spacing);
    const weight = Math.max(Math.round(size * UNDERLINE_WEIGHT), 1);
    context.fillRect(x, y + Math.round(size * UNDERLINE_DEPTH), length, weight);
  }
}

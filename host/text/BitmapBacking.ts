import type { Machine } from '../Machine';
import type { BitmapFont } from './BitmapFont';
import { drawFrame } from './drawFrame';
import type { GlyphBox, Paint } from './GlyphLook';
import type { Look, PageGlyph } from './GlyphStore';
import type { Pen } from './Pen';

/** The outline and shadow behind the characters of a bitmap font, whose letters are pictures. */
export class BitmapBacking implements Look {
  readonly ascent = 0;
  readonly glyphs = new Map<string, PageGlyph>();

  constructor(
    private readonly _font: BitmapFont,
    private readonly _paint: Pick<Paint, 'outline' | 'shadow'>,
    private readonly _createCanvas: Machine['createCanvas'],
  ) {}

  static keyOf(font: BitmapFont, { outline, shadow }: Pick<Paint, 'outline' | 'shadow'>): string {
    return `bitmap ${font.number}|${JSON.stringify([outline, shadow])}`;
  }

  shows(character: string): boolean {
    return this._font.glyph(character) !== null;
  }

  boxOf(character: string): GlyphBox {
    const { width, height } = this._font.glyph(character)!.texture;
    const { outline, shadow } = this._paint;
    const margin = Math.ceil(outline?.width ?? 0) + 1;
    const { blur = 0, offsetX = 0, offsetY = 0 } = shadow ?? {};
    return {
      left: Math.ceil(Math.max(blur - offsetX, 0)) + margin,
      right: Math.ceil(width + Math.max(blur + offsetX, 0)) + margin,
      up: Math.ceil(Math.max(blur - offsetY, 0)) + margin,
      down: Math.ceil(height + Math.max(blur + offsetY, 0)) + margin,
    };
  }

  /**
   * Canvases can't fill a picture's shape with a colour, but they can its shadow. So the letter is drawn beside the
   * room for its backing, again and again, and only shadows fall into that room.
   */
  draw({ context: page }: Pen, character: string, x: number, y: number): void {
    const { source, frame } = this._font.glyph(character)!.texture;
    const { left, right, up, down } = this.boxOf(character);
    const width = left + right;
    const height = up + down;
    const draft = this._createCanvas(width * 2, height);
    const context = draft.getContext('2d')!;
    const { outline, shadow } = this._paint;
    const cast = (color: string, blur: number, offsetX: number, offsetY: number) => {
      context.shadowColor = color;
      context.shadowBlur = blur;
      for (const [aside, below] of discOf(outline?.width ?? 0)) {
        context.shadowOffsetX = width + offsetX + aside;
        context.shadowOffsetY = offsetY + below;
        const { width: wide, height: high } = frame;
        drawFrame(context, source, frame, left, up, wide, high);
      }
    };
    if (shadow) cast(shadow.color, shadow.blur, shadow.offsetX, shadow.offsetY);
    if (outline) cast(outline.color, 0, 0, 0);
    page.drawImage(draft, width, 0, width, height, x - left, y - up, width, height);
  }
}

/** Points a pixel apart that fill a disc: a letter drawn at each of them is thicker by the radius on all sides. */
function discOf(radius: number): [left: number, top: number][] {
  const points: [number, number][] = [[0, 0]];
  for (let distance = radius; distance > 0; distance--) {
    const count = Math.max(Math.ceil(2 * Math.PI * distance), 8);
    for (let i = 0; i < count; i++) {
      const angle = (i / count) * 2 * Math.PI;
      points.push([Math.cos(angle) * distance, Math.sin(angle) * distance]);
    }
  }
  return points;
}

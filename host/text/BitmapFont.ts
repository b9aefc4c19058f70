import { Rectangle, Texture } from 'pixi.js';
import type { HostFont } from '../HostApi';
import type { Glyph } from './GlyphStore';
import type { Typeface } from './Typeface';

/** Where a character stands on the pictures of a bitmap font, in pixels; pages count from 0. */
export interface BitmapCharacter {
  character: string;
  page: number;
  x: number;
  y: number;
  width: number;
  height: number;
}

let made = 0;

/** A font that a work brings along as pictures. Its characters keep their own size, whatever the text's is. */
export class BitmapFont implements HostFont, Typeface {
  /** No other font has it; two may come from one address. */
  readonly number = ++made;
  readonly height: number;
  private readonly _characters = new Map<string, BitmapCharacter>();
  private readonly _glyphs = new Map<string, Glyph>();
  private readonly _pages: (Texture | undefined)[] = [];

  constructor(
    readonly name: string,
    characters: readonly BitmapCharacter[],
  ) {
    let height = 0;
    for (const entry of characters) {
      this._characters.set(entry.character, entry);
      height = Math.max(height, entry.height);
    }
    this.height = height;
  }

  get lineHeight(): number {
    return this.height;
  }

  setPage(page: number, picture: Texture): void {
    this._pages[page] = picture;
  }

  /** A character that the font lacks takes no room. */
  widthOf(character: string): number {
    return this._characters.get(character)?.width ?? 0;
  }

  /** Nothing for a character that the font lacks, or whose page isn't there. */
  glyph(character: string): Glyph | null {
    const known = this._glyphs.get(character);
    if (known) return known;
    const entry = this._characters.get(character);
    const page = entry && this._pages[entry.page];
    if (!entry || !page || entry.width <= 0 || entry.height <= 0) return null;
    const frame = new Rectangle(page.frame.x + entry.x, page.frame.y + entry.y, entry.width, entry.height);
    const glyph = { texture: new Texture({ source: page.source, frame }), left: 0, top: 0 };
    this._glyphs.set(character, glyph);
    return glyph;
  }
}

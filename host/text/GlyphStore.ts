import type { Texture } from 'pixi.js';
import type { Machine } from '../Machine';
import { BitmapBacking } from './BitmapBacking';
import type { BitmapFont } from './BitmapFont';
import { type GlyphBox, GlyphLook, type Paint } from './GlyphLook';
import { type GlyphCell, GlyphPage } from './GlyphPage';
import type { Pen } from './Pen';
import { Ruler } from './Ruler';
import { TextFont } from './TextFont';

/** Side of a page in the player's pixels. A page goes to the graphics card whole, so it's kept small. */
const PAGE_SIZE = 1024;

/** Glyphs that no text shows any more are kept on up to this many pages. */
const PAGE_BUDGET = 8;

/** A character's picture. */
export interface Glyph {
  readonly texture: Texture;
  /** Pixels from the pen, and from the top of the character, to the picture's corner. */
  readonly left: number;
  readonly top: number;
}

/** A character's picture on a page; what takes it gives it back. */
export interface PageGlyph extends Glyph {
  readonly cell: GlyphCell;
  /** How many times living texts show it. */
  uses: number;
}

/** What gives characters their pixels; those of one look have the same ones wherever they stand. */
export interface Look {
  /** Whole pixels from the top of a character to the point from which it's drawn. */
  readonly ascent: number;
  /** Those drawn so far, by character. */
  readonly glyphs: Map<string, PageGlyph>;
  /** Whether there is anything to draw of a character. */
  shows(character: string): boolean;
  boxOf(character: string): GlyphBox;
  draw(pen: Pen, character: string, x: number, y: number): void;
}

/** A text with sprites to bring up to date before the next picture is drawn. */
interface WaitingText {
  draw(): void;
}

/**
 * All characters that a host's texts show, each drawn once on pages that the texts share. A story makes an element
 * for each character and thousands live at once, so a known character must cost next to nothing.
 */
export class GlyphStore {
  readonly ruler: Ruler;
  /** What texts that ask for a bitmap font are set in, once a player has installed one. */
  bitmapFont: BitmapFont | null = null;
  /** Living texts that are set in a bitmap font, or wait for one. */
  readonly bitmapTexts = new Set<{ refresh(): void }>();

  private readonly _fonts = new Map<string, TextFont>();
  private readonly _looks = new Map<string, Look>();
  private readonly _pages: GlyphPage[] = [];
  private _waiting: WaitingText[] = [];
  private _swept = false;

  constructor(
    private readonly _machine: Machine,
    private readonly _pageBudget = PAGE_BUDGET,
  ) {
    this.ruler = new Ruler(_machine);
  }

  get pageCount(): number {
    return this._pages.length;
  }

  font(family: string, size: number, bold: boolean): TextFont {
    const key = `${bold}${size}${family}`;
    let font = this._fonts.get(key);
    if (!font) {
      font = new TextFont(this.ruler, family, size, bold);
      this._fonts.set(key, font);
    }
    return font;
  }

  /** Has a text drawn before the next picture. */
  await(text: WaitingText): void {
    this._waiting.push(text);
  }

  /**
   * Draws what changed since the last picture. Renderers call it (by this name, through their runner) before each
   * picture and each capture, so texts are drawn once however often a turn restyles them.
   */
  prerender(): void {
    if (this._waiting.length === 0) return;
    const texts = this._waiting;
    this._waiting = [];
    this._swept = false;
    if (this._pages.length > this._pageBudget) this._sweep();
    for (const text of texts) text.draw();
    for (const page of this._pages) page.upload();
  }

  /** The look for a font and its paint; `spacing` lengthens the underline. */
  look(font: TextFont, paint: Paint, spacing: number): Look {
    return this._lookAt(GlyphLook.keyOf(font, paint, spacing), () => new GlyphLook(font, paint, spacing));
  }

  /** What stands behind the letters of a bitmap font. */
  backing(font: BitmapFont, paint: Pick<Paint, 'outline' | 'shadow'>): Look {
    const { createCanvas } = this._machine;
    return this._lookAt(BitmapBacking.keyOf(font, paint), () => new BitmapBacking(font, paint, createCanvas));
  }

  /** The glyph of a character, drawn now if it's new; nothing for a blank. Give it back when it isn't shown. */
  take(look: Look, character: string): PageGlyph | null {
    let glyph = look.glyphs.get(character);
    if (!glyph) {
      if (!look.shows(character)) return null;
      glyph = this._draw(look, character);
      look.glyphs.set(character, glyph);
    }
    glyph.uses++;
    return glyph;
  }

  give(glyph: PageGlyph): void {
    glyph.uses--;
  }

  private _lookAt(key: string, make: () => Look): Look {
    let look = this._looks.get(key);
    if (!look) {
      look = make();
      this._looks.set(key, look);
    }
    return look;
  }

  private _draw(look: Look, character: string): PageGlyph {
    const box = look.boxOf(character);
    const cell = this._cell(box.left + box.right, box.up + box.down);
    look.draw(cell.page.pen, character, cell.x + box.left, cell.y + box.up);
    return { cell, texture: cell.texture, left: -box.left, top: look.ascent - box.up, uses: 0 };
  }

  /** Takes room where there is some; then that of glyphs out of use; then a page beyond the budget. */
  private _cell(width: number, height: number): GlyphCell {
    const cell = this._findCell(width, height);
    if (cell) return cell;
    if (this._pages.length >= this._pageBudget && !this._swept) {
      this._sweep();
      const freed = this._findCell(width, height);
      if (freed) return freed;
    }
    const side = Math.max(PAGE_SIZE, GlyphPage.cellSide(width, height));
    const { density } = this._machine;
    const page = new GlyphPage(this._machine.createCanvas(side * density, side * density), density);
    this._pages.push(page);
    return page.take(width, height)!;
  }

  private _findCell(width: number, height: number): GlyphCell | null {
    // The first page first, so that the last ones run empty.
    for (const page of this._pages) {
      const cell = page.take(width, height);
      if (cell) return cell;
    }
    return null;
  }

  /** Drops every glyph that no living text shows; once for a picture, since another pass would find none. */
  private _sweep(): void {
    this._swept = true;
    for (const [key, look] of this._looks) {
      for (const [character, glyph] of look.glyphs) {
        if (glyph.uses > 0) continue;
        glyph.cell.page.give(glyph.cell);
        look.glyphs.delete(character);
      }
      if (look.glyphs.size === 0) this._looks.delete(key);
    }
    for (const page of this._pages) page.trim();
    while (this._pages.length > this._pageBudget && this._pages[this._pages.length - 1].isEmpty) {
      this._pages.pop()!.dispose();
    }
  }
}

import type { OByteReader } from '../data/OByteReader';
import { wantPicture } from '../runtime/awaitPictures';
import { fileListFato, hasFileItem, measureText, ORead } from '../runtime/files';
import { rt } from '../runtime/globals';
import { type HostColor, type HostElement, type HostFont, host } from '../runtime/host';
import { inThisRun } from '../runtime/inThisRun';
import { Patience } from '../runtime/Patience';
import { whenAll } from '../runtime/whenAll';

/** The font of the whole work. */
const MAIN_LIST = 'font/font.list';
/** Measures a line when the work's font can't be read. */
const ANY_CHARACTER = '国';

/** Where a character lies in the font's pictures, in pixels. */
interface Glyph {
  character: string;
  page: number;
  x: number;
  y: number;
  width: number;
  height: number;
  /** 0 or less for the width of a whole cell. */
  ownWidth: number;
}

/** Fonts that works bring as pictures. */
export class BitmapFont {
  static getInstance(): BitmapFont {
    rt.fonts ??= new BitmapFont();
    return rt.fonts;
  }

  /** Of a line of the work's font. */
  fontHeight = 0;
  /** Until it has come, the host's own font stands in. */
  isThere = false;
  /** As the font has it, also when that is nothing. */
  blankSpaceW = 0;
  sampleText = ANY_CHARACTER;
  private readonly _glyphs = new Map<string, Glyph>();
  private readonly _pool = new Map<string, HostFont>();

  /** Loads the work's font. It calls back without one, too, and when it takes long. */
  init(callback: () => void): void {
    this._load(MAIN_LIST, true, callback);
  }

  /** Loads another font, which texts take by its list. */
  initBitmapFontObj(listPath: string, isGlobal: boolean, callback: () => void): void {
    if (this._pool.has(listPath)) callback();
    else this._load(listPath, isGlobal, callback);
  }

  getFontFromFontpool(listPath: string): HostFont | null {
    return this._pool.get(listPath) ?? null;
  }

  /** A character in the work's font and size. */
  findBitmapTxt(character: string, color: HostColor): HostElement {
    const text = host.SALText(character, null, true);
    host.SAL_setTextFontSize(text, rt.tv.data.System.FontSize);
    host.SAL_setTextColor(text, color);
    return text;
  }

  getTextWidth(text: string): number {
    return text.split('').reduce((width, character) => width + (this._glyphs.get(character)?.width ?? 0), 0);
  }

  private _load(listPath: string, isGlobal: boolean, callback: () => void): void {
    const patience = new Patience(() => {
      if (isGlobal) this._measure();
      callback();
    });
    ORead(fileListFato(listPath), list => {
      const name = list && readable(list, nameIn);
      if (!name) {
        patience.end();
        return;
      }
      patience.renew();
      ORead(fileListFato(`font/${name}.xfi`), table => {
        patience.renew();
        const all = (table && readable(table, readGlyphs)) ?? [];
        const pages = pagesOf(name, all.length);
        const glyphs = all.filter(({ page }) => page >= 0 && page < pages.length);
        const install = () => this._install(listPath, glyphs, pages, isGlobal, () => patience.end());
        const fetch = (page: string, come: () => void) =>
          wantPicture(page, () => {
            patience.renew();
            come();
          });
        if (glyphs.length) whenAll(pages, fetch, install);
        else patience.end();
      });
    });
  }

  /** Its pictures are there. */
  private _install(
    listPath: string,
    glyphs: Glyph[],
    pages: string[],
    isGlobal: boolean,
    done: () => void,
  ): void {
    this.sampleText = glyphs[0].character;
    for (const glyph of glyphs) this._glyphs.set(glyph.character, glyph);
    const space = glyphs.find(glyph => glyph.character === ' ');
    if (space) this.blankSpaceW = space.ownWidth;
    const installed = inThisRun(() => {
      this._measure();
      this.isThere = true;
      done();
    });
    const font = host.SAL_setBitmapFont(rt.g, glyphs, pages, isGlobal ? installed : null, isGlobal);
    if (isGlobal) return;
    this._pool.set(listPath, font);
    done();
  }

  private _measure(): void {
    this.fontHeight = measureText(this.sampleText)[1];
  }
}

/** Nothing when the file is broken. */
function readable<T>(reader: OByteReader, read: (reader: OByteReader) => T): T | undefined {
  try {
    const result = read(reader);
    return reader.isCutOff ? undefined : result;
  } catch {
    return undefined;
  }
}

/** A font's files are named by its name and size. */
function nameIn(list: OByteReader): string {
  list.readInt32();
  return `${list.readString()}$${list.readInt32()}`;
}

/** Addresses of the font's pictures, as many as the work has. */
function pagesOf(name: string, most: number): string[] {
  const pages: string[] = [];
  while (pages.length < most) {
    const path = `font/${name}$${pages.length + 1}.png`;
    if (!hasFileItem(path)) break;
    pages.push(fileListFato(path));
  }
  return pages;
}

function readGlyphs(table: OByteReader): Glyph[] {
  const [rows, columns, width, height] = Array.from({ length: 4 }, () => table.readInt32());
  return table.readList(each => {
    const cell = each.readInt32();
    const ownWidth = each.readInt32();
    const ownHeight = each.readInt32();
    const page = Math.floor(cell / (rows * columns));
    return {
      character: each.readUString(),
      page,
      x: (cell % columns) * width,
      y: (Math.floor(cell / columns) - rows * page) * height,
      width: ownWidth > 0 ? ownWidth : width,
      height: ownHeight,
      ownWidth,
    };
  });
}

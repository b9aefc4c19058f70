import type { Ruler } from './Ruler';
import type { Typeface } from './Typeface';

/** Stands behind every named family, and is the family of a text that names none. */
export const DEFAULT_FONT_FAMILY =
  '"Noto Sans CJK SC", "PingFang SC", "Microsoft YaHei", "Source Han Sans SC", sans-serif';

/**
 * Fonts for ideographs draw an apostrophe as wide as one of those, in the middle of a word, and put some accented letters
 * together from parts that don't fit.
 */
const LATIN = /^[‘’\u0100-\u024f\u1e00-\u1eff]/;
const LATIN_FAMILY = '"Noto Sans", "Helvetica Neue", Arial';

/** Pixels. */
export const DEFAULT_FONT_SIZE = 24;

/** As a multiple of the font size. */
export const DEFAULT_LINE_HEIGHT = 1.25;

/** Any ideograph: within a font they share one width, so one measurement serves them all. */
const IDEOGRAPH = '\u4e00';

function isIdeograph(character: string): boolean {
  const code = character.charCodeAt(0);
  return character.length === 1 && code >= 0x3400 && code <= 0x9fff;
}

/** A system font at one size and weight. */
export class TextFont implements Typeface {
  /** As a canvas takes it. */
  readonly css: string;
  private readonly _latinCss: string;
  private readonly _widths = new Map<string, number>();

  constructor(
    readonly ruler: Ruler,
    family: string,
    readonly size: number,
    bold: boolean,
  ) {
    // A canvas drops a font name that it can't read and silently keeps the former one.
    const name = family.replace(/["\\\p{Cc}]/gu, '');
    const look = `${bold ? 'bold ' : ''}${size}px ${name && `"${name}", `}`;
    this.css = look + DEFAULT_FONT_FAMILY;
    this._latinCss = `${look}${LATIN_FAMILY}, ${DEFAULT_FONT_FAMILY}`;
  }

  /** The same for a single character. */
  cssOf(character: string): string {
    return LATIN.test(character) ? this._latinCss : this.css;
  }

  get height(): number {
    return this.size;
  }

  get lineHeight(): number {
    return this.size * DEFAULT_LINE_HEIGHT;
  }

  widthOf(character: string): number {
    if (this.ruler.fixedWidths) return this.ruler.fixedWidth(character, this.size);
    const key = isIdeograph(character) ? IDEOGRAPH : character;
    let width = this._widths.get(key);
    if (width === undefined) {
      ({ width } = this.ruler.measure(key, this.cssOf(key)));
      this._widths.set(key, width);
    }
    return width;
  }
}

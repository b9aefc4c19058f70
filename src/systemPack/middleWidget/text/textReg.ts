import { CHARACTER, WORD } from '../../../engine/root/textMarkup';

/*
 * The codes of texts in scenes. They look like those of the story's texts, but "\" may stand in place of "#", alignments
 * hold for a whole text or a paragraph wherever they stand, and what makes no sense is drawn as it was typed.
 */

const MARK = '[!{}…,.\'"?<>()\\[\\]\\-/|。？！，、；：“”‘’（）《》〈〉【】『』「」﹃﹄〔〕—～﹏￥]';

const PIECES = [
  '[#\\\\](?:pa|[pwubics])\\[.*?\\]',
  '[#\\\\]t\\[.+?\\}\\]',
  '[#\\\\][=>h]',
  '\\\\[nr]',
  '\\d+',
  `['"“”‘’]?${WORD}${MARK}?`,
  // A mark stays with the ideograph before it.
  `[\\u4e00-\\u9fa5]?${MARK}`,
  CHARACTER,
];
const TEXT = new RegExp(PIECES.join('|'), 'gu');
const CODE = /^[#\\](?:(pa|[pwubics])\[(.*)\]|[=>h])$/;

const SIZES: Record<string, number> = { xxs: 38, xs: 42, s: 46, m: 50, l: 55, xl: 58, xxl: 62 };
const SMALLEST = 12;
const LARGEST = 300;

/** Cuts a text into codes and into pieces that stay on one line if they can. */
export function textTokens(text: string): string[] {
  return text.match(TEXT) ?? [];
}

/** Whether a token ends its line: a real line break, or, as a code, one that was written as "\n". */
export function isLineBreak(token: string, isPlain: boolean): boolean {
  return token[0] === '\n' || (!isPlain && token === '\\n');
}

/** "#rrggbb" of red, green and blue. */
export function rgb2Hex(components: readonly number[]): string {
  const digits = components.slice(0, 3).map(component => {
    const channel = Math.trunc(Math.min(Math.max(component, 0), 255));
    return channel.toString(16).padStart(2, '0');
  });
  return `#${digits.join('')}`;
}

/** What the codes say so far; what is null follows the widget. */
export class TextMarkup {
  fontColor: string | null = null;
  fontSize: number | null = null;
  /** Of the whole text: "c" for the middle, "r" for the end; the last one holds. */
  align: string | null = null;
  isUnderlined = false;
  fontWeight = 'normal';
  fontStyle = 'normal';
  readonly paraAlignArr: { para: number; align: string }[] = [];

  /** Takes a code in; false when the token is a text. */
  matchEffectText(token: string, para: number): boolean {
    const code = CODE.exec(token);
    if (!code) return false;
    const argument = (code[2] ?? '').replace(/[[\]]/g, '').trim();
    switch (code[1]) {
      case 'c':
        return this._takeColor(argument);
      case 's':
        return this._takeSize(argument);
      case 'p':
      case 'pa':
        if (!/^[lcr]*$/.test(argument)) return false;
        if (code[1] === 'p') this.align = argument || null;
        else this.paraAlignArr.push({ para, align: argument });
        return true;
      case 'u':
      case 'b':
      case 'i':
        if (!/^[onf]*$/.test(argument)) return false;
        this._switch(code[1], argument === 'on');
        return true;
      case 'w':
        return /^\d*$/.test(argument);
      default:
        return true;
    }
  }

  private _switch(code: 'u' | 'b' | 'i', isOn: boolean): void {
    if (code === 'u') this.isUnderlined = isOn;
    else if (code === 'b') this.fontWeight = isOn ? 'bold' : 'normal';
    else this.fontStyle = isOn ? 'italic' : 'normal';
  }

  private _takeColor(argument: string): boolean {
    if (!argument) {
      this.fontColor = null;
      return true;
    }
    const parts = argument.split(',').map(part => (part.trim() ? Number(part) : Number.NaN));
    if (parts.length < 3 || parts.length > 4 || parts.some(Number.isNaN)) return false;
    this.fontColor = rgb2Hex(parts);
    return true;
  }

  private _takeSize(argument: string): boolean {
    if (!/^[xslm\d.-]*$/.test(argument)) return false;
    if (!argument) {
      this.fontSize = null;
      return true;
    }
    const size = /^[xslm]+$/.test(argument) ? SIZES[argument] : Number(argument);
    if (size === undefined || Number.isNaN(size)) return false;
    this.fontSize = Math.min(Math.max(size, SMALLEST), LARGEST);
    return true;
  }
}

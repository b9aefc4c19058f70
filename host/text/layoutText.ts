import type { Typeface } from './Typeface';

/** A character with all marks that combine with it, at its place in the text. */
export interface PlacedCharacter {
  readonly character: string;
  readonly x: number;
  readonly line: number;
}

export interface TextLayout {
  readonly characters: readonly PlacedCharacter[];
  /** The widest line, in pixels. */
  readonly width: number;
  readonly lineCount: number;
}

const MARKS = '[!{}…,.;\'"?<>()\\[\\]\\-/|。？！，、；：“”‘’（）《》〈〉【】『』「」﹃﹄〔〕—～﹏￥]';

const LETTERS = '(?:[\\w\\p{Script=Latin}\\p{Script=Greek}\\p{Script=Cyrillic}]\\p{M}*)+';

/**
 * What stays on one line if it can: a number, a word with its marks, an ideograph with the mark after it. Players
 * measure boxes with a layout of their own that breaks at these places; texts must not come out a line longer.
 */
const UNBROKEN = new RegExp(
  `\\d+|['"“”‘’]?${LETTERS}(?:['"’]${LETTERS})?${MARKS}?|[\\u4e00-\\u9fa5]?${MARKS}|\\p{RI}{2}|[\\s\\S](?:\\p{M}|\\p{EMod}|\\u200d[\\s\\S])*`,
  'gu',
);

/** Characters that don't stand for themselves alone: accents, joined emoji, flags. */
const COMBINING = /\p{M}|\u200d|[\u{10000}-\u{10ffff}]/u;

let segmenter: Intl.Segmenter | undefined;

function charactersOf(text: string): string[] {
  if (text.length === 1) return [text];
  if (!COMBINING.test(text)) return text.split('');
  if (typeof Intl.Segmenter !== 'function') return Array.from(text);
  segmenter ??= new Intl.Segmenter();
  return Array.from(segmenter.segment(text), part => part.segment);
}

/** Sets a text in lines, breaking at line feeds and, when the box has a width, where it is full. */
export function layoutText(text: string, face: Typeface, spacing: number, boxWidth: number): TextLayout {
  const characters: PlacedCharacter[] = [];
  let width = 0;
  let line = 0;
  let x = 0;

  const place = (character: string): void => {
    if (character === '\n') {
      line++;
      x = 0;
      return;
    }
    const advance = face.widthOf(character);
    if (boxWidth > 0 && x > 0 && x + advance > boxWidth) {
      line++;
      x = 0;
    }
    characters.push({ character, x, line });
    width = Math.max(width, x + advance);
    x += advance + spacing;
  };

  if (boxWidth > 0 && text.length > 1) {
    for (const [part] of text.matchAll(UNBROKEN)) {
      const partCharacters = charactersOf(part);
      const partWidth = widthOf(partCharacters, face, spacing);
      if (x > 0 && x + partWidth > boxWidth && partWidth < boxWidth) {
        line++;
        x = 0;
      }
      partCharacters.forEach(place);
    }
  } else {
    charactersOf(text).forEach(place);
  }
  return { characters, width, lineCount: text === '' ? 0 : line + 1 };
}

function widthOf(characters: readonly string[], face: Typeface, spacing: number): number {
  let width = -spacing;
  for (const character of characters) width += face.widthOf(character) + spacing;
  return width;
}

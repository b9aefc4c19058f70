/*
 * Story texts carry codes that say how to show them: "#c[255,0,0]" colours what follows, "#w[2]" pauses, "#=" waits for
 * a tap. Here a text is cut into tokens and a single code is read; what a code does is up to the text that shows it.
 */

export type Alignment = 'l' | 'c' | 'r';

/** How characters look, as far as codes say it; what is absent follows the text around. */
export interface TextStyle {
  /** Screen pixels. */
  fontSize?: number;
  /** Red, green, blue and perhaps alpha, 0 to 255. */
  color?: readonly number[];
  fontWeight?: string;
  fontStyle?: string;
}

/** What a term's code holds: the text on show, which may have codes of its own, and the term's number. */
export interface TermArgument {
  text?: unknown;
  index?: number;
}

export type MarkupCode =
  /** Without a colour the text's own returns. The list may be too short or too long to be one. */
  | { sign: '#c'; color: number[] | null }
  /** Design pixels; null for the text's own size. */
  | { sign: '#s'; size: number | null }
  | { sign: '#p'; align: Alignment }
  | { sign: '#u' | '#b' | '#i'; isOn: boolean }
  /** Milliseconds. */
  | { sign: '#w'; wait: number }
  | { sign: '#=' | '#>' | '#h' }
  | { sign: '#t'; term: TermArgument }
  /** The way to a member of a story object or list. */
  | { sign: '#o' | '#l'; path: string[] };

/** Design pixels by the names that authors use. */
const SIZES: Record<string, number | undefined> = { xxs: 38, xs: 42, s: 46, m: 50, l: 55, xl: 58, xxl: 62 };
const SMALLEST = 12;
const LARGEST = 300;

// The letters of the marks

/** How the text looks from here on, or how long it pauses. */
const LOOKS = 'wpubi';
/** The same; with nothing in the brackets it looks as it did before. */
const LOOKS_OR_NOT = 'cs';
/** The way to a value that stands here. */
const VALUES = 'ol';
const WITHOUT_ARGUMENT = '=>h';

/** A term's record ends with its brace, since its text may hold brackets. */
const TERM = '#t\\[.+?\\}\\]';
const EFFECTS = [
  `#[${VALUES}${LOOKS}]\\[.+?\\]`,
  `#[${LOOKS_OR_NOT}]\\[.*?\\]`,
  TERM,
  `#[${WITHOUT_ARGUMENT}]`,
];
const MARK = '[!{}…,.;\'"?<>()\\[\\]\\-/|。？！，、；：“”‘’（）《》〈〉【】『』「」﹃﹄〔〕—～﹏￥]';
/** What a reader takes for one character: a flag, an accented letter, an emoji with all that is joined to it. */
export const CHARACTER =
  '\\p{RI}{2}|[\\s\\S](?:\\p{M}|\\p{EMod}|[\\u{e0020}-\\u{e007f}]|\\u200d\\p{Extended_Pictographic})*';
/** Letters with their accents, in scripts that have spaces between words. */
const LETTERS = '(?:[\\w\\p{Script=Latin}\\p{Script=Greek}\\p{Script=Cyrillic}]\\p{M}*)+';
/** A word, which may have an apostrophe in it. */
export const WORD = `${LETTERS}(?:['"’]${LETTERS})?`;
/** What stays on one line if it can: a number, a word with its marks, an ideograph with the mark after it. */
const UNBROKEN = [
  '\\\\[nr]',
  '\\d+\\p{M}*',
  `['"“”‘’]?${WORD}${MARK}?`,
  `[\\u4e00-\\u9fa5]?${MARK}`,
  CHARACTER,
];

/** The patterns of the language. */
export const regs = {
  textReg: new RegExp([...EFFECTS, ...UNBROKEN].join('|'), 'gu'),
  effectTextReg: new RegExp(EFFECTS.join('|'), 'u'),
  normalReg: new RegExp(`#[${VALUES}${LOOKS}${LOOKS_OR_NOT}${WITHOUT_ARGUMENT}]`),
  entryReg: new RegExp(TERM),
};
const LOOKS_WITH_ARGUMENTS = new RegExp(`#[${LOOKS}${LOOKS_OR_NOT}]\\[.+?\\]`, 'g');
const MARKS_WITHOUT = new RegExp(`#[${WITHOUT_ARGUMENT}]`, 'g');

const CHARACTERS = new RegExp(CHARACTER, 'gu');
const WHOLE_CODE = new RegExp(`^(?:${EFFECTS.join('|')})$`, 'u');
const PLAIN_NUMBER = /\d+(?:\.\d+)?|\.\d+/g;

/** Marks that belong to the text before them, and those that belong to what follows. */
const CLOSING = new Set('…,.;?!)}]>。？！，、；：”’）》〉】』」﹄〕—～');
const OPENING = new Set('({[<“‘（《〈【『「﹃〔');

/** Cuts a text into codes and into pieces that stay on one line if they can. */
export function tokensOf(text: string): string[] {
  return text.match(regs.textReg) ?? [];
}

/** The characters as a reader counts them: an emoji is one, however many code units it takes. */
export function charactersOf(text: string): string[] {
  return text.length === 1 ? [text] : (text.match(CHARACTERS) ?? []);
}

/** Whether a line shouldn't break between two tokens: before a closing mark, or after an opening one. */
export function holdTogether(token: string, next: string | undefined): boolean {
  if (next === undefined) return false;
  return CLOSING.has(next) || (OPENING.has(token[token.length - 1]) && !/^[#\n]/.test(next));
}

/** Reads a token that is a code; null when it's plain text, or a code whose argument makes no sense. */
export function readCode(token: string): MarkupCode | null {
  if (token[0] !== '#' || !WHOLE_CODE.test(token)) return null;
  const sign = token.slice(0, 2) as MarkupCode['sign'];
  const argument = token.slice(3, -1);
  switch (sign) {
    case '#c':
      return readColor(argument);
    case '#s':
      return readSize(argument);
    case '#p': {
      const align = onlyWord(argument, /^[clr\s[\]]+$/);
      return align && align.length === 1 ? { sign, align: align as Alignment } : null;
    }
    case '#u':
    case '#b': {
      const state = onlyWord(argument, /^[onf\s[\]]+$/);
      return state === 'on' || state === 'off' ? { sign, isOn: state === 'on' } : null;
    }
    case '#i': {
      const [state] = (/^[onf[\]]+$/.test(argument) && argument.match(/on|off/)) || [];
      return state ? { sign, isOn: state === 'on' } : null;
    }
    case '#w':
      return readWait(argument);
    case '#t':
      return readTerm(token.slice(2));
    case '#o':
    case '#l':
      return { sign, path: argument.replace(/[[\]]/g, '').split('.') };
    default:
      return { sign };
  }
}

function readColor(argument: string): MarkupCode | null {
  if (!argument) return { sign: '#c', color: null };
  if (/\[[^\d,\s+-]+$/.test(`[${argument}`)) return null;
  const numbers = argument.match(/[+-]?\d+/g) ?? [];
  return { sign: '#c', color: numbers.map(number => Math.min(Math.max(Number(number), 0), 255)) };
}

function readSize(argument: string): MarkupCode | null {
  if (!argument) return { sign: '#s', size: null };
  const value = argument.replaceAll('[', '');
  if (!value || !/^[xmls\d.\-\s]+$/.test(value)) return null;
  const size = /[xmls]/.test(value) && !/[\d.-]/.test(value) ? SIZES[value.trim()] : Number(value);
  if (size === undefined || Number.isNaN(size)) return null;
  return { sign: '#s', size: Math.min(Math.max(size, SMALLEST), LARGEST) };
}

function readWait(argument: string): MarkupCode | null {
  if (!/^[\d.\s[\]]+$/.test(argument) || argument.split('.').length > 2) return null;
  const numbers = argument.match(PLAIN_NUMBER) ?? [];
  return numbers.length === 1 ? { sign: '#w', wait: Number(numbers[0]) * 1000 } : null;
}

function readTerm(json: string): MarkupCode | null {
  try {
    const [term] = JSON.parse(json) as [TermArgument];
    return term && typeof term === 'object' ? { sign: '#t', term } : null;
  } catch {
    return null;
  }
}

/** The one run of letters in an argument; undefined when it holds others than allowed, or several runs. */
function onlyWord(argument: string, allowed: RegExp): string | undefined {
  const words = allowed.test(argument) ? argument.match(/[a-z]+/g) : null;
  return words?.length === 1 ? words[0] : undefined;
}

/** Whether a token begins like a code, also like one that can't be read. */
export const isCodeLike = (token: string): boolean => token.search(regs.normalReg) === 0;

/** Whether a text consists of codes alone: either all of them with an argument, or all without. */
export function isEmptyEffect(text: string): boolean {
  const trimmed = text.trim();
  if (!trimmed) return false;
  return [LOOKS_WITH_ARGUMENTS, MARKS_WITHOUT].some(marks => !trimmed.replace(marks, '').trim());
}

/** How long a hidden text keeps the story waiting, in milliseconds: its pause, if it begins with one. */
export function hiddenPauseOf(text: string): number {
  const first = text.search(regs.normalReg);
  if (first < 0 || text[first + 1] !== 'w' || regs.entryReg.test(text)) return 0;
  const [argument] = text.slice(first + 2).split(regs.normalReg);
  return Number(argument.match(PLAIN_NUMBER)?.[0] ?? 0) * 1000;
}

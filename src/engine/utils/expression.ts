/**
 * The expressions that authors write into texts, read and worked out in one go; nothing of them is ever run.
 *
 *   evaluate('3+4*2', ARITHMETIC)          // { value: 11 }
 *   evaluate('5>=4&&1==1', CONDITION)      // { value: true }
 *   evaluate('012 >= 6 && !0', PERFORMANCE) // { value: true }
 *   evaluate('alert(1)', CONDITION)        // null: unreadable
 *
 * The three grammars know numbers, texts and a few words; values of the story are put into the text beforehand.
 * The lines of a performance, which are calls, are read with `tokensOf`.
 */
export type ExpressionValue = number | string | boolean | null | undefined;

export interface Token {
  kind: 'number' | 'word' | 'text' | 'sign';
  /** As written; a quoted text without its quotes, its escapes resolved. */
  text: string;
}

export interface Grammar {
  /** The operators between two values, loosest first; those of one level group from the left. */
  readonly levels: readonly (readonly string[])[];
  /** The signs that may stand before a value. */
  readonly prefixes: readonly string[];
  readonly words: ReadonlyMap<string, ExpressionValue>;
  readonly hasTexts: boolean;
  readonly hasParentheses: boolean;
  /** Whether 012 is read, as 12. */
  readonly hasLeadingZeros: boolean;
  /** Whether `&&` and `||` give true or false, not the side that decided. */
  readonly givesTruth: boolean;
}

const ORDER = ['<', '<=', '>', '>='];
const SUMS = ['+', '-'];
const PRODUCTS = ['*', '/', '%'];

/** What is added to a number of the story. */
export const ARITHMETIC: Grammar = {
  levels: [SUMS, PRODUCTS],
  prefixes: ['+', '-'],
  words: new Map([
    ['true', true],
    ['false', false],
    ['Infinity', Number.POSITIVE_INFINITY],
    ['NaN', Number.NaN],
  ] as [string, ExpressionValue][]),
  hasTexts: false,
  hasParentheses: true,
  hasLeadingZeros: true,
  givesTruth: false,
};

/** A list of conditions, its operands filled in. */
export const CONDITION: Grammar = {
  levels: [['||'], ['&&'], ['==', '!='], ORDER],
  prefixes: ['+', '-'],
  words: new Map([
    ['true', true],
    ['false', false],
    ['null', null],
    ['NaN', Number.NaN],
    ['undefined', undefined],
  ] as [string, ExpressionValue][]),
  hasTexts: true,
  hasParentheses: false,
  hasLeadingZeros: false,
  givesTruth: false,
};

/** Conditions and sums in the lines of a performance. */
export const PERFORMANCE: Grammar = {
  levels: [['||'], ['&&'], ['==', '!=', '===', '!=='], ORDER, SUMS, PRODUCTS],
  prefixes: ['!', '+', '-'],
  words: new Map([
    ['true', true],
    ['false', false],
  ]),
  hasTexts: true,
  hasParentheses: true,
  hasLeadingZeros: true,
  givesTruth: true,
};

const DECIMAL = /^[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?$/i;

const TOKEN = new RegExp(
  [
    String.raw`((?:\d+\.?\d*|\.\d+)(?:[eE][+-]?\d+)?)`,
    String.raw`([\p{L}_$][\p{L}\d_$]*)`,
    String.raw`'([^'\\]*(?:\\.[^'\\]*)*)'|"([^"\\]*(?:\\.[^"\\]*)*)"`,
    String.raw`([=!]==|[=!<>]=|&&|\|\||[-+*/%!=<>()[\],])`,
  ].join('|'),
  'suy',
);
const BLANKS = /\s*/y;

/** The pieces of a text, or null when it holds a character that belongs to none. */
export function tokensOf(text: string): Token[] | null {
  const tokens: Token[] = [];
  let at = skipBlanks(text, 0);
  while (at < text.length) {
    TOKEN.lastIndex = at;
    const match = TOKEN.exec(text);
    if (!match) return null;
    tokens.push(tokenOf(match));
    at = skipBlanks(text, TOKEN.lastIndex);
  }
  return tokens;
}

function skipBlanks(text: string, from: number): number {
  BLANKS.lastIndex = from;
  BLANKS.test(text);
  return BLANKS.lastIndex;
}

function tokenOf([, number, word, single, double, sign]: RegExpExecArray): Token {
  if (number !== undefined) return { kind: 'number', text: number };
  if (word !== undefined) return { kind: 'word', text: word };
  if (sign !== undefined) return { kind: 'sign', text: sign };
  return { kind: 'text', text: unescaped(single ?? double) };
}

/** A backslash stands for the character after it, before an "n" for a line break. */
function unescaped(text: string): string {
  return text.includes('\\')
    ? text.replace(/\\(.)/gs, (_, character) => (character === 'n' ? '\n' : character))
    : text;
}

/** A value as a number: a text as the decimal number that it is as a whole, an empty one as 0. */
export function numberOf(value: unknown): number {
  if (typeof value === 'string') {
    const text = value.trim();
    if (text === '') return 0;
    return DECIMAL.test(text) ? Number(text) : Number.NaN;
  }
  if (typeof value === 'boolean' || value === null) return Number(value);
  return typeof value === 'number' ? value : Number.NaN;
}

type Operation = (left: ExpressionValue, right: ExpressionValue) => ExpressionValue;

const areTexts = (left: ExpressionValue, right: ExpressionValue) =>
  typeof left === 'string' && typeof right === 'string';

const isLess = (left: ExpressionValue, right: ExpressionValue) =>
  areTexts(left, right) ? left! < right! : numberOf(left) < numberOf(right);

const isUpTo = (left: ExpressionValue, right: ExpressionValue) =>
  areTexts(left, right) ? left! <= right! : numberOf(left) <= numberOf(right);

function isEqual(left: ExpressionValue, right: ExpressionValue): boolean {
  if (left == null || right == null) return left == null && right == null;
  return areTexts(left, right) ? left === right : numberOf(left) === numberOf(right);
}

const OPERATIONS: Record<string, Operation> = {
  '||': (left, right) => left || right,
  '&&': (left, right) => left && right,
  '==': isEqual,
  '!=': (left, right) => !isEqual(left, right),
  '===': (left, right) => left === right,
  '!==': (left, right) => left !== right,
  '<': isLess,
  '<=': isUpTo,
  '>': (left, right) => isLess(right, left),
  '>=': (left, right) => isUpTo(right, left),
  '+': (left, right) => numberOf(left) + numberOf(right),
  '-': (left, right) => numberOf(left) - numberOf(right),
  '*': (left, right) => numberOf(left) * numberOf(right),
  '/': (left, right) => numberOf(left) / numberOf(right),
  '%': (left, right) => numberOf(left) % numberOf(right),
};

/** The value of an expression, or null when the grammar can't read it. */
export function evaluate(text: string, grammar: Grammar): { value: ExpressionValue } | null {
  const tokens = tokensOf(text);
  if (!tokens?.length) return null;
  try {
    return { value: new Reader(tokens, grammar).read() };
  } catch {
    // Unreadable, or nested deeper than the stack.
    return null;
  }
}

/** Works an expression out while it goes through its tokens: without variables there is nothing to keep. */
class Reader {
  private _at = 0;

  constructor(
    private readonly _tokens: Token[],
    private readonly _grammar: Grammar,
  ) {}

  read(): ExpressionValue {
    const value = this._level(0);
    if (this._at < this._tokens.length) this._fail();
    return value;
  }

  private _level(level: number): ExpressionValue {
    const operators = this._grammar.levels[level];
    if (!operators) return this._signed();
    let left = this._level(level + 1);
    for (let sign = this._take(operators); sign; sign = this._take(operators)) {
      left = OPERATIONS[sign](left, this._level(level + 1));
      if (this._grammar.givesTruth && (sign === '&&' || sign === '||')) left = Boolean(left);
    }
    return left;
  }

  private _signed(): ExpressionValue {
    const sign = this._take(this._grammar.prefixes);
    if (!sign) return this._value();
    const value = this._signed();
    if (sign === '!') return !value;
    return sign === '-' ? -numberOf(value) : numberOf(value);
  }

  private _value(): ExpressionValue {
    const token = this._tokens[this._at++];
    const { words, hasTexts, hasParentheses, hasLeadingZeros } = this._grammar;
    if (token?.kind === 'number' && (hasLeadingZeros || !/^0\d/.test(token.text))) return Number(token.text);
    if (token?.kind === 'text' && hasTexts) return token.text;
    if (token?.kind === 'word' && words.has(token.text)) return words.get(token.text);
    if (token?.kind !== 'sign' || token.text !== '(' || !hasParentheses) this._fail();
    const value = this._level(0);
    if (!this._take([')'])) this._fail();
    return value;
  }

  /** Takes the next token when it's one of these signs. */
  private _take(signs: readonly string[]): string | undefined {
    const token = this._tokens[this._at];
    if (token?.kind !== 'sign' || !signs.includes(token.text)) return undefined;
    this._at++;
    return token.text;
  }

  private _fail(): never {
    throw new SyntaxError('unreadable');
  }
}

/*
 * Checks codes, lines and columns with a made-up measure, so that expected places can be worked
 * out by hand. Layout cases cut a string into tokens, lay them out over shared plain settings and
 * compare texts, places or sizes. At size 40 a letter is 20 wide, an ideograph 40, and a line or
 * column of ideographs takes 50.
 */
import { describe, expect, it } from 'vitest';
import { layoutColumns } from './textColumns';
import { joinRuns, layoutLines, type TextLayout, type TextSettings } from './textLines';
import { TextMarkup, textTokens } from './textReg';

/** Latin characters are half as wide as high, all others as wide as high; bold ones are 2 wider. */
const measure = (text: string, size: number, weight?: string) =>
  [...text].reduce((width, character) => width + (character < '\u0100' ? size / 2 : size), 0) +
  (weight === 'bold' ? 2 * text.length : 0);

/**
 * Limits of 0 mean none, and NaN is not above 0, so cutLines leaves the lines alone until a case
 * sets maxLines.
 */
const plain: TextSettings = {
  tokens: [],
  isPlain: false,
  fontSize: 40,
  shownSize: 40,
  fontColor: '#000000',
  fontSpace: 0,
  lineHeight: 1.25,
  paragraphHeight: 0,
  indentation: 0,
  maxWidth: 0,
  maxHeight: 0,
  maxLines: Number.NaN,
};

/**
 * The tokens come last, so the text given wins over any in settings.
 */
const lay = (text: string, settings: Partial<TextSettings> = {}) =>
  layoutLines({ ...plain, ...settings, tokens: textTokens(text) }, measure);
const texts = ({ lines }: TextLayout) => lines.map(line => line.map(run => run.text).join(''));
const starts = ({ lines }: TextLayout) => lines.map(line => line[0]?.x);

describe('codes', () => {
  it.each([
    ['#c[255,0,0]', { fontColor: '#ff0000' }],
    ['\\c[300,-5,12.9,7]', { fontColor: '#ff000c' }],
    ['#s[0]', { fontSize: 12 }],
    ['#s[xxl]', { fontSize: 62 }],
    ['#b[on]', { fontWeight: 'bold' }],
    ['#u[on]', { isUnderlined: true }],
    ['#pa[c]', { paraAlignArr: [{ para: 3, align: 'c' }] }],
  ])('%s', (code, says) => {
    const markup = new TextMarkup();
    expect(textTokens(`${code}x`)).toEqual([code, 'x']);
    expect(markup.matchEffectText(code, 3)).toBe(true);
    expect(markup).toMatchObject(says);
  });

  it('what makes no sense is drawn as it was typed', () => {
    // The #t piece is cut out as one token but is no code to matchEffectText, so it is drawn too.
    const text = '#s[huge] #c[1,2] #c[1,2,3,4,5] #c255 #t[{"a":1}]';
    expect(texts(lay(text))).toEqual([text]);
    expect(texts(lay('#c[255,0,0]red', { isPlain: true }))).toEqual(['#c[255,0,0]red']);
  });

  it('cuts texts into words, numbers, and ideographs with their marks', () => {
    // Digits are matched before words, which parts 3 from D; an ideograph takes one mark along, so
    // the second stands alone.
    expect(textTokens("Hello, don't. 3D 好，！👨‍👩‍👧")).toEqual([
      'Hello,',
      ' ',
      "don't.",
      ' ',
      '3',
      'D',
      ' ',
      '好，',
      '！',
      '👨‍👩‍👧',
    ]);
  });
});

describe('lines', () => {
  it('a word that does not fit goes to the next line; one that never fits is broken', () => {
    expect(texts(lay('ab cdef', { maxWidth: 100 }))).toEqual(['ab ', 'cdef']);
    // The word is 120 wide, over the limit of 100, so it fills up from x 60: c and d fit, e opens
    // the next line.
    expect(texts(lay('ab cdefgh', { maxWidth: 100 }))).toEqual(['ab cd', 'efgh']);
  });

  it('a character wider than the line has one to itself, and the text goes on', () => {
    expect(texts(lay('好a好', { maxWidth: 30 }))).toEqual(['好', 'a', '好']);
  });

  it('characters of all sizes stand on one ground, and paragraphs keep their distance', () => {
    const { lines, height } = lay('#s[60]A#s[]b\\nc', { paragraphHeight: 10 });
    // A is 60 high and b 40, so b starts 20 lower; c comes after a line of 75 and a gap of 10.
    expect(lines.flat().map(run => run.y)).toEqual([0, 20, 85]);
    expect(height).toBe(75 + 50 + 10);
  });

  it('the last line of too many ends in dots, in place of its last words', () => {
    // The dots are 60 wide and efgh 80, so giving up that one word makes room enough.
    expect(texts(lay('abcd efgh ij', { maxWidth: 180, maxLines: 1 }))).toEqual(['abcd ...']);
    expect(texts(lay('a\\n\\nb', { maxLines: 2 }))).toEqual(['a', '']);
  });

  it('the text as a whole, or a paragraph, stands in the middle or at the end', () => {
    // Each line is 40 wide and leaves 60, half of which is 30; the code moves both lines though it
    // stands in the second.
    expect(starts(lay('ab\\ncd#p[c]', { maxWidth: 100 }))).toEqual([30, 30]);
    expect(starts(lay('ab\\ncd#pa[r]', { maxWidth: 100 }))).toEqual([0, 60]);
    expect(starts(lay('ab#pa[r]#p[l]', { maxWidth: 100 }))).toEqual([0]);
  });

  it('are drawn in as few pieces as their looks and distances allow', () => {
    const pieces = (text: string, settings?: Partial<TextSettings>) =>
      lay(text, settings).lines.flatMap(line => joinRuns(line).map(run => run.text));
    const text = '春眠不 3D a#c[255,0,0]bc#c[]d #b[on]ef gh';
    expect(pieces(text)).toEqual(['春眠不 3D a', 'bc', 'd ', 'ef gh']);
    expect(pieces('春眠 ab', { fontSpace: 2 })).toEqual(['春', '眠', ' ', 'ab']);
    expect(pieces('春眠\\n不', { maxWidth: 60 })).toEqual(['春', '眠', '不']);
  });

  it('bold words have the room that they take', () => {
    expect(lay('#b[on]ab#b[off]c').lines[0].map(run => run.x)).toEqual([0, 44]);
  });

  it('only the first line is indented', () => {
    // The indent counts the space after each character as well: (40 + 5) * 2.
    expect(starts(lay('ab\\ncd', { indentation: 2, fontSpace: 5 }))).toEqual([90, 0]);
  });
});

describe('columns', () => {
  const stand = (text: string, settings: Partial<TextSettings> = {}) =>
    layoutColumns({ ...plain, ...settings, tokens: textTokens(text) }, measure);

  it('fill from the right, each as far down as it goes', () => {
    const layout = stand('春眠不', { maxHeight: 100 });
    expect(texts(layout)).toEqual(['春眠', '不']);
    expect(layout).toMatchObject({ width: 100, height: 100 });
    // Two columns of 50 make 100; mirrored, the first starts at 100 - 40 and the second at 100 -
    // (50 + 40).
    expect(layout.lines.flat().map(({ x, y }) => [x, y])).toEqual([
      [60, 0],
      [60, 50],
      [10, 0],
    ]);
  });

  it('centre letters among ideographs, and end where the alignment says', () => {
    const layout = stand('好a#p[r]', { maxHeight: 300 });
    // The text takes 100 of 300, so both runs go down by 200; the letter, 20 narrower than the
    // ideograph, stands 10 further in.
    expect(layout.lines[0].map(({ x, y }) => [x, y])).toEqual([
      [10, 200],
      [20, 250],
    ]);
    expect(layout.isFullHeight).toBe(true);
  });

  it('a text that is too wide shows its beginning', () => {
    expect(stand('春\\n眠\\n不\\n觉', { maxWidth: 120 }).x).toBe(-80);
  });
});

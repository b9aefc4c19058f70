import { createCanvas } from '@napi-rs/canvas';
import { ByteWriter } from './ByteWriter';
import type { Game, GameFiles } from './Game';
import { drawnAs } from './plainSigns';

export interface FontSettings {
  /** A font of the machine that publishes the work. */
  family?: string;
  /** Pixels. */
  size?: number;
  /** Letters that no story has, such as those of names that the platform sends. */
  letters?: string;
}

const NAME = 'story';
const ROWS = 16;
const COLUMNS = 16;
const ON_A_PAGE = ROWS * COLUMNS;
/** Heights of a line and of the letters' feet in it, for each pixel of the font's size. */
const LINE = 1.3;
const FEET = 1.02;
/** A picture font's letters take the colour of their text. */
const WHITE = '#fff';

/** What players write by themselves. They measure lines by the first of all letters. */
const ALWAYS =
  '国 0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ.,:;!?/-+()%□，。！？、：；“”‘’（）《》…—·年月日时分秒';

/** Apostrophes, which fonts for ideographs draw as wide as one of those, and accented letters that those don't have. */
const LATIN = /[‘’\u0100-\u024f\u1e00-\u1eff]/;
export const LATIN_FONTS = "'Noto Sans', 'Helvetica Neue', Arial";

const fontFor = (letter: string, font: string) =>
  LATIN.test(letter) ? font.replace('px ', `px ${LATIN_FONTS}, `) : font;

/** All letters that a work's texts have. */
export function lettersOf({
  look,
  stories,
  screens,
  floating,
  contacts,
  pictures,
  music,
  goods,
}: Game): string {
  const events = [...stories, ...screens, ...floating].flatMap(each => each.events);
  const names = [...stories, ...contacts, ...pictures, ...music, ...goods].map(({ name }) => name);
  const texts = [...pictures, ...music, ...goods.map(({ settings }) => settings)].map(
    ({ text = '' }) => text,
  );
  const all = [ALWAYS, look.music.locked, ...names, ...texts, ...events.flatMap(({ argv }) => argv)].join('');
  return [...new Set(all)].join('');
}

/** The font of a work's texts, as a canvas takes it, and its size. */
export function letteringOf(
  { look }: Game,
  { family = look.font.name, size = look.font.size }: FontSettings,
) {
  return { font: `${size}px "${family}", sans-serif`, size };
}

/** Players write one UTF-16 code unit at a time: nothing of an emoji. */
export const isSingle = (letter: string) => !/[\ud800-\udfff]/.test(letter);

/** Draws the letters that a work needs: a list file, a table of the letters, and pages of 16 rows with 16 of them. */
export function fontFiles(game: Game, settings: FontSettings): GameFiles {
  const { letters = '' } = settings;
  const { font, size } = letteringOf(game, settings);
  const all = [...new Set((lettersOf(game) + letters).split(''))].filter(
    letter => letter >= ' ' && isSingle(letter),
  );
  const path = `font/${NAME}$${size}`;
  const files: GameFiles = {
    'font/font.list': new ByteWriter().int(0).text(NAME).int(size).content,
    [`${path}.xfi`]: tableOf(all, font, size),
  };
  for (let page = 0; page * ON_A_PAGE < all.length; page++) {
    const shown = all.slice(page * ON_A_PAGE, (page + 1) * ON_A_PAGE);
    files[`${path}$${page + 1}.png`] = drawPage(shown, font, size);
  }
  return files;
}

/** What stands before the letters of a table, and what each of them takes there; its code comes last. */
const TABLE = { head: 20, letter: 14, code: 12 };

/** The letters of a font that a work brings along; undefined without one. */
export function lettersBrought(
  find: (path: string) => string | Uint8Array | undefined,
): Set<string> | undefined {
  const list = find('font/font.list');
  if (list === undefined) return undefined;
  const names = Buffer.from(list as Uint8Array);
  const end = 8 + names.readInt32LE(4);
  const table = find(`font/${names.toString('utf8', 8, end)}$${names.readInt32LE(end)}.xfi`);
  if (table === undefined) return undefined;
  const bytes = Buffer.from(table as Uint8Array);
  const letters = new Set<string>();
  for (let at = TABLE.head; at + TABLE.letter <= bytes.length; at += TABLE.letter)
    letters.add(String.fromCharCode(bytes.readUInt16LE(at + TABLE.code)));
  return letters;
}

/** The side of the square in which each letter stands. */
export const cellOf = (size: number) => Math.ceil(size * LINE);

/** Measures letters as a font of this size has them. */
export function letterWidths(font: string, size: number): (letter: string) => number {
  const context = createCanvas(1, 1).getContext('2d');
  const widths = new Map<string, number>();
  return letter => {
    const known = widths.get(letter);
    if (known !== undefined) return known;
    context.font = fontFor(letter, font);
    const width = Math.min(cellOf(size), Math.ceil(context.measureText(drawnAs(letter)).width));
    widths.set(letter, width);
    return width;
  };
}

function tableOf(letters: readonly string[], font: string, size: number): Uint8Array {
  const cell = cellOf(size);
  const widthOf = letterWidths(font, size);
  return new ByteWriter()
    .int(ROWS, COLUMNS, cell, cell)
    .list([...letters.entries()], (writer, [at, letter]) =>
      writer.int(at, widthOf(letter), cell).character(letter),
    ).content;
}

function drawPage(letters: readonly string[], font: string, size: number): Uint8Array {
  const cell = cellOf(size);
  const canvas = createCanvas(cell * COLUMNS, cell * ROWS);
  const context = canvas.getContext('2d');
  context.fillStyle = WHITE;
  for (const [at, letter] of letters.entries()) {
    context.font = fontFor(letter, font);
    context.fillText(drawnAs(letter), (at % COLUMNS) * cell, Math.floor(at / COLUMNS) * cell + size * FEET);
  }
  return canvas.toBuffer('image/png');
}

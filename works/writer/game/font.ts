import { createCanvas } from '@napi-rs/canvas';
import { ByteWriter } from './ByteWriter';
import type { Game, GameFiles } from './Game';

export interface FontSettings {
  /** A font of the machine that publishes the work. */
  family?: string;
  /** Pixels. */
  size?: number;
  /** Letters that no story has, such as those of names that the platform sends. */
  letters?: string;
}

const ROWS = 16;
const COLUMNS = 16;
/** Heights of a line and of the letters' feet in it, for each pixel of the font's size. */
const LINE = 1.3;
const FEET = 1.02;
/** A picture font's letters take the colour of their text. */
const WHITE = '#fff';

/** What players write by themselves. They measure lines by the first of all letters. */
const ALWAYS =
  '国 0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ.,:;!?/-+()%□，。！？、：；“”‘’（）《》…—·年月日时分秒';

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

/** Draws the letters that a work needs: a list file, a table of the letters, and pages of 16 rows with 16 of them. */
export function fontFiles(game: Game, { family, size, letters = '' }: FontSettings): GameFiles {
  return drawFont('font', {
    name: 'story',
    family: family ?? game.look.font.name,
    size: size ?? game.look.font.size,
    letters: lettersOf(game) + letters,
  });
}

interface FontDrawing {
  name: string;
  family: string;
  size: number;
  letters: string;
}

/** The files of one font; `list` names the file by which players find the others. */
export function drawFont(list: string, { name, family, size, letters }: FontDrawing): GameFiles {
  // Players write one UTF-16 code unit at a time.
  const all = [...new Set(letters.split(''))].filter(
    letter => letter >= ' ' && !/[\ud800-\udfff]/.test(letter),
  );
  const path = `font/${name}$${size}`;
  const height = Math.ceil(size * LINE);
  const width = Math.ceil(size * LINE);
  const measure = createCanvas(1, 1).getContext('2d');
  const font = `${size}px "${family}", sans-serif`;
  measure.font = font;
  const table = new ByteWriter()
    .int(ROWS, COLUMNS, width, height)
    .list([...all.entries()], (writer, [cell, letter]) =>
      writer
        .int(cell, Math.min(width, Math.ceil(measure.measureText(letter).width)), height)
        .character(letter),
    );
  const files: GameFiles = {
    [`font/${list}.list`]: new ByteWriter().int(0).text(name).int(size).content,
    [`${path}.xfi`]: table.content,
  };
  for (let page = 0; page * ROWS * COLUMNS < all.length; page++) {
    const canvas = createCanvas(width * COLUMNS, height * ROWS);
    const context = canvas.getContext('2d');
    context.font = font;
    context.fillStyle = WHITE;
    all.slice(page * ROWS * COLUMNS, (page + 1) * ROWS * COLUMNS).forEach((letter, at) => {
      context.fillText(letter, (at % COLUMNS) * width, Math.floor(at / COLUMNS) * height + size * FEET);
    });
    files[`${path}$${page + 1}.png`] = canvas.toBuffer('image/png');
  }
  return files;
}

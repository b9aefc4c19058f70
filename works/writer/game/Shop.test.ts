/*
 * Sells one article in each of the two shop layouts, adds up by hand how many bytes its record
 * takes, and reads single numbers back from the built file. The record's real size is how much the
 * file grows when a second article with equally long texts is sold. The last test is about changes
 * that the shop refuses to write.
 */
import { expect, it } from 'vitest';
import type { GameEvent } from './event';
import { Game } from './Game';

const COLOUR = '246,239,224'.length;
/**
 * The length that stands before a text's own bytes; an empty text is nothing more than this.
 */
const TEXT = 4;
const PLACE = 2 * 4;
const SIZE = 2 * 4;
const AREA = 4 + 4 * 4;
const BUTTON = 4 + 3 * 4;
/**
 * With 11 signs of colour this makes 4 + 4 + 4 + 4 + 11 = 27 bytes.
 */
const FONT = 4 + 4 + TEXT + TEXT + COLOUR;
/** A file's name counts apart. */
const FILE = 4 + 4 + TEXT;
const CHANGE = 4 + 3 * 4;

/**
 * The first number is taken and dropped, so the changed one has index 1 and can't pass for a zero.
 */
function shopOf(isOld: boolean): Game {
  const game = new Game('Inn', { font: null, shop: { isOld } });
  game.number();
  const oil = game.number();
  game.sells('Oil', { price: 7, text: 'Burns', picture: 'o', changes: [oil.add(5)], returns: true });
  return game;
}

/** The file, its numbers by their places, and how much another thing to buy adds. */
function measure(isOld: boolean) {
  const game = shopOf(isOld);
  const path = isOld ? 'data/mall.bin' : 'data/mallnew.bin';
  // Has to be read before the second sale, since the growth is measured against it.
  const file = game.files[path] as Uint8Array;
  // Leaving out `returns` costs no bytes: it's written as a number either way.
  game.sells('Oil', { price: 7, text: 'Burns', picture: 'o', changes: [game.number().add(5)] });
  const view = new DataView(file.buffer, file.byteOffset, file.byteLength);
  return { file, int: (at: number) => view.getInt32(at, true), added: game.files[path].length - file.length };
}

const FILES = 'plain-cell.svg' + 'o' + 'plain-frame.svg' + 'plain-owned.svg' + 'plain-gone.svg';

it('lists goods as the shop with pages reads them', () => {
  const { file, int, added } = measure(false);
  // Stops right before the price, at byte 62 of the record.
  const upToPrice = 4 + 4 + PLACE + TEXT + 'Oil'.length + FONT + PLACE + 4;
  const texts = 4 + FONT + PLACE + TEXT + 'Burns'.length + FONT + AREA;
  const pictures = 5 * FILE + FILES.length + 3 * SIZE + 3 * PLACE + BUTTON;
  // 62 + 95 + 183 + 40 = 380, so the record's own length, which leaves out its first four bytes,
  // reads 376.
  expect(added).toBe(upToPrice + texts + pictures + 4 * 4 + TEXT + 4 + CHANGE);
  // Behind the goods stand two buttons, and the page's number with its place.
  const end = file.length - 2 * BUTTON - FONT - PLACE;
  expect([int(end - added), int(end - added + 4), int(end - added + upToPrice)]).toEqual([added - 4, 1, 7]);
  // Returns, on sale, nothing, not free, no contents, one change: the second number, plus, 5.
  const tail = Array.from({ length: 10 }, (_, at) => int(end - 40 + at * 4));
  expect(tail).toEqual([1, 1, 0, 0, 0, 1, 12, 1, 1, 5]);
});

it('lists goods as the old shop reads them', () => {
  const { file, int, added } = measure(true);
  const upToPrice = 4 + 4 + PLACE + SIZE + TEXT + 'Oil'.length + PLACE + 4 + 2 * TEXT + 4;
  const pictures = 5 * FILE + FILES.length + 2 * SIZE + PLACE;
  const texts = 4 + 2 * PLACE + 4 + TEXT + 'Burns'.length;
  expect(added).toBe(upToPrice + pictures + texts + 3 * 4 + BUTTON + TEXT + 4 + CHANGE);
  // Goods come last in the old file, so their count stands in the four bytes before this.
  const start = file.length - added;
  // What lies between the goods' type and their price, which the old shop reads after the
  // pictures.
  const frame = 2 * FILE + 'o'.length + 'plain-frame.svg'.length + 2 * SIZE + PLACE;
  expect([int(start - 4), int(start), int(start + 4), int(start + upToPrice + frame)]).toEqual([
    1,
    added - 4,
    1,
    7,
  ]);
  const tail = Array.from({ length: 6 }, (_, at) => int(file.length - 24 + at * 4));
  expect(tail).toEqual([0, 1, 12, 1, 1, 5]);
});

it.each<[what: string, change: (game: Game) => GameEvent]>([
  ['a number that outlives a new start', game => game.keptNumber().add(1)],
  ['a number that another one names', game => game.number().named.add(1)],
  ['a number by another one', game => game.number().add(game.number())],
])("doesn't sell what changes %s", (_what, change) => {
  const game = new Game('Inn', { font: null });
  game.sells('Oil', { price: 7, changes: [change(game)] });
  // The sale itself goes through; changes are checked while the file is written, so reading
  // `files` is what throws.
  expect(() => game.files).toThrow('"Oil"');
});

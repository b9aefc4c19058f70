import { expect, it } from 'vitest';
import { smallGame } from '../../../tests/kit/game/smallGame';
import { Contact } from './chat';
import { digestOf } from './digest';
import { type Format, Game } from './Game';
import { says } from './lines';
import { publishGame } from './publish';

/** Reads whole numbers where the test says that they stand. */
const numbersIn = (bytes: string | Uint8Array) => {
  const { buffer, byteOffset, byteLength } = bytes as Uint8Array;
  const view = new DataView(buffer, byteOffset, byteLength);
  return (at: number) => view.getInt32(at, true);
};

/** A work of so little that its file can be counted by hand. */
function bare(format: Format, isSplit = false): Game {
  const game = new Game('Inn', { guid: 'g', format, isSplit, font: null });
  game.story('A').tells('Hi');
  return game;
}

const LETTERS = 6;
/** Version, sizes, "g", "Inn", the work's version, a digest and a length. */
const HEADER = 5 * 4 + (4 + 1) + (4 + 3) + 3 * 4;
/** A narration's arguments: name, colour, "Hi", face, side, place, pace and box. */
const ARGUMENTS = 8 * 4 + 'Hi'.length + '0221'.length;
const EVENT = 3 * 4 + ARGUMENTS;
const STORY = 4 + 'A'.length + 2 * 4 + 4 + EVENT;

it('puts the stories behind the system record, each behind its length', () => {
  const file = bare(100).files['data/game.bin'] as Uint8Array;
  const int = numbersIn(file);
  const text = (at: number) => new TextDecoder().decode(file.slice(at + 4, at + 4 + int(at)));
  expect(new TextDecoder().decode(file.slice(0, LETTERS))).toBe('PELDAT');
  expect([int(6), int(10), int(14), text(26), text(31), int(38)]).toEqual([100, 1280, 720, 'g', 'Inn', 1]);
  const system = LETTERS + HEADER;
  // The length of the system record, that of the tree, the work's name and the number of its stories.
  let at = system + 4 + int(system) + 4;
  expect([text(at), int(at + 4 + 3)]).toEqual(['Inn', 1]);
  at += 4 + 3 + 4;
  expect(int(at)).toBe(STORY);
  expect([text(at + 4), int(at + 9), int(at + 13)]).toEqual(['A', 1, 1]);
  expect([int(at + 17), int(at + 21), int(at + 25), int(at + 29)]).toEqual([EVENT, 100, 0, 8]);
  expect(file.length).toBe(at + 4 + STORY);
});

it('gives each version what belongs to it', () => {
  const lengths = ([100, 101, 102, 103, 104, 105, 106] as const).map(
    format => bare(format).files['data/game.bin'].length,
  );
  const grown = lengths.slice(1).map((length, at) => length - lengths[at]);
  const pages = 4 + 2 * (4 + 3 * 4) + 2 * 4 + 2 * 4;
  // The text effect; nothing; screens and the menu's; floating controls; contacts and another list; pages of saves.
  expect(grown).toEqual([4, 0, 8, 4, 8, pages]);
});

it('gives each story of a split work a file, and lists those apart from the others', () => {
  const game = bare(106, true);
  const whole = bare(106).files['data/game.bin'];
  const story = game.files['game1.bin'] as Uint8Array;
  expect(numbersIn(story)(0)).toBe(STORY);
  expect(story.length).toBe(4 + STORY);
  // The tree's length, the work's name, the number of stories and the length of the one.
  expect(whole.length - game.files['game00.bin'].length).toBe(4 + 7 + 4 + 4 + STORY);
  const { record, files } = publishGame(game);
  const map = files['web/g/1/Game_mini.bin'] as Uint8Array;
  expect([numbersIn(map)(0), new TextDecoder().decode(map.slice(8, 18))]).toEqual([2, 'game00.bin']);
  expect(record.files.some(([path]) => path.startsWith('game'))).toBe(false);
  const digest = digestOf(story);
  expect(files[`shareres/${digest.slice(0, 2)}/${digest}`]).toEqual(story);
});

it('writes a contact with everything that bubbles are made of', () => {
  const game = bare(105);
  const before = game.files['data/game.bin'].length;
  game.contacts.push(new Contact(1, 'Mei', { opens: 2 }));
  // Its length, 20 numbers and 9 texts.
  expect(game.files['data/game.bin'].length - before).toBe(4 + 20 * 4 + 9 * 4 + 'Mei2'.length);
});

it('has a letter for all that its stories say', () => {
  const { game, evening } = smallGame();
  evening.tells(says('Mei', '灯塔'));
  const table = Object.entries(game.files).find(([path]) => path.endsWith('.xfi'))![1] as Uint8Array;
  const count = numbersIn(table)(16);
  const letters = Array.from({ length: count }, (_, at) => {
    const [low, high] = table.slice(20 + at * 14 + 12, 20 + at * 14 + 14);
    return String.fromCharCode(low + high * 256);
  });
  expect(table.length).toBe(20 + count * 14);
  expect(letters).toEqual(expect.arrayContaining([...'灯塔Mei']));
  expect(new Set(letters).size).toBe(count);
});

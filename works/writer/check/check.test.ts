import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { afterAll, beforeEach, expect, it, vi } from 'vitest';
import { smallGame } from '../../../tests/kit/game/smallGame';
import { Author } from '../../../tests/stories/Author';
import { workOf } from '../../../tests/stories/Story';
import { everything } from '../../everything';
import { lastFerry } from '../../lastFerry';
import { lateBowl } from '../../lateBowl';
import { snowyNight } from '../../snowyNight';
import { checkWork } from '../checkWork';
import { choice, type Gesture, goTo, leaveLoop, onlyIf, repeat, repeatForever, waitFor, when } from '../flow';
import { checkGame } from '../game/checkGame';
import * as inOneFile from '../game/flow';
import { Game } from '../game/Game';
import { says } from '../game/lines';
import type { Story } from '../game/Story';
import { open, pictureOf } from '../game/screens';
import type { GamePart } from '../game/script';
import { Layer, music } from '../game/stage';
import type { Picture, Sound } from '../Material';
import { closeScene } from '../Scene';
import { background, openScene, sound } from '../scenery';
import type { Part } from '../script';
import { Work } from '../Work';
import { label } from '../widgets';
import { AuthorsMistakes } from './Findings';

const folder = mkdtempSync(join(tmpdir(), 'lighthouse-'));
const material = pathToFileURL(`${folder}/`);
const drawing = '<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"/>';
const files = {
  'stairs.svg': drawing,
  'stairs#2.svg': drawing,
  'bad.png': 'Stairs, to be drawn.',
  'drawn.png': drawing,
  'huge.svg': '<svg xmlns="http://www.w3.org/2000/svg" width="9000" height="8"/>',
  'drawn.mp3': drawing,
  'endless.svg': '<svg xmlns="http://www.w3.org/2000/svg"/>',
  'thunder.mp3': 'ID3',
};
for (const [name, content] of Object.entries(files)) writeFileSync(join(folder, name), content);

const warn = vi.spyOn(console, 'warn');
beforeEach(() => {
  warn.mockReset().mockImplementation(() => {});
});
afterAll(() => rmSync(folder, { recursive: true }));

/** All that a look over the work tells its author. */
function toldOf(look: () => void): string[] {
  const remarks = () => warn.mock.calls.map(([line]) => String(line));
  try {
    look();
  } catch (error) {
    if (!(error instanceof AuthorsMistakes)) throw error;
    return [...remarks(), ...error.list];
  }
  return remarks();
}

/** What only slips past the types. */
const slip = <T>(value: unknown) => value as T;

/** A lighthouse with one chapter and an ending; a case tells the chapter, or answers what it tells. */
type Tell = (work: Work, storm: ReturnType<Work['chapter']>) => Part | undefined;

it.each<[mistake: string, tell: Tell, told: string]>([
  // Files
  ['a misspelt picture', work => background(work.background('stair.svg')), 'has no picture stair.svg in'],
  ['what it may be called', work => background(work.background('Stairs.svg')), 'Is it stairs.svg?'],
  ['a misspelt sound', work => sound(work.sound('thundr.mp3')), 'has no sound thundr.mp3 in'],
  ['a name with a sign', work => background(work.background('stairs#2.svg')), 'has a "#" in its name'],
  ['a text that is called a picture', work => background(work.background('bad.png')), 'bad.png in'],
  ['a drawing that is called a photograph', work => background(work.background('drawn.png')), 'end in .svg'],
  ['a drawing without a size', work => background(work.background('endless.svg')), 'a width and a height'],
  ['a drawing that is called a sound', work => sound(work.sound('drawn.mp3')), 'drawn.mp3 in'],
  [
    'a huge picture',
    work => background(work.background('huge.svg')),
    'has 9000 × 8 pixels, and many phones show none that is longer than 4096',
  ],
  ['nobody’s picture', work => work.role('Keeper', { picture: work.figure() }).says('Hm.'), 'has no picture'],
  [
    'a sound for a picture',
    work => background(slip<Picture>(work.sound('thunder.mp3'))),
    'In "Storm" what background(...) gets is thunder.mp3, which is no picture.',
  ],
  [
    'a picture for a sound',
    work => sound(slip<Sound>(work.illustration('stairs.svg'))),
    'In "Storm" what sound(...) gets is stairs.svg, which is no sound.',
  ],
  ['a name for a picture', () => background(slip<Picture>('stairs.svg')), 'background(...) gets no picture'],

  // Ways
  [
    'what stands behind a jump',
    work => [goTo(work.ending('Calm').tells('Sun.')), 'Dry again.'],
    'in "Storm" nobody ever reads what stands behind goTo(Calm), from "Dry again." on.',
  ],
  [
    'a chapter that nobody leads to',
    work => void work.chapter('Cellar').tells('Rats.'),
    'nobody ever comes to "Cellar"',
  ],
  [
    'an ending that nobody leads to',
    work => void work.ending('Dark').tells('Rocks.'),
    'nobody ever comes to "Dark": it',
  ],
  [
    'a loop in which nothing happens',
    work => repeatForever(work.number('n').add(1)),
    'stands still for good',
  ],
  ['a loop without a way out', () => repeatForever('Thunder.'), 'nobody gets out of repeatForever'],
  ['leaving no loop', () => when([], [leaveLoop()]), 'In "Storm" leaveLoop() stands outside of a loop.'],
  ['no options', () => ['Well?', choice({})], 'In "Storm", behind "Well?", choice({}) has no options.'],
  [
    'an option without a title',
    () => ['Well?', choice({ Climb: [], ' ': [] })],
    'In "Storm", behind "Well?", an option of choice(...) has no title.',
  ],
  ['a name for a chapter', () => ['Well?', goTo(slip('Calm'))], 'leads to something that is no chapter'],
  [
    'two chapters of one name',
    work => goTo(work.chapter('Storm').tells('Rain.')),
    'two chapters are called "Storm"',
  ],
  ['no targets', () => goTo([]), 'In "Storm" goTo([]) leads nowhere.'],
  [
    'a screen that nobody can leave',
    work => openScene(work.scene('Shelf').shows(label('Oil', { tapped: [work.number('oil').add(1)] }))),
    'Nobody gets out of the screen "Shelf"',
  ],
  [
    'a screen without a way out',
    work => openScene(work.scene('Shelf').shows(label('Oil'))),
    'only a tap anywhere closes the screen "Shelf"',
  ],
  [
    'a screen that waits for a value',
    work => {
      const shelf = work.scene('Shelf').shows(label('Oil', { tapped: closeScene() }));
      shelf.takes(shelf.number());
      return openScene(shelf);
    },
    'In "Storm" openScene(...) hands over 0 values, and the screen "Shelf" takes 1.',
  ],
  [
    'a screen that gives nothing back',
    work => {
      const shelf = work.scene('Shelf').shows(label('Oil', { tapped: closeScene() }));
      return openScene(shelf, [], [work.number('oil')]);
    },
    'wants 1 values back, and the screen "Shelf" gives 0.',
  ],
  [
    'two showcases of one name',
    work => {
      for (const size of [1, 2]) work.showcase('Row', { w: size, h: size });
      return undefined;
    },
    'Two showcases are called "Row".',
  ],

  ['a chapter without a line', work => goTo(work.ending('Calm')), '"Calm" has nothing to tell'],

  // Numbers and people
  [
    'a number that nobody sets',
    work => goTo(work.ending('Calm', { needs: work.number('courage').atLeast(1) }).tells('Sun.')),
    'nothing ever changes the number "courage", which stands in "Calm"',
  ],
  [
    'the same in a text',
    work => `${work.keptNumber('coins')} coins.`,
    'nothing ever changes the number "coins", which stands in "Storm"',
  ],
  [
    'a condition that never holds',
    work => {
      const lamp = work.number('lamp');
      return ['Dark.', choice({ Climb: [lamp.set(1)], Wait: [] }), when(lamp.above(1), 'Light.')];
    },
    'In "Storm", behind "Dark.", a condition never holds: "lamp" is never like that.',
  ],
  [
    'conditions that exclude each other',
    work => {
      const oil = work.number('oil');
      return [oil.add(1), 'Dark.', when([oil.above(3), oil.below(4)], 'Light.')];
    },
    '"oil" is never like that',
  ],
  ['somebody in a text', work => `Ask ${work.role('Keeper')}.`, 'a text has something in it that is none'],
  [
    'a part of a number',
    work => [work.number('n').add(0.5), 'Half.'],
    'stands 0.5, but the numbers of a story are whole',
  ],
  [
    'a name that is too long',
    work => work.role('The keeper of the lighthouse').says('Hm.'),
    'of the name "The keeper of the lighthouse" readers see "The keeper of t".',
  ],
  [
    'a mood without a picture',
    work => work.role('Keeper', { picture: work.figure('stairs.svg') }).says('Hm.', { mood: 1 }),
    '"Keeper" has no picture for mood 1',
  ],

  // What types refuse
  ['a text for a number', work => [work.number('n').add(slip('1')), 'One.'], 'something that is none'],
  [
    'a condition in signs',
    work => choice({ Climb: onlyIf(slip(Number(work.number('n')) > 1), 'Up.') }),
    'Numbers are compared by words',
  ],
  ['a condition among the lines', work => slip(work.number('n').is(1)), 'a condition stands by itself'],
  [
    'a swipe to nowhere',
    () => choice({ Climb: ['Up.', waitFor(slip<Gesture>({ type: 'swipe' }))] }),
    'In "Storm", behind "Up.", a swipe needs its way',
  ],
  ['a pinch to nowhere', () => waitFor(slip<Gesture>({ type: 'pinch' })), 'a pinch needs its way'],
  [
    'conditions of a chapter',
    (work, storm) => {
      const cellar = work.chapter('Cellar', slip({ needs: work.number('n').above(1) }));
      cellar.tells(goTo(storm));
      return [work.numbers[0].add(1), goTo(cellar)];
    },
    '"Cellar" is no ending, and only endings have "needs".',
  ],
  [
    'a mode that nobody knows',
    work => goTo(work.child('C', slip({ mode: 'Chat' })).tells('Hello.')),
    '"Chat"',
  ],
  [
    'a word without its brackets',
    () => repeat(2, [slip(leaveLoop)]),
    'leaveLoop stands without its brackets',
  ],
  ['a chapter among the lines', (_work, storm) => slip(storm), 'the chapter "Storm" stands by itself'],
  [
    'a condition without a choice',
    work => slip(onlyIf(work.number('n').is(1), 'Hm.')),
    'onlyIf(...) stands by',
  ],
  [
    'a word without its brackets on a screen',
    work => openScene(work.scene('Shelf').shows(label('Oil', { tapped: [slip(closeScene), closeScene()] }))),
    'In the screen "Shelf" closeScene stands without its brackets',
  ],
  [
    'somebody who speaks on a screen',
    work => {
      const keeper = work.role('Keeper');
      const oil = label('Oil', { tapped: [keeper.says('Mine.'), closeScene()] });
      return openScene(work.scene('Shelf').shows(oil));
    },
    'In the screen "Shelf" a scene tells nothing: "Mine." belongs into a widget.',
  ],
])('%s is told at the start', (_mistake, tell, told) => {
  const work = new Work('The lighthouse', { material });
  const storm = work.chapter('Storm');
  storm.tells(tell(work, storm) ?? []);
  const list = toldOf(() => checkWork(work));
  expect(list).toEqual([expect.stringContaining(told)]);
});

it.each<[mistake: string, work: () => Work, told: string]>([
  ['no chapter', () => new Work('The lighthouse'), 'It has no chapter to begin with.'],
  [
    'pictures without a folder',
    () => {
      const work = new Work('The lighthouse');
      work.chapter('Storm', { background: work.background('stairs.svg') }).tells('Rain.');
      return work;
    },
    "It doesn't say where its pictures and sounds lie, such as stairs.svg",
  ],
  [
    'chapters that lead to each other alone',
    () => {
      const work = new Work('The lighthouse');
      const [storm, calm] = ['Storm', 'Calm'].map(name => work.chapter(name));
      storm.tells(goTo(calm));
      calm.tells(goTo(storm));
      return work;
    },
    'whoever comes to "Storm" and "Calm" never comes to an end',
  ],
])('%s is told at the start', (_mistake, work, told) => {
  expect(toldOf(() => checkWork(work()))).toEqual([expect.stringContaining(told)]);
});

const wave = (game: Game) =>
  game.animation('waves', { width: 9, height: 9, actions: { roll: [[{ picture: 'wave.svg' }]] } });

/** The same for works in one file. */
type TellGame = (game: Game, night: Story) => GamePart | undefined;

it.each<[mistake: string, tell: TellGame, told: string]>([
  // Files
  ['a picture', () => new Layer(1).show('Background/stair.svg'), 'no picture Graphics/Background/stair.svg'],
  ['what it may be called', () => new Layer(1).show('Other/stair.svg'), 'Is it Graphics/Other/stairs.svg?'],
  ['a text that is called a picture', () => new Layer(1).show('Other/bad.png'), 'bad.png is no picture'],
  ['a face', () => says('Keeper', 'Hm.', { face: 'keper.svg' }), 'has no picture Graphics/Face/keper.svg'],
  [
    'a face without room',
    () => says('Keeper', 'Hm.', { face: 'tall.svg' }),
    'tall.svg is 900 pixels high, and the screen has only 720',
  ],
  ['music', () => music('se.mp3'), 'has no sound Audio/BGM/se.mp3'],
  ['a button', game => void game.buttonStyle('door', 'dor.svg'), 'has no picture Graphics/Button/dor.svg'],
  ['a picture that moves', game => void wave(game), 'has no picture Graphics/Oafs/wave.svg'],

  // Ways
  [
    'what stands behind a jump',
    (_game, night) => ['Dark.', inOneFile.when([], inOneFile.toTitle(), inOneFile.goTo(night)), 'Light.'],
    '"Light."',
  ],
  ['a story that nobody leads to', game => void game.story('Cellar'), 'nobody ever comes to "Cellar"'],
  [
    'a loop in which nothing happens',
    game => inOneFile.repeatForever(game.number().add(1)),
    'stands still for good',
  ],
  [
    'leaving more loops than there are',
    () => inOneFile.repeatForever('Dark.', inOneFile.leaveLoop(2), inOneFile.leaveLoop()),
    'outside of a loop',
  ],
  [
    'no options',
    () => ['Well?', inOneFile.choose({})],
    'In "Night", behind "Well?", choose({}) has no options.',
  ],
  [
    'options without room',
    () => ['Well?', inOneFile.choose(Object.fromEntries([...'ABCDEFGH'].map(title => [title, []])))],
    'In "Night", behind "Well?", choose(...) has 8 options, and only 7 fit on the screen.',
  ],
  [
    'an option without room on its button',
    () => ['Well?', inOneFile.choose({ ['Climb the stairs '.repeat(12)]: [] })],
    'in "Night" the option "Climb the stairs Climb the stairs Climb …" is too long for its button.',
  ],
  [
    'a screen that nobody can leave',
    game => open(game.screen('Shelf').shows(pictureOf('stairs.svg', { x: 0, y: 0 }))),
    'Nobody gets out of the screen "Shelf"',
  ],

  // What types refuse
  ['a word without its brackets', () => slip(inOneFile.toTitle), 'toTitle stands without its brackets'],
])('%s is told at the start of a work in one file', (_mistake, tell, told) => {
  const files = {
    'Graphics/Other/stairs.svg': drawing,
    'Graphics/Face/tall.svg': drawing.replace('height="8"', 'height="900"'),
    'graphics/other/bad.png': 'Stairs, to be drawn.',
  };
  const game = new Game('The lighthouse', { files, font: null });
  const night = game.story('Night');
  night.tells(tell(game, night) ?? []);
  expect(toldOf(() => checkGame(game))).toEqual([expect.stringContaining(told)]);
});

it('says nothing of works that are as they should be', () => {
  const works = [snowyNight, lastFerry, everything];
  expect(works.flatMap(work => toldOf(() => checkWork(work)))).toEqual([]);
  expect([lateBowl, smallGame().game].flatMap(game => toldOf(() => checkGame(game)))).toEqual([]);
  const stories = Array.from({ length: 60 }, (_, seed) => workOf(new Author(seed).write()));
  const told = stories.flatMap(work => toldOf(() => checkWork(work)));
  // Their pictures are drawn while they are read, and not all of their numbers are ever changed.
  const isMeant = /where its pictures and sounds lie|nothing ever changes the number|a condition never holds/;
  expect(told.filter(line => !isMeant.test(line))).toEqual([]);
});

import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { createCanvas } from '@napi-rs/canvas';
import { afterAll, beforeEach, expect, it, vi } from 'vitest';
import { smallGame } from '../../../tests/kit/game/smallGame';
import { Author } from '../../../tests/stories/Author';
import { workOf } from '../../../tests/stories/Story';
import { everything } from '../../everything';
import { lastFerry } from '../../lastFerry';
import { lateBowl } from '../../lateBowl';
import { snowyNight } from '../../snowyNight';
import { checkWork } from '../checkWork';
import {
  choice,
  type Gesture,
  goTo,
  leaveLoop,
  onlyIf,
  pause,
  repeat,
  repeatForever,
  repeatWhile,
  waitFor,
  when,
} from '../flow';
import { checkGame } from '../game/checkGame';
import * as inOneFile from '../game/flow';
import { Game } from '../game/Game';
import { says } from '../game/lines';
import type { Story } from '../game/Story';
import { backToStory, button, open, pictureOf } from '../game/screens';
import type { GamePart } from '../game/script';
import { film, Layer, music } from '../game/stage';
import type { Picture, Sound } from '../Material';
import { closeScene } from '../Scene';
import { background, openScene, sound } from '../scenery';
import type { Part } from '../script';
import { random } from '../values';
import { Work } from '../Work';
import { group, label } from '../widgets';
import { AuthorsMistakes } from './Findings';
import { wrongContent } from './files';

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
  'cut.svg': '<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"><circle r="4"',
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
  warn.mockClear();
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
  ['a picture that is cut off', work => background(work.background('cut.svg')), 'cut.svg in'],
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
  [
    'a loop without a way out, around one that is left',
    () => repeatForever(['Thunder.', repeatForever(['Rain.', leaveLoop()])]),
    'nobody gets out of repeatForever',
  ],
  [
    'a loop whose condition nothing within it changes',
    work => {
      const knocks = work.number('knocks');
      return [
        knocks.add(1),
        'Who is there?',
        repeatWhile(knocks.below(3), ['Knock.', work.number('n').add(1)]),
      ];
    },
    '"Storm" has a loop around "Knock." that never ends',
  ],
  [
    'the same without a line',
    work => {
      const [knocks, steps] = ['knocks', 'steps'].map(name => work.number(name));
      return [knocks.add(1), 'Who is there?', repeatWhile(knocks.below(3), steps.add(1))];
    },
    '"Storm" has a loop that never ends',
  ],
  [
    'the same where the loop is left by a condition',
    work => {
      const knocks = work.number('knocks');
      return [knocks.add(1), 'Hm.', repeatForever(['Knock.', when(knocks.is(3), leaveLoop())])];
    },
    '"Storm" has a loop around "Knock." that never ends',
  ],
  [
    'the same where it’s left for a chapter',
    work => {
      const trust = work.barNumber('trust', {
        left: 'Trust',
        sections: [{ name: 'guest', to: 9, colour: '#ffffff' }],
      });
      const calm = work.ending('Calm', { needs: trust.atLeast(3) }).tells('Sun.');
      return repeatForever(['Knock.', goTo(calm)]);
    },
    '"Storm" has a loop around "Knock." that never ends',
  ],
  [
    'a pause in milliseconds',
    () => ['Hush.', pause(2000)],
    'In "Storm", behind "Hush.", pause(...) lasts 33 minutes',
  ],
  [
    'a finger that has to hold for minutes',
    () => waitFor({ type: 'hold', seconds: 500 }),
    'a hold lasts 8 min',
  ],
  [
    'a gesture in an area of pixels',
    () => waitFor({ type: 'tap', area: { left: 100, top: 0, right: 500, bottom: 300 } }),
    'no finger gets into the area of waitFor',
  ],
  [
    'one of two in an area whose sides are swapped',
    () => waitFor({ type: 'tap' }, { type: 'hold', area: { left: 0, top: 0.8, right: 1, bottom: 0.2 } }),
    'no finger gets into the area of waitFor',
  ],
  [
    'a gesture on a line',
    () => waitFor({ type: 'swipe', to: 'up', area: { left: 0, top: 0.5, right: 1, bottom: 0.5 } }),
    'no finger gets into the area of waitFor',
  ],
  [
    'speech that is longer than its box',
    work => work.role('Keeper').says('灯塔看守人'.repeat(17)),
    'readers see only its end',
  ],
  ['leaving no loop', () => when([], [leaveLoop()]), 'In "Storm" leaveLoop() stands outside of a loop.'],
  ['no options', () => ['Well?', choice({})], 'In "Storm", behind "Well?", choice({}) has no options.'],
  [
    'something behind a line with a value in it',
    work => {
      const coins = work.number('coins');
      return [coins.set(3), `With ${coins} coins.`, choice({})];
    },
    'In "Storm", behind "With … coins.", choice({}) has no options.',
  ],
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
    'a screen whose way out needs what nobody can get',
    work => {
      const coins = work.number('coins');
      const oil = label('Oil', { tapped: when(coins.atLeast(5), closeScene()) });
      return [coins.set(3), openScene(work.scene('Shelf').shows(oil))];
    },
    'Nobody gets out of the screen "Shelf": the condition under which something leads out never holds.',
  ],
  [
    'the same with a number of its own',
    work => {
      const shelf = work.scene('Shelf');
      return openScene(shelf.shows(label('Oil', { tapped: when(shelf.number().is(1), closeScene()) })));
    },
    'the condition under which something leads out never holds.',
  ],
  [
    'a screen whose way out lies beside it',
    work => {
      const back = label('Back', { x: 700, tapped: closeScene() });
      return openScene(work.scene('Shelf').shows(label('Oil'), group({ x: 400, y: 100 }, back)));
    },
    'Nobody gets out of the screen "Shelf": what leads out of it is hidden, or lies beside it.',
  ],
  [
    'a screen whose way out is hidden',
    work => openScene(work.scene('Shelf').shows(label('Back', { isHidden: true, tapped: closeScene() }))),
    'what leads out of it is hidden',
  ],
  [
    'a pause of minutes on a screen',
    work => openScene(work.scene('Shelf').begins(pause(100), closeScene())),
    'in the screen "Shelf" pause(...) lasts 2 minutes',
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
    'a screen among the lines',
    work => slip(work.scene('Shelf').shows(label('Oil', { tapped: closeScene() }))),
    'the screen "Shelf" stands by itself: openScene(...) opens it',
  ],
  ['a widget among the lines', () => slip(label('Oil')), 'a widget stands by itself: it belongs on a screen'],
  ['a word for works in one file', () => slip(inOneFile.pause(1)), "a story has its words from 'writer/'"],
  [
    'a way of theirs, which leads nowhere here',
    work => slip(inOneFile.goTo(slip(work.ending('Calm').tells('Sun.')))),
    "a story has its words from 'writer/'",
  ],
  [
    'the same on a screen',
    work =>
      openScene(
        work.scene('Shelf').shows(label('Oil', { tapped: [slip(inOneFile.pause(1)), closeScene()] })),
      ),
    `In the screen "Shelf" a word from 'writer/game/' stands among the lines`,
  ],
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

it.each<[fine: string, tell: Tell]>([
  [
    'a loop that is left once a screen has changed its number',
    work => {
      const coins = work.number('coins');
      const shelf = work.scene('Shelf').shows(label('Oil', { tapped: [coins.add(1), closeScene()] }));
      return repeatWhile(coins.below(3), ['Oil?', openScene(shelf)]);
    },
  ],
  [
    'a loop whose number another chapter changes',
    work => {
      const coins = work.number('coins');
      return repeatWhile(coins.below(3), ['Oil?', goTo(work.child('Shelf').tells(coins.add(1), 'Here.'))]);
    },
  ],
  ['a loop that is left in any case', () => repeatForever(['Knock.', when([], leaveLoop())])],
  [
    'a loop that leads to one of two chapters in any case',
    work => {
      const trust = work.number('trust');
      const [calm, storm] = [trust.above(0), trust.is(0)].map((needs, at) =>
        work.ending(`End ${at}`, { needs }).tells('Sun.'),
      );
      return [trust.add(1), 'Hm.', repeatForever(['Knock.', goTo([calm, storm])])];
    },
  ],
  [
    'a loop that chance ends',
    work => {
      const n = work.number('n');
      return [n.add(1), 'Rain.', repeatWhile(n.below(random(0, 3)), 'Thunder.')];
    },
  ],
  [
    'a loop that counts its rounds, with another one in it',
    work => {
      const n = work.number('n');
      return repeatForever([n.add(1), 'Thunder.', when(n.is(3), leaveLoop()), repeat(2, 'Rain.')]);
    },
  ],
  [
    'a way out that moves in',
    work => {
      const back = label('Back', { x: 1200, tapped: closeScene() });
      return openScene(
        work
          .scene('Shelf')
          .shows(back)
          .begins(back.moveTo({ x: 100 })),
      );
    },
  ],
  [
    'a gesture in a corner, and one in an area that reaches beyond the screen',
    () => [
      waitFor({ type: 'tap', area: { left: 0.9, top: 0, right: 1, bottom: 0.1 } }),
      waitFor({ type: 'pinch', to: 'apart', area: { left: -0.2, top: 0.8, right: 0.2, bottom: 1.5 } }),
    ],
  ],
  ['speech that fills its box', work => work.role('Keeper').says('灯塔看守人'.repeat(16))],
  [
    'a long message',
    work => goTo(work.child('C', { mode: 'chat' }).tells(work.role('K').says('灯'.repeat(300)))),
  ],
])('%s is fine', (_fine, tell) => {
  const work = new Work('The lighthouse', { material });
  const storm = work.chapter('Storm');
  storm.tells(tell(work, storm) ?? []);
  expect(toldOf(() => checkWork(work))).toEqual([]);
});

it('lets a work begin with its first chapter, whatever is declared above that', () => {
  const work = new Work('The lighthouse');
  const calm = work.ending('Calm').tells('Sun.');
  work.chapter('Storm').tells('Rain.', goTo(calm));
  expect(toldOf(() => checkWork(work))).toEqual([]);
});

it.each(['image/png', 'image/jpeg', 'image/webp'] as const)(
  'tells a whole %s from one that is cut off',
  type => {
    const canvas = createCanvas(40, 40);
    canvas.getContext('2d').fillRect(5, 5, 20, 20);
    const picture = canvas.toBuffer(type as 'image/png');
    expect([picture, picture.subarray(0, -20)].map(wrongContent)).toEqual([
      undefined,
      expect.stringContaining('is cut off'),
    ]);
    if (type !== 'image/jpeg') return;
    // Cameras put a small picture into the head of the large one.
    const head = Buffer.from([0xff, 0xd8, 0xff, 0xe1, 0, 0]);
    head.writeUInt16BE(picture.length + 2, 4);
    const photograph = Buffer.concat([head, picture, picture.subarray(2)]);
    // Phones put a film behind it, in which any bytes may follow each other.
    const moving = Buffer.concat([photograph, Buffer.from('ffda', 'hex')]);
    const views = [photograph, moving, photograph.subarray(0, -20)];
    expect(views.map(content => !wrongContent(content))).toEqual([true, true, false]);
  },
);

const wave = (game: Game) =>
  game.animation('waves', { width: 9, height: 9, actions: { roll: [[{ picture: 'wave.svg' }]] } });

const SCREEN = { x: 0, y: 0, width: 1280, height: 720 };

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
  [
    'a film of another kind',
    () => film('Other/sea.webm', SCREEN),
    'The film Graphics/Other/sea.webm is no MP4',
  ],
  [
    'a film',
    () => film('Other/see.webm', SCREEN),
    'has no film Graphics/Other/see.webm. Is it Graphics/Other/sea',
  ],
  [
    'a film for a picture',
    () => new Layer(1).show('Other/sea.mp4'),
    'The picture Graphics/Other/sea.mp4 is no',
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
    'a loop without a way out, around one that is left',
    () => inOneFile.repeatForever('Thunder.', inOneFile.repeatForever('Rain.', inOneFile.leaveLoop())),
    'nobody gets out of repeatForever',
  ],
  [
    'a loop whose condition nothing within it changes',
    game => {
      const [knocks, kept] = [game.number(), game.keptNumber()];
      return inOneFile.repeatWhile(knocks.below(3), 'Knock.', kept.add(1));
    },
    '"Night" has a loop around "Knock." that never ends',
  ],
  [
    'a pause in milliseconds',
    () => ['Hush.', inOneFile.pause(2000)],
    'In "Night", behind "Hush.", pause(...) lasts 33 minutes',
  ],
  [
    'speech without a box that is longer than the screen',
    () => says('Keeper', 'Up and up the stairs. '.repeat(99), { withoutBox: true }),
    'the screen has no room for all of "Up and up',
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
  [
    'a screen whose way out needs what nobody can get',
    game => {
      const coins = game.number();
      const back = game.look.saves.close;
      const leaves = inOneFile.when(coins.atLeast(5), backToStory(), coins.set(3));
      return open(game.screen('Shelf').shows(button(back, leaves)));
    },
    'Nobody gets out of the screen "Shelf": the condition under which a button leads out never holds.',
  ],
  [
    'a screen whose way out lies beside it',
    game => {
      const { style } = game.look.saves.close;
      return open(game.screen('Shelf').shows(button(style.at(1300, 9), backToStory())));
    },
    'Nobody gets out of the screen "Shelf": the button that leads out lies beside the screen.',
  ],

  // What types refuse
  ['a word without its brackets', () => slip(inOneFile.toTitle), 'toTitle stands without its brackets'],
  ['a word for stories', () => slip(pause(1)), "a work in one file has its words from 'writer/game/'"],
  [
    'a name for a story',
    () => ['Well?', inOneFile.goTo(slip('Night'))],
    'leads to something that is no story',
  ],
  ['a story in a text', (_game, night) => `At ${night}.`, 'a text has something in it that is none'],
])('%s is told at the start of a work in one file', (_mistake, tell, told) => {
  const files = {
    'Graphics/Other/stairs.svg': drawing,
    'Graphics/Face/tall.svg': drawing.replace('height="8"', 'height="900"'),
    'graphics/other/bad.png': 'Stairs, to be drawn.',
    'Graphics/Other/sea.webm': '\u001aE',
    'Graphics/Other/sea.mp4': '\0\0\0 ftypisom',
  };
  const game = new Game('The lighthouse', { files, font: null });
  const night = game.story('Night');
  night.tells(tell(game, night) ?? []);
  expect(toldOf(() => checkGame(game))).toEqual([expect.stringContaining(told)]);
});

it('tells which letters are missing where a work brings them as pictures', () => {
  const drawn = new Game('The lighthouse');
  drawn.story('Night').tells('The sea.');
  const files = Object.fromEntries(Object.entries(drawn.files).filter(([path]) => path.startsWith('font/')));
  const told = (line: string) => {
    const game = new Game('The lighthouse', { files, font: null });
    game.story('Night').tells(line);
    return toldOf(() => checkGame(game));
  };
  expect(told('\\c[200,0,0]Sea\nand sea.')).toEqual([]);
  drawn.stories[0].tells('🌊');
  expect(toldOf(() => checkGame(drawn))).toEqual([
    expect.stringContaining('readers see nothing of "🌊": fonts'),
  ]);
  expect(told('他的客厅像海')).toEqual([
    expect.stringContaining('readers see nothing of "他的客厅像海": its font'),
  ]);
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

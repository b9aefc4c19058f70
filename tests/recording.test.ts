/*
 * Has the player record whole works for the kit's recorder, and compares the lines told on each
 * film. `open` starts the player, `say` gives it orders, and `watch` follows it until an alert
 * tells that all is over; `record` does all three. They share the stage, engine, recorder and
 * chapters, which each `open` replaces. Films are cut at forks and where chapters change. The
 * first options are followed to an end, then the other options from the last fork back to the
 * first.
 */
import { afterEach, expect, it } from 'vitest';
import { MemoryStore } from '../host/node/MemoryStore';
import type { PlotNode } from '../src/video/plotNode';
import { lastFerry } from '../works/lastFerry';
import { snowyNight } from '../works/snowyNight';
import type { Mode } from '../works/writer/Chapter';
import {
  choice,
  goTo,
  leaveLoop,
  offerChapters,
  onlyIf,
  repeat,
  repeatForever,
  when,
} from '../works/writer/flow';
import { detailOf } from '../works/writer/publish';
import { openScene } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { group } from '../works/writer/widgets';
import { type Engine, loadEngine } from './kit/engine';
import { FilmRecorder } from './kit/FilmRecorder';
import { plotOf } from './kit/plotOf';
import type { Stage } from './kit/Stage';
import { openStageFor, openWork, type WorkOptions } from './kit/WorkReader';

const SCREEN = { width: 270, height: 480 };
const DONE = '视频录制完成';
/** Milliseconds of the stage's clock. */
const PATIENCE = 3_600_000;

let stage: Stage;
let engine: Engine;
let recorder: FilmRecorder;
/** The chapters that the recording came to, in their order. */
let chapters: string[];

afterEach(() => {
  recorder.close();
  stage.close();
});

/**
 * The start data must be set after the engine is loaded and before `startRun`. The core comes some
 * time later, and is waited for so that `say` finds a player that can record.
 */
async function open(work: Work, options: WorkOptions = {}): Promise<void> {
  chapters = [];
  recorder = new FilmRecorder();
  stage = await openStageFor(work, { ...SCREEN, drawsOnDemand: true, ...options });
  engine = await loadEngine();
  engine.environment.work = detailOf(work);
  engine.packageSettings.startData = { isRecord: 'true', w_index: work.id, token: '', w_ver: work.version };
  startRun(SCREEN.width, SCREEN.height, 'h5');
  await stage.until(() => engine.CoreMgr.instance.core);
}

function say(status: 'start' | 'pause' | 'end', message: object = {}): void {
  engine.PublicWatch.instance.observe.notice(`${status}_record`, message);
}

/** Lets the recording run to its end. Answers the lines that were told on each film, in the order of the films. */
async function watch(): Promise<string[]> {
  const films: string[][] = [];
  let isOver = false;
  engine.PublicWatch.instance.observe.watch('showAlert', () => {
    isOver = true;
  });
  await stage.until(() => {
    // Films and lists are matched by their place. A film on which nothing is told keeps an empty
    // list and becomes an empty text.
    while (films.length < recorder.films.length) films.push([]);
    const { core } = engine.CoreMgr.instance;
    // Only a change is noted, so a parent chapter appears again when the story comes back from its
    // child.
    if (core && core.chapterId !== chapters.at(-1)) chapters.push(core.chapterId);
    const told = core?.current_cmd as { text?: string } | null;
    const film = films.at(-1);
    // The same command stays current over many polls, so a text equal to the last one is skipped.
    // Two equal lines in a row on one film therefore count as one.
    if (recorder.isFilming && told?.text && film?.at(-1) !== told.text) film?.push(told.text);
    return isOver;
  }, PATIENCE);
  await stage.until(() => stage.sees(DONE));
  return films.map(film => film.join(' '));
}

/**
 * Leaves the stage and the recorder open. `afterEach` closes only the latest pair, so a test that
 * records twice must close the first pair itself.
 */
async function record(work: Work, options?: WorkOptions): Promise<string[]> {
  await open(work, options);
  say('start', { data: plotOf(work) });
  return watch();
}

it('films each way through choices and conditions, also those that no reader finds', async () => {
  const work = new Work('Ways');
  const luck = work.number('luck');
  const [main, good] = [work.chapter('main'), work.ending('good')];
  const bad = work.ending('bad', { needs: luck.is(7) });
  main.tells(
    'x',
    choice({ A: ['a'], B: onlyIf(luck.is(5), ['b', when(luck.is(6), ['b1'], ['b2'])]), C: [] }),
    'y',
    goTo([good, bad]),
  );
  good.tells('good');
  bad.tells('bad');
  // No value of `luck` is both 5 and 6, yet `b1` is filmed. The line `y` is told once, on the way
  // through A, and option C, which tells nothing, has no film.
  expect(await record(work)).toEqual(['x', 'a y', 'good', 'bad', 'b', 'b1', 'b2']);
});

it('films chapters that are offered, and follows the story into child chapters and back', async () => {
  const work = nested();
  const first = ['x', 'a1', 'a2', 'i1', 'i2', 'a4', 'y', 'b1', 'b2', 'z', 'one'];
  // The first way runs to the ending `one`. Then come the options left over, from the last fork to
  // the first: `two`, `b3`, `i3` and `a3`.
  expect(await record(work)).toEqual([...first, 'two', 'b3', 'i3', 'a3']);
});

/** Child chapters, one on its parent's screen and one within another. */
function nested(): Work {
  const work = new Work('Chapters');
  const main = work.chapter('main');
  const [a, b, inner] = [work.child('a'), work.child('b'), work.child('inner')];
  const [one, two] = [work.ending('one'), work.ending('two')];
  main.tells('x', goTo(a, { keepsScreen: true }), 'y', goTo(b), 'z', offerChapters([one, two]));
  a.tells('a1', choice({ A: ['a2', goTo(inner)], B: ['a3'] }), 'a4');
  inner.tells('i1', choice({ I: ['i2'], J: ['i3'] }));
  b.tells('b1', choice({ M: ['b2'], N: ['b3'] }));
  one.tells('one');
  two.tells('two');
  return work;
}

// Segments are numbered in the order of the full recording, so `i1` is 4, `b2` is 9 and `i3` is
// 14. Starting on 9 films what follows it and the other option of its own fork, `b3`, but not `i3`
// and `a3`, whose forks lie before it.
it.each([
  ['one segment', { no: 4 }, ['i1']],
  ['one segment behind a fork', { no: 14 }, ['i3']],
  ['the first segment', { no: 1 }, ['x']],
  ['from a segment on', { startOn: 12 }, ['two']],
  ['from a segment in a child chapter on', { startOn: 9 }, ['b2', 'z', 'one', 'two', 'b3']],
  ['everything, when there is no such segment', { startOn: 99 }, undefined],
])('films %s', async (_what, target, films) => {
  const work = nested();
  await open(work);
  say('start', { data: plotOf(work), target });
  const filmed = await watch();
  if (films) expect(filmed).toEqual(films);
  else expect(filmed).toHaveLength(plotOf(work).length);
});

it('comes out of every loop, and finds its values and rounds again for the next branch', async () => {
  const work = new Work('Loops');
  const round = work.number('round');
  const main = work.chapter('main');
  main.tells(
    round.set(0),
    repeat(2, [round.add(1), `x${round}`, choice({ A: ['a'], B: [`b${round}`] })]),
    `y${round}`,
    repeatForever(['z', choice({ Again: ['c'], Leave: [leaveLoop()] })]),
    choice({ P: ['p'], Q: ['q'] }),
  );
  // In the second round A is taken again on the same film, as its fork is known by then: `a x2 a
  // y2 z`. The last film goes back to that fork and must tell `b1`, although `round` had reached 2
  // in between.
  expect(await record(work)).toEqual(['x1', 'a x2 a y2 z', 'c', 'c', 'p', 'q', '', 'b1']);

  recorder.close();
  stage.close();
  await open(work);
  // The second option of the last choice, which lies behind both loops.
  say('start', { data: plotOf(work), target: { startOn: 5 } });
  expect(await watch()).toEqual(['q']);
});

it('closes what waits for a reader: scenes and large cards', async () => {
  const work = new Work('Waiting');
  const fox = work.role('Fox');
  fox.hasStory('Keeps the stove', 'A long way from home.');
  const shop = work.scene('Shop').shows(group({ w: 100, h: 100 }));
  work.chapter('main').tells('x', fox.card(true), 'y', openScene(shop), 'z');
  // Nobody taps here, so without closing the card and the scene by itself the recording would
  // never come to `y` and `z`.
  expect(await record(work)).toEqual(['x y z']);
});

it.each(['scene', 'chat', 'bust', 'pictureBook', 'phone', 'article'] as const)(
  'films detours before, between and after choices: %s',
  async mode => {
    const work = new Work('Detours');
    const main = work.chapter('main', { mode });
    const [a, b] = [work.child('a'), work.child('b')];
    main.tells('x', goTo(a), 'y', choice({ A: ['a'], B: ['b', goTo(b)] }), 'z');
    a.tells('a1');
    b.tells('b1', choice({ M: ['b2'], N: ['b3'] }));
    const ways = ['x', 'a1', 'y', 'a z', 'b', 'b1', 'b2', 'b3'];
    expect(await record(work)).toEqual(ways);
  },
);

it('films what follows a value although an ending would come by itself for readers', async () => {
  const work = new Work('Rich');
  const coins = work.number('coins');
  const main = work.chapter('main');
  work.ending('rich', { comesWhen: coins.above(0) }).tells('Rich.');
  main.tells('x', choice({ A: [coins.add(1), 'a', choice({ M: ['m'], N: ['n'] })], B: ['b'] }), 'y');
  // Option A makes `coins` 1, which meets the condition of the ending, and still `a`, `m y` and
  // `n` are filmed.
  expect(await record(work)).toEqual(['x', 'a', 'm y', 'n', 'b']);
});

/** A work with five segments, which ends with a choice of chapters. */
function forked(mode: Mode = 'scene'): Work {
  const work = new Work('Forked');
  const main = work.chapter('main', { mode });
  const [one, two] = [work.ending('one', { mode }), work.ending('two', { mode })];
  main.tells('x', choice({ A: ['a'], B: ['b'] }), 'y', offerChapters([one, two]));
  one.tells('one');
  two.tells('two');
  return work;
}

/**
 * The films of `forked`, where the place in the list is the number of the segment less one. `y` is
 * missing after `b`, as it was told after `a`.
 */
const ALL = ['x', 'a y', 'one', 'two', 'b'];

it.each(['scene', 'chat', 'bust', 'pictureBook', 'phone', 'article'] as const)(
  'films all branches where whatever takes no time ends a frame later: %s',
  async mode => {
    await record(forked(mode), { hasLooseActions: true });
    expect(recorder.films).toEqual(ALL.map((_, at) => `第${at + 1}段`));
  },
);

it('films the same each time, wherever somebody has stopped reading, who goes on there', async () => {
  const work = forked();
  const store = new MemoryStore();
  const reader = await openWork(work, { store });
  await reader.tap();
  await reader.choose('B');
  await reader.tap();
  reader.close();
  // The store holds a save at `b`, but the recording starts with `x`.
  expect(await record(work, { store })).toEqual(ALL);
  recorder.close();
  stage.close();
  expect(await record(work, { store })).toEqual(ALL);
  const later = await openWork(work, { store });
  // Neither recording has overwritten the save of the reader.
  expect(later.line()).toBe('b');
  later.close();
});

it('tells the recorder what to film', async () => {
  const work = forked();
  await open(work);
  const target = { recordX: 0, recordY: '10', recordW: 270, recordH: 480 };
  say('start', { data: plotOf(work), target });
  await stage.wait(500);
  const [viewport] = recorder.frames;
  expect(viewport).toMatch(/^S:4;V:0,10,270,480,Forked\d{14}$/);
  say('pause');
  say('start', { target: { ...target, recordY: 10 } });
  say('start', { target: { ...target, recordX: 5 } });
  await stage.frames();
  // The string '10' and the number 10 make the same viewport, so the first new start sends none.
  // Only the changed `recordX` sends another.
  const rest = ['S:3;V:""', 'S:0;V:第1段', viewport.replace('V:0', 'V:5')];
  expect(recorder.frames.slice(1)).toEqual(['S:0;V:第1段', ...rest]);
  say('end');
  await stage.wait(20_000);
  expect(recorder.frames.at(-1)).toBe('S:1;V:第1段');
});

/** Does something again and again while the recording goes on. */
function every(milliseconds: number, act: () => void): void {
  // The stage's clock, taken now: the repetition has no end of its own, and stays with this stage
  // when another one is opened.
  const { clock } = stage.machine;
  const again = () => {
    act();
    clock.setTimeout(again, milliseconds);
  };
  clock.setTimeout(again, milliseconds);
}

it.each(['scene', 'chat', 'bust', 'pictureBook', 'phone', 'article'] as const)(
  'goes on after pauses at any moment: %s',
  async mode => {
    const work = forked(mode);
    await open(work);
    say('start', { data: plotOf(work) });
    let isPaused = false;
    every(370, () => {
      isPaused = !isPaused;
      say(isPaused ? 'pause' : 'start');
    });
    await watch();
    // A pause can make the recorder begin the same segment again. The set drops such repeats and
    // keeps the order of first appearance.
    expect([...new Set(recorder.films)]).toEqual(ALL.map((_, at) => `第${at + 1}段`));
  },
);

it('goes on when the recorder was gone, or takes minutes over a film', async () => {
  const work = forked();
  await open(work);
  let times = 0;
  every(2000, () => {
    times++;
    // With a tick every 2 seconds, the recorder is gone from second 6 to 8, and again from 12 to
    // 14. It gives no answer from 14 to 16.
    recorder.isThere = times % 3 !== 0;
    recorder.isAnswering = times % 7 !== 0;
    recorder.hangUp();
  });
  say('start', { data: plotOf(work) });
  await watch();
  expect([...new Set(recorder.films)]).toHaveLength(ALL.length);

  recorder.close();
  stage.close();
  await open(work);
  recorder.isAnswering = false;
  say('start', { data: plotOf(work) });
  await stage.wait(150_000);
  recorder.isAnswering = true;
  // Watching begins only after two and a half minutes of silence. Had the player gone on without
  // an answer, the first films would have no lines here.
  expect(await watch()).toEqual(ALL);
});

it('waits for a chapter that comes late, and leaves out one that never comes', async () => {
  const work = forked();
  let isLate = true;
  const trouble = (url: string) => (isLate && url.includes('chapter_2') ? 500 : undefined);
  await open(work, { trouble });
  stage.machine.clock.setTimeout(() => {
    isLate = false;
  }, 20_000);
  say('start', { data: plotOf(work) });
  expect(await watch()).toEqual(ALL);

  recorder.close();
  stage.close();
  // The timer that ended the trouble belonged to the first stage, so this time the chapter stays
  // away.
  isLate = true;
  await open(work, { trouble });
  say('start', { data: plotOf(work) });
  // Only `one` is left out, the third segment, which the closing message names; `two` and `b` are
  // still filmed.
  expect(await watch()).toEqual(ALL.filter(film => film !== 'one'));
  expect(stage.sees(`${DONE}，但有1段未能录制：第3段`)).toBe(true);
});

it.each([
  ['snowyNight', snowyNight],
  ['lastFerry', lastFerry],
])('reaches each ending of %s once, and films every segment', { timeout: 300_000 }, async (_name, work) => {
  await record(work);
  const endings = work.chapters.flatMap(({ id, isEnding }) => (isEnding ? [id] : []));
  // Repeats stay in the filtered list, so an ending reached twice fails as well as one never
  // reached. The sort compares ids as texts, and the work must list its endings in that order.
  expect(chapters.filter(id => endings.includes(id)).sort()).toEqual(endings);
  // A fork that follows another one at once has nothing to be filmed.
  const isFilmed = ({ s_id, sub_branch, sroty_info }: PlotNode) =>
    sub_branch.length < 2 || s_id !== sroty_info.start_s_id;
  const names = plotOf(work).flatMap(node => (isFilmed(node) ? [`第${node.no}段`] : []));
  expect(recorder.films).toEqual(names);
});

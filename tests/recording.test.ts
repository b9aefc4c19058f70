import { afterEach, expect, it } from 'vitest';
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
import { Work } from '../works/writer/Work';
import { type Engine, loadEngine } from './kit/engine';
import { FilmRecorder } from './kit/FilmRecorder';
import { plotOf } from './kit/plotOf';
import type { Stage } from './kit/Stage';
import { openStageFor, type WorkOptions } from './kit/WorkReader';

const SCREEN = { width: 270, height: 480 };
const DONE = '视频录制完成';
/** Milliseconds of the stage's clock. */
const PATIENCE = 3_600_000;

let stage: Stage;
let engine: Engine;
let recorder: FilmRecorder;
/** The chapters that came to their ends. */
let ends: string[];

afterEach(() => {
  recorder.close();
  stage.close();
});

async function open(work: Work, options: WorkOptions = {}): Promise<void> {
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

/** Lets the recording run to its end. Answers what was on each film, in the order of the films. */
async function watch(): Promise<string[]> {
  const films: string[][] = [];
  await stage.until(() => {
    const { length } = recorder.films;
    while (films.length < length) films.push([]);
    const film = films.at(-1);
    if (film && recorder.isFilming)
      for (const text of stage.texts()) if (!film.includes(text)) film.push(text);
    return stage.sees(DONE);
  }, PATIENCE);
  return films.map(film => film.join(' '));
}

const record = async (work: Work, options?: WorkOptions) => {
  await open(work, options);
  say('start', { data: plotOf(work) });
  return watch();
};

it('films each way through choices and conditions, also those that no reader finds', async () => {
  const work = new Work('Ways');
  const luck = work.number('luck');
  const [main, good, bad] = [
    work.chapter('main'),
    work.ending('good'),
    work.ending('bad', { needs: luck.is(7) }),
  ];
  main.tells(
    'x',
    choice({ A: ['a'], B: onlyIf(luck.is(5), ['b', when(luck.is(6), ['b1'], ['b2'])]), C: [] }),
    'y',
    goTo([good, bad]),
  );
  good.tells('good');
  bad.tells('bad');
  expect(await record(work)).toEqual([]);
});

it('films chapters that are offered, and child chapters', async () => {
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
  expect(await record(work)).toEqual([]);
});

it('comes out of every loop', async () => {
  const work = new Work('Loops');
  const main = work.chapter('main');
  main.tells(
    repeat(2, ['x', choice({ A: ['a'], B: ['b'] })]),
    'y',
    repeatForever(['z', choice({ Again: ['c'], Leave: [leaveLoop()] })]),
    choice({ P: ['p'], Q: ['q'] }),
  );
  expect(await record(work)).toEqual([]);
});

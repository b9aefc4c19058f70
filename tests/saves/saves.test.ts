import { afterEach, beforeAll, describe, expect, it } from 'vitest';
import { ComparisonCode } from '../../codec/ValueCode';
import type { AnswerRequest } from '../../host/node/FileNetwork';
import { MemoryStore } from '../../host/node/MemoryStore';
import { done } from '../../platform/Route';
import { HTTPURL } from '../../src/engine/config/HTTPURL';
import { OperandSource } from '../../src/engine/corePack/core/cmdEvent/operations';
import type { PictureBookView } from '../../src/engine/corePack/core/PictureBookView/PictureBookView';
import type { StoredRecord } from '../../src/engine/corePack/SaveLoad/SaveRecord';
import { everything } from '../../works/everything';
import { choice, goTo, repeat, repeatWhile, when } from '../../works/writer/flow';
import { background, music } from '../../works/writer/scenery';
import { random } from '../../works/writer/values';
import { Work } from '../../works/writer/Work';
import { readerState } from '../kit/storyState';
import { openWork, platformFor, type WorkReader } from '../kit/WorkReader';
import { picturesOf } from '../stories/pictures';

/** One way through all chapters, by the options that are taken. */
const WAY = ['Sail', 'Stop', 'Go deeper', 'Dig', 'Rest', '0', 'Home'];

let reader: WorkReader;
/** What the reader met on that way, with what he did then and what the device had kept by then. */
const moments: { state: ReturnType<typeof state>; option?: string; kept: Record<string, string> }[] = [];

const state = () => readerState(reader);

const contentOf = (store: MemoryStore) =>
  Object.fromEntries(store.keys().map(key => [key, store.get(key) ?? '']));

const open = (kept: Record<string, string> = {}) =>
  openWork(everything, { store: new MemoryStore(kept), withoutViews: true });

beforeAll(async () => {
  const store = new MemoryStore();
  const options = [...WAY];
  reader = await openWork(everything, { store, withoutViews: true });
  while (!reader.hasEnded) {
    await reader.bookmark(moments.length);
    const option = reader.options().length > 0 ? options.shift() : undefined;
    moments.push({ state: state(), option, kept: contentOf(store) });
    await reader.next(option);
  }
  reader.close();
}, 60_000);

afterEach(() => reader.close());

it('a bookmark leads back to every moment of a story', { timeout: 60_000 }, async () => {
  const last = moments.at(-1)!;
  for (const [slot, { state: saved }] of moments.entries()) {
    reader = await open(last.kept);
    await reader.openBookmark(slot);
    expect.soft(state(), `the bookmark at "${saved.shown}"`).toEqual(saved);
    await reader.next(moments[slot].option);
    const next = moments[slot + 1]?.state;
    if (next) expect.soft(state(), `the moment after "${saved.shown}"`).toEqual(next);
    else expect(reader.hasEnded).toBe(true);
    reader.close();
  }
});

it('the automatic save leads back to the last line that was read', { timeout: 60_000 }, async () => {
  for (const [at, { state: left, kept }] of moments.entries()) {
    reader = await open(kept);
    const near = [moments[at], moments[Math.max(at - 1, 0)]].map(moment => moment.state);
    expect.soft(near, `left at "${left.shown}"`).toContainEqual(state());
    reader.close();
  }
});

it('the automatic save leads back to the chapters on offer', async () => {
  const { state: left, kept } = moments.find(({ option }) => option === 'Home')!;
  reader = await open(kept);
  expect(state()).toEqual(left);
});

/** Goes on from a save as the menus do. */
async function goOnFrom(record: StoredRecord): Promise<void> {
  const { SaveLoad, CoreMgrFun } = reader.engine;
  const rebuilt = SaveLoad.instance.restoreToData(record, CoreMgrFun.getGameView());
  await reader.stage.frames(2);
  CoreMgrFun.setCurrentCore(await rebuilt);
  await reader.until(() => reader.isWaiting);
}

const momentOf = (text: string) => moments.find(({ state: { shown } }) => shown === text)!;

it('the interval save leads back to the line that was on show', async () => {
  reader = await open(momentOf('It is darker.').kept);
  await reader.tap();
  // Only readers on the work's page or the mobile site have one.
  reader.engine.NqCommon.isMPlat = true;
  reader.engine.CoreMgrFun.intervalSave();
  await reader.stage.frames(2);
  const left = state();
  reader = await reader.reopen();
  await goOnFrom((await reader.engine.SaveLoad.instance.getIntervalData())!);
  expect(state()).toEqual(left);
});

it('a save of an older form brings the variables along', async () => {
  const { state: saved, kept, option } = momentOf('Dig | Rest');
  reader = await open(kept);
  const dataStore = saved.values as StoredRecord['dataStore'];
  await goOnFrom({ chapterId: saved.chapter, curSid: saved.node, dataStore });
  expect(state()).toMatchObject({ shown: saved.shown, values: saved.values });
  // The loops of that time weren't saved: the round is finished, and the story goes on behind them.
  await reader.next(option);
  expect(await reader.read('0')).toContain('The tide turns.');
});

it('the end of a side story leads back to where it was opened', async () => {
  const opened = momentOf('Good morning!');
  const { state: left, kept } = opened;
  reader = await open(kept);
  await reader.openBookmark(moments.indexOf(opened));
  const { RoleStoreRestoreData, CoreObserver } = reader.engine;
  RoleStoreRestoreData.instance.start();
  RoleStoreRestoreData.instance.addMainStory('2');
  CoreObserver.instance.dispachChangerChange('3');
  await reader.until(() => reader.sees('It is dark.'));
  for (const option of [undefined, 'Turn back', undefined]) await reader.next(option);
  await reader.until(() => reader.sees('Good morning!'));
  expect(state()).toEqual(left);
});

it('a bookmark made while loops are asked for the next line leads back to the one before', async () => {
  const work = new Work('Rounds');
  const steps = work.number('steps');
  const inner = repeat(2, ['In.']);
  work
    .chapter('Shore')
    .tells(steps.set(0), repeatWhile(steps.below(2), [steps.add(1), 'Out.', inner]), 'End.');
  reader = await openWork(work, { withoutViews: true });
  for (let line = 0; line < 2; line++) await reader.tap();
  const asked = [];
  reader.core.current_cmd!.finish = true;
  for (let slot = 0; reader.line() !== 'Out.'; slot++) {
    await reader.stage.frames();
    await reader.bookmark(slot);
    asked.push(reader.core.currentSid);
  }
  const { currentSid } = reader.core;
  const round = ['Out.', 'In.', 'In.', 'End.'];
  for (const [slot, sid] of asked.entries()) {
    await reader.openBookmark(slot);
    expect(await reader.read(), `frame ${slot}`).toEqual(sid === currentSid ? round : ['In.', ...round]);
  }
  expect(new Set(asked).size).toBe(2);
});

it('the backlog holds the line that a load shows, and no option that it asks for again', async () => {
  const work = new Work('Shore');
  const sea = background(work.background('sea.svg'), { entry: 'fade' });
  work.chapter('Shore').tells('Sand.', sea, 'Stones.', choice({ Dig: ['A shell.'], Rest: [] }));
  reader = await openWork(work, { drawsOnDemand: true, files: picturesOf(work) });
  const backlog = () => reader.engine.ReplayViewData.instance.replayList.map(({ text }) => text);
  reader.core.current_cmd!.finish = true;
  await reader.until(() => reader.core.current_sq?.isBeforeMain);
  await reader.bookmark(0);
  await reader.openBookmark(0);
  expect([reader.line(), backlog()]).toEqual(['Stones.', ['Sand.', 'Stones.']]);
  await reader.tap();
  await reader.choose('Dig');
  expect(backlog()).toEqual(['Sand.', 'Stones.', 'Dig', 'A shell.']);
  reader = await reader.reopen();
  expect([reader.options(), backlog()]).toEqual([
    ['Dig', 'Rest'],
    ['Sand.', 'Stones.'],
  ]);
});

it('who has done what a line has asked of him finds the way open when he comes back', async () => {
  const work = new Work('Post');
  const isShared = {
    type: ComparisonCode.IS,
    var_operate: { c_type: OperandSource.IS_SHARED },
    var_operated: { c_type: OperandSource.WHOLE_NUMBER, c_value: 1 },
  };
  work.chapter('Shore').tells('Sea.', when(isShared, ['Thank you!'], ['Share me, and come back.']));
  const platform = platformFor(work);
  let is_share = 0;
  const answer: AnswerRequest = request =>
    request.url === HTTPURL.IS_SHARE ? done({ is_share }) : platform(request);
  reader = await openWork(work, { withoutViews: true, isOnWorkPage: true, answer });
  await reader.next();
  expect(reader.line()).toBe('Share me, and come back.');
  is_share = 1;
  reader = await reader.reopen();
  expect(await reader.read()).toEqual(['Thank you!']);
});

it('the automatic save keeps to the way that dice have decided, but not in the next round', async () => {
  const work = new Work('Dice');
  const luck = work.number('luck');
  const wins = luck.atLeast(random(1, 6));
  work
    .chapter('Shore')
    .tells(luck.set(1), 'You throw.', repeat(2, [when(wins, ['You win.'], ['You lose.'])]));
  reader = await openWork(work, { withoutViews: true });
  Math.random = () => 0;
  await reader.tap();
  expect(reader.line()).toBe('You win.');
  // The next throws are others.
  reader = await reader.reopen();
  expect(await reader.read()).toEqual(['You win.', 'You lose.']);
});

it('the music plays on when the work lies on another server by now, also once a choice is made anew', async () => {
  const work = new Work('Shore');
  const [calm, storm] = ['calm.mp3', 'storm.mp3'].map(work.music);
  work
    .chapter('Shore', { mode: 'pictureBook', music: calm })
    .tells(choice({ Left: [music(storm), 'Rain.'], Right: 'Sand.' }));
  reader = await openWork(work);
  const before = state().music;
  await reader.choose('Left');
  const { music: after } = state();
  const record = reader.engine.SaveLoad.instance.getCurrentData(reader.core);
  await goOnFrom(JSON.parse(JSON.stringify(record).replaceAll('localhost', 'elsewhere')));
  expect(state().music).toBe(after);
  const { bookList } = reader.core.cmdMgr.viewMgr as PictureBookView;
  await reader.chooseAnew(bookList.choices[0], 1);
  expect([reader.line(), state().music]).toEqual(['Sand.', before]);
});

describe('a story that has changed under its saves', () => {
  /** The same work as it was published at some time: its first chapter, and its second if there is one. */
  function published(first: string[], second?: string[]): Work {
    const work = new Work('Tide');
    const shore = work.chapter('Shore').tells(...first);
    if (second) shore.tells(goTo(work.chapter('Sea').tells(...second)));
    return work;
  }

  const STARTED_OVER = '书签信息异常';

  it('says so and starts over where the chapter is gone', async () => {
    reader = await openWork(published(['Sand.'], ['Waves.', 'Foam.', 'Depth.']), { withoutViews: true });
    for (let line = 0; line < 3; line++) await reader.tap();
    reader = await reader.reopen(published(['Sand.', 'Stones.']));
    expect([reader.line(), reader.sees(STARTED_OVER)]).toEqual(['Sand.', true]);
    expect(await reader.read()).toContain('Stones.');
  });

  it('starts anew when the save was cut off in the middle', async () => {
    const { kept } = momentOf('It is darker.');
    const cut = Object.entries(kept).map(([key, text]) => [key, text.slice(0, text.length / 2)]);
    reader = await open(Object.fromEntries(cut));
    expect(state()).toEqual(moments[0].state);
    // The next save takes the place of the broken ones.
    await reader.tap();
    await reader.bookmark(0);
    reader = await reader.reopen();
    await reader.openBookmark(0);
    expect(state()).toEqual(moments[1].state);
  });
});

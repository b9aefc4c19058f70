/*
 * Cuts requests off while a work is read, and checks whether the story waits, asks to try again or
 * goes on by itself, and that nothing is lost or applied twice. Every reader is opened with
 * `trouble`, which looks at `failing` and `status` at each request, so a test breaks the
 * connection with `fail` and mends it by setting `failing` to null. The reader opened before each
 * test is replaced where a test reopens or needs another work, and the latest one is closed at the
 * end.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { OperandSource } from '../src/engine/corePack/core/cmdEvent/operations';
import type { PictureBookView } from '../src/engine/corePack/core/PictureBookView/PictureBookView';
import { choice, goTo, repeatWhile, when } from '../works/writer/flow';
import { closeScene } from '../works/writer/Scene';
import { openScene } from '../works/writer/scenery';
import { operandOf } from '../works/writer/values';
import { Work } from '../works/writer/Work';
import { label } from '../works/writer/widgets';
import { tokenOf } from './kit/fakeReader';
import { openWork, type WorkReader } from './kit/WorkReader';

/**
 * Stands for no answer at all; the other numbers given to `fail` are HTTP statuses.
 */
const NO_CONNECTION = 0;
/**
 * Matches every address that is not empty. Like the other patterns here it has no g flag, with
 * which `test` would go on from its last match and skip requests.
 */
const ANY = /./;
/** When lost requests have been sent again by themselves, in milliseconds. */
const LEFT_ALONE = 31_000;

/**
 * Whoever reopens or replaces the reader must put the new one here, since the helpers and the
 * closing after each test use this variable.
 */
let reader: WorkReader;
/** The files that fail, and how. */
let failing: RegExp | null;
/**
 * Counts only while `failing` matches, so it may keep an old value between failures.
 */
let status: number;
/**
 * Undefined means no trouble. It must be told apart from 0, which is a lost connection.
 */
const trouble = (url: string) => (failing?.test(url) ? status : undefined);

function fail(files: RegExp, answer = NO_CONNECTION): void {
  failing = files;
  status = answer;
}

/**
 * `lines('Hill', 3)` gives Hill 1, Hill 2 and Hill 3: the index starts at 0, the names at 1.
 */
const lines = (name: string, count: number) => Array.from({ length: count }, (_, at) => `${name} ${at + 1}`);

/** Milliseconds. */
const HURRY = 400;

/** Long enough for its first lines to be read before anything of the second chapter is asked for. */
function journey(): Work {
  const work = new Work('Journey');
  const tunnel = work.chapter('Tunnel').tells(...lines('Hill', 14));
  // The chat mode gives the second chapter a look of its own to load, which the first has not
  // fetched; one case below lets just that fail.
  tunnel.tells(goTo(work.chapter('Valley', { mode: 'chat' }).tells(...lines('Valley', 3))));
  return work;
}

/** Two taps in a row, one of them on a question that has just come, would count as one. It may answer itself by then. */
async function retry(): Promise<void> {
  await reader.stage.wait(HURRY);
  if (isAsked()) await reader.stage.tapText('重试');
  // Ends when the story goes on and also when the question is back, so callers check which of the
  // two it was.
  await reader.until(() => reader.isWaiting);
}

/**
 * The words on the button that tries again. While they are on the stage, the story stands still
 * until the request succeeds.
 */
const isAsked = () => reader.stage.sees('重试');

beforeEach(async () => {
  for (const level of ['error', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  // Before the opening, or the failure left by the last test would hit the first chapter.
  failing = null;
  reader = await openWork(journey(), { withoutViews: true, trouble });
});

afterEach(() => reader.close());

it.each([
  ['without a connection', ANY, NO_CONNECTION],
  ['without its script', /chapter_2/, 500],
  ['without its look', /chat\.json/, 404],
])('the next chapter begins once it can be had: %s', async (_case, files, answer) => {
  fail(files, answer);
  while (reader.line() !== 'Hill 14') await reader.tap();
  await reader.tap();
  // The chapter changes only when everything it needs is there: until then the reader stays in
  // chapter 1.
  expect([reader.core.chapterId, isAsked()]).toEqual(['1', true]);
  await retry();
  // A retry that fails as well must bring the question back instead of leaving an empty stage.
  expect([reader.core.chapterId, isAsked()]).toEqual(['1', true]);
  failing = null;
  await retry();
  expect([reader.line(), isAsked()]).toEqual(['Valley 1', false]);
});

it.each([
  ['without a connection', ANY, NO_CONNECTION],
  ['without the chapter', /chapter_1/, 500],
])('a reader who comes back %s finds his place later', async (_case, files, answer) => {
  while (reader.line() !== 'Hill 3') await reader.tap();
  fail(files, answer);
  reader = await reader.reopen();
  await reader.stage.wait(20_000);
  expect(isAsked()).toBe(true);
  failing = null;
  await retry();
  // The place kept may be one line behind the one last read, so both count as found.
  expect(['Hill 2', 'Hill 3']).toContain(reader.line());
});

it('a reader who comes back goes on by himself when the connection returns soon', async () => {
  while (reader.line() !== 'Hill 3') await reader.tap();
  fail(/chapter_1/, 500);
  reader = await reader.reopen();
  await reader.until(isAsked);
  failing = null;
  // Nobody taps here: the request has to be sent again by itself within these three seconds.
  await reader.stage.wait(3000);
  expect([reader.line(), isAsked()]).toEqual([expect.stringMatching(/^Hill [23]$/), false]);
});

it('the way back to the start waits for the connection', async () => {
  await reader.tap();
  reader = await reader.reopen();
  // Only after reopening, so that coming back succeeds and just the restart lacks its files.
  fail(ANY);
  await reader.stage.tapText('从头开始');
  // Longer than `HURRY`, so that the two taps count as two.
  await reader.stage.wait(500);
  await reader.stage.tapText('从头开始');
  await reader.until(isAsked);
  failing = null;
  await retry();
  expect([reader.line(), isAsked()]).toEqual(['Hill 1', false]);
});

it('the story goes on without a connection as far as it can, and finds it again by itself', async () => {
  // The milder of two signs: this button leaves the story readable, while the question of
  // `isAsked` stops it.
  const isLost = () => reader.networkSign.resAgainBtn.visible;
  fail(ANY);
  while (!isLost()) await reader.tap();
  // Each tap tries again, and reads on all the same.
  while (reader.line() !== 'Hill 14') await reader.tap();
  expect([isLost(), isAsked()]).toEqual([true, false]);
  // After Hill 14 nothing is left that was loaded before, so now the reader has to be asked.
  await reader.tap();
  expect(isAsked()).toBe(true);
  failing = null;
  await reader.stage.wait(LEFT_ALONE);
  expect([reader.line(), isLost(), isAsked()]).toEqual(['Valley 1', false, false]);
});

it.each([
  ['a lost connection', NO_CONNECTION, true],
  ['a server in trouble', 503, true],
  ['a refusal', 404, false],
])('a work asks for its scenes again after %s', async (_case, answer, isMissed) => {
  // A refusal is final: with 404 the reader is not asked, and the story passes over the scene. The
  // other two answers may change, so the scene is asked for again and then opens.
  const work = new Work('Shops');
  const shop = work.scene('Shop').shows(label('Leave', { y: 900, tapped: [closeScene()] }));
  work.chapter('Street').tells('Before.', openScene(shop), 'After.');
  for (const isPacked of [false, true]) {
    // Closes the reader of the journey in the first round and that of the unpacked work in the
    // second.
    reader.close();
    // Set before the opening, because the scenes are asked for before the first line can be read.
    fail(/cultivate/, answer);
    reader = await openWork(work, { trouble, isPacked, drawsOnDemand: true });
    expect(isAsked()).toBe(isMissed);
    failing = null;
    if (isMissed) await retry();
    expect(reader.line()).toBe('Before.');
    await reader.tap();
    expect([reader.stage.sees('Leave'), reader.isInScene]).toEqual([isMissed, isMissed]);
  }
});

it('without the pictures of the interface texts stay readable and options can be taken', async () => {
  reader.close();
  fail(/half-body\.png/, 404);
  const work = new Work('Plain');
  const ada = work.role('Ada', { stands: 'main' });
  const bert = work.role('Bert', { stands: 'left' });
  work
    .chapter('One')
    .tells(
      ada.says('Dark words need a light ground.'),
      bert.says('So do mine.'),
      choice({ Agree: [ada.says('Good.')], Laugh: [ada.says('Why?')] }),
    );
  reader = await openWork(work, { trouble });
  // Ada stands in the main place and Bert at the side, so one tap after each picture leads through
  // both boxes to the options.
  for (const name of ['main', 'side']) {
    reader.picture(`plain/${name}.png`);
    await reader.tap();
  }
  reader.picture('plain/choice.png');
  await reader.choose('Laugh');
  expect(reader.line()).toBe('Why?');
});

describe('what only the platform knows', () => {
  const isLost = () => reader.networkSign.resAgainBtn.visible;

  // Replaces the reader of the journey by one who is logged in and on the work page.
  async function open(work: Work): Promise<void> {
    reader.close();
    reader = await openWork(work, { trouble, isOnWorkPage: true, startData: { token: tokenOf('7') } });
  }

  it.each([
    ['how many endings the reader knows', OperandSource.ENDINGS_REACHED, '==', 0],
    ['what he can spend', OperandSource.TOTAL_CURRENCY, '>=', 1],
  ] as const)('a condition waits for the connection: %s', async (_case, c_type, operator, amount) => {
    // The operator picks its number: `==` gives 9 and `>=` gives 6. Both conditions are true once
    // the value is known, so the branch that opens is the right one.
    const type = { '==': 9, '>=': 6 }[operator];
    const known = { type, var_operate: { c_type }, var_operated: operandOf(amount) };
    const work = new Work('Gate');
    work.chapter('Gate').tells('A gate.', when(known, ['It opens.'], ['It stays shut.']), 'Night.');
    await open(work);
    fail(ANY);
    await reader.stage.tap(540, 960);
    await reader.stage.wait(60_000);
    // Even after a minute neither branch is guessed: the old line stays and the sign shows.
    expect([reader.stage.texts(), isLost()]).toEqual([['A gate.'], true]);
    failing = null;
    // A tap sends again at once.
    await reader.stage.tap(540, 960);
    await reader.until(() => reader.line());
    expect([reader.line(), isLost()]).toEqual(['It opens.', false]);
  });

  it('a change that finds its value late is no longer for a reader who has left', async () => {
    const work = new Work('Purse');
    const coins = work.number('coins');
    const all = { c_type: OperandSource.TOTAL_CURRENCY };
    work.chapter('Road').tells('Road.', coins.set(3), 'Gate.', coins.set(all), 'Inn.');
    await open(work);
    while (reader.line() !== 'Gate.') await reader.tap();
    // Keeps the place before the change, with 3 coins.
    await reader.bookmark(0);
    fail(/user|time/);
    await reader.stage.tap(540, 960);
    await reader.until(isLost);
    await reader.openBookmark(0);
    failing = null;
    await reader.stage.wait(LEFT_ALONE);
    // By now the late value has come, but it was asked for by a place the reader has left. Applied
    // all the same, it would overwrite the 3.
    expect([reader.line(), reader.value(coins)]).toEqual(['Gate.', 3]);
  });

  it.each(['a bookmark', 'a login'])('%s brings back a change that waits', async how => {
    const work = new Work('Purse');
    const coins = work.number('coins');
    const all = { c_type: OperandSource.TOTAL_CURRENCY };
    // If the waiting change were dropped, 3 - 1 would leave 2. A worth above 3 shows that it was
    // made, and the line must name the same number.
    work.chapter('Road').tells(coins.set(3), 'Gate.', coins.set(all), coins.take(1), `Inn: ${coins}.`);
    await open(work);
    fail(/user|time/);
    await reader.stage.tap(540, 960);
    await reader.until(isLost);
    // Restores the current command while the connection is still gone, so the change has to wait a
    // second time.
    if (how === 'a login') reader.engine.CoreMgrFun.refreshRestoreCmd();
    else await reader.bookmark(0);
    failing = null;
    if (how === 'a bookmark') await reader.openBookmark(0);
    await reader.until(() => reader.line());
    const { line, worth } = { line: reader.line(), worth: Number(reader.value(coins)) };
    expect([line, worth > 3]).toEqual([`Inn: ${worth}.`, true]);
  });

  it('a change right after a child chapter waits for the connection', async () => {
    const work = new Work('Purse');
    const coins = work.number('coins');
    const all = { c_type: OperandSource.TOTAL_CURRENCY };
    const shop = work.child('Shop', { mode: 'chat' }).tells('Shop.');
    work
      .chapter('Road')
      .tells(coins.set(3), 'Gate.', goTo(shop), coins.set(all), coins.take(1), `Inn: ${coins}.`);
    await open(work);
    while (reader.line() !== 'Shop.') await reader.tap();
    fail(/user|time/);
    await reader.stage.tap(540, 960);
    await reader.until(isAsked);
    // Coming back from the child must not skip the change: the old value stands until the new one
    // is known.
    expect(reader.value(coins)).toBe(3);
    failing = null;
    await retry();
    const worth = Number(reader.value(coins));
    expect([reader.line(), worth > 3]).toEqual([`Inn: ${worth}.`, true]);
  });

  it.each(['a change', 'a loop'])('%s that waits is given up when its choice is made anew', async waits => {
    const work = new Work('Purse');
    const coins = work.number('coins');
    const all = { c_type: OperandSource.TOTAL_CURRENCY };
    const hasSome = { type: 6, var_operate: all, var_operated: operandOf(1) };
    const road = {
      'a change': [coins.set(all)],
      'a loop': [repeatWhile(hasSome, [coins.add(1), 'On.'])],
    }[waits]!;
    const book = work.chapter('Road', { mode: 'pictureBook' });
    // The mode keeps earlier choices in its list, where they can be taken anew.
    book.tells(coins.set(3), choice({ Road: ['Road.', road], Inn: ['Inn.'] }), 'Night.');
    await open(work);
    await reader.choose('Road');
    // In the loop the first round still finds its value and makes the 3 coins 4; the check before
    // the second round is the one that waits.
    if (waits === 'a loop') await reader.tap();
    fail(/user|time/);
    await reader.stage.tap(10, 960);
    await reader.until(isLost);
    const { bookList } = reader.core.cmdMgr.viewMgr as PictureBookView;
    // Option 1 is Inn. The waiting command belongs to Road and must end with it.
    await reader.chooseAnew(bookList.choices[0], 1);
    failing = null;
    await reader.stage.wait(LEFT_ALONE);
    // The loop's extra coin is taken back too, and the value that arrives late changes nothing.
    expect([reader.line(), reader.value(coins)]).toEqual(['Inn.', 3]);
  });
});

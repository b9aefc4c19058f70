/*
 * Checks what the branching commands tell those who read ahead, and when they ask for a save. A
 * test sets `selectIndex` and `finish`, or sends the notice a view or app would send, then
 * compares the branches told through "eventfinish" with the calls of one shared save mock. That
 * mock is cleared before each test because the counts are compared exactly.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { endStory, quietStory } from '../../../../../tests/kit/views/dispatcher';
import { PublicWatch } from '../../../root/PublicWatch';
import { NqCommon } from '../../../sal/NqCommon';
import type { BaseCore } from '../BaseCore';
import type { BranchEvent } from './BranchEvent';
import { ShowTextDiff } from './ShowTextDiff';
import { WaitOperate } from './WaitOperate';
import { WatchAd } from './WatchAd';

const noticeAutoSave = vi.fn();
const core = { noticeAutoSave } as unknown as BaseCore;

beforeEach(() => {
  quietStory();
  noticeAutoSave.mockClear();
});
afterEach(() => {
  // The switch is static and would change the titles in later tests too.
  NqCommon.isChangeDiffText = false;
  endStory();
});

/** An iPhone's app that shows adverts. */
function inApp(): void {
  vi.stubGlobal('windowInfo', { plat: 'ios' });
  NqCommon.observer.watch('watchAd', () => {});
}

/** The branches that are told to those who read ahead. */
function toldOf(branch: BranchEvent): number[] {
  // Must be called before `dispose`, which sets the observer to null. The list goes on growing
  // after it's returned, so a repeated notice shows up as a second entry.
  const told: number[] = [];
  branch.observer!.watch('eventfinish', (index: number) => told.push(index));
  return told;
}

const choice = (...titles: string[]) =>
  new ShowTextDiff(
    { code: 105, argv: { data: titles.map(title => ({ title, conditions: [], sequence_list: [] })) } },
    core,
  );

it('a choice tells which option was taken, and is saved', () => {
  const options = choice('Stay', 'Go');
  const told = toldOf(options);
  const chosen = vi.fn();
  options.selectedCallBack = chosen;
  expect(options.selectIndex).toBe(-1);

  options.selectIndex = 1;
  options.finish = true;
  expect([told, chosen.mock.calls, noticeAutoSave.mock.calls.length]).toEqual([[1], [[1]], 1]);
  // Taking the flag back tells nothing and keeps the option; only storing true sends the notice.
  options.finish = false;
  expect([options.selectIndex, told]).toEqual([1, [1]]);

  // As a stored choice is taken again.
  options.isSaveDiffRestore = false;
  // The branch is told a second time, but the number of saves stays at 1.
  options.finish = true;
  expect([told, noticeAutoSave.mock.calls.length]).toEqual([[1, 1], 1]);
  options.dispose();
  // After `dispose` there's no observer left, and finishing must still not throw.
  options.finish = true;
});

it.each([
  [
    ['开始游戏', '快捷通道'],
    ['开始阅读', '快捷通道'],
  ],
  [
    ['开始游戏!', '返回'],
    ['开始!', '返回'],
  ],
])('a menu of %j speaks of reading where the work asks for it', (titles, changed) => {
  // Makes a new command for each reading, so the result doesn't depend on whether titles are
  // changed when it's made or when they're read.
  const read = () => choice(...titles).data.map(({ title }) => title);
  expect(read()).toEqual(titles);
  NqCommon.isChangeDiffText = true;
  expect(read()).toEqual(changed);
});

it('a wait for gestures asks for them, and is saved when one was made', () => {
  const asked = vi.fn();
  PublicWatch.instance.observe.watch('showWaitOperator', asked);
  const wait = new WaitOperate({ code: 702, argv: { data: [{}, {}] } }, core);
  const told = toldOf(wait);
  wait.init();
  // With the watcher gone, the second `init` below has nobody to ask. It finishes at once and
  // tells -1, though the round before had left `selectIndex` at 1.
  PublicWatch.instance.observe.removeWatch('showWaitOperator', asked);
  expect([asked.mock.calls, wait.finish]).toEqual([[[wait]], false]);
  wait.selectIndex = 1;
  wait.finish = true;
  expect([told, noticeAutoSave.mock.calls.length]).toEqual([[1], 1]);
  // The next round of a loop, with nobody who would see a gesture.
  wait.finish = false;
  wait.init();
  expect([wait.finish, told]).toEqual([true, [1, -1]]);
});

it.each([
  ['was watched', 'watchAdSuccess', 0],
  ['was closed', 'watchAderror', 1],
])('an advert that %s decides, once', (_, answer, branch) => {
  inApp();
  const advert = new WatchAd({ code: 705, argv: { data: [] } }, core);
  const told = toldOf(advert);
  advert.init();
  expect(advert.finish).toBe(false);
  // The first answer counts and the two after it change nothing: one branch is told, 0 for watched
  // or 1 for closed, and no save is asked for.
  for (const name of [answer, 'watchAdSuccess', 'watchAderror']) NqCommon.observer.notice(name);
  expect([advert.selectIndex, told, noticeAutoSave.mock.calls.length]).toEqual([branch, [branch], 0]);
});

it('a page shows no adverts, and one whose story has gone listens no more', () => {
  const advert = new WatchAd({ code: 705, argv: { data: [] } }, core);
  advert.init();
  // Without the app's adverts the command doesn't wait: it takes branch 1, the same as for a
  // closed advert.
  expect([advert.finish, advert.selectIndex]).toEqual([true, 1]);

  inApp();
  const late = new WatchAd({ code: 705, argv: { data: [] } }, core);
  late.init();
  late.dispose();
  NqCommon.observer.notice('watchAdSuccess');
  // Still false, since the notice came after `dispose`.
  expect(late.finish).toBe(false);
});

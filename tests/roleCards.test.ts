import { afterEach, describe, expect, it, vi } from 'vitest';
import { host } from '../src/engine/sal/host';
import { goTo } from '../works/writer/flow';
import { Work } from '../works/writer/Work';
import { openWork, type WorkOptions, type WorkReader } from './kit/WorkReader';

let reader: WorkReader;

afterEach(() => reader.close());

/** Up to the card; the reader waits for no more. */
async function open(isLarge: boolean, options?: WorkOptions): Promise<void> {
  const work = new Work('Cards');
  const fox = work.role('Fox');
  fox.hasStory('Keeps the stove', 'A long way from home.');
  work.chapter('One').tells('Before.', fox.says('Hello.'), fox.card(isLarge), 'After.', 'Later.');
  reader = await openWork(work, options);
  await reader.tap();
  await reader.stage.tap(540, 900);
}

const sees = (text: string) => reader.stage.sees(text);

it('a small card comes beside the story, which goes on as soon as it stands there', async () => {
  await open(false);
  await reader.until(() => sees('Keeps the stove'));
  await reader.until(() => sees('After.'));
  expect(sees('Keeps the stove')).toBe(true);
  await reader.stage.wait(6000);
  expect([sees('Keeps the stove'), sees('After.')]).toEqual([false, true]);
});

it('a large card holds the story until it is closed', async () => {
  await open(true);
  await reader.until(() => sees('关闭卡片'));
  await reader.stage.wait(1500);
  await reader.stage.tap(540, 300);
  await reader.stage.wait(500);
  expect([sees('A long way from home.'), sees('After.')]).toEqual([true, false]);
  await reader.stage.tapText('关闭卡片');
  await reader.until(() => sees('After.'));
  expect(sees('关闭卡片')).toBe(false);
});

it.each([
  ['small', 6000],
  ['large', 2500],
])('a %s card grows smaller as it leaves', async (size, time) => {
  const isLarge = size === 'large';
  await open(isLarge);
  await reader.until(() => sees(isLarge ? '关闭卡片' : 'Keeps the stove'));
  await reader.stage.wait(1500);
  const scales = vi.spyOn(host, 'SAL_setElementScale');
  if (isLarge) await reader.stage.tapText('关闭卡片');
  await reader.stage.wait(time);
  const card = scales.mock.calls[0][0];
  const sent = scales.mock.calls.filter(([element]) => element === card).map(([, x]) => x as number);
  scales.mockRestore();
  expect(sent.length).toBeGreaterThan(10);
  expect(sent.filter(scale => !Number.isFinite(scale))).toEqual([]);
  expect(sent.at(-1)).toBeLessThan(sent[0] / 5);
});

it('nobody sees a card whose pictures are still on their way', async () => {
  await open(true, { pictureDelay: 3000 });
  await reader.stage.wait(1500);
  expect(sees('关闭卡片')).toBe(false);
  await reader.until(() => sees('关闭卡片'));
});

describe('a small card', () => {
  const NO_FADE = { fade: { out: 0, in: 0 } };

  /** Its chapter ends right behind it. */
  async function openAtEnd(isChild = false): Promise<void> {
    const work = new Work('Cards');
    const fox = work.role('Fox');
    fox.hasStory('Keeps the stove', 'A long way from home.');
    const [inn, road] = [work.chapter('Inn'), work.chapter('Road', { mode: 'chat' })];
    const parts = [fox.says('Hello.'), fox.card()];
    if (isChild) {
      const visit = work.child('Visit', { mode: 'chat' });
      inn.tells('Before.', goTo(visit, NO_FADE), 'Elsewhere.');
      visit.tells(...parts);
    } else {
      inn.tells('Before.', ...parts, goTo(road, NO_FADE));
      road.tells('Elsewhere.');
    }
    reader = await openWork(work);
    await reader.bookmark(1);
    await reader.tap();
    await reader.tap();
    await reader.until(() => reader.line() === 'Elsewhere.');
    await reader.stage.wait(2000);
  }

  it.each([
    ['the next chapter', false],
    ['the one that has called this one', true],
  ])('stays for its time when the story goes on to %s', async (_name, isChild) => {
    await openAtEnd(isChild);
    expect(sees('Keeps the stove')).toBe(true);
    await reader.stage.wait(4000);
    expect(sees('Keeps the stove')).toBe(false);
  });

  it.each([
    ['a load', () => reader.openBookmark(1)],
    ['the return to the start', async () => reader.engine.CoreMgrFun.rebackTitle()],
  ])('goes with %s', async (_name, leave) => {
    await openAtEnd();
    await leave();
    await reader.until(() => reader.line() === 'Before.');
    await reader.stage.wait(500);
    expect(sees('Keeps the stove')).toBe(false);
  });
});

import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { HostApi } from '../host/HostApi';
import { goTo } from '../works/writer/flow';
import { Work } from '../works/writer/Work';
import { openWork, type WorkReader } from './kit/WorkReader';

/** What every request takes, in milliseconds: long enough for something to happen meanwhile. */
const SLOW = 200;
/** From the last line of a chapter until the next one stands there, files and curtain included. */
const WHOLE_CHANGE = 2500;
const MOMENTS = Array.from({ length: 8 }, (_, at) => ((at + 0.5) * WHOLE_CHANGE) / 8);

const HILL = ['Hill.', 'Still the hill.'];
const VALLEY = ['Valley with 1 coins.', 'Still the valley with 11 coins.'];

const scope = globalThis as unknown as HostApi & { windowInfo: { refreshRestoreCmd(): void } };

let reader: WorkReader;

function journey(): Work {
  const work = new Work('Journey');
  const coins = work.number('coins');
  const hill = work.chapter('Hill');
  const valley = work.chapter('Valley');
  hill.tells(coins.add(1), HILL[0], HILL[1], goTo(valley));
  valley.tells(`Valley with ${coins} coins.`, coins.add(10), `Still the valley with ${coins} coins.`);
  return work;
}

/** From now on every answer takes its time. */
function slowDown(): void {
  const send = scope.SAL_request;
  scope.SAL_request = (...request) => void scope.SAL_setTimeout(() => send(...request), SLOW);
}

/** Leaves the first chapter, with bookmarks at its two lines, and does something so many milliseconds later. */
async function leaveAnd(act: () => unknown, later: number): Promise<void> {
  reader = await openWork(journey(), { withoutViews: true });
  await reader.bookmark(0);
  await reader.tap();
  await reader.bookmark(1);
  slowDown();
  reader.core.current_cmd!.finish = true;
  await reader.stage.wait(later);
  act();
  await reader.stage.wait(WHOLE_CHANGE);
  await reader.until(() => reader.isWaiting);
}

const load = (slot: number) => reader.engine.SaveLoad.instance.restore(slot);

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});

afterEach(() => reader.close());

it.each([
  ['the way back to the start', () => reader.engine.CoreMgrFun.rebackTitle(), [...HILL, ...VALLEY]],
  ['the short way back', () => reader.engine.CoreMgr.instance.rebackTitle(), [...HILL, ...VALLEY]],
  ['an answered login', () => scope.windowInfo.refreshRestoreCmd(), VALLEY],
  ['a bookmark', () => load(1), [HILL[1], ...VALLEY]],
  ['a bookmark after another', () => [load(0), load(1)], [HILL[1], ...VALLEY]],
])(
  '%s leads where it should at every moment of a chapter change',
  async (_case, act, story) => {
    for (const later of MOMENTS) {
      await leaveAnd(act, later);
      expect.soft(await reader.read(), `after ${later} ms`).toEqual(story);
      reader.close();
    }
  },
  60_000,
);

import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { HostApi } from '../../host/HostApi';
import type { Mode } from '../../works/writer/Chapter';
import { goTo } from '../../works/writer/flow';
import { Work } from '../../works/writer/Work';
import { openWork, publishedFiles, type WorkReader } from '../kit/WorkReader';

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

/** Another work, whose chapter has the same id. */
const wood = new Work('Wood', { id: '7' });
const trees = wood.number('trees');
wood.chapter('Wood').tells(trees.add(1), `Wood with ${trees} trees.`, 'Still the wood.');

/** From now on every answer takes its time. */
function slowDown(): void {
  const send = scope.SAL_request;
  scope.SAL_request = (...request) => void scope.SAL_setTimeout(() => send(...request), SLOW);
}

/** Opens the work at the last line of its first chapter, with bookmarks at both lines. */
async function open(): Promise<void> {
  reader = await openWork(journey(), { withoutViews: true, files: publishedFiles(wood) });
  await reader.bookmark(0);
  await reader.tap();
  await reader.bookmark(1);
  slowDown();
}

const leaveChapter = () => {
  reader.core.current_cmd!.finish = true;
};

const load = (slot: number) => void reader.engine.SaveLoad.instance.restore(slot);

function startAnew(): void {
  reader.engine.CoreMgr.instance.destroy();
  startRun(windowInfo.width, windowInfo.height, windowInfo.plat);
}

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});

afterEach(() => reader.close());

it.each([
  ['the way back to the start', () => reader.engine.CoreMgrFun.rebackTitle(), [...HILL, ...VALLEY]],
  ['the short way back', () => reader.engine.CoreMgr.instance.rebackTitle(), [...HILL, ...VALLEY]],
  ['an answered login', () => scope.windowInfo.refreshRestoreCmd(), VALLEY],
  ['a bookmark', () => load(1), [HILL[1], ...VALLEY]],
  ['a bookmark after another', () => [0, 1].forEach(load), [HILL[1], ...VALLEY]],
])(
  '%s leads where it should at every moment of a chapter change',
  async (_case, act, story) => {
    for (const later of MOMENTS) {
      await open();
      leaveChapter();
      await reader.stage.wait(later);
      act();
      await reader.stage.wait(WHOLE_CHANGE);
      await reader.until(() => reader.isWaiting);
      expect.soft(await reader.read(), `after ${later} ms`).toEqual(story);
      reader.close();
    }
  },
  60_000,
);

it('a bookmark that is made while chapters change leads back to the line before', {
  timeout: 60_000,
}, async () => {
  for (const later of MOMENTS) {
    await open();
    leaveChapter();
    await reader.stage.wait(later);
    const isUnderWay = reader.core.chapterId === '1';
    await reader.bookmark(2);
    reader = await reader.reopen();
    await reader.openBookmark(2);
    const story = isUnderWay ? [HILL[1], ...VALLEY] : VALLEY;
    expect.soft(await reader.read(), `after ${later} ms`).toEqual(story);
    reader.close();
  }
});

/** All that a save tells of the story. */
function saved() {
  const { instance } = reader.engine.SaveLoad;
  const { time, viewData, ...record } = instance.getCurrentData(reader.core);
  return JSON.parse(JSON.stringify(record));
}

it.each([
  ['a start', startAnew],
  ['a chapter change', leaveChapter],
  ['a load', () => load(0)],
])(
  '%s may be left at every moment for another work, which begins afresh',
  { timeout: 60_000 },
  async (_case, act) => {
    reader = await openWork(wood, { withoutViews: true });
    const afresh = saved();
    reader.close();
    for (const later of MOMENTS) {
      await open();
      reader.engine.CoreMgrFun.parseGameView();
      act();
      await reader.stage.wait(later);
      reader = await reader.goOnWith(wood);
      expect.soft(saved(), `after ${later} ms`).toEqual(afresh);
      expect.soft(await reader.engine.SaveLoad.instance.getAllSaveData()).toBe(null);
      expect.soft(await reader.read()).toEqual(['Wood with 1 trees.', 'Still the wood.']);
      reader.close();
    }
  },
);

it.each<Mode>(['chat', 'scene', 'bust', 'phone', 'pictureBook'])(
  '%s: whoever taps on and on still sees with what a chapter and a load begin',
  async mode => {
    const work = new Work('Rush');
    const ann = work.role('Ann', { stands: 'main' });
    const [hill, valley] = [work.chapter('Hill', { mode }), work.chapter('Valley', { mode })];
    hill.tells(ann.says('Hill.'), goTo(valley));
    valley.tells(ann.says('Valley.'), ann.says('River.'));
    reader = await openWork(work, { drawsOnDemand: true });
    const { stage, engine } = reader;
    /** Frames in which a line could be read while its reader tapped every 0.3 s. */
    const seenWhileTapping = async (line: string) => {
      let frames = 0;
      for (let frame = 0; frame < 90; frame++) {
        if (frame % 18 === 0) await stage.tap(10, 900);
        else await stage.frames();
        const { visible, mask } = engine.CoreMgr.instance.stageFall!;
        const isDark = visible && (mask.container as unknown as { opacity: number }).opacity > 0.5;
        if (!isDark && reader.core.current_cmd?.argv.text === line && stage.sees(line)) frames++;
      }
      return frames;
    };
    expect(await seenWhileTapping('Valley.')).toBeGreaterThan(10);
    await reader.bookmark(0);
    load(0);
    const { text } = reader.core.current_cmd!.argv;
    expect(await seenWhileTapping(text)).toBeGreaterThan(10);
  },
);

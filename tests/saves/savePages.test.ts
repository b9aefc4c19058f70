import { createHash } from 'node:crypto';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { host } from '../../src/engine/sal/host';
import { choice, goTo } from '../../works/writer/flow';
import { closeScene } from '../../works/writer/Scene';
import { background, music, openScene } from '../../works/writer/scenery';
import { Work } from '../../works/writer/Work';
import { label } from '../../works/writer/widgets';
import { openWork, type WorkReader } from '../kit/WorkReader';
import { picturesOf } from '../stories/pictures';

const ADD = '新建存档';
const REPLACE = '覆盖';
const LOAD = '读取';
/** The round button at the head of each page, in canvas pixels. */
const BACK = { x: 96, y: 130 };
/** Canvas pixels: the menu's button, and the one that closes it. */
const MENU = { x: 997, y: 1847 };
const CLOSE = { x: 996, y: 130 };
/** From one row to the next. */
const ROW = 380;
/** Milliseconds in which a slow script arrives. */
const SLOW = 500;

const work = new Work('Harbour');
const steps = work.number('steps');
const stall = work.scene('Stall');
const apples = stall.number();
stall.shows(
  label(`${apples} apples`, { x: 100, y: 100 }),
  label('One more', { x: 100, y: 400, tapped: [apples.add(1)] }),
  label('Buy', { x: 600, y: 400, tapped: [apples.add(1), steps.take(1)] }),
  label('Goodbye', { x: 100, y: 600, tapped: [closeScene()] }),
);
work
  .chapter('Quay')
  .tells(
    background(work.background('quay.svg')),
    music(work.music('waves.mp3')),
    steps.set(1),
    'Gulls.',
    steps.add(1),
    'A ship.',
    choice({ Board: ['The deck.'], Wait: [music(work.music('bell.mp3')), steps.add(5), 'It leaves.'] }),
    openScene(stall),
    'Evening.',
    goTo(work.chapter('Sea').tells('Waves.', 'Foam.')),
  );

let reader: WorkReader;

beforeEach(async () => {
  reader = await openWork(work, { files: picturesOf(work), drawsOnDemand: true });
});
afterEach(() => reader.close());

/** What the reader meets, sees and hears, once all has come to rest. */
async function moment() {
  const { engine, core, stage } = reader;
  await stage.wait(3000);
  const { audioSrcList, currentAudio } = engine.AudioMgr.getInstance().audioList[0];
  return {
    shown: reader.line() || reader.options(),
    node: core.currentSid,
    steps: reader.value(steps),
    music: (audioSrcList.at(-1) ?? currentAudio)?.src,
    texts: stage.texts(),
    picture: createHash('sha1').update(stage.pixels()).digest('hex'),
  };
}

async function openPage(page: 'showSave' | 'showRead'): Promise<void> {
  reader.engine.CustomFunc.instance.openType(page);
  await reader.stage.frames(2);
}

async function closeMenu(): Promise<void> {
  reader.engine.CustomFunc.instance.openType('close_all');
  await reader.stage.frames();
}

/** Puts the present moment into a new bookmark. */
async function add(): Promise<void> {
  await openPage('showSave');
  await reader.stage.tapText(ADD);
  await closeMenu();
}

/** Taps the button of a row, and doesn't wait for what comes of it. */
async function tapRow(row: number, caption: string, first = 0): Promise<void> {
  const { x, y } = reader.stage.find(caption)!;
  await reader.stage.tap(x, y + (row - first) * ROW);
}

async function load(row: number): Promise<void> {
  await openPage('showRead');
  await tapRow(row, LOAD);
  await reader.until(() => reader.isWaiting);
}

const bookmarks = () => reader.engine.SaveLoad.instance.allData.map(record => record?.viewData.word);

it('a bookmark leads back to the very moment, with its music, its values and its open scene', async () => {
  const moments: Awaited<ReturnType<typeof moment>>[] = [];
  const keep = async () => {
    moments.push(await moment());
    await add();
  };
  await reader.tap();
  await keep();
  await reader.tap();
  await keep();
  await reader.choose('Wait');
  await keep();
  await reader.tap();
  for (let taps = 0; taps < 2; taps++) await reader.stage.tapText('One more');
  await keep();
  expect(moments[3].texts).toContain('2 apples');
  await reader.stage.tapText('Goodbye');
  await reader.until(() => reader.line() === 'Evening.');
  for (const slot of [3, 0, 2, 1, 3]) {
    await load(slot + 1);
    expect(await moment(), `bookmark ${slot}`).toEqual(moments[slot]);
  }
});

it('a login leaves the reader in the scene that is open, among the values that it has changed', async () => {
  while (!reader.isInScene) await (reader.options().length > 0 ? reader.choose('Wait') : reader.tap());
  for (let taps = 0; taps < 2; taps++) await reader.stage.tapText('Buy');
  const before = await moment();
  expect(before.texts).toContain('2 apples');
  const { core } = reader;
  windowInfo.refreshRestoreCmd();
  await reader.until(() => reader.core !== core && reader.isWaiting);
  expect(await moment()).toEqual(before);
  await reader.stage.tapText('Goodbye');
  await reader.until(() => reader.line() === 'Evening.');
  expect(reader.value(steps)).toBe(before.steps);
});

it('the first row leads back to the automatic save, and to the present moment where there is none', async () => {
  const first = await moment();
  await load(0);
  expect(await moment()).toEqual(first);
  await reader.tap();
  await reader.tap();
  const left = await moment();
  await reader.choose('Board');
  await openPage('showRead');
  await reader.stage.tapText('Quay');
  expect(reader.stage.sees(LOAD), 'only the button loads').toBe(true);
  await load(0);
  expect(await moment()).toEqual(left);
});

it('a bookmark is replaced by the first tap on it, and the automatic save by none', async () => {
  await add();
  await reader.tap();
  await add();
  await reader.tap();
  await openPage('showSave');
  const recording = reader.stage.record();
  for (let taps = 0; taps < 3; taps++) await tapRow(1, REPLACE, 1);
  await tapRow(0, REPLACE, 1);
  expect([bookmarks(), recording.of('SAL_getCapture').length]).toEqual([['A ship.', 'A ship.'], 1]);
  await closeMenu();
  const replaced = await moment();
  await reader.choose('Board');
  await load(1);
  expect(await moment()).toEqual(replaced);
});

it('a bookmark that could not be kept can be replaced once more', async () => {
  await add();
  await reader.tap();
  const { store } = reader.stage.machine;
  const keep = store.set;
  store.set = () => {
    throw new Error('full');
  };
  await openPage('showSave');
  await tapRow(1, REPLACE, 1);
  expect(reader.stage.sees('保存失败')).toBe(true);
  store.set = keep;
  await tapRow(1, REPLACE, 1);
  reader = await reader.reopen();
  await load(1);
  expect(reader.line()).toBe('A ship.');
});

it("on the work's own page the platform keeps the bookmarks", async () => {
  reader.close();
  reader = await openWork(work, { files: picturesOf(work), drawsOnDemand: true, isOnWorkPage: true });
  await reader.tap();
  const kept = await moment();
  await add();
  await reader.tap();
  await add();
  reader = await reader.reopen();
  await load(1);
  expect([await moment(), bookmarks().length]).toEqual([kept, 2]);
});

it('there is room for ten bookmarks, however fast they are added', async () => {
  await openPage('showSave');
  for (let taps = 0; taps < 10; taps++) await reader.stage.tapText(ADD);
  await reader.stage.frames(2);
  const isFull = () => [reader.stage.sees(ADD), reader.stage.sees('存档位已满')];
  expect([bookmarks().length, isFull()]).toEqual([10, [false, true]]);
  await reader.stage.tap(BACK.x, BACK.y);
  await reader.stage.tapText('存档');
  await reader.stage.frames(2);
  expect(isFull()).toEqual([false, true]);
});

describe('a reader in a hurry', () => {
  let kept: Awaited<ReturnType<typeof moment>>;

  beforeEach(async () => {
    await add();
    await reader.tap();
    kept = await moment();
    await add();
    await reader.tap();
    await reader.choose('Wait');
  });

  it('taps on while the story is fetched', async () => {
    await openPage('showRead');
    const { x, y } = reader.stage.find(LOAD)!;
    const [surface] = reader.stage.machine.surfaces;
    for (let taps = 0; taps < 4; taps++) {
      surface.point('down', { x, y: y + 2 * ROW });
      surface.point('up', { x, y: y + 2 * ROW });
    }
    await reader.until(() => reader.isWaiting);
    expect(await moment()).toEqual(kept);
  });

  it('loads while the story takes up what he chose, which the backlog then knows nothing of', async () => {
    const told = () => reader.engine.ReplayViewData.instance.replayList.map(({ text }) => text);
    await reader.openBookmark(1);
    const before = told();
    for (let frames = 4; frames < 20; frames += 2) {
      await reader.tap();
      await reader.stage.wait(1000);
      await reader.stage.tapText('Board');
      await reader.stage.frames(frames);
      await reader.openBookmark(1);
      await reader.stage.wait(600);
      expect(told(), `${frames} frames after his choice`).toEqual(before);
    }
  });

  it('taps each button of the menu twice', async () => {
    const { stage } = reader;
    const { core } = reader;
    const twice = async (x: number, y: number) => {
      await stage.tap(x, y);
      await stage.tap(x, y);
      await stage.wait(1000);
    };
    // The right end of the entry lies under the button that loads the first save.
    const isOpen = () => reader.engine.CoreMgr.instance.customUIView!.isShowMenu;
    await twice(MENU.x, MENU.y);
    await twice(900, stage.find('读档')!.y);
    expect([isOpen(), stage.sees(LOAD)]).toEqual([true, true]);
    await twice(BACK.x, BACK.y);
    expect(stage.sees('剧情回顾')).toBe(true);
    const line = reader.line();
    await twice(CLOSE.x, CLOSE.y);
    expect([isOpen(), reader.core === core, reader.line()]).toEqual([false, true, line]);
  });

  it('changes his mind before the first story has come', async () => {
    await openPage('showRead');
    await tapRow(1, LOAD);
    await load(2);
    expect(await moment()).toEqual(kept);
  });

  it('finds nothing to save while the next story is still on its way', async () => {
    await reader.tap();
    await reader.stage.tapText('Goodbye');
    await reader.until(() => reader.line() === 'Evening.');
    await reader.tap();
    reader = await reader.reopen();
    const { chapterId } = reader.core;
    const send = host.SAL_request;
    Object.assign(globalThis, {
      SAL_request: (...request: Parameters<typeof send>) =>
        void host.SAL_setTimeout(() => send(...request), SLOW),
    });
    await openPage('showRead');
    await tapRow(2, LOAD);
    await openPage('showSave');
    await tapRow(2, REPLACE, 1);
    await reader.stage.tapText(ADD);
    await closeMenu();
    expect(reader.core.chapterId).toBe(chapterId);
    await reader.until(() => reader.line() === 'A ship.');
    expect([reader.core.currentSid, bookmarks()]).toEqual([kept.node, ['Gulls.', 'A ship.']]);
  });
});

describe('another page with the same work', () => {
  /** The device as that page knows it. */
  const elsewhere = () => new reader.engine.SaveLoad();
  const times = () => reader.stage.texts().filter(text => /^\d+-/.test(text)).length;

  beforeEach(async () => {
    await add();
    await reader.tap();
  });

  it("adds a bookmark, which the reader's own page lists beside his", async () => {
    const other = elsewhere();
    const record = reader.engine.recordWithScenes(reader.core);
    await openPage('showSave');
    expect(times()).toBe(2);
    await other.uploadDataToServer(1, record);
    await reader.stage.tapText(ADD);
    await reader.stage.frames(2);
    expect([times(), bookmarks().length]).toEqual([4, 3]);
    await closeMenu();
    await other.uploadDataToServer(3, record);
    await openPage('showRead');
    expect(times()).toBe(5);
  });

  it('has replaced a bookmark: the one that the reader sees still leads back', async () => {
    await openPage('showRead');
    await elsewhere().saveDataToServer([]);
    await tapRow(1, LOAD);
    await reader.until(() => reader.isWaiting);
    expect([reader.line(), reader.stage.sees('书签信息异常')]).toEqual(['Gulls.', false]);
  });

  it('has taken the last places: the reader is told, and sees them', async () => {
    await openPage('showSave');
    const other = elsewhere();
    const record = reader.engine.recordWithScenes(reader.core);
    for (let slot = 1; slot < 10; slot++) await other.uploadDataToServer(slot, record);
    await reader.stage.tapText(ADD);
    await reader.stage.frames(2);
    expect([reader.stage.sees('保存失败'), bookmarks().length, reader.stage.sees(ADD)]).toEqual([
      true,
      10,
      false,
    ]);
  });
});

describe("while the platform can't be asked for bookmarks", () => {
  const AGAIN = '重试';
  const NOTICE = '暂时读不到其他存档';
  let status: number | undefined;
  const trouble = (url: string) => (/gameAccessInfo|saves\//.test(url) ? status : undefined);

  const listed = async () => {
    await reader.stage.wait(100);
    const texts = reader.stage.texts();
    const saves = texts.filter(text => /^\d+-/.test(text)).length;
    return { saves, isAutomatic: texts.includes('自动'), isTold: texts.includes(NOTICE) };
  };

  beforeEach(async () => {
    reader.close();
    status = undefined;
    const files = picturesOf(work);
    reader = await openWork(work, { files, drawsOnDemand: true, isOnWorkPage: true, trouble });
    await add();
    await reader.tap();
    await add();
    await reader.tap();
  });

  it.each([
    ['is down', 503, 'showSave'],
    ['is down', 503, 'showRead'],
    ['is out of reach', 0, 'showSave'],
    ['is out of reach', 0, 'showRead'],
  ] as const)('the reader is told, and can try again: it %s (%i, %s)', async (_case, answer, page) => {
    status = answer;
    reader = await reader.reopen();
    await reader.stage.tapText('×');
    const kept = await moment();
    await openPage(page);
    const alone = { saves: 1, isAutomatic: true, isTold: true };
    expect([await listed(), reader.stage.sees(ADD)]).toEqual([alone, false]);
    await reader.stage.tapText(AGAIN);
    expect(await listed()).toEqual(alone);
    await closeMenu();
    await load(0);
    expect(await moment()).toEqual(kept);
    await openPage(page);
    expect(await listed()).toEqual(alone);
    status = undefined;
    await reader.stage.tapText(AGAIN);
    expect(await listed()).toEqual({ saves: 3, isAutomatic: true, isTold: false });
    expect(reader.stage.sees(ADD)).toBe(page === 'showSave');
    // What is known is listed, also when the platform fails once more.
    status = answer;
    await closeMenu();
    await openPage(page);
    expect(await listed()).toEqual({ saves: 3, isAutomatic: true, isTold: true });
  });

  it('a slow answer is listed for good when it comes, and nowhere once the page has closed', async () => {
    const send = host.SAL_request;
    let wait = 2000;
    Object.assign(globalThis, {
      SAL_request: (...request: Parameters<typeof send>) =>
        void host.SAL_setTimeout(() => send(...request), wait),
    });
    reader.engine.SaveLoad.instance.clearAllData();
    await openPage('showRead');
    await reader.stage.wait(3100);
    expect(await listed()).toEqual({ saves: 1, isAutomatic: true, isTold: true });
    await reader.stage.tapText(AGAIN);
    await reader.stage.wait(1500);
    status = 503;
    for (let seconds = 0; seconds < 5; seconds++) {
      expect(await listed()).toEqual({ saves: 3, isAutomatic: true, isTold: false });
      await reader.stage.wait(900);
    }
    status = undefined;
    await openPage('showSave');
    await closeMenu();
    wait = 0;
    await reader.stage.wait(11_000);
    expect(await listed()).toEqual({ saves: 0, isAutomatic: false, isTold: false });
    expect(reader.isWaiting).toBe(true);
  });
});

it('the way back is there, though the menu’s signs could not be had at first', async () => {
  reader.close();
  let isBusy = true;
  const trouble = (url: string) => (isBusy && url.includes('sheet.json') ? 503 : undefined);
  reader = await openWork(work, { files: picturesOf(work), drawsOnDemand: true, trouble });
  await openPage('showSave');
  isBusy = false;
  await reader.stage.tap(BACK.x, BACK.y);
  await reader.stage.frames(5);
  expect(reader.stage.sees('读档')).toBe(true);
  await reader.stage.tap(CLOSE.x, CLOSE.y);
  expect(reader.engine.CoreMgr.instance.checkGameViewUpdate()).toBe(true);
});

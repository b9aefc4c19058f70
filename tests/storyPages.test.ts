import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { Chapter, type Mode } from '../works/writer/Chapter';
import { choice, goTo, waitFor } from '../works/writer/flow';
import { voice } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { withHiddenLines } from './kit/hiddenLines';
import { openWork, type WorkReader } from './kit/WorkReader';
import { picturesOf } from './stories/pictures';

/** Canvas pixels: the reading screen's menu button, and the round button at the head of each page. */
const MENU = { x: 997, y: 1847 };
const BACK = { x: 96, y: 130 };
const CLOSE = { x: 996, y: 130 };
const HEART = { x: 348, y: 292 };
const VOICES = 2;
/** What a start says that goes on from the last time. */
const RESUMED = '记忆您上次读到此处';

let reader: WorkReader;

afterEach(() => reader.close());

const open = async (work: Work) => {
  reader = await openWork(work, { files: picturesOf(work), drawsOnDemand: true });
};

/** Opens a page from the menu, which must show it in the next frame. */
async function openPage(entry: string): Promise<void> {
  await openMenu();
  await reader.stage.tapText(entry);
}

async function openMenu(): Promise<void> {
  await reader.stage.tap(MENU.x, MENU.y);
  await reader.stage.frames();
}

const back = () => reader.stage.tap(BACK.x, BACK.y);

async function drag(from: number, to: number): Promise<void> {
  const { stage } = reader;
  await stage.press(540, from);
  for (let step = 1; step <= 4; step++) await stage.move(540, from + ((to - from) * step) / 4);
  await stage.wait(200);
  await stage.release(540, to);
}

it('the menu takes the place of the question whether to start over', async () => {
  const work = new Work('Shore');
  work.chapter('Shore').tells('Morning.', 'Noon.', 'Evening.');
  await open(work);
  for (let lines = 0; lines < 2; lines++) await reader.next();
  reader = await reader.reopen();
  expect(reader.stage.sees(RESUMED)).toBe(true);
  await openMenu();
  expect(reader.stage.sees(RESUMED)).toBe(false);
});

it.each<Mode>(['chat', 'pictureBook'])(
  'the question whether to start over covers no line, on a page that begins at the top either: %s',
  async mode => {
    const work = new Work('Shore');
    work.chapter('Shore', { mode }).tells(work.role('Ann').says('Morning.'), 'Noon.');
    await open(work);
    reader = await reader.reopen();
    const [question, speaker] = [RESUMED, 'Ann'].map(text => reader.stage.find(text)!.y);
    expect(speaker - question).toBeGreaterThan(80);
  },
);

it('the question whether to start over leaves the screen to a gesture', async () => {
  const work = new Work('Shore');
  work.chapter('Shore').tells('Morning.', 'Noon.', waitFor({ type: 'hold', seconds: 1 }), 'Evening.');
  await open(work);
  while (!reader.isAwaitingGesture) await reader.tap();
  reader = await reader.reopen();
  expect([reader.isAwaitingGesture, reader.stage.sees(RESUMED)]).toEqual([false, true]);
  while (!reader.isAwaitingGesture) await reader.tap();
  expect(reader.stage.sees(RESUMED)).toBe(false);
});

it('the question whether to start over goes by itself, in a second start of one page too', async () => {
  const work = new Work('Shore');
  work
    .chapter('Shore')
    .tells('1.', '2.', '3.', '4.', '5.', '6.', '7.', '8.', '9.', '10.', '11.', '12.', '13.');
  await open(work);
  for (let lines = 0; lines < 4; lines++) await reader.tap();
  for (let start = 0; start < 2; start++) {
    reader = await reader.goOnWith(work);
    expect(reader.stage.sees(RESUMED)).toBe(true);
    for (let lines = 0; lines < 4; lines++) await reader.tap();
    expect(reader.stage.sees(RESUMED)).toBe(false);
  }
});

it('a reader hears that an ending is near until it begins, or until he goes elsewhere', async () => {
  const NEAR = '即将进入结局';
  const work = new Work('Shore');
  const [shore, home] = [work.chapter('Shore'), work.ending('Home').tells('Home.')];
  shore.tells('Morning.', 'Noon.', goTo(home, { showsTip: true }));
  await open(work);
  await reader.bookmark(0);
  const hearsOfIt = async () => {
    await reader.stage.wait(500);
    return [reader.line(), reader.stage.sees(NEAR)];
  };
  await reader.tap();
  expect(await hearsOfIt()).toEqual(['Noon.', true]);
  await reader.openBookmark(0);
  expect(await hearsOfIt()).toEqual(['Morning.', false]);
  await reader.tap();
  expect(await hearsOfIt()).toEqual(['Noon.', true]);
  await reader.tap();
  expect(await hearsOfIt()).toEqual(['Home.', false]);
});

it('the choice of definitions goes with a tap beside it, which does nothing else', async () => {
  const work = new Work('Shore');
  work.chapter('Shore').tells('Morning.');
  await open(work);
  windowInfo.Utils.setIsCompressImage(1);
  await openMenu();
  for (const isOpen of [true, false, true]) {
    await reader.stage.tapText('画质');
    await reader.stage.frames(2);
    expect(reader.stage.sees('低清')).toBe(isOpen);
  }
  await reader.stage.tapText('读档');
  await reader.stage.frames(2);
  expect([reader.stage.sees('低清'), reader.stage.sees('画质')]).toEqual([false, true]);
});

it.each([true, false])(
  'the menu offers likes and the shares of readers where they are counted: %s',
  async isOnWorkPage => {
    const work = new Work('Shore');
    work.chapter('Shore').tells('Morning.');
    reader = await openWork(work, { isOnWorkPage, drawsOnDemand: true });
    await openMenu();
    expect([reader.stage.sees('显示选项比例'), reader.stage.sees('自动阅读')]).toEqual([isOnWorkPage, true]);
    const asked = vi.fn();
    reader.engine.NqCommon.observer.watch('toLogin', asked);
    await reader.stage.tap(HEART.x, HEART.y);
    expect([asked.mock.calls.length, reader.stage.sees('预览模式')]).toEqual([Number(isOnWorkPage), false]);
  },
);

it('the way back from an ending opens though the menu came late', async () => {
  const work = new Work('Shore');
  const [shore, home] = [work.chapter('Shore'), work.ending('Home').tells('Home.')];
  shore.tells('Morning.', choice({ Sail: ['Waves.'], Stay: ['Sand.'] }), goTo(home));
  let isLost = true;
  const trouble = (url: string) => (isLost && url.includes('nq_menu') ? 0 : undefined);
  reader = await openWork(work, { files: picturesOf(work), drawsOnDemand: true, trouble });
  await reader.read('Sail');
  isLost = false;
  await reader.until(() => reader.stage.sees('重新选择'));
  await reader.stage.wait(9000);
  await reader.stage.tapText('重新选择');
  await reader.stage.frames(3);
  expect(reader.stage.sees('Stay')).toBe(true);
});

describe('starting over', () => {
  const WARNING = '现在读到的位置不会保留';
  const BUTTON = '从头开始';
  const work = new Work('Shore');
  const [shore, noon, night] = [work.chapter('Shore'), work.chapter('Noon'), work.ending('Night')];
  shore.tells('Morning.', 'Gulls.', goTo(noon));
  noon.tells('Noon.', 'Waves.', goTo(night));
  night.tells('Stars.', 'Sleep.');

  const pages: [string, () => Promise<void>][] = [
    ['the menu', openMenu],
    [
      'the settings',
      async () => {
        await openMenu();
        await reader.stage.tap(BACK.x, BACK.y);
        await reader.stage.frames();
      },
    ],
    ['the page without choices', () => openPage('重新选择')],
  ];

  async function tapTwice(x: number, y: number): Promise<void> {
    for (let taps = 0; taps < 2; taps++) await reader.stage.tap(x, y);
    await reader.stage.wait(1000);
  }

  /** At the corner of the button, where the question has one of its own on one of the pages. */
  async function tapButton(): Promise<void> {
    const { x, y } = reader.stage.find(BUTTON)!;
    await tapTwice(x - 100, y + 40);
  }

  beforeEach(async () => {
    await open(work);
    while (reader.line() !== 'Noon.') await reader.tap();
  });

  it.each(pages)('from %s costs nobody his place who has not agreed', async (_name, openIt) => {
    const { core } = reader;
    await openIt();
    const page = reader.stage.texts();
    await tapButton();
    expect([reader.stage.sees(WARNING), reader.core === core]).toEqual([true, true]);
    const no = reader.stage.find('取消')!;
    await tapTwice(no.x, no.y);
    expect([reader.stage.texts(), reader.core === core]).toEqual([page, true]);
    reader = await reader.reopen();
    expect(reader.line()).toBe('Noon.');
    await openIt();
    await tapButton();
    // The two buttons lie at both sides of the middle.
    await tapTwice(windowInfo.width - no.x, no.y);
    await reader.until(() => reader.line() === 'Morning.');
    expect(reader.stage.sees(WARNING)).toBe(false);
  });

  it('from the line above a story that goes on from last time does the same', async () => {
    reader = await reader.reopen();
    await reader.until(() => reader.stage.sees(RESUMED));
    const { core } = reader;
    await tapButton();
    // Lines that go on by themselves wait, too.
    reader.engine.NqCommon.setAutoPlayStory(true);
    await reader.stage.wait(9000);
    expect([reader.stage.sees(WARNING), reader.line(), reader.core === core]).toEqual([true, 'Noon.', true]);
    const no = reader.stage.find('取消')!;
    await reader.stage.tap(no.x, no.y);
    await reader.until(() => reader.line() === 'Waves.');
    expect([reader.stage.sees(RESUMED), reader.stage.sees(WARNING)]).toEqual([false, false]);
    reader = await reader.reopen();
    await tapButton();
    await tapTwice(windowInfo.width - no.x, no.y);
    await reader.until(() => reader.line() === 'Morning.');
  });

  it('goes on without a question behind an ending, where there is no place to lose', async () => {
    while (reader.line() !== 'Sleep.') await reader.tap();
    reader = await reader.reopen();
    await reader.read();
    await reader.until(() => reader.stage.sees('达成时间'));
    // The page takes the place of the question that came with the start, too.
    expect(reader.stage.sees(RESUMED)).toBe(false);
    await reader.stage.wait(1000);
    await reader.stage.tapText(BUTTON);
    await reader.until(() => reader.line() === 'Morning.');
  });

  it('is no question any more once its page is closed', async () => {
    await openMenu();
    await tapButton();
    windowInfo.refreshRestoreCmd();
    await reader.stage.wait(1000);
    expect([reader.stage.sees(WARNING), reader.line()]).toEqual([false, 'Noon.']);
    await reader.tap();
    expect(reader.line()).toBe('Waves.');
  });
});

describe('skipping what was read', () => {
  const LINES = Array.from({ length: 13 }, (_, at) => `Wave ${at}.`);
  const work = new Work('Shore');
  const [shore, sea] = [work.chapter('Shore'), work.chapter('Sea')];
  shore.tells(...LINES, goTo(sea));
  sea.tells('Foam.', choice({ Swim: ['Cold.'], Wait: ['Warm.'] }), 'Evening.');

  /** Runs from the menu, and answers what the reader is told and where he is then. */
  async function skip(): Promise<[told: string | undefined, place: string]> {
    await openMenu();
    await reader.stage.tapText('快进已读');
    const told = () => reader.stage.texts().find(text => /快进|操作/.test(text));
    await reader.until(told);
    const message = told();
    await reader.until(() => reader.isWaiting);
    return [message, reader.line() || reader.options().join()];
  }

  async function startOver(): Promise<void> {
    reader.engine.CoreMgrFun.rebackTitle();
    await reader.until(() => reader.line() === LINES[0]);
  }

  beforeEach(() => open(work));

  it.each([1, 9, 10, 12, 13])('leads on from there another evening, after %i lines', async count => {
    for (let lines = 0; lines < count; lines++) await reader.tap();
    const place = reader.line();
    reader = await reader.reopen();
    await startOver();
    expect(await skip()).toEqual(['已快进到还没有读过的地方', place]);
  });

  it('ends where the reader is to act, and says so', async () => {
    expect(await skip()).toEqual(['这里还没有读过，不能快进', LINES[0]]);
    while (reader.options().length === 0) await reader.tap();
    expect(await skip()).toEqual(['请先完成这里的操作', 'Swim,Wait']);
    await reader.choose('Swim');
    await startOver();
    reader = await reader.reopen();
    expect(await skip()).toEqual(['已快进到最近的一个操作', 'Swim,Wait']);
  });

  it('ends with a tap, and with the menu', async () => {
    while (reader.options().length === 0) await reader.tap();
    const { NqCommon } = reader.engine;
    for (const end of [() => reader.stage.tap(540, 900), openMenu]) {
      await startOver();
      await openMenu();
      await reader.stage.tapText('快进已读');
      await reader.stage.frames(2);
      expect([NqCommon.isSkipRead, NqCommon.isQuickSkip]).toEqual([true, true]);
      await end();
      expect([NqCommon.isSkipRead, NqCommon.isQuickSkip]).toEqual([false, false]);
    }
  });

  it.each(['scene', 'bust', 'phone'] as const)(
    'leads through a chapter beside the way to options with their question: %s',
    async mode => {
      reader.close();
      const other = new Work('Cave');
      const [beach, cave] = [other.chapter('Beach', { mode }), other.child('Cave', { mode: 'chat' })];
      cave.tells('Dark.', 'Cold.');
      beach.tells(LINES[0], goTo(cave), 'Wet.', 'Now what?', choice({ Swim: [], Wait: [] }));
      await open(other);
      while (reader.options().length === 0) await reader.tap();
      await startOver();
      expect(await skip()).toEqual(['已快进到最近的一个操作', 'Swim,Wait']);
      expect([reader.stage.sees('Now what?'), reader.engine.NqCommon.isQuickSkip]).toEqual([true, false]);
    },
  );
});

describe('the backlog', () => {
  const work = new Work('Shore');
  const ann = work.role('Ann', { stands: 'left' });
  const hello = work.voice('hello.mp3');
  const lines = Array.from({ length: 60 }, (_, at) => `Wave ${at}.`);
  work
    .chapter('Shore')
    .tells(
      'Morning.',
      voice(hello),
      ann.says('#c[255,0,0]Good#c[] morning!'),
      '#h Nobody reads this.',
      choice({ Wave: [], Go: [] }),
      'Noon.',
      ...lines,
    );

  it('tells what was said and chosen, and lets a voice be heard again until the page is left', async () => {
    const files = { ...withHiddenLines(work), ...picturesOf(work) };
    reader = await openWork(work, { files, drawsOnDemand: true });
    while (reader.line() !== 'Noon.')
      await (reader.options().length > 0 ? reader.choose('Wave') : reader.tap());
    const channel = reader.engine.AudioMgr.getInstance().audioList[VOICES];
    channel.stop();
    // In a save they may lie on another server.
    for (const line of reader.engine.ReplayViewData.instance.replayList) {
      line.voice = line.voice?.replace('localhost', 'elsewhere');
    }
    await openMenu();
    // The newest lines stand in the menu itself.
    await reader.stage.tapText('Wave   >');
    const texts = reader.stage.texts();
    expect(texts).toEqual(
      expect.arrayContaining(['Morning.', 'A', 'Ann', 'Good morning!', 'Wave   >', 'Noon.']),
    );
    expect(texts.join()).not.toContain('Nobody');
    expect(texts.join()).not.toContain('故事讲到这里');
    const { y } = reader.stage.find('Good morning!')!;
    await reader.stage.tap(966, y);
    expect(channel.currentAudio?.src).toMatch(/localhost.*hello/);
    await back();
    expect(channel.currentAudio).toBeNull();
  });

  it('begins with the newest lines and goes back as far as it remembers', async () => {
    await open(work);
    reader.engine.ReplayViewData.instance.clearAllReplayInfo();
    await openPage('剧情回顾');
    expect(reader.stage.sees('故事才刚刚开始')).toBe(true);
    await back();
    await reader.stage.tap(CLOSE.x, CLOSE.y);
    while (reader.line() !== 'Wave 59.')
      await (reader.options().length > 0 ? reader.choose('Go') : reader.tap());
    await openPage('剧情回顾');
    const sees = (text: string) => reader.stage.texts().includes(text);
    expect([sees('— 故事讲到这里 —'), sees('Wave 58.'), sees('Wave 30.')]).toEqual([true, true, false]);
    expect(sees('故事才刚刚开始')).toBe(false);
    for (let drags = 0; drags < 9; drags++) await drag(500, 1800);
    expect([sees('Wave 10.'), sees('Wave 58.')]).toEqual([true, false]);
    expect(reader.stage.find('Wave 10.')!.y).toBeLessThan(300);
    // Taps on it do nothing, and it comes back at the newest line.
    await reader.stage.tapText('Wave 12.');
    await back();
    await reader.stage.tapText('剧情回顾');
    expect(sees('Wave 58.')).toBe(true);
  });
});

it('the glossary keeps the terms secret that the reader has not met', async () => {
  const work = new Work('Shore');
  const terms = ['Tide', 'Buoy', 'Reef'].map(name =>
    work.term(name, `${name}, in full.`, name === 'Reef' ? 'Rocks.' : ''),
  );
  work.terms[1].term_name = '#c[255,0,0]Buoy#c[]';
  const ann = work.role('Ann', { stands: 'left' });
  work.chapter('Shore').tells(ann.says(`A ${terms[1]}.`), ann.says(`A ${terms[2]}.`), 'Evening.');
  await open(work);
  while (reader.line() !== 'Evening.') await reader.tap();
  await openPage('词条');
  const shown = ['1. ？？？', '2.', 'Buoy', 'Buoy, in full.', '3.', 'Reef', 'Rocks.'];
  expect(reader.stage.texts()).toEqual(expect.arrayContaining(shown));
  expect(reader.stage.sees('Tide')).toBe(false);
  await reader.stage.tapText('？？？');
  expect(reader.stage.sees('Rocks.')).toBe(true);
  await reader.stage.tapText('Rocks.');
  await reader.stage.frames();
  expect([reader.stage.sees('Reef, in full.'), reader.stage.sees('？？？')]).toEqual([true, false]);
  await back();
  expect(reader.stage.sees('？？？')).toBe(true);
});

describe('the stories of the roles', () => {
  const work = new Work('Shore');
  const trust = work.number('trust');
  const start = work.chapter('Shore');
  const letter = work.chapter('The letter').tells('Dear sister.', 'Yours.');
  const picture = work.figure('ann.png');
  const story = ['A letter', 'Trust: #V[0].'] as const;
  work.role('Ann', { picture }).hasStory(...story, { chapter: letter });
  work.role('Ben', { picture }).hasStory(...story, { opensWhen: trust.atLeast(5) });
  work.role('Cat').hasStory(...story, { chapter: new Chapter(99, 'Lost', 'normal', {}) });
  work.role('Dan', { picture });
  start.tells('Morning.', trust.set(5), 'Noon.', 'Night.');

  it('open once their conditions hold, also without a picture', async () => {
    await open(work);
    await openPage('角色故事');
    await reader.stage.frames(5);
    const texts = reader.stage.texts();
    expect(['Ann', 'Ben', 'Cat', 'Dan', '？？？'].map(text => texts.includes(text))).toEqual([
      true,
      false,
      true,
      false,
      true,
    ]);
    await reader.stage.tapText('？？？');
    expect(reader.stage.sees('A letter')).toBe(false);
    await reader.stage.tapText('Cat');
    await reader.stage.frames();
    // The work has no such chapter.
    expect([reader.stage.sees('Trust: 0.'), reader.stage.sees('>')]).toEqual([true, false]);
    await back();
    await back();
    await reader.stage.tap(CLOSE.x, CLOSE.y);
    await reader.tap();
    await openPage('角色故事');
    await reader.stage.frames(5);
    await reader.stage.tapText('Ben');
    await reader.stage.frames();
    expect(reader.stage.sees('Trust: 5.')).toBe(true);
  });

  it('take no taps before their picture is there, and nothing comes of one that is late', async () => {
    reader = await openWork(work, { files: picturesOf(work), drawsOnDemand: true, pictureDelay: 500 });
    await reader.stage.wait(2000);
    for (let visits = 0; visits < 2; visits++) {
      await openPage('角色故事');
      await reader.stage.frames(3);
      await reader.stage.tapText('Ann');
      expect(reader.stage.sees('A letter')).toBe(false);
      await back();
      await reader.stage.tap(CLOSE.x, CLOSE.y);
    }
    await reader.stage.wait(1000);
    await reader.tap();
    expect(reader.line()).toBe('Noon.');
  });

  it('are shown from a card, which waits until the reader is back', async () => {
    const cards = new Work('Cards');
    const fox = cards.role('Fox', { picture: cards.figure('fox.png') });
    fox.hasStory('The stove', 'A long way from home.', { chapter: cards.chapter('One') });
    cards.chapters[0].tells('Before.', fox.card(true), 'After.');
    await open(cards);
    await reader.stage.tap(540, 900);
    await reader.until(() => reader.stage.sees('查看TA的故事'));
    await reader.stage.wait(1500);
    await reader.stage.tapText('查看TA的故事');
    await reader.until(() => reader.stage.sees('One >'));
    await back();
    await back();
    await reader.stage.tap(CLOSE.x, CLOSE.y);
    await reader.until(() => reader.stage.sees('关闭卡片'));
    await reader.stage.tapText('关闭卡片');
    await reader.until(() => reader.line() === 'After.');
  });

  it('lead into a chapter of their own, and back to the very line', async () => {
    await open(work);
    await reader.tap();
    await openPage('角色故事');
    await reader.stage.frames(5);
    await reader.stage.tapText('Ann');
    await reader.stage.frames();
    await reader.stage.tapText('The letter >');
    // Impatient readers tap twice.
    await reader.stage.tap(300, 1400);
    await reader.until(() => reader.line() === 'Dear sister.');
    await reader.bookmark(1);
    await reader.openBookmark(1);
    expect(reader.line()).toBe('Dear sister.');
    await reader.tap();
    await reader.stage.tap(10, 900);
    await reader.until(() => reader.stage.sees('The letter >'));
    await back();
    await back();
    await reader.stage.tap(CLOSE.x, CLOSE.y);
    await reader.until(() => reader.line() === 'Noon.');
    await reader.tap();
    expect(reader.line()).toBe('Night.');
  });
});

import { createHash } from 'node:crypto';
import { afterEach, describe, expect, it } from 'vitest';
import type { PictureBookView } from '../../src/engine/corePack/core/PictureBookView/PictureBookView';
import { host } from '../../src/engine/sal/host';
import type { Mode } from '../../works/writer/Chapter';
import { choice, goTo } from '../../works/writer/flow';
import { background, music, valueBar } from '../../works/writer/scenery';
import { Work } from '../../works/writer/Work';
import { storyState } from '../kit/storyState';
import { openWork, type WorkOptions, type WorkReader } from '../kit/WorkReader';
import { picturesOf } from '../stories/pictures';

/** Articles are read as a whole: nobody is led back into one. */
const MODES: Mode[] = ['chat', 'scene', 'bust', 'pictureBook', 'phone'];

/** Canvas pixels: the menu button, and the bar with the sign that closes the timeline. */
const MENU = { x: 997, y: 1847 };
const BAR = { x: 120, y: 1630, width: 760 };
const CLOSE = { x: 915, y: 1630 };
/** From the bar up into the pictures. */
const PICTURE = 400;
/** Milliseconds in which a slow script arrives. */
const SLOW = 500;

let reader: WorkReader;

afterEach(() => reader.close());

const open = async (work: Work, options: WorkOptions = {}) => {
  reader = await openWork(work, { drawsOnDemand: true, files: picturesOf(work), ...options });
};

async function openTimeline(): Promise<void> {
  await reader.stage.tap(MENU.x, MENU.y);
  await reader.stage.tapText('时间线');
  await reader.stage.wait(300);
}

const closeTimeline = () => reader.stage.tap(CLOSE.x, CLOSE.y);

/** The place of a point among others; 0 is the newest. */
const pointAt = (index: number, count: number) => BAR.x + BAR.width * (1 - (index + 1) / (count + 1)) + 10;

async function showMoment(index = 0, count = 1): Promise<void> {
  await reader.stage.tap(pointAt(index, count), BAR.y);
  await reader.stage.wait(300);
}

/** Taps the picture of a moment, and waits until the story stands there. */
async function goBack(index = 0, count = 1): Promise<void> {
  const { core } = reader;
  await reader.stage.tap(pointAt(index, count), BAR.y - PICTURE);
  await reader.until(() => reader.core !== core && reader.isWaiting);
}

/** What the reader sees, and what the story knows. The backlog goes on as it was, and so do the values for later. */
async function moment() {
  await reader.stage.wait(2000);
  const { backlog: _read, snapshots: _kept, ...state } = storyState(reader);
  return { ...state, picture: createHash('sha1').update(reader.stage.pixels()).digest('hex') };
}

it.each(MODES)('leads back to a moment as it was, and changes nothing when it is left: %s', async mode => {
  const work = new Work('Shore');
  const steps = work.number('steps');
  work.barNumber('Mood', { left: 'Mood', sections: [{ name: 'calm', to: 9, colour: '#d98f3b' }] });
  const ann = work.role('Ann', { stands: 'left', picture: work.figure('ann.png') });
  const [day, night] = [work.background('day.png'), work.background('night.png')];
  const [calm, storm] = [work.music('calm.mp3'), work.music('storm.mp3')];
  const left = [
    valueBar(true),
    ann.says('Left #V[0].'),
    music(storm),
    background(night),
    steps.add(1),
    ann.says('Sand #V[0].'),
  ];
  work
    .chapter('Shore', { mode, background: day, music: calm })
    .tells(
      steps.set(3),
      ann.says('Steps: #V[0].'),
      choice({ Left: left, Right: [] }),
      steps.add(9),
      ann.says('On #V[0].'),
      valueBar(false),
      'Dusk.',
    );
  await open(work);
  await reader.tap();
  await reader.choose('Left');
  const there = await moment();
  for (let taps = 0; taps < 2; taps++) await reader.tap();
  const here = await moment();
  const { backlog } = storyState(reader);
  await openTimeline();
  await showMoment();
  expect(reader.stage.texts()).toEqual(expect.arrayContaining(['Left 3.', '*点击图片后跳转']));
  await closeTimeline();
  expect(await moment()).toEqual(here);
  await openTimeline();
  await showMoment();
  await goBack();
  expect(await moment()).toEqual(there);
  expect(storyState(reader).backlog).toEqual(backlog);
  for (let taps = 0; taps < 2; taps++) await reader.tap();
  expect(await moment()).toEqual(here);
});

it.each(MODES)(
  'earlier moments are there at once, on the bar and on the page with the last choice: %s',
  async mode => {
    const work = new Work('Shore');
    const ann = work.role('Ann', { stands: 'left', picture: work.figure('ann.png') });
    const [day, night] = [work.background('day.png'), work.background('night.png')];
    const left = [background(night, { entry: 'fade' }), ann.says('Left, then.'), 'Dusk.'];
    work
      .chapter('Shore', { mode, background: day })
      .tells(ann.says('Which way?'), choice({ Left: left, Right: [] }));
    await open(work);
    await reader.tap();
    await reader.choose('Left');
    await reader.tap();
    const moves = async () => {
      // Until its parts have been put together.
      await reader.stage.frames(3);
      const first = reader.stage.pixels();
      await reader.stage.wait(500);
      return !reader.stage.pixels().equals(first);
    };
    await openTimeline();
    await reader.stage.tap(pointAt(0, 1), BAR.y);
    await reader.until(() => reader.sees('*点击图片后跳转'));
    expect(await moves()).toBe(false);
    await closeTimeline();
    reader.engine.CustomFunc.instance.observe.notice('store_back_view', 1);
    await reader.until(() => reader.sees('重新选择') && reader.sees('Right'));
    expect(await moves()).toBe(false);
  },
);

it('leads back to a page whose earlier choices can be made anew', async () => {
  const work = new Work('Shore');
  const steps = work.number('steps');
  work
    .chapter('Shore', { mode: 'pictureBook' })
    .tells(
      choice({ Left: steps.add(1), Right: steps.add(2) }),
      choice({ On: [steps.add(10), 'Sand.', 'Stones.', 'Dusk.'], Back: [] }),
    );
  await open(work);
  for (const title of ['Left', 'On']) await reader.choose(title);
  for (let taps = 0; taps < 2; taps++) await reader.tap();
  await openTimeline();
  await showMoment();
  await goBack();
  expect([reader.line(), reader.value(steps)]).toEqual(['Sand.', 11]);
  const { bookList } = reader.core.cmdMgr.viewMgr as PictureBookView;
  await reader.chooseAnew(bookList.choices[0], 1);
  expect([reader.options(), reader.value(steps)]).toEqual([['On', 'Back'], 2]);
});

describe('with the values of every moment', () => {
  /** Reads through three chapters, the last one a side story's or the child of another. */
  async function readOn(): Promise<Record<string, Awaited<ReturnType<typeof moment>>>> {
    const work = new Work('Road');
    const steps = work.number('steps');
    const ann = work.role('Ann', { stands: 'left', picture: work.figure('ann.png') });
    const [hut, road, cave] = [
      work.chapter('Hut'),
      work.chapter('Road', { mode: 'chat' }),
      work.child('Cave'),
    ];
    hut.tells(steps.add(1), ann.says('Hut #V[0].'), ann.says('Door.'), goTo(road));
    road.tells(
      steps.add(1),
      ann.says('Road #V[0].'),
      ann.says('Stones.'),
      goTo(cave),
      steps.add(5),
      ann.says('Home.'),
    );
    cave.tells(steps.add(1), ann.says('Cave #V[0].'), ann.says('Bats.'));
    await open(work);
    reader.engine.GloablData.instance.easyDataStore = () => {};
    const moments: Awaited<ReturnType<typeof readOn>> = {};
    for (const line of ['Hut 1.', 'Door.', 'Road 2.', 'Stones.', 'Cave 3.', 'Bats.']) {
      expect(reader.line()).toBe(line);
      moments[line] = await moment();
      if (line !== 'Bats.') await reader.tap();
    }
    return moments;
  }

  const MOMENTS = ['Cave 3.', 'Road 2.', 'Hut 1.'];

  it('a finger on the bar shows one moment after the other, and each leads back through its chapters', async () => {
    const moments = await readOn();
    await openTimeline();
    const { stage } = reader;
    await stage.press(pointAt(2, 3), BAR.y);
    for (const index of [2, 1, 0]) {
      await stage.move(pointAt(index, 3), BAR.y);
      await stage.wait(300);
      expect(MOMENTS.filter(line => stage.sees(line) && line !== 'Cave 3.')).toEqual(
        index > 0 ? [MOMENTS[index]] : [],
      );
    }
    await stage.release(pointAt(0, 3), BAR.y);
    await closeTimeline();
    expect(await moment()).toEqual(moments['Bats.']);
    await reader.bookmark(0);
    for (const [index, line] of MOMENTS.entries()) {
      await openTimeline();
      await showMoment(index, 3);
      await goBack(index, 3);
      expect(await moment()).toEqual(moments[line]);
      await reader.tap();
      expect(await moment()).toEqual(moments[['Bats.', 'Stones.', 'Door.'][index]]);
      await reader.openBookmark(0);
    }
  });

  it('a reader in a hurry comes to where he has tapped last', async () => {
    const moments = await readOn();
    const { stage } = reader;
    const send = host.SAL_request;
    Object.assign(globalThis, {
      SAL_request: (...request: Parameters<typeof send>) =>
        void host.SAL_setTimeout(() => send(...request), SLOW),
    });
    // He leaves while the search waits for the first chapter.
    await openTimeline();
    await closeTimeline();
    await stage.wait(2 * SLOW);
    expect(await moment()).toEqual(moments['Bats.']);
    await openTimeline();
    await stage.wait(10 * SLOW);
    await stage.tap(pointAt(1, 3), BAR.y);
    await stage.tap(pointAt(2, 3), BAR.y);
    for (let taps = 0; taps < 3; taps++) await stage.tap(pointAt(2, 3), BAR.y - PICTURE);
    // He looks once more before the story has come.
    await openTimeline();
    await reader.until(() => reader.line() === 'Hut 1.');
    await closeTimeline();
    expect(await moment()).toEqual(moments['Hut 1.']);
  });

  it('a way out of a side story ends it, and the reader keeps the terms that he has met', async () => {
    const work = new Work('Aside');
    const [main, side] = [work.chapter('Main'), work.chapter('Side')];
    const tide = work.term('Tide', 'Water that comes and goes.');
    const ann = work.role('Ann', { stands: 'left' });
    main.tells('Here.', 'There.', 'The end.');
    side.tells(ann.says(`Long ago, a ${tide}.`), 'Later.');
    await open(work);
    reader.engine.GloablData.instance.easyDataStore = () => {};
    const { RoleStoreRestoreData, CoreObserver, SaveLoad } = reader.engine;
    await reader.tap();
    const { instance: stories } = RoleStoreRestoreData;
    stories.start();
    stories.addMainStory('1');
    CoreObserver.instance.dispachChangerChange(side.id);
    await reader.until(() => reader.line().startsWith('Long ago'));
    await reader.tap();
    const { lockedTerm } = SaveLoad.instance.getCurrentData(reader.core);
    expect([stories.save()?.length, lockedTerm.length]).toEqual([1, 1]);
    await openTimeline();
    await showMoment(0, 2);
    await goBack(0, 2);
    expect([reader.line().startsWith('Long ago'), stories.save()?.length]).toEqual([true, 1]);
    await reader.tap();
    await openTimeline();
    await showMoment(1, 2);
    await goBack(1, 2);
    expect([reader.line(), stories.save()]).toEqual(['Here.', null]);
    expect(SaveLoad.instance.getCurrentData(reader.core).lockedTerm).toEqual(lockedTerm);
    expect(await reader.read()).toEqual(['Here.', 'There.', 'The end.']);
    expect(reader.hasEnded).toBe(true);
  });
});

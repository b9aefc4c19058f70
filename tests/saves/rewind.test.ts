import { afterEach, describe, expect, it, vi } from 'vitest';
import type { PictureBookView } from '../../src/engine/corePack/core/PictureBookView/PictureBookView';
import type { Mode } from '../../works/writer/Chapter';
import { choice, goTo, offerChapters, onlyIf } from '../../works/writer/flow';
import { background, music } from '../../works/writer/scenery';
import { Work } from '../../works/writer/Work';
import { tokenOf } from '../kit/fakeReader';
import { storyState } from '../kit/storyState';
import { openWork, type WorkReader } from '../kit/WorkReader';
import { picturesOf } from '../stories/pictures';

const MODES: Mode[] = ['chat', 'scene', 'bust', 'pictureBook', 'phone', 'article'];
const PAGE = 'store_back_view';
/** The cross at the page's foot, in canvas pixels. */
const LEAVE = { x: 997, y: 1847 };

let reader: WorkReader;

afterEach(() => reader.close());

const state = () => storyState(reader);

/** Opens the page and waits until the last choice stands there. */
async function openPage(title: string): Promise<void> {
  reader.engine.CustomFunc.instance.observe.notice(PAGE, 1);
  await reader.until(() => reader.stage.find(title, true));
  await reader.stage.wait(1000);
}

/** Chooses on the page, and waits until the story goes on from there. */
async function chooseOnPage(title: string): Promise<void> {
  const { core } = reader;
  await reader.stage.tapText(title, true);
  await reader.until(() => reader.core !== core && reader.isWaiting && !reader.options().includes(title));
}

function story(mode: Mode): Work {
  const work = new Work('Shore');
  const steps = work.number('steps');
  const ann = work.role('Ann', { stands: 'left', picture: work.figure('ann.png') });
  const [day, night] = [work.background('day.png'), work.background('night.png')];
  const [calm, storm] = [work.music('calm.mp3'), work.music('storm.mp3')];
  work.chapter('Shore', { mode, background: day, music: calm }).tells(
    steps.set(3),
    ann.says('Steps: #V[0].'),
    steps.add(1),
    choice({
      'Left #V[0]': [steps.add(10), music(storm), background(night), ann.says('Left.'), 'Stones.'],
      Right: [steps.add(100), ann.says('Right #V[0].')],
      Back: [],
    }),
    steps.add(1000),
    ann.says('On #V[0].'),
  );
  return work;
}

describe.each(MODES)('a choice that is made again: %s', mode => {
  it.each(['Right', 'Back'])('leads on as if nothing had been chosen before: %s', async option => {
    const work = story(mode);
    const read = async (title: string) => {
      reader = await openWork(work, { drawsOnDemand: true, files: picturesOf(work) });
      while (reader.options().length === 0) await reader.tap();
      await reader.choose(title);
    };
    await read(option);
    const expected = state();
    reader.close();
    await read('Left 4');
    await openPage('Left 4');
    await chooseOnPage(option);
    expect(state()).toEqual(expected);
  });
});

describe.each(MODES)('a chapter that was chosen: %s', mode => {
  it('makes room for another one, and is in no save any more', async () => {
    const work = new Work('Ways');
    const steps = work.number('steps');
    const shore = work.chapter('Shore', { mode });
    const [sea, hill] = [work.chapter('Sea'), work.chapter('Hill')];
    const ann = work.role('Ann', { stands: 'left', picture: work.figure('ann.png') });
    shore.tells(steps.set(1), ann.says('Sand.'), offerChapters([sea, hill]));
    sea.tells(steps.add(10), 'Waves.', 'Foam.');
    hill.tells(steps.add(100), 'Grass #V[0].', 'Stones.');
    const options = { drawsOnDemand: true, files: picturesOf(work) };
    const read = async (title: string) => {
      reader = await openWork(work, options);
      while (reader.options().length === 0) await reader.tap();
      await reader.choose(title);
    };
    await read('Hill');
    const expected = state();
    reader.close();
    await read('Sea');
    await reader.tap();
    await openPage('Hill');
    await chooseOnPage('Hill');
    await reader.until(() => reader.sees('Grass'));
    await reader.stage.wait(1000);
    expect(state()).toEqual(expected);
    await reader.bookmark(0);
    await reader.tap();
    await reader.openBookmark(0);
    expect(state()).toMatchObject({
      shown: 'Grass 101.',
      values: expected.values,
      backlog: expected.backlog,
    });
  });
});

it('an answer to the same question of another chapter stays in the backlog', async () => {
  const work = new Work('Crossings');
  const [first, second] = [work.chapter('First'), work.chapter('Second', { mode: 'pictureBook' })];
  first.tells(choice({ Left: [], Right: [] }), goTo(second));
  second.tells(choice({ Left: [], Right: [] }), 'On.');
  reader = await openWork(work, { drawsOnDemand: true });
  for (const title of ['Left', 'Right']) await reader.choose(title);
  const { backlog } = state();
  await openPage('Left');
  await chooseOnPage('Left');
  expect(state().backlog).toEqual(backlog);
  // It's saved at its choice, which a load asks again.
  reader = await reader.reopen();
  expect([reader.options(), state().backlog]).toEqual([['Left', 'Right'], ['Left']]);
});

it('a choice made anew in a picture book shows how many readers took it, as others do', async () => {
  const work = new Work('Fork');
  work.chapter('Fork', { mode: 'pictureBook' }).tells(choice({ Left: ['Dark.'], Right: ['Light.'] }), 'On.');
  const startData = { token: tokenOf('7') };
  reader = await openWork(work, { drawsOnDemand: true, isOnWorkPage: true, startData });
  await reader.choose('Left');
  await openPage('Right');
  await chooseOnPage('Right');
  await reader.stage.wait(1000);
  expect([reader.line(), reader.stage.sees('50%')]).toEqual(['Light.', true]);
});

it('a login offers the chapters again while the one that was chosen anew can’t be had', async () => {
  const work = new Work('Shore');
  const [shore, inn, wood] = [work.chapter('Shore'), work.chapter('Inn'), work.chapter('Wood')];
  shore.tells('One.', offerChapters([inn, wood]));
  inn.tells('Warm.');
  wood.tells('Dark.');
  let isLost = false;
  reader = await openWork(work, { drawsOnDemand: true, trouble: () => (isLost ? 0 : undefined) });
  await reader.tap();
  await reader.choose('Inn');
  await openPage('Wood');
  isLost = true;
  await reader.stage.tapText('Wood', true);
  await reader.until(() => state().backlog.at(-1) === 'Wood');
  reader.engine.CoreMgrFun.refreshRestoreCmd();
  isLost = false;
  await reader.until(() => reader.options().length > 0);
  expect(state().backlog).toEqual(['One.']);
  await reader.choose('Wood');
  expect(state().backlog).toEqual(['One.', 'Wood', 'Dark.']);
});

describe('a choice that was made more lines ago than the backlog holds', () => {
  // A page is there at once.
  const manyLines = Array.from({ length: 60 }, (_, at) => `Day ${at + 1}.`);

  it.each([false, true])('has the lines before it in the backlog again, after a load: %s', async isLoaded => {
    const work = new Work('Voyage');
    const [port, log] = [work.chapter('Port'), work.chapter('Log', { mode: 'article' })];
    port.tells('Gulls.', 'Ropes.', choice({ Sail: [], Stay: [] }), 'Wind.', goTo(log));
    log.tells(...manyLines);
    reader = await openWork(work, { drawsOnDemand: true });
    while (reader.options().length === 0) await reader.tap();
    await reader.choose('Sail');
    const { backlog } = state();
    expect(backlog).toEqual(['Gulls.', 'Ropes.', 'Sail', 'Wind.']);
    for (let times = 0; times < 2; times++) {
      while (!reader.isOnPage) await reader.tap();
      expect(state().backlog[0]).toBe('Day 11.');
      if (isLoaded) reader = await reader.reopen();
      await openPage('Sail');
      await chooseOnPage('Sail');
      expect(state().backlog).toEqual(backlog);
    }
  });

  it.each([false, true])('has them also further up on a page, after a load: %s', async isLoaded => {
    const work = new Work('Voyage');
    const book = work.chapter('Book', { mode: 'pictureBook' });
    const log = work.child('Log', { mode: 'article' });
    book.tells(
      'Gulls.',
      choice({ Sail: [], Stay: [] }),
      'Wind.',
      goTo(log),
      choice({ Land: [], Wait: [] }),
      'Sand.',
      'Sea.',
    );
    log.tells(...manyLines, choice({ Write: [], Sleep: [] }), ...manyLines);
    reader = await openWork(work, { drawsOnDemand: true });
    for (const title of ['Sail', 'Write', 'Land']) {
      while (reader.options().length === 0) await reader.tap();
      await reader.choose(title);
    }
    // The save of that moment still asks where to land.
    if (isLoaded) reader = await reader.reopen();
    else await reader.tap();
    await reader.stage.wait(1000);
    const { bookList } = reader.core.cmdMgr.viewMgr as unknown as PictureBookView;
    await reader.chooseAnew(bookList.choices[0], 1);
    expect(state().backlog).toEqual(['Gulls.', 'Wind.']);
  });
});

describe('the page with the last choice', () => {
  it.each(MODES)('covers neither the question nor its options, and can be left: %s', async mode => {
    const question = 'Which of the two roads?';
    const inn = new Work('Inn');
    inn.chapter('Inn', { mode }).tells(question, choice({ High: ['Stones.'], Low: ['Reeds.'] }), 'Dusk.');
    reader = await openWork(inn);
    while (reader.options().length === 0) await reader.tap();
    await reader.choose('High');
    const { core } = reader;
    const line = reader.line();
    await openPage('Low');
    const { stage } = reader;
    const heights = [question, 'High', 'Low', '重新选择'].map(text => stage.find(text)!.y);
    expect(heights).toEqual([...heights].sort((a, b) => a - b));
    expect(heights[3] - heights[2]).toBeGreaterThan(100);
    await stage.tap(LEAVE.x, LEAVE.y);
    await stage.frames();
    expect([stage.sees('重新选择'), reader.core === core, reader.line()]).toEqual([false, true, line]);
  });

  const work = new Work('Door');
  const [hall, yard] = [work.chapter('Hall'), work.chapter('Yard')];
  hall.tells('A door.', choice({ Open: ['Cold.'], Wait: ['Still.'] }), goTo(yard));
  yard.tells('Snow.', 'Trees.');

  it('says when there is none, and leaves the story held only while it is open', async () => {
    reader = await openWork(work);
    const { observe } = reader.engine.CustomFunc.instance;
    observe.notice(PAGE, 1);
    await reader.until(() => reader.sees('还没有可以重新选择的选项'));
    observe.notice(PAGE);
    expect(reader.engine.CoreMgrFun.checkGameViewUpdate()).toBe(true);
    await reader.tap();
    expect(reader.options()).toEqual(['Open', 'Wait']);
  });

  it.each(['scene', 'bust', 'phone'] as const)(
    'leaves a text alone that is still being written: %s',
    async mode => {
      const text = 'Snow falls, and falls. '.repeat(4).trim();
      const evening = new Work('Evening');
      const ann = evening.role('Ann', { stands: 'left' });
      evening.chapter('Snow', { mode }).tells('Dusk.', text, ann.says(text), 'Night.');
      reader = await openWork(evening);
      const { observe } = reader.engine.CustomFunc.instance;
      for (const at of [1, 2]) {
        await reader.until(() => reader.isWaiting);
        await reader.stage.tap(10, 900);
        await reader.stage.wait(300);
        const { currentSid } = reader.core;
        observe.notice(PAGE, 1);
        await reader.stage.wait(500);
        observe.notice(PAGE);
        await reader.stage.frames();
        expect([reader.core.currentSid, reader.isWaiting], `${at}`).toEqual([currentSid, false]);
        await reader.until(() => reader.isWaiting);
        expect(reader.line()).toBe(text);
      }
    },
  );

  it('asks again for a chapter that has not come', async () => {
    let isLost = false;
    reader = await openWork(work, {
      trouble: url => (isLost && url.includes('chapter_1') ? 404 : undefined),
    });
    for (const option of [undefined, 'Open', undefined]) await reader.next(option);
    expect(reader.line()).toBe('Snow.');
    isLost = true;
    reader.engine.CustomFunc.instance.observe.notice(PAGE, 1);
    await reader.until(() => reader.sees('请检查网络后重试'));
    isLost = false;
    await reader.stage.tapText('重试');
    await reader.until(() => reader.stage.find('Wait', true));
    await reader.stage.wait(1000);
    await chooseOnPage('Wait');
    expect(reader.line()).toBe('Still.');
  });

  it('waits for no chapter without a choice', async () => {
    const journey = new Work('Journey');
    const [shore, sea, hill] = ['Shore', 'Sea', 'Hill'].map(name => journey.chapter(name));
    shore.tells(choice({ Left: [], Right: [] }), goTo(sea));
    sea.tells('Waves.', goTo(hill));
    hill.tells('Grass.');
    const asked: string[] = [];
    reader = await openWork(journey, { trouble: url => void asked.push(url) });
    await reader.next('Left');
    await reader.next();
    asked.length = 0;
    await openPage('Left');
    expect(asked.flatMap(url => url.match(/chapter_\d/) ?? [])).toEqual(['chapter_1']);
  });

  it('takes one answer of a reader who taps and leaves in a hurry, also after the end', async () => {
    reader = await openWork(work);
    await reader.read('Open');
    expect(reader.hasEnded).toBe(true);
    await openPage('Wait');
    const { x, y } = reader.stage.find('Wait', true)!;
    for (let tap = 0; tap < 3; tap++) await reader.stage.tap(x, y);
    await reader.stage.frames(20);
    reader.engine.CustomFunc.instance.observe.notice('close_all');
    await reader.until(() => !reader.hasEnded && reader.line() === 'Still.');
    expect(await reader.read()).toEqual(['Still.', 'Snow.', 'Trees.']);
  });

  it('ends the side story that was opened after the choice', async () => {
    const work = new Work('Aside');
    const [main, side] = [work.chapter('Main'), work.chapter('Side')];
    main.tells(choice({ Stay: ['Here.'], Go: ['There.'] }), 'The end.');
    side.tells('Long ago.', 'Later.');
    reader = await openWork(work);
    await reader.choose('Stay');
    const { RoleStoreRestoreData, CoreObserver } = reader.engine;
    const { instance: stories } = RoleStoreRestoreData;
    stories.start();
    stories.addMainStory('1');
    CoreObserver.instance.dispachChangerChange(side.id);
    await reader.until(() => reader.line() === 'Long ago.');
    expect(stories.save()).toHaveLength(1);
    await openPage('Go');
    await chooseOnPage('Go');
    expect(stories.save()).toBeNull();
    expect(await reader.read()).toEqual(['There.', 'The end.']);
    expect(reader.hasEnded).toBe(true);
  });
});

describe('an article whose reader chooses the next chapter', () => {
  it('goes on as before when another one is chosen: with the rest of the page and its other jumps', async () => {
    const work = new Work('Post');
    const post = work.chapter('Post', { mode: 'article' });
    const [sea, hill] = [work.child('Sea'), work.child('Hill')];
    const end = work.chapter('End');
    post.tells('Sand.', offerChapters([sea, hill]), 'Stones.', goTo(end));
    sea.tells('Waves.');
    hill.tells('Grass.');
    end.tells('Home.');
    reader = await openWork(work);
    await reader.tap();
    await reader.choose('Sea');
    await openPage('Hill');
    await chooseOnPage('Hill');
    await reader.until(() => reader.line() === 'Grass.');
    await reader.tap();
    expect([reader.isOnPage, reader.stage.sees('Stones.')]).toEqual([true, true]);
    await reader.tap();
    expect(reader.line()).toBe('Home.');
  });
});

it.each<Mode>(['chat', 'pictureBook', 'article'])(
  '%s: older lines keep their values when a choice some chapters back is made again',
  async mode => {
    const work = new Work('Purse');
    const coins = work.number('coins');
    const ann = work.role('Ann', { stands: 'left' });
    const chapters = ['One', 'Two', 'Three', 'Four'].map(name => work.chapter(name, { mode }));
    const [one, two, three, four] = chapters;
    const told = [
      coins.add(1),
      ann.says(`has ${coins}.`),
      coins.add(1),
      ann.says(`then ${coins}.`),
      coins.add(9),
    ];
    one.tells(...told, choice({ Spend: [], Save: [] }), ann.says('On.'), goTo(two));
    two.tells('Two.', goTo(three));
    three.tells('Three.', goTo(four));
    four.tells('Four.');
    reader = await openWork(work);
    while (reader.options().length === 0) await reader.tap();
    await reader.choose('Spend');
    while (reader.core.chapterId !== four.id) await reader.tap();
    await openPage('Save');
    const lines = () => reader.stage.texts().filter(text => /^(has|then|On)/.test(text));
    expect(lines()).toEqual(['has 1.', 'then 2.']);
    await chooseOnPage('Save');
    await reader.stage.wait(1000);
    expect(lines()).toEqual(['has 1.', 'then 2.', 'On.']);
  },
);

it('a post leads on from each of its places as the story was there, also when a choice on it is made again', async () => {
  const work = new Work('Post');
  const coins = work.number('coins');
  const post = work.chapter('Post', { mode: 'article' });
  const detour = work.child('Detour');
  post.tells(
    'One.',
    goTo(onlyIf(coins.above(0), detour)),
    coins.add(1),
    choice({ Spend: [], Save: [] }),
    'On.',
  );
  detour.tells('Too early.');
  reader = await openWork(work);
  await reader.choose('Spend');
  await openPage('Save');
  await chooseOnPage('Save');
  await reader.tap();
  expect([reader.line(), reader.hasEnded]).toEqual(['', true]);
});

it('a finger scrolls many options on the page, on small screens too', async () => {
  const titles = Array.from({ length: 8 }, (_, at) => `Way ${at + 1}`);
  const work = new Work('Crossing');
  const options = Object.fromEntries(titles.map(title => [title, [`Took ${title}.`]]));
  work.chapter('Main', { mode: 'article' }).tells('Hello.', choice(options));
  reader = await openWork(work, { width: 540, height: 960, drawsOnDemand: true });
  await reader.choose('Way 1');
  await openPage('Way 3');
  const { stage } = reader;
  const { x, y } = stage.find('Way 3')!;
  await stage.press(x, y);
  for (let way = 20; way <= 160; way += 20) await stage.move(x, y - way);
  await stage.wait(400);
  await stage.release(x, y - 160);
  expect(stage.find('Way 3')!.y).toBeCloseTo(y - 160);
  await chooseOnPage('Way 6');
  expect(stage.sees('Took Way 6.')).toBe(true);
});

it('a long chapter is looked through for the last choice alone, however many were made in it', async () => {
  const work = new Work('Shore');
  const ways = Array.from({ length: 20 }, () => choice({ Left: [], Right: [] }));
  work.chapter('Shore').tells(ways, 'On.');
  reader = await openWork(work, { withoutViews: true });
  while (reader.options().length > 0) await reader.choose('Left');
  const { choicePoints, GloablData } = reader.engine;
  const way = JSON.parse(reader.core.decodeCoreData!.getWay());
  const chapters = vi.spyOn(GloablData.instance, 'getChapterDetialByChapterId');
  expect(choicePoints(way, GloablData.instance._allDataStore)).toHaveLength(1);
  expect(chapters).toHaveBeenCalledTimes(1);
});

/*
 * Checks when the bar of a value comes, how long it stays and which number it shows. Most tests
 * hand a short story to `read`, which opens it with a bar that starts at 20 and waits until the
 * first movement is over. They then take turns between taps and rests, and look for the title and
 * the number among the texts on the stage. The rests matter, as the bar takes time to come, count
 * and go. A bar that a change brings takes the next tap for itself, while one that the story holds
 * on show lets taps through.
 */
import { afterEach, describe, expect, it } from 'vitest';
import type { BarSettings } from '../works/writer/bar';
import type { Mode } from '../works/writer/Chapter';
import { choice, goTo } from '../works/writer/flow';
import { chat, pictureBook, post } from '../works/writer/looks';
import { background, openScene, valueBar } from '../works/writer/scenery';
import type { Part } from '../works/writer/script';
import type { NumberValue } from '../works/writer/values';
import { Work } from '../works/writer/Work';
import { label } from '../works/writer/widgets';
import { openWork, type WorkReader } from './kit/WorkReader';

/** Until the bar has come, has counted to the new value, or has gone. */
const REST = 2500;
/**
 * Stands for the whole bar in `isShown`, so no line of a story here may contain it.
 */
const TITLE = 'How much he trusts you';
/**
 * Each `to` is the upper end of a section. The start value 20 lies in the first, and 20 + 35 = 55
 * in the second.
 */
const SECTIONS = [
  { name: 'stranger', to: 40, colour: '#7f93c4' },
  { name: 'guest', to: 70, colour: '#d98f3b' },
  { name: 'friend', to: 100, colour: '#c8605c' },
];

let reader: WorkReader;
afterEach(() => reader.close());

interface Told {
  mode?: Mode;
  settings?: Partial<BarSettings>;
  screen?: { width: number; height: number };
}

/** Opens a work with a bar that begins at 20. */
async function read(
  tell: (trust: NumberValue, work: Work) => Part[],
  { mode = 'scene', settings, screen }: Told = {},
): Promise<WorkReader> {
  const work = new Work('Trust', { material: new URL('../works/snowyNight/', import.meta.url) });
  // The settings of a test come last, so they replace these defaults.
  const bar = { start: 20, left: TITLE, isCounted: true, sections: SECTIONS, ...settings };
  const trust = work.barNumber('Trust', bar);
  // Modes that aren't listed, such as "scene", find nothing here and get `undefined` as their
  // look.
  const look = { chat: chat('Fox'), pictureBook, article: post({ title: 'Post', author: 'Fox' }) };
  work.chapter('Start', { mode, look: look[mode as keyof typeof look] }).tells(...tell(trust, work));
  reader = await openWork(work, { drawsOnDemand: true, ...screen });
  // Long enough for a change ahead of the first line, so its bar already stands when `read`
  // returns.
  await reader.stage.wait(REST);
  return reader;
}

const rest = () => reader.stage.wait(REST);
const isShown = () => reader.stage.sees(TITLE);
/** A tap beside everything. */
const tap = () => reader.stage.tap(windowInfo.width / 100, windowInfo.height / 2);

describe.each([
  { width: 1080, height: 1920 },
  { width: 1920, height: 1080 },
])('on a screen of $width by $height', screen => {
  it.each(['scene', 'chat', 'bust', 'pictureBook', 'phone'] as const)(
    'comes in a %s when the value changes, and goes with a tap that the story doesn’t get',
    async mode => {
      const fox = (work: Work) => work.role('Fox');
      await read((trust, work) => [fox(work).says('One.'), trust.add(35), 'Two.', 'Three.'], {
        mode,
        screen,
      });
      // Before any change neither the title nor the start value is on the screen.
      expect([isShown(), reader.stage.sees('20')]).toEqual([false, false]);
      await tap();
      await rest();
      expect([isShown(), reader.stage.sees('55'), reader.line()]).toEqual([true, true, 'Two.']);
      await tap();
      await rest();
      // This tap took the bar away and left the story on "Two."; the next one moves the story.
      expect([isShown(), reader.line()]).toEqual([false, 'Two.']);
      await tap();
      expect(reader.line()).not.toBe('Two.');
    },
  );
});

it('stays as it is when another number of the work’s screens changes', async () => {
  // If the bar took the 7 for its own, it would show 20 + 7 = 27.
  await read((_trust, work) => ['One.', work.money(50).add(7), valueBar(true), 'Two.']);
  await tap();
  await rest();
  expect([isShown(), reader.stage.sees('20'), reader.stage.sees('27')]).toEqual([true, true, false]);
});

it('stands in an article that has changed the value, also after an answer', async () => {
  // An article has its lines on one page up to the choice, so 20 + 35 = 55 is there without a tap.
  // The answer then makes it 65.
  const tell = (trust: NumberValue) => [
    'One.',
    trust.add(35),
    'Two.',
    choice({ Stay: [trust.add(10), 'Three.'] }),
  ];
  await read(tell, { mode: 'article' });
  expect([isShown(), reader.stage.sees('55')]).toEqual([true, true]);
  // Puts the first bar away, so that the one after the answer must have come anew.
  await tap();
  await rest();
  expect(isShown()).toBe(false);
  await reader.choose('Stay');
  await rest();
  expect([isShown(), reader.stage.sees('65')]).toEqual([true, true]);
});

describe('a bar that the story holds on show', () => {
  // The bar stands from "Two." on, shows 20 + 10 = 30 at "Three." and is gone at "Four.".
  const story = (trust: NumberValue) => [
    'One.',
    valueBar(true),
    'Two.',
    trust.add(10),
    'Three.',
    valueBar(false),
    'Four.',
  ];

  it('lets taps through, comes back with a bookmark and a new start, and goes when the story says so', async () => {
    await read(story);
    // This bookmark is from before the bar and the next one from its time on show. Opening them in
    // turn shows that a bookmark can both remove the bar and bring it back.
    await reader.bookmark(1);
    await reader.tap();
    await reader.tap();
    await rest();
    // Two taps made two steps, although the bar stood there for the second one.
    expect([reader.line(), isShown(), reader.stage.sees('30')]).toEqual(['Three.', true, true]);
    await reader.bookmark(2);
    await reader.openBookmark(1);
    expect([reader.line(), isShown()]).toEqual(['One.', false]);
    await reader.openBookmark(2);
    expect([reader.line(), isShown(), reader.stage.sees('30')]).toEqual(['Three.', true, true]);
    // `reopen` gives another reader, which has to replace the shared one for the helpers and for
    // `afterEach`.
    reader = await reader.reopen();
    expect(isShown()).toBe(true);
    while (reader.line() !== 'Four.') await reader.tap();
    await rest();
    expect(isShown()).toBe(false);
  });

  it('is there when a choice is made anew that was made with it', async () => {
    // Both ways lie between showing and hiding the bar, so either is read with the bar on show.
    const ways = choice({ Left: ['Three.'], Right: ['Four.'] });
    await read(() => ['One.', valueBar(true), 'Two.', ways, valueBar(false), 'Five.', 'Six.']);
    while (reader.options().length === 0) await reader.tap();
    await reader.choose('Left');
    while (reader.line() !== 'Six.') await reader.tap();
    await rest();
    // The bar is hidden by now. What is seen after the choice is made anew must therefore come
    // from the time of that choice.
    expect(isShown()).toBe(false);
    reader.engine.CustomFunc.instance.observe.notice('store_back_view', 1);
    await reader.until(() => reader.stage.find('Right', true));
    await rest();
    await reader.stage.tapText('Right', true);
    await reader.until(() => reader.line() === 'Four.');
    await rest();
    expect(isShown()).toBe(true);
  });

  it('is gone when the work begins again', async () => {
    await read(story);
    await reader.tap();
    await reader.tap();
    // Called at "Three.", with the bar on show and the value at 30. The new reading has to lose
    // both: no bar at "One.", then 20 again.
    reader.engine.CoreMgrFun.rebackTitle();
    await reader.until(() => reader.line() === 'One.');
    await rest();
    expect(isShown()).toBe(false);
    await reader.tap();
    await rest();
    expect([isShown(), reader.stage.sees('20')]).toEqual([true, true]);
  });
});

describe.each(['a bookmark', 'a new start'])('%s that was made before it', how => {
  // Each row gives whether the bar is held from the start, the part that is still to come, and the
  // texts expected after it. For hiding, the bar has to be on show first, or its absence would
  // prove nothing.
  it.each<[what: string, isHeld: boolean, tell: (trust: NumberValue) => Part, shown: string[]]>([
    ['was to be shown', false, () => valueBar(true), [TITLE, '20']],
    ['was to be hidden', true, () => valueBar(false), []],
    ['was to show a change', false, trust => trust.add(10), [TITLE, '30']],
  ])('%s does that', async (_what, isHeld, tell, shown) => {
    await read((trust, work) => [
      valueBar(isHeld),
      'One.',
      background(work.background('hut.svg'), { entry: 'dissolve' }),
      tell(trust),
      'Two.',
    ]);
    await tap();
    // A few frames after the tap the background is still dissolving, and the part behind it waits.
    await reader.stage.frames(3);
    // Makes sure of the moment of saving: the bar is still as it was at the start, and one part is
    // waiting.
    expect([isShown(), reader.core.current_sq?.waitingBefore.length]).toEqual([isHeld, 1]);
    if (how === 'a bookmark') {
      await reader.bookmark(1);
      await reader.openBookmark(1);
    } else {
      // As the button of a scene does it.
      reader.engine.SaveLoad.instance.saveBeforeScene();
      reader = await reader.reopen();
    }
    await rest();
    // The filter keeps those of the three texts that are on the stage. A 20 left over beside the
    // 30 would thus fail, as would a bar that should be gone.
    expect([reader.line(), [TITLE, '20', '30'].filter(text => reader.stage.sees(text))]).toEqual([
      'Two.',
      shown,
    ]);
  });
});

it('is shown and hidden by what follows a child chapter', async () => {
  // The same child chapter is entered three times, and each time a different part follows the
  // return: showing, hiding, and a change of the value.
  await read((trust, work) => {
    const aside = work.child('Aside', { mode: 'bust' }).tells('Aside.');
    const [there, gone] = [valueBar(true), valueBar(false)];
    return [
      'One.',
      goTo(aside),
      there,
      'Two.',
      goTo(aside),
      gone,
      'Three.',
      goTo(aside),
      trust.add(5),
      'Four.',
    ];
  });
  const seen: [line: string, isShown: boolean][] = [];
  // The list is empty at first, hence the `?.`. Each round rests before it notes the line, so the
  // bar has finished moving.
  while (seen.at(-1)?.[0] !== 'Four.') {
    await rest();
    seen.push([reader.line(), isShown()]);
    await reader.tap();
  }
  // The lines of the child are left out. A tap that the bar had taken would put a line into the
  // list twice, and the comparison would fail.
  expect(seen.filter(([line]) => line !== 'Aside.')).toEqual([
    ['One.', false],
    ['Two.', true],
    ['Three.', false],
    ['Four.', true],
  ]);
});

it('goes by itself once the reader lets the story go on by itself', async () => {
  await read(trust => [trust.add(10), 'One.', 'Two.']);
  expect(isShown()).toBe(true);
  // No tap follows, so the bar has to leave without one.
  reader.engine.NqCommon.setAutoPlayStory(true);
  await rest();
  expect(isShown()).toBe(false);
});

// The first reading goes from 20 to 30 and then to 60. The new one must show 30 again; without a
// return to the start value it would be 60 + 10 = 70.
it('shows what the first line of a new reading changes, from the start value on', async () => {
  await read(trust => [trust.add(10), 'One.', trust.add(30), 'Two.']);
  expect([isShown(), reader.stage.sees('30')]).toEqual([true, true]);
  // The first tap puts the bar away, and the second goes on to "Two.", where the value is 60.
  await tap();
  await rest();
  await tap();
  await rest();
  expect(reader.stage.sees('60')).toBe(true);
  reader.engine.CoreMgrFun.rebackTitle();
  await reader.until(() => reader.line() === 'One.');
  await rest();
  expect([isShown(), reader.stage.sees('30'), reader.stage.sees('60')]).toEqual([true, true, false]);
});

it('comes back for a change while it goes', async () => {
  // Hiding and changing follow each other without a line between them, so the change meets a bar
  // that is just going. It has to come back with 20 + 10 = 30.
  await read(trust => ['One.', valueBar(true), 'Two.', valueBar(false), trust.add(10), 'Three.']);
  await reader.tap();
  await rest();
  await reader.tap();
  await rest();
  expect([reader.line(), isShown(), reader.stage.sees('30')]).toEqual(['Three.', true, true]);
});

it('goes for fast-forward, and has the right value afterwards', async () => {
  const story = (trust: NumberValue) => [
    trust.add(10),
    'Two.',
    trust.add(10),
    'Three.',
    choice({ Left: [], Right: [] }),
  ];
  // Three additions of 10 lead from 20 to 50. With this gauge the number is on the screen without
  // the bar, so 50 can be seen while the title is gone.
  await read(trust => [trust.add(10), 'One.', ...story(trust)], { settings: { gauge: 'number' } });
  expect(isShown()).toBe(true);
  const { NqCommon } = reader.engine;
  NqCommon.drawCircleEnd();
  await reader.until(() => reader.options().length > 0);
  // Ends fast-forward at the choice, before the rest in which the gauge comes to its final number.
  NqCommon.isQuickSkip = false;
  await rest();
  expect([isShown(), reader.stage.sees('50')]).toEqual([false, true]);
});

it('is measured by a number of the story, which a bookmark brings back', async () => {
  const work = new Work('Strength');
  const limit = work.number('Most');
  const strength = work.barNumber('Strength', {
    start: 20,
    left: TITLE,
    to: limit,
    sections: SECTIONS,
    hasBounds: true,
  });
  work.chapter('Start').tells('One.', limit.set(200), valueBar(true), 'Two.', strength.add(1), 'Three.');
  reader = await openWork(work, { drawsOnDemand: true });
  // Before the story sets the limit it reads 100, where the last section ends.
  expect(reader.value(limit)).toBe(100);
  await reader.tap();
  await rest();
  // The upper bound follows the number of the story, and the old 100 is gone from the screen.
  expect([reader.stage.sees('200'), reader.stage.sees('100')]).toEqual([true, false]);
  await reader.bookmark(1);
  reader.engine.CoreMgrFun.rebackTitle();
  await reader.until(() => reader.line() === 'One.');
  await rest();
  // The limit is back at 100 after the new start, so the 200 below can come only from the
  // bookmark.
  expect(reader.value(limit)).toBe(100);
  await reader.openBookmark(1);
  expect([reader.value(limit), reader.stage.sees('200')]).toEqual([200, true]);
});

it('leaves the taps to a scene over the story, and goes by itself there', async () => {
  // One tap on the label changes both numbers, so a tap that the bar kept for itself would leave
  // the apples uncounted.
  await read((trust, work) => {
    const count = work.number('count');
    const scene = work.scene('Stall');
    const tapped = [count.add(1), trust.add(10)];
    scene.shows(label(`${count} apples`, { x: 100, y: 300, tapped }));
    return [trust.add(15), openScene(scene)];
  });
  for (const apples of [1, 2]) {
    // Before the first tap there is no bar, although the value has already gone up by 15. Before
    // the second, the bar of the first tap still stands and must not hold the tap back.
    expect(isShown()).toBe(apples > 1);
    await reader.stage.tapText('apples');
    // Much shorter than REST, so that the second tap comes while the bar is there.
    await reader.stage.wait(700);
    expect([isShown(), reader.stage.sees(`${apples} apples`)]).toEqual([true, true]);
  }
  // Long enough for the bar to go without a tap.
  await reader.stage.wait(3 * REST);
  expect(isShown()).toBe(false);
});

it('is shown by a tap on the ring, which has the share of the value', async () => {
  await read(trust => ['One.', trust.add(30), 'Two.'], { settings: { gauge: 'number' } });
  // The ring shows the value as a number, by which it is found. The tap brings the bar and leaves
  // the story on "One.".
  await reader.stage.tapText('20');
  await rest();
  expect([isShown(), reader.line()]).toEqual([true, 'One.']);
});

it('takes over what the story writes into its texts', async () => {
  const work = new Work('Names');
  const name = work.text();
  const nights = work.number('Nights');
  // A single section up to 100, so its name is a text of the story as well.
  const sections = [{ ...SECTIONS[0], name: `${name}`, to: 100 }];
  work.barNumber('Trust', { left: `For ${name}`, right: `Night ${nights}`, sections });
  // The name and the nights are set after the bar was put on show, so the standing bar has to take
  // them over.
  work.chapter('Start').tells('One.', valueBar(true), name.set('Fox'), nights.set(3), 'Two.');
  reader = await openWork(work, { drawsOnDemand: true });
  await reader.tap();
  await rest();
  // Other texts and their order don't matter here. The lone "Fox" is the name of the section,
  // apart from the "For Fox" on the left.
  expect(reader.stage.texts()).toEqual(expect.arrayContaining(['For Fox', 'Night 3', 'Fox']));
});

import { createHash } from 'node:crypto';
import { afterEach, describe, expect, it } from 'vitest';
import type { Mode } from '../../works/writer/Chapter';
import { choice, goTo, pause, repeat } from '../../works/writer/flow';
import { call, chat, pictureBook } from '../../works/writer/looks';
import { closeScene, type Scene } from '../../works/writer/Scene';
import { illustration, openScene, perform, sceneButton } from '../../works/writer/scenery';
import type { Part } from '../../works/writer/script';
import { Work } from '../../works/writer/Work';
import { group, label, list, picture, place } from '../../works/writer/widgets';
import { openWork, type WorkReader } from '../kit/WorkReader';

const material = new URL('../../works/lastFerry/', import.meta.url);
/** Canvas pixels: the menu's button, the work's own, and a place without anything. */
const MENU = { x: 997, y: 1847 };
const OWN = { x: 819, y: 1824 };
const BESIDE = { x: 540, y: 960 };
/** Until a chapter has changed, or a page stands still. */
const REST = 2500;
/** What the ring among the buttons says, and what stands beside auto-play. */
const [GAUGE, AUTO_PLAY] = ['Hi', '自动中'];
/** Long enough for auto-play to stay on the line. */
const long = (text: string) => `${text} ${'And so on. '.repeat(9)}`;

let reader: WorkReader;
afterEach(() => reader.close());

const tap = async ({ x, y }: { x: number; y: number }) => {
  await reader.stage.tap(x, y);
  await reader.stage.wait(500);
};
const tapText = async (text: string) => {
  await reader.stage.tapText(text);
  await reader.stage.wait(500);
};
const sees = (text: string) => reader.stage.sees(text);
/** Until the page has come to rest, unless told otherwise. */
async function scroll(end = 500, rest = REST): Promise<void> {
  await reader.stage.press(BESIDE.x, 1300);
  for (const y of [1100, 900, 700, end]) await reader.stage.move(BESIDE.x, y);
  await reader.stage.release(BESIDE.x, end);
  await reader.stage.wait(rest);
}

function inPlace(scene: Scene): Part {
  const opening = openScene(scene);
  Object.assign(opening.cmd_event.argv, { jumpScene: 1 });
  return opening;
}

/** A story with a pocket, which the reader opens with the work's own button, and the story by itself. */
function pocketWork(isShop: boolean): Work {
  const work = new Work('Pocket', { material });
  work.barNumber('Trust', { sections: [{ name: GAUGE, to: 9, colour: '#d98f3b' }], gauge: 'name' });
  const coins = work.number('coins');
  const [street, river] = ['Street', 'River'].map(name => work.chapter(name));
  const [pocket, purse] = ['Pocket', 'Purse'].map(name => work.scene(name, { isModal: true }));
  const doors: Record<string, Part[]> = {
    Leave: [closeScene()],
    Above: [openScene(purse)],
    Instead: [inPlace(purse)],
    Spend: [coins.add(1)],
    Away: [goTo(river)],
  };
  const rows = Object.entries(doors);
  pocket.shows(...rows.map(([title, tapped], y) => label(title, { x: 100, y: 300 + 150 * y, tapped })));
  purse.shows(label('Shut', { x: 100, y: 1300, tapped: [closeScene()] }));
  work.button(work.illustration('badge.svg'), pocket);
  const opening = openScene(pocket);
  if (isShop) {
    const { scene_lib, ...rest } = work.systemPackage;
    const systemPackage = { ...rest, scene_lib, sys_scene_lib: scene_lib };
    Object.defineProperty(work, 'systemPackage', { value: systemPackage });
    work.ownButton!.isSys = 1;
    Object.assign(opening.cmd_event.argv, { isSys: 1 });
  }
  street.tells(sceneButton(true), long('One.'), 'Two.', opening, long('Three.'), 'Four.');
  river.tells(long('River.'), 'Foam.');
  work.ending('Feast', { comesWhen: coins.above(0) }).tells(long('Feast.'), 'Bread.');
  return work;
}

/** Ways out of the pocket, and the line that the reader meets then if it's another one than where he was. */
const ENDS: [way: string, leave: (isAboveAll: boolean) => Promise<unknown>, line?: string][] = [
  ['its own way out', () => tapText('Leave')],
  [
    'a scene above it',
    async isAboveAll => {
      await tapText('Above');
      await tapText('Shut');
      expect([sees('Leave'), sees(GAUGE)]).toEqual([true, !isAboveAll]);
      await tapText('Leave');
    },
  ],
  [
    'a scene in its place',
    async isAboveAll => {
      await tapText('Instead');
      expect([sees('Leave'), sees(GAUGE)]).toEqual([false, !isAboveAll]);
      await tapText('Shut');
    },
  ],
  ['another chapter', () => tapText('Away'), 'River.'],
  ['an ending that comes by itself', () => tapText('Spend'), 'Feast.'],
  ['a bookmark', async () => void reader.engine.SaveLoad.instance.restore(0), 'One.'],
  ['a new start', async () => reader.engine.CoreMgrFun.rebackTitle(), 'One.'],
  ['a new start that the host wants', async () => reader.engine.CoreMgr.instance.rebackTitle(), 'One.'],
];

describe.each([
  ['the pocket', false],
  ['a shop', true],
])('whatever %s has set aside comes back', (_what, isShop) => {
  const open = async () => {
    // Shops are there on the platform for games.
    reader = await openWork(pocketWork(isShop), {
      drawsOnDemand: true,
      windowInfo: { projectPlat: 'pel' },
    });
    await reader.bookmark(0);
  };

  /** The reader has all his buttons, and can hurry on. */
  async function expectAllBack(): Promise<void> {
    expect(sees(GAUGE)).toBe(true);
    await tap(MENU);
    expect(sees('存档')).toBe(true);
    reader.engine.CustomFunc.instance.openType('close_all');
    await tap(OWN);
    expect(sees('Leave')).toBe(true);
    await tapText('Leave');
    await reader.stage.press(BESIDE.x, BESIDE.y);
    await reader.stage.wait(REST);
    expect(reader.hasEnded || sees('Leave')).toBe(true);
    await reader.stage.release(BESIDE.x, BESIDE.y);
  }

  it.each(ENDS)('after %s, when the reader has opened it', async (_way, leave, line = 'One.') => {
    await open();
    reader.engine.NqCommon.setAutoPlayStory(true);
    await tap(OWN);
    expect([sees('Leave'), sees(AUTO_PLAY), sees(GAUGE)]).toEqual([true, false, false]);
    await leave(true);
    await reader.stage.wait(REST);
    expect([sees(line), sees(AUTO_PLAY)]).toEqual([true, true]);
    reader.engine.NqCommon.setAutoPlayStory(false);
    await expectAllBack();
  });

  it.each(ENDS)('after %s, when the story has opened it', async (_way, leave, line = 'Three.') => {
    await open();
    await reader.tap();
    await reader.tap();
    expect([sees('Leave'), sees(GAUGE)]).toEqual([true, !isShop]);
    await leave(isShop);
    await reader.stage.wait(REST);
    expect(sees(line)).toBe(true);
    await expectAllBack();
  });
});

it.each(['scene', 'chat', 'bust', 'pictureBook', 'phone'] satisfies Mode[])(
  'the story stands still behind the pocket, and takes no taps: %s',
  async mode => {
    const work = new Work('Pocket', { material });
    const fox = work.role('Fox', { picture: work.figure('qiu.svg') });
    const pocket = work.scene('Pocket').shows(label('Leave', { x: 100, y: 700, tapped: [closeScene()] }));
    work.button(work.illustration('badge.svg'), pocket);
    const looks = { chat: chat('Fox'), pictureBook, phone: call(fox, 'North') };
    work
      .chapter('Street', { mode, look: looks[mode as keyof typeof looks] })
      .tells(
        sceneButton(true),
        fox.says('One.'),
        'Two.',
        illustration(work.illustration('lamp.svg'), 'A lamp.'),
        choice({ Left: [fox.says('Three.')], Right: [] }),
        'Four.',
      );
    reader = await openWork(work, { drawsOnDemand: true });
    const moment = async () => {
      await reader.stage.wait(REST);
      const picture = createHash('sha1').update(reader.stage.pixels()).digest('hex');
      return [reader.line(), reader.options(), picture];
    };
    while (!reader.hasEnded) {
      const before = await moment();
      await tap(OWN);
      for (const y of [300, 960, 1400, 1700]) await tap({ x: 540, y });
      await tap(MENU);
      await tapText('Leave');
      expect(await moment()).toEqual(before);
      await reader.next(reader.options().at(0));
    }
  },
);

it('two taps on the button open one scene; where nothing leads on, a tap closes it, and the story hears none', async () => {
  const work = new Work('Pocket', { material });
  work.button(
    work.illustration('badge.svg'),
    work.scene('Lamp').shows(picture(work.illustration('lamp.svg'))),
  );
  work.chapter('Street').tells(sceneButton(true), 'One.', 'Two.');
  reader = await openWork(work, { drawsOnDemand: true });
  const isOpen = () => reader.engine.SysMainManager.instance.isActive;
  for (let taps = 0; taps < 2; taps++) {
    await reader.stage.tap(OWN.x, OWN.y);
    await reader.stage.wait(100);
  }
  await reader.stage.wait(500);
  expect(isOpen()).toBe(true);
  await tap(BESIDE);
  expect([isOpen(), reader.line()]).toEqual([false, 'One.']);
});

it('a screen that goes by itself stays for those who tap while its picture is on its way', async () => {
  const work = new Work('Lamp', { material });
  const lamp = work.scene('Lamp').shows(picture(work.illustration('lamp.svg')), label('A lamp'));
  lamp.begins(pause(1), closeScene());
  work.chapter('Street').tells('One.', openScene(lamp), 'Two.');
  const answerDelay = (url: string) => (url.includes('lamp') ? REST : 0);
  reader = await openWork(work, { drawsOnDemand: true, answerDelay });
  await tap(BESIDE);
  await tap(BESIDE);
  await reader.until(() => sees('A lamp'));
  await reader.until(() => reader.line() === 'Two.');
});

async function openDiary(): Promise<void> {
  const work = new Work('Diary');
  const day = work.number('day');
  const page = work.showcase('Page', { w: 800, h: 200 }).shows(label('A day'));
  const diary = work.scene('Diary');
  const days = diary.list();
  diary.prepares(repeat(20, [days.push(day)])).shows(list(days, page, { w: 800, h: 1800 }));
  work.chapter('Street').tells('One.', openScene(diary), 'Two.');
  reader = await openWork(work, { drawsOnDemand: true });
  await tap(BESIDE);
}

it.each([
  ['scrolled', () => scroll()],
  ['scrolled back before the finger lifts', () => scroll(1300)],
  ['stopped by a tap', () => scroll(500, 100).then(() => tap(BESIDE))],
])('a diary stays open while it is %s, and goes with a tap', async (_how, move) => {
  await openDiary();
  await move();
  expect(sees('A day')).toBe(true);
  await tap(BESIDE);
  expect(reader.line()).toBe('Two.');
});

it('a diary that still glides goes with a tap below it', async () => {
  await openDiary();
  await scroll(500, 100);
  await tap({ x: 540, y: 1750 });
  expect(reader.line()).toBe('Two.');
});

it.each([
  ['gifts', false],
  ['gifts, and a purse over them,', true],
])('%s stay open for whoever picks one, though their button comes only then', async (_what, hasPurse) => {
  const work = new Work('Gifts');
  const gift = work.number('gift');
  const row = work.showcase('Row', { w: 800, h: 200 }).shows(label('A gift'));
  const gifts = work.scene('Gifts');
  const [all, picked] = [gifts.list(), gifts.number()];
  const take = label('Take it', { y: 1700, isHidden: true, tapped: [gift.set(picked), closeScene()] });
  gifts.prepares(repeat(3, [all.push(gift)])).begins(take.change('visible', `${picked}`));
  if (hasPurse) gifts.begins(openScene(work.scene('Purse').shows(label('Coins', { x: 900 }))));
  gifts.shows(list(all, row, { w: 800, h: 1000, picked }), take);
  work.chapter('Street').tells('One.', openScene(gifts), 'Two.');
  reader = await openWork(work, { drawsOnDemand: true });
  await tap(BESIDE);
  await tap(BESIDE);
  await tapText('A gift');
  expect(sees('Coins')).toBe(hasPurse);
  await tapText('Take it');
  expect([reader.value(gift), reader.line()]).toEqual([1, 'Two.']);
});

interface Display {
  isModal?: boolean;
  /** Of what lies over buttons of the map. */
  height?: number;
  /** They are seen through it. */
  isClear?: boolean;
  /** The map is seen larger than it was drawn. */
  isZoomed?: boolean;
  /** The map has more to do once it has closed. */
  isAwaited?: boolean;
  /** The reader has to open it: in the map, or with the work's own button. */
  isTapped?: boolean;
  isOwn?: boolean;
}

it.each<[string, Display, number]>([
  ['stays while the scene takes taps that has opened it', {}, 2],
  ['goes when it covers a button there', { height: 900 }, 1],
  ['stays when a button is seen between its texts', { height: 900, isClear: true }, 2],
  ['stays when he taps another one than that which it covers', { height: 400 }, 2],
  ['stays when it would cover one that is seen elsewhere', { height: 900, isZoomed: true }, 2],
  ['goes when that scene stands still for it', { isModal: true }, 1],
  ['goes when that scene has more to do', { isAwaited: true }, 1],
  ['goes when a tap there waits for it', { isTapped: true }, 1],
  ['goes when the reader has opened it', { isOwn: true }, 1],
])('a purse that only shows its coins %s', async (_case, display, left) => {
  const { isModal, height, isClear, isZoomed, isAwaited, isTapped, isOwn } = display;
  const work = new Work('Purse', { material });
  const coins = work.number('coins');
  const purse = work.scene('Purse', { isModal });
  const color = isClear ? undefined : '#203040';
  purse.shows(group(height ? { w: 600, h: height, color } : {}), label(`Purse ${coins}`, { x: 600, y: 20 }));
  work.button(work.illustration('badge.svg'), purse);
  const map = work.scene('Map');
  if (!isTapped && !isOwn) map.begins(openScene(purse), ...(isAwaited ? [coins.add(0)] : []));
  const buttons = [
    label('Look', { x: 100, y: 300, tapped: [openScene(purse)] }),
    label('Take', { x: 100, y: 500, tapped: [coins.add(1)] }),
  ];
  map.shows(group({ zoom: isZoomed ? 4 : 1 }, ...buttons));
  work.chapter('Street').tells(sceneButton(true), 'One.', openScene(map), 'Two.');
  reader = await openWork(work, { drawsOnDemand: true });
  await tap(BESIDE);
  if (isTapped) await tapText('Look');
  if (isOwn) await tap(OWN);
  expect(sees('Purse 0')).toBe(true);
  // What a load brings back is the same.
  if (!isOwn) {
    await reader.bookmark(0);
    await reader.openBookmark(0);
    await reader.until(() => sees('Purse 0'));
  }
  await tapText('Take');
  await tapText('Take');
  expect(reader.engine.SysMainManager.instance.updateModel).toHaveLength(left);
  expect(sees('Purse 2')).toBe(left === 2);
});

it('a purse over a map stays for whoever taps it, though it hides one of the places', async () => {
  const work = new Work('Map');
  const purse = work.scene('Purse').shows(group({ w: 1100, h: 400, color: '#203040' }), label('Coins'));
  const places = ['Mill', 'Inn'].map((name, at) =>
    label(name, { y: 300 + 600 * at, tapped: [closeScene()] }),
  );
  const map = work.scene('Map').shows(...places);
  map.begins(openScene(purse));
  work.chapter('Street').tells('One.', openScene(map), 'Two.');
  reader = await openWork(work, { drawsOnDemand: true });
  await tap(BESIDE);
  await tapText('Coins');
  expect(sees('Coins')).toBe(true);
});

it('a purse stays for hasty readers while a tap has taken all buttons below it away', async () => {
  const work = new Work('Walk');
  const inn = label('Inn', { y: 900 });
  const map = work.scene('Map').shows(inn.whenTapped(inn.hide(), pause(2), inn.show()));
  map.begins(openScene(work.scene('Purse').shows(label('Coins'))));
  work.chapter('Street').tells('One.', openScene(map), 'Two.');
  reader = await openWork(work, { drawsOnDemand: true });
  await tap(BESIDE);
  await tapText('Inn');
  await tap(BESIDE);
  expect([sees('Inn'), sees('Coins')]).toEqual([false, true]);
});

it('a purse over a pond stays while a fish swims below it', async () => {
  const work = new Work('Pond');
  const coins = work.number('coins');
  const purse = work
    .scene('Purse')
    .shows(group({ w: 1100, h: 300, color: '#203040' }), label(`Purse ${coins}`));
  const [fish, worm] = ['Fish', 'Worm'].map((name, at) =>
    label(name, { x: 100, y: 100 + 400 * at, tapped: [coins.add(1)] }),
  );
  const pond = work.scene('Pond').shows(fish, worm);
  pond.begins(fish.moveTo({ x: 900 }, 60_000), openScene(purse));
  work.chapter('Street').tells('One.', openScene(pond), 'Two.');
  reader = await openWork(work, { drawsOnDemand: true });
  await tap(BESIDE);
  await tapText('Worm');
  expect(sees('Purse 1')).toBe(true);
});

it.each([
  ['all fish swim', ['Welcome']],
  ['a purse has opened it', ['Purse', 'Welcome']],
  ['it has opened a purse', ['Welcome', 'Purse']],
])('a welcome over a whole pond goes with a tap or two, also when %s', async (_case, names) => {
  const work = new Work('Pond');
  const coins = work.number('coins');
  const fish = label('Fish', { x: 100, y: 500, tapped: [coins.add(1)] });
  const beyond = label('Far shore', { x: 1500, y: 500, tapped: [coins.add(1)] });
  const pond = work.scene('Pond').shows(fish, beyond);
  pond.begins(fish.moveTo({ x: 900 }, 60_000));
  let last = pond;
  for (const name of names) {
    const scene = work.scene(name).shows(label(name, { x: 600 }));
    if (name === 'Welcome') scene.shows(group({ w: 1100, h: 2450, color: '#203040' }));
    last.begins(openScene(scene));
    last = scene;
  }
  work.chapter('Street').tells('One.', openScene(pond), 'Two.');
  reader = await openWork(work, { drawsOnDemand: true });
  await tap(BESIDE);
  expect(sees('Welcome')).toBe(true);
  await tap(BESIDE);
  await tap(BESIDE);
  expect(sees('Welcome')).toBe(false);
});

it('a purse that a piece of the map has opened stays while a list is scrolled below it', async () => {
  const work = new Work('Purse', { material });
  const coins = work.number('coins');
  const [head, row] = ['Head', 'Row'].map(name => work.showcase(name, { w: 800, h: 200 }));
  const purse = work
    .scene('Purse')
    .shows(group({ w: 1100, h: 400, color: '#203040' }), label(`Purse ${coins}`));
  head.shows(label('The map', { y: 200 })).begins(openScene(purse));
  row.shows(group({ w: 800, h: 200 }), label('A town'));
  const map = work.scene('Map');
  const towns = map.list();
  map.prepares(repeat(20, [towns.push(coins)]));
  const settings = { y: 500, w: 800, h: 1200, tapped: [coins.add(1)] };
  map.shows(place(head, []), list(towns, row, settings));
  work.chapter('Street').tells('One.', openScene(map), 'Two.');
  reader = await openWork(work, { drawsOnDemand: true });
  await tap(BESIDE);
  await scroll();
  await tap(BESIDE);
  expect(sees('Purse 1')).toBe(true);
});

it.each([
  ['with a way out', true],
  ['without one', false],
])('a card of the story waits below a scene that the reader has opened, %s', async (_what, leadsOn) => {
  const work = new Work('Card', { material });
  const card = work.scene('Card').shows(label('A card', { x: 300, y: 900 }));
  const map = work.scene('Map');
  map.shows(label('Leave', { x: 100, y: 700, tapped: leadsOn ? [closeScene()] : [] }));
  work.button(work.illustration('badge.svg'), map);
  work.chapter('Street').tells(sceneButton(true), 'One.', openScene(card), 'Two.');
  reader = await openWork(work, { drawsOnDemand: true });
  await tap(BESIDE);
  await tap(OWN);
  if (leadsOn) await tap(BESIDE);
  await tapText('Leave');
  expect([sees('Leave'), sees('A card')]).toEqual([false, true]);
  await tap(BESIDE);
  expect(reader.line()).toBe('Two.');
});

it("a display that the reader's scene has left behind goes with the next tap, and his button is back", async () => {
  const work = new Work('Purse', { material });
  const purse = work.scene('Purse').shows(label('Coins', { x: 600, y: 20 }));
  const map = work.scene('Map').begins(openScene(purse));
  map.shows(label('Leave', { x: 100, y: 700, tapped: [closeScene()] }));
  work.button(work.illustration('badge.svg'), map);
  work.chapter('Street').tells(sceneButton(true), 'One.', 'Two.');
  reader = await openWork(work, { drawsOnDemand: true });
  await tap(OWN);
  await tapText('Leave');
  expect(sees('Coins')).toBe(true);
  await tap(BESIDE);
  expect([sees('Coins'), reader.line()]).toEqual([false, 'One.']);
  await tap(OWN);
  expect(sees('Leave')).toBe(true);
});

it('who comes back to an open scene has once what it gives, also while something before it was still on its way', async () => {
  const work = new Work('Shop');
  const coins = work.number('coins');
  const shop = work.scene('Shop').shows(label('Leave', { x: 100, y: 700, tapped: [closeScene()] }));
  shop.prepares(coins.add(1));
  work.chapter('Street').tells(perform('role_fade_out()'), openScene(shop), 'One.');
  reader = await openWork(work, { drawsOnDemand: true });
  await reader.stage.wait(REST);
  reader = await reader.reopen();
  await reader.until(() => sees('Leave'));
  expect(reader.value(coins)).toBe(1);
});

it("a role's side story leads back into the scene that was open, and out of those that it has been through", async () => {
  const work = new Work('Apples');
  const fox = work.role('Fox');
  const [street, side, hill] = ['Street', 'Side', 'Hill'].map(name => work.chapter(name));
  const stall = work.scene('Stall');
  const apples = stall.number();
  stall.shows(
    label(`${apples} apples`, { x: 100, y: 300, tapped: [apples.add(1)] }),
    label('Leave', { x: 100, y: 500, tapped: [closeScene()] }),
  );
  const gate = work.scene('Gate').shows(label('To the hill', { x: 100, y: 300, tapped: [goTo(hill)] }));
  street.tells('One.', openScene(stall), 'Two.');
  side.tells('A fox.', openScene(gate), 'Home again.');
  hill.tells('The hill.');
  fox.hasStory('Fox', 'He comes from far away.', { chapter: side });
  reader = await openWork(work, { drawsOnDemand: true });
  await reader.tap();
  for (let taps = 0; taps < 3; taps++) await tapText('apples');
  await tap(MENU);
  await tapText('角色故事');
  await tapText('Fox');
  await tapText('Side');
  await reader.until(() => reader.line() === 'A fox.');
  expect(sees('3 apples')).toBe(false);
  await reader.tap();
  await tapText('To the hill');
  await reader.until(() => reader.line() === 'The hill.');
  await reader.tap();
  await reader.until(() => reader.line() === 'Home again.');
  expect(sees('To the hill')).toBe(false);
  await reader.tap();
  await reader.stage.wait(REST);
  reader.engine.CustomFunc.instance.openType('close_all');
  await reader.until(() => sees('3 apples'));
  await tapText('Leave');
  expect(reader.line()).toBe('Two.');
});

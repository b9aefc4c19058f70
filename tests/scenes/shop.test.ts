import { afterEach, expect, it } from 'vitest';
import { pause, when } from '../../works/writer/flow';
import { ownedGoods } from '../../works/writer/goods';
import { closeScene } from '../../works/writer/Scene';
import { openScene, sceneButton } from '../../works/writer/scenery';
import { Work } from '../../works/writer/Work';
import { label } from '../../works/writer/widgets';
import { openWork, type WorkOptions, type WorkReader } from '../kit/WorkReader';

const ORDER = 'createBuyOrder';
const OWNED = 'getUserHavePropNum';
/** Milliseconds that the platform takes to answer an order. */
const SLOW = 500;
const slowly = { answerDelay: (url: string) => (url.includes(ORDER) ? SLOW : 0) };

let reader: WorkReader;
let orders: string[];

afterEach(() => reader.close());

const sees = (text: string) => reader.sees(text);

/** A counter that sells cards and stamps, alone and in bags of two stamps, and where coins can be spent. */
function counterOf(work: Work) {
  const stamps = work.number('stamps');
  const coins = work.number('coins');
  const everBought = work.keptNumber('ever bought');
  const card = work.sells('card', {
    price: 5,
    adds: [
      [stamps, 1],
      [everBought, 1],
    ],
  });
  const stamp = work.sells('stamp', { price: 30, adds: [[stamps, 1]] });
  const bag = work.sells('bag', { price: 900, brings: [stamp, stamp] });
  const counter = work.scene('Counter');
  const result = counter.number();
  const owned = counter.list();
  const thanks = label('', { x: 100, y: 900 });
  const told = [when(result.is(1), [thanks.write('Thank you.')], [thanks.write(`Result ${result}`)])];
  counter.shows(
    label(`${stamps} stamps, ${coins} coins`, { x: 100, y: 100 }),
    label('A card', { x: 100, y: 400, tapped: [card.buy(result), ...told] }),
    label('A stamp', { x: 100, y: 500, tapped: [stamp.buy(result), ...told] }),
    label('A bag', { x: 100, y: 600, tapped: [bag.buy(result), ...told] }),
    label('Count', { x: 100, y: 700, tapped: [ownedGoods(owned), thanks.write(`${owned}`)] }),
    label('Play', { x: 500, y: 700, tapped: [coins.take(1)] }),
    label('Goodbye', { x: 100, y: 800, tapped: [closeScene()] }),
    thanks,
  );
  return { stamps, coins, everBought, counter };
}

async function open(work: Work, options?: WorkOptions): Promise<void> {
  orders = [];
  const answerDelay = (url: string) => {
    if (url.includes(ORDER)) orders.push(url);
    return options?.answerDelay?.(url) ?? 0;
  };
  reader = await openWork(work, { isOnWorkPage: true, ...options, answerDelay });
}

async function openCounter(options?: WorkOptions): Promise<ReturnType<typeof counterOf>> {
  const work = new Work('The counter');
  const parts = counterOf(work);
  const { stamps, coins, counter } = parts;
  const street = work.chapter('Street');
  street.tells(stamps.set(0), coins.set(9), 'Post.', openScene(counter), `${stamps} stamps.`, 'Later.');
  await open(work, options);
  await reader.tap();
  await reader.until(() => sees('Goodbye'));
  return parts;
}

async function tap(text: string, ...expected: string[]): Promise<void> {
  await reader.stage.tapText(text);
  await reader.stage.until(() => expected.every(sees));
}

it('sells goods: first for what is set apart for the work, then for the reader’s other flowers', async () => {
  await openCounter();
  await tap('A stamp', '1000朵', '100000朵');
  await tap('取消', 'Result -1', '0 stamps');
  await tap('A stamp', '确认购买');
  await tap('确认购买', '购买成功', '1 stamps');
  await tap('确定', 'Thank you.');
  await tap('A bag', '90000朵', '99000朵');
  await tap('确认购买', '购买成功', '3 stamps');
  await tap('确定', 'Thank you.');
  await tap('A bag', '鲜花充值', '9000朵');
  await tap('取消', 'Result -1');
  await tap('Count', '[{"id":"stamp","int1":3},{"id":"bag","int1":1}]');
  await tap('Goodbye', '3 stamps.');
});

it('asks in dialogs of the same size whatever quality the reader has chosen for pictures', async () => {
  const places: unknown[] = [];
  for (const width of [1080, 540]) {
    await openCounter();
    reader.engine.NqCommon.setPix(width);
    await reader.stage.frames(3);
    await tap('A stamp', '取消');
    await reader.stage.frames(3);
    places.push(['取消', '确认购买', '1000朵'].map(text => reader.stage.find(text)));
    await tap('取消', 'Result -1');
    if (width === 1080) reader.close();
  }
  expect(places[1]).toEqual(places[0]);
});

it('a lost reply costs nobody anything', async () => {
  await openCounter({ losesReply: url => url.includes(ORDER) });
  await tap('A stamp', '确认购买');
  await tap('确认购买', '购买成功', '1 stamps');
  expect(orders).toHaveLength(1);
});

it('sells one for two taps, and for all that follow until the platform has answered', async () => {
  await openCounter({ answerDelay: url => (url.includes('PropShop') ? SLOW : 0) });
  while (!sees('购买成功')) {
    await reader.stage.tapText('A card');
    await reader.stage.frames(8);
    await reader.stage.tapText('Play');
  }
  await tap('确定', 'Thank you.');
  await reader.stage.wait(3 * SLOW);
  expect([orders.length, sees('1 stamps, 9 coins'), sees('购买成功')]).toEqual([1, true, false]);
  await tap('A card', '购买成功');
});

it('has no second tap on a button of the dialogs buy again what lies below', async () => {
  const work = new Work('Full of cards');
  const stamps = work.number('stamps');
  const card = work.sells('card', { price: 5, adds: [[stamps, 1]] });
  const wall = work.scene('Wall');
  const tapped = [card.buy(wall.number())];
  const rows = Array.from({ length: 18 }, (_, at) =>
    label('A card '.repeat(9), { x: 0, y: 100 * at, w: 1080, h: 100, tapped }),
  );
  wall.shows(...rows);
  work.chapter('Street').tells(stamps.set(0), 'Post.', openScene(wall));
  await open(work);
  await reader.tap();
  await reader.until(() => sees('A card'));
  await tap('A card', '确定');
  const { x, y } = reader.stage.find('确定')!;
  for (const pause of [100, 500, 0]) {
    await reader.stage.tap(x, y);
    await reader.stage.wait(pause);
  }
  await reader.until(() => sees('购买成功'));
  expect(orders).toHaveLength(2);
});

it('keeps what was paid for with the values of the scene’s opening', async () => {
  const { everBought } = await openCounter();
  await tap('Play', '8 coins');
  await tap('A card', '购买成功');
  for (let evening = 0; evening < 2; evening++) {
    reader = await reader.reopen();
    await reader.until(() => sees('1 stamps, 9 coins'));
  }
  await tap('×');
  await tap('A bag', '确认购买');
  await tap('确认购买', '购买成功');
  reader = await reader.reopen();
  await reader.until(() => sees('3 stamps, 9 coins'));
  await tap('Goodbye', '3 stamps.');
  reader = await reader.reopen();
  await reader.until(() => sees('3 stamps.'));
  expect(reader.value(everBought)).toBe(1);
});

it('keeps what is bought through the work’s own button before a line has been read', async () => {
  const work = new Work('Pocket', { material: new URL('../../works/lastFerry/', import.meta.url) });
  const { stamps, counter } = counterOf(work);
  work.button(work.illustration('badge.svg'), counter);
  work.chapter('Stairs').tells(stamps.set(0), sceneButton(true), 'One.', `${stamps} stamps.`);
  await open(work, { drawsOnDemand: true });
  await reader.stage.tap(819, 1824);
  await reader.until(() => sees('Goodbye'));
  await tap('A card', '购买成功');
  reader = await reader.reopen();
  await reader.tap();
  expect(reader.line()).toBe('1 stamps.');
});

it.each<[string, () => Promise<unknown>]>([
  ['leaves the page', async () => (reader = await reader.reopen())],
  ['starts over', async () => reader.engine.CoreMgrFun.rebackTitle()],
  ['loads a bookmark', () => reader.openBookmark(0)],
  [
    'bookmarks the place and comes back later',
    async () => {
      await reader.bookmark(1);
      await reader.until(() => sees('购买成功'));
      await tap('确定', 'Thank you.');
      await tap('Goodbye', '1 stamps.');
      await reader.tap();
      await reader.openBookmark(1);
    },
  ],
])('gives the reader what he has ordered when he %s before the answer is there', async (_what, leave) => {
  const { everBought } = await openCounter(slowly);
  await reader.bookmark(0);
  await tap('A card');
  await reader.until(() => orders.length > 0);
  await leave();
  if (!sees('Goodbye')) {
    await reader.until(() => reader.isWaiting);
    await reader.tap();
    await reader.until(() => sees('Goodbye'));
  }
  await reader.until(() => sees('购买成功'));
  // A bookmark has the scene that waits for it.
  if (sees('确定')) await tap('确定', 'Thank you.');
  await tap('Goodbye', '1 stamps.');
  reader = await reader.reopen();
  await reader.until(() => sees('1 stamps.'));
  expect([orders.length, reader.value(everBought)]).toEqual([1, 1]);
});

it('goes on with a purchase in which a bookmark was made', async () => {
  await openCounter();
  await tap('A stamp', '确认购买');
  await reader.bookmark(0);
  await reader.openBookmark(0);
  await reader.until(() => sees('确认购买'));
  await tap('确认购买', '购买成功');
  await reader.bookmark(0);
  await reader.openBookmark(0);
  await reader.until(() => sees('Thank you.'));
  expect([orders.length, sees('1 stamps, 9 coins')]).toEqual([1, true]);
});

it('gives the story what comes after its scene has closed', async () => {
  const work = new Work('Closing time');
  const { stamps, counter } = counterOf(work);
  counter.begins(pause(1), closeScene());
  work.chapter('Street').tells('Post.', openScene(counter), `${stamps} stamps.`, `${stamps} stamps now.`);
  await open(work, slowly);
  // Not by the reader's own tap, which waits until the scene stands still.
  await reader.stage.tap(9, 900);
  await reader.until(() => sees('Goodbye'));
  await reader.stage.wait(800);
  await tap('A card', '0 stamps.');
  await reader.until(() => sees('购买成功'));
  await reader.tap();
  expect([reader.line(), orders.length]).toEqual(['1 stamps now.', 1]);
});

it('has nobody pay again for an order of which nothing can be heard', async () => {
  let isDown = false;
  await openCounter({
    losesReply: url => {
      isDown ||= url.includes(ORDER);
      return url.includes(ORDER);
    },
    trouble: url => (isDown && url.includes(OWNED) ? 0 : undefined),
  });
  await tap('A card', '购买失败');
  await tap('确定', 'Result 0');
  await tap('A card', '购买失败');
  await tap('确定');
  reader = await reader.reopen();
  await reader.until(() => sees('0 stamps'));
  isDown = false;
  await reader.until(() => sees('购买成功'));
  await tap('Goodbye', '1 stamps.');
  expect(orders).toHaveLength(1);
});

it('sells at the price that the reader knows, or not at all', async () => {
  const work = new Work('Twice');
  const stamps = work.number('stamps');
  work.sells('stamp', { price: 900 });
  const free = work.sells('stamp', { price: 0, adds: [[stamps, 1]] });
  const counter = work.scene('Counter');
  counter.shows(label('Free', { x: 100, y: 400, tapped: [free.buy(counter.number())] }));
  work.chapter('Street').tells('Post.', openScene(counter));
  await open(work);
  await reader.tap();
  await reader.until(() => sees('Free'));
  await tap('Free', '购买失败');
  expect(reader.value(stamps)).toBe(0);
});

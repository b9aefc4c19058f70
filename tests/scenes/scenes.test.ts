import { afterEach, describe, expect, it } from 'vitest';
import { goTo, pause, repeat, when } from '../../works/writer/flow';
import { closeScene } from '../../works/writer/Scene';
import { openScene } from '../../works/writer/scenery';
import { Work } from '../../works/writer/Work';
import { group, label, list, picture, Widget } from '../../works/writer/widgets';
import { coloredPicture } from '../kit/coloredPicture';
import { openWork, type WorkReader } from '../kit/WorkReader';

let reader: WorkReader;

afterEach(() => reader.close());

/** A shop in a story: bread for coins, as long as there are any. */
function bakery() {
  const work = new Work('Bakery');
  const coins = work.number('coins');
  const loaves = work.number('loaves');
  const street = work.chapter('Street');
  const river = work.chapter('River');
  const shop = work.scene('Shop', { color: '#402010' });
  const price = shop.takes(shop.number());
  const thanks = label('', { x: 100, y: 900 });
  shop
    .shows(
      label(`${coins} coins, ${loaves} loaves`, { x: 100, y: 100 }),
      label('A loaf, please', {
        x: 100,
        y: 400,
        tapped: [
          when(
            coins.atLeast(price),
            [coins.take(price), loaves.add(1), thanks.write('Fresh!')],
            [thanks.write('No coins, no bread.')],
          ),
        ],
      }),
      label('Goodbye', { x: 100, y: 600, tapped: [pause(0.1), closeScene()] }),
      label('To the river', { x: 100, y: 700, tapped: [goTo(river)] }),
      thanks,
    )
    .begins(repeat(3, [price.add(1)]));
  street.tells(coins.set(10), loaves.set(0), 'Hungry.', openScene(shop, [loaves]), `Full of ${loaves}.`);
  river.tells('Cold feet.');
  return { work, coins, loaves };
}

describe('a scene of the work', () => {
  it('sells, follows the story, and lets it go on when it closes', async () => {
    const { work, coins, loaves } = bakery();
    reader = await openWork(work);
    await reader.tap();
    expect(reader.stage.texts()).toContain('10 coins, 0 loaves');
    for (const [stock, thanks] of [
      ['7 coins, 1 loaves', 'Fresh!'],
      ['4 coins, 2 loaves', 'Fresh!'],
      ['1 coins, 3 loaves', 'Fresh!'],
      ['1 coins, 3 loaves', 'No coins, no bread.'],
    ]) {
      await reader.stage.tapText('A loaf, please');
      await reader.stage.frames(5);
      expect(reader.stage.texts()).toEqual(expect.arrayContaining([stock, thanks]));
    }
    await reader.stage.tapText('Goodbye');
    await reader.until(() => reader.line());
    expect(reader.line()).toBe('Full of 3.');
    expect([coins, loaves].map(value => reader.value(value))).toEqual([1, 3]);
  });

  it('takes the reader to another chapter', async () => {
    reader = await openWork(bakery().work);
    await reader.tap();
    await reader.stage.tapText('To the river');
    await reader.until(() => reader.line() === 'Cold feet.');
    expect(reader.stage.sees('Goodbye')).toBe(false);
  });

  it('leaves with its chapter when an ending comes by itself', async () => {
    const { work, loaves } = bakery();
    work.ending('Feast', { comesWhen: loaves.above(0) }).tells('All fed.');
    reader = await openWork(work);
    await reader.tap();
    await reader.stage.tapText('A loaf, please');
    await reader.until(() => reader.line() === 'All fed.');
    expect([reader.isInScene, reader.stage.sees('Goodbye')]).toEqual([false, false]);
  });

  it('comes back from a save as it was left', async () => {
    reader = await openWork(bakery().work);
    await reader.tap();
    await reader.stage.tapText('A loaf, please');
    await reader.stage.frames(5);
    await reader.bookmark(1);
    await reader.stage.tapText('A loaf, please');
    await reader.openBookmark(1);
    expect(reader.stage.texts()).toEqual(expect.arrayContaining(['7 coins, 1 loaves', 'Fresh!']));
    await reader.stage.tapText('Goodbye');
    await reader.until(() => reader.line());
    expect(reader.line()).toBe('Full of 1.');
  });
});

it('pictures that never come keep nobody waiting for long', async () => {
  const work = new Work('Gallery');
  const [red, green] = ['red.png', 'green.png'].map(file => work.background(file));
  const gallery = work.scene('Gallery');
  const shown = picture(red);
  gallery.shows(
    shown,
    label('Next', { y: 900, tapped: [shown.showPicture(green)] }),
    label('Leave', { y: 1500, tapped: [closeScene()] }),
  );
  work.chapter('Museum').tells('Come in.', openScene(gallery), 'Out again.');
  reader = await openWork(work, { drawsOnDemand: true });
  const { network } = reader.stage.machine;
  const send = network.send.bind(network);
  network.send = request => (/(red|green)_/.test(request.url) ? new Promise(() => {}) : send(request));
  const patience = 6000;
  await reader.tap();
  await reader.stage.tapText('Next');
  await reader.stage.tapText('Leave');
  await reader.stage.until(() => reader.line() === 'Out again.', patience);
});

it('what the reader has selected is selected after a load', async () => {
  const work = new Work('Form');
  const form = work.scene('Form');
  const red = work.background('red.png');
  const looks = { normal: red.key, focused: red.key };
  const items = (y: number, tag: string) => [0, 200, 400].map(x => new Widget(tag, { x, y }, looks));
  const one = new Widget('RadioGroup', {}, {}, items(0, 'RadioImgView'));
  const set = new Widget('CheckedImgView', {}, {}, items(200, 'RadioImgView'));
  const marks = [...items(400, 'ImgView'), ...items(600, 'CImgView')];
  const leave = label('Leave', { y: 1500, tapped: [closeScene()] });
  form.shows(one, new Widget('CheckedGroup', {}, {}, [set]), ...marks, leave);
  work.chapter('Office').tells('Next, please.', openScene(form));
  const files = { 'red.png': coloredPicture('#f00', 150, 150) };
  reader = await openWork(work, { drawsOnDemand: true, files });
  await reader.tap();
  const { height, width } = windowInfo;
  const scale = height / 2200;
  const touch = async (column: number, row: number) => {
    await reader.stage.tap(
      (width - 1100 * scale) / 2 + (column * 200 + 75) * scale,
      (row * 200 + 75) * scale,
    );
    await reader.stage.frames(2);
  };
  const selected = () =>
    [...one.children, ...set.children, ...marks].map(({ alias }) => {
      const widget = reader.engine.SysMainManager.instance.updateModel[0].view.getTargetByName(alias);
      return Number(widget!.getProperty('status'));
    });
  for (const [column, row] of [
    [0, 0],
    [2, 0],
    [0, 1],
    [2, 1],
    [1, 2],
    [1, 3],
  ])
    await touch(column, row);
  const choice = [0, 0, 1, 1, 0, 1, 0, 1, 0, 0, 1, 0];
  expect(selected()).toEqual(choice);
  for (let evenings = 0; evenings < 2; evenings++) {
    await reader.bookmark(1);
    for (const [column, row] of [
      [1, 0],
      [0, 1],
      [1, 2],
      [2, 3],
    ])
      await touch(column, row);
    expect(selected()).toEqual([0, 1, 0, 0, 0, 1, 0, 0, 0, 0, 1, 1]);
    await reader.openBookmark(1);
    expect(selected()).toEqual(choice);
  }
  // The one before leaves its place to the next.
  await touch(0, 0);
  expect(selected().slice(0, 3)).toEqual([1, 0, 0]);
});

it('a card is tapped as a whole, and starts its way fast', async () => {
  const work = new Work('Cards');
  const table = work.chapter('Table');
  const scene = work.scene('Game');
  const word = label('Queen', { w: 300, h: 100 });
  const card = group({ x: 100, y: 300, w: 300, h: 400 }, word);
  scene.shows(card.whenTapped(card.moveTo({ x: 700 }, 1000)));
  table.tells('Your turn.', openScene(scene));
  reader = await openWork(work);
  await reader.tap();
  const place = () => reader.stage.find('Queen')!.x;
  const start = place();
  await reader.stage.tapText('Queen');
  await reader.stage.wait(500);
  const halfTime = place() - start;
  await reader.stage.wait(600);
  const way = place() - start;
  expect(way).toBeGreaterThan(0);
  expect(halfTime / way).toBeGreaterThan(0.75);
});

it('a list shows what the story has, and knows what was tapped', async () => {
  const work = new Work('Letters');
  const letters = work.list();
  const first = work.text();
  const second = work.text();
  const hall = work.chapter('Hall');
  const row = work.showcase('Row', { w: 600, h: 120 });
  const title = row.takes(row.text());
  row.shows(label(`${title}`, { w: 600, h: 100 }));
  const desk = work.scene('Desk');
  const picked = desk.number();
  desk.shows(
    group({ x: 100, y: 200 }, list(letters, row, { w: 600, h: 900, picked, tapped: [letters.pop(0)] })),
    label(`Number ${picked}`, { x: 100, y: 1400, tapped: [closeScene()] }),
  );
  hall.tells(
    first.set('To Ada'),
    second.set('To Ben'),
    letters.fill(first, second),
    'Post.',
    openScene(desk),
    'Done.',
  );
  reader = await openWork(work);
  await reader.tap();
  await reader.until(() => reader.stage.sees('To Ben'));
  expect(reader.stage.find('To Ben')!.y - reader.stage.find('To Ada')!.y).toBeGreaterThan(80);
  await reader.stage.tapText('To Ben');
  await reader.until(() => !reader.stage.sees('To Ada'));
  expect(reader.stage.texts()).toEqual(expect.arrayContaining(['To Ben', 'Number 2']));
});

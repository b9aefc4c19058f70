import { createHash } from 'node:crypto';
import { afterEach, expect, it } from 'vitest';
import { pause } from '../../works/writer/flow';
import { closeScene } from '../../works/writer/Scene';
import { openScene } from '../../works/writer/scenery';
import { followed, sceneEvent } from '../../works/writer/sceneScript';
import type { Place } from '../../works/writer/values';
import { Work } from '../../works/writer/Work';
import { group, label, list, place, Widget } from '../../works/writer/widgets';
import { openWork, type WorkReader } from '../kit/WorkReader';

let reader: WorkReader;

afterEach(() => reader.close());

/** What stands on the screen, without what is tapped. */
const shown = () => reader.stage.texts().filter(text => /\d/.test(text));

async function tap(text: string): Promise<void> {
  await reader.stage.tapText(text);
  await reader.stage.frames(3);
}

it('whoever writes a value, all who show it follow', async () => {
  const work = new Work('Purse');
  const coins = work.number('coins');
  const met = work.sharedNumber('met');
  const letters = work.list();
  const letter = work.text();
  const hall = work.chapter('Hall');
  const purse = `${coins} coins, ${met} met, post {{${letters.path}}}`;

  const earn = work.routine('Earn');
  earn.does(coins.add(10), met.add(10), letters.push(letter));
  const card = work.showcase('Card', { w: 400, h: 100 });
  card.shows(label(purse)).begins(pause(0.3), coins.add(100), met.add(100), letters.push(letter));
  const row = work.showcase('Row', { w: 400, h: 100 });
  const title = row.takes(row.text());
  row.shows(label(`${title}: ${purse}`));
  const shop = work.scene('Shop');
  const leave = label('Leave', { y: 1600, tapped: [closeScene()] });
  const buy = label('Buy', { y: 1500, tapped: [coins.take(2), met.add(1), letters.pop()] });
  shop.shows(label(purse, { y: 1400 }), buy, leave);
  const room = work.scene('Room');
  room.shows(
    label(purse),
    place(card, [], { y: 100 }),
    group({ y: 200 }, list(letters, row, { w: 400, h: 600 })),
    label('Work', { y: 1000, tapped: [earn.call()] }),
    label('Shop', { y: 1100, tapped: [openScene(shop)] }),
  );
  hall.tells(coins.set(9), letter.set('a'), 'Once.', openScene(room));

  reader = await openWork(work, { drawsOnDemand: true });
  await reader.tap();
  const all = (text: string, rows: number, others = 2) => {
    const post = JSON.stringify(Array(rows).fill('a'));
    const now = `${text}, post ${post}`;
    expect(shown().sort()).toEqual([...Array(others).fill(now), ...Array(rows).fill(`a: ${now}`)]);
  };
  await reader.stage.frames(3);
  all('9 coins, 0 met', 0);
  await reader.stage.frames(20);
  all('109 coins, 100 met', 1);
  await tap('Work');
  all('119 coins, 110 met', 2);
  await tap('Shop');
  await tap('Buy');
  all('117 coins, 111 met', 1, 3);
  await tap('Leave');
  all('117 coins, 111 met', 1);
  const { DataStore } = reader.engine;
  DataStore.instance.setValue(DataStore.VAR, coins.index, 5);
  DataStore.instance.setVal(letters.path, ['a', 'a', 'a']);
  await reader.stage.frames(3);
  all('5 coins, 111 met', 3);
});

it('a text follows the values of the script that has written it, and those of the story for as long as it stands', async () => {
  const work = new Work('Notes');
  const coins = work.number('coins');
  const scene = work.scene('Desk');
  const own = scene.number();
  const routine = work.routine('Counts');
  const counted = routine.number();
  const [first, second, drawn] = [label('', { y: 100 }), label('', { y: 200 }), label('', { y: 300 })];
  const text = `routine {{${counted.path}}} of ${coins}`;
  routine.does(
    counted.set(5),
    first.write(text),
    sceneEvent(6002, 'draw_text', { x: 500, y: 300, text: `drawn ${followed(text)}`, size: 40 }),
    pause(1),
    counted.add(1),
    pause(0.5),
  );
  const write = label('Write', { y: 500, tapped: [second.write(`scene ${own}`)] });
  const earn = label('Earn', { y: 600, tapped: [own.add(1), coins.add(1)] });
  scene.shows(first, second, drawn, write, earn).begins(own.set(1), routine.call());
  work.chapter('Start').tells(coins.set(9), 'Once.', openScene(scene));
  reader = await openWork(work, { drawsOnDemand: true });
  // The scene isn't waited for: its script is in the routine.
  await reader.stage.tap(100, 100);
  await reader.until(() => reader.stage.sees('Write'));
  await tap('Write');
  expect(shown()).toEqual(['routine 5 of 9', 'scene 1', 'drawn routine 5 of 9']);
  await tap('Earn');
  expect(shown()).toEqual(['routine 5 of 10', 'scene 2', 'drawn routine 5 of 10']);
  await reader.stage.frames(60);
  expect(shown()).toEqual(['routine 6 of 10', 'scene 2', 'drawn routine 6 of 10']);
  await reader.stage.frames(60);
  await tap('Earn');
  expect(shown()).toEqual(['routine 6 of 11', 'scene 3', 'drawn routine 6 of 11']);
});

it('a showcase takes what it was given anew when it is redrawn, after a load, too', async () => {
  const work = new Work('Cards');
  const coins = work.number('coins');
  const card = work.showcase('Card', { w: 400, h: 100 });
  card.shows(label(`card ${card.takes(card.number())}`));
  const scene = work.scene('Table');
  scene.shows(
    place(card, [coins]),
    label('Earn', { y: 500, tapped: [coins.add(1)] }),
    label('Redraw', { y: 600, tapped: [sceneEvent(6008, 're_draw', { mode: 1 })] }),
  );
  work.chapter('Start').tells('Once.', openScene(scene));
  reader = await openWork(work, { drawsOnDemand: true });
  await reader.tap();
  await tap('Earn');
  await reader.bookmark(1);
  await reader.openBookmark(1);
  expect(shown()).toEqual(['card 0']);
  await tap('Redraw');
  expect(shown()).toEqual(['card 1']);
});

const GAME_PLATFORM = 1;

/** How attributes get values: written down, put in for good, read until the next redrawing, and followed. */
const WAYS = [() => '37', ({ path }: Place) => `#i{${path}}`, ({ path }: Place) => `#v{${path}}`, String];

/** What can be given a value. A price is counted in hundredths there. */
const GIVEN: [tag: string, attribute: string, others: Record<string, string | number>][] = [
  ['TextView', 'text', {}],
  ['TextView', 'x', { text: 'x' }],
  ['TextView', 'alpha', { text: 'a' }],
  ['TextView', 'zoom', { text: 'z' }],
  ['CMoneyText', 'text', {}],
  [
    'ProgressBar',
    'width',
    { height: 30, sourceType: 1, max: 9, current: 6, background: '#0000ff', progress: '#ff0000' },
  ],
];

it('a load of a load shows what was saved, and goes on alike, however an attribute got its value', async () => {
  const work = new Work('Attributes');
  const scene = work.scene('All of them');
  const value = scene.number();
  const routine = work.routine('Writes');
  const routines = routine.number();
  routine.does(routines.set(70));
  const write = label('Write', { x: 800, y: 1800 });
  GIVEN.forEach(([tag, attribute, others], row) => {
    WAYS.forEach((spell, at) => {
      const place = (column: number) => ({ x: 60 + at * 250 + column * 80, y: 50 + row * 130, zoom: 1.1 });
      const look = { fontSize: 30, fontColor: '#ffffff', ...others };
      const given = new Widget(tag, place(0), look);
      Object.defineProperty(given, 'attributes', {
        value: { ...given.attributes, [attribute]: spell(value) },
      });
      const [written, told] = [new Widget(tag, place(1), look), new Widget(tag, place(2), look)];
      write.whenTapped(written.change(attribute, spell(value)));
      routine.does(told.change(attribute, spell(routines)));
      scene.shows(given, written, told);
    });
  });
  write.whenTapped(routine.call());
  const change = label('Change', { x: 800, y: 1900, tapped: [value.set(90)] });
  scene.shows(write, change).prepares(value.set(50));
  work.chapter('Start').tells('Once.', openScene(scene));
  reader = await openWork(work, { drawsOnDemand: true });
  reader.engine.SceneData.inter_plat = GAME_PLATFORM;
  await reader.tap();
  const look = async () => {
    // The curtain has to rise.
    await reader.stage.frames(60);
    const [{ children }] = reader.engine.SysMainManager.instance.save()!;
    const picture = createHash('sha1').update(reader.stage.pixels()).digest('hex');
    return { children, texts: reader.stage.texts(), picture };
  };
  await tap('Write');
  const saved = await look();
  await reader.bookmark(1);
  await tap('Change');
  const changed = await look();
  for (let loads = 0; loads < 3; loads++) {
    await reader.openBookmark(1);
    expect(await look()).toEqual(saved);
    await reader.bookmark(1);
    await tap('Change');
    expect(await look()).toEqual(changed);
  }
});

/*
 * Checks that what is on the screen agrees with the values behind it. The first test changes
 * numbers and a list from every side, by a showcase's own start, a routine, another scene and the
 * engine's store, and compares all the texts that show them. The second saves and loads a scene
 * again and again, and compares its saved children, texts and pixels with those before the first
 * load. Both advance the stage by frames, so a change has to be given a few before it is looked
 * at.
 */
import { createHash } from 'node:crypto';
import { afterEach, expect, it } from 'vitest';
import { pause } from '../works/writer/flow';
import { closeScene } from '../works/writer/Scene';
import { openScene } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { group, label, list, picture, place, Widget } from '../works/writer/widgets';
import { coloredPicture } from './kit/coloredPicture';
import { openWork, type WorkReader } from './kit/WorkReader';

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
  // The pause leaves time to see the first values, 9 and 0, before the showcase itself adds 100 to
  // both and pushes a letter.
  card.shows(label(purse)).begins(pause(0.3), coins.add(100), met.add(100), letters.push(letter));
  const row = work.showcase('Row', { w: 400, h: 100 });
  // Each row takes its element of the list as the title, so a row for 'a' reads 'a: ' and then the
  // same purse as everywhere else.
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
  // Expects the purse once for each of the others, by default the label of the room and that of
  // the card, and once more for each row of the list. Sorting puts the texts that begin with a
  // digit before those that begin with 'a', which is the order in which the expected list is
  // built.
  const all = (text: string, rows: number, others = 2) => {
    const post = JSON.stringify(Array(rows).fill('a'));
    const now = `${text}, post ${post}`;
    expect(shown().toSorted()).toEqual([...Array(others).fill(now), ...Array(rows).fill(`a: ${now}`)]);
  };
  await reader.stage.frames(3);
  all('9 coins, 0 met', 0);
  await reader.stage.frames(20);
  all('109 coins, 100 met', 1);
  await tap('Work');
  all('119 coins, 110 met', 2);
  await tap('Shop');
  await tap('Buy');
  // Buying takes 2 coins, adds 1 to met and pops a letter: 119 - 2 = 117, 110 + 1 = 111, and one
  // row is left. The room stays on the screen beneath the shop, whose own label makes the others
  // three.
  all('117 coins, 111 met', 1, 3);
  await tap('Leave');
  all('117 coins, 111 met', 1);
  const { DataStore } = reader.engine;
  // Writes past the story's commands, straight into the store; the widgets have to follow that
  // too.
  DataStore.instance.setValue(DataStore.VAR, coins.index, 5);
  DataStore.instance.setVal(letters.path, ['a', 'a', 'a']);
  await reader.stage.frames(3);
  all('5 coins, 111 met', 3);
});

const GAME_PLATFORM = 1;

it('loads of loads change nothing of what was put into a scene for good', async () => {
  const work = new Work('Prices');
  const red = work.background('red.png');
  const scene = work.scene('Shelf');
  const [price, length, shade] = [scene.number(), scene.number(), scene.number()];
  // Hands a widget a reference to the value instead of the number itself, so that it can be filled
  // in again later.
  const put = (value: { path: string }) => `#i{${value.path}}`;
  const shaded = picture(red, { x: 500, y: 500, zoom: 1.1 });
  const colors = { sourceType: 1, background: '#0000ff', progress: '#ff0000' };
  const level = { width: put(length), height: 30, direction: 0, max: 900, current: put(price), ...colors };
  const gauge = new Widget('ProgressBar', { x: 50, y: 500, zoom: 1.5 }, level);
  const money = new Widget('CMoneyText', { x: 50, y: 700 }, { text: put(price), fontSize: 40 });
  const change = label('Change', { y: 1000 });
  // The length is set before the gauge's width is changed to it, so the width goes from the
  // prepared 115 to 20.
  change.whenTapped(
    price.set(500),
    length.set(20),
    shaded.change('alpha', put(shade)),
    shaded.change('zoom', 110),
    gauge.change('width', put(length)),
  );
  scene.shows(shaded, gauge, money, change).prepares(price.set(300), length.set(115), shade.set(100));
  work.chapter('Start').tells('Once.', openScene(scene));
  const files = { [red.publishedName('red.png')]: coloredPicture('#c33', 200, 100) };
  reader = await openWork(work, { drawsOnDemand: true, files });
  // Has to come after openWork, which provides the engine, and before the tap that leads on to the
  // scene.
  reader.engine.SceneData.inter_plat = GAME_PLATFORM;
  await reader.tap();
  const look = async () => {
    // The curtain has to rise.
    await reader.stage.frames(60);
    const [{ children }] = reader.engine.SysMainManager.instance.save()!;
    // The three views complete each other: the saved children show a reference that was replaced
    // by its number, the texts a wrong value, and the hash a change in drawing alone.
    return {
      children,
      texts: reader.stage.texts(),
      picture: createHash('sha1').update(reader.stage.pixels()).digest('hex'),
    };
  };
  // Once with the prepared values, once after the tap. In the second pass a load that prepared the
  // scene again would show, as the price would fall from 500 back to 300.
  for (const isChanged of [false, true]) {
    if (isChanged) await tap('Change');
    const first = await look();
    for (let loads = 0; loads < 3; loads++) {
      // Each round saves what the last load has made, while the comparison stays with the first
      // look. A small error that grows from load to load can't hide that way.
      await reader.bookmark(1);
      await reader.openBookmark(1);
      expect(await look()).toEqual(first);
    }
  }
});

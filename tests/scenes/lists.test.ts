/*
 * Plays scenes with lists and checks what the rows show, what a tap picks, and how scrolling,
 * saving and late pictures affect them. The tests build a work, open it, put the list's content
 * straight into the `DataStore` and only then tap on, so that the scene opens with its data in
 * place. After that they act through the stage, as a reader would, and look at texts, pixels or
 * variables. `desk` prepares the scene that several of them share, and `reader` belongs to one
 * test at a time.
 */
import { afterEach, expect, it } from 'vitest';
import { closeScene } from '../../works/writer/Scene';
import { openScene } from '../../works/writer/scenery';
import { Work } from '../../works/writer/Work';
import { group, label, list, picture, place, Widget } from '../../works/writer/widgets';
import { coloredPicture } from '../kit/coloredPicture';
import { openWork, type WorkReader } from '../kit/WorkReader';

/**
 * Written as `colorOf` in the last test gives its pixels: red, green and blue joined by commas.
 */
const GREEN = '0,255,0';

let reader: WorkReader;

afterEach(() => reader.close());

/**
 * Counts from 1, as picking does, so that tapping 'Letter 9' in an untouched list should show
 * 'Number 9'.
 */
const names = (count: number) => Array.from({ length: count }, (_, at) => `Letter ${at + 1}`);

/** A desk with letters. Each has a title, and a stamp that can be tapped by itself. */
async function desk(letters: string[], attributes: Record<string, string | number> = {}) {
  const work = new Work('Letters');
  const post = work.list();
  const first = work.text();
  const hall = work.chapter('Hall');
  const row = work.showcase('Row', { w: 800, h: 120 });
  const title = row.takes(row.text());
  row.shows(group({ w: 800, h: 110, color: '#604020' }), label(`${title}`, { x: 20, y: 20 }));
  const scene = work.scene('Desk');
  // The first number of the scene, and the one that `pickedNow` reads as `this.int-0`. Another
  // number made before it would take that place.
  const picked = scene.number();
  const shown = list(post, row, { w: 800, h: 1200, picked });
  // Built again from what `list` made, because `list` isn't given the extra attributes. Those of
  // the test come last and win over its own.
  const rows = new Widget('ListView', shown.settings, { ...shown.attributes, ...attributes }, [], row);
  scene.shows(
    group({ x: 100, y: 200 }, rows),
    label(`Number ${picked}`, { x: 100, y: 20 }),
    label('Burn one', { x: 500, y: 20, tapped: [post.pop(0)] }),
    label('Write one', { x: 500, y: 100, tapped: [post.push(first)] }),
    label('Leave', { x: 900, y: 20, tapped: [closeScene()] }),
  );
  // `first` gets its text before the scene opens, so 'Write one' has something to add. 'Post.'
  // holds the story until the tap, which leaves time to fill the list.
  hall.tells(first.set('New letter'), 'Post.', openScene(scene), 'Done.');
  reader = await openWork(work, { drawsOnDemand: true });
  reader.engine.DataStore.instance.setVal(post.path, letters);
  await reader.tap();
  await reader.until(() => seen().length > 0);
  await reader.stage.frames(5);
}

/** What the scene's scripts know of it. */
const pickedNow = () =>
  reader.engine.SysMainManager.instance.updateModel.at(-1)?._dataManager.getValue('this.int-0');

/**
 * Picks out the rows: none of the scene's other labels contains the word, in capitals or not.
 */
const seen = () => reader.stage.texts().filter(text => /letter/i.test(text));

async function drag(from: number, to: number): Promise<void> {
  const { stage } = reader;
  await stage.press(300, from);
  // Moves in ten equal steps, from 1000 to 500 for example by 50 at a time, so that it counts as a
  // drag and not as a jump. The wait before the release leaves the finger at rest. Dragging to a
  // smaller y brings later rows into view.
  for (let step = 1; step <= 10; step++) await stage.move(300, from + ((to - from) * step) / 10);
  await stage.wait(150);
  await stage.release(300, to);
}

it('follows its variable, in rows that are used again', async () => {
  await desk(names(3));
  await reader.stage.tapText('Burn one');
  await reader.stage.frames(5);
  expect(seen()).toEqual(['Letter 2', 'Letter 3']);
  for (let times = 0; times < 2; times++) await reader.stage.tapText('Write one');
  await reader.stage.frames(5);
  expect(seen()).toEqual(['Letter 2', 'Letter 3', 'New letter', 'New letter']);
  // Four letters are left and all of them go. The list then has to grow again from nothing, which
  // the next tap checks.
  for (let times = 0; times < 4; times++) await reader.stage.tapText('Burn one');
  await reader.stage.frames(5);
  expect(seen()).toEqual([]);
  await reader.stage.tapText('Write one');
  await reader.stage.frames(5);
  expect(seen()).toEqual(['New letter']);
});

it('shows the place that a number names, and another one when the number changes', async () => {
  const work = new Work('Boxes');
  const boxes = work.list();
  const hall = work.chapter('Hall');
  const row = work.showcase('Row', { w: 800, h: 120 });
  row.shows(label(`${row.takes(row.text())}`, { x: 20, y: 20 }));
  const scene = work.scene('Desk');
  const box = scene.number();
  const shown = list(boxes, row, { w: 800, h: 1200 });
  // The path contains the value of `box`: with 1 it ends in `item-1` and names the first inner
  // list. The row widget stays the same; only the data it points to changes.
  const data = JSON.stringify([`${boxes.path}.item-#v{${box.path}}`]);
  scene.shows(
    group({ x: 100, y: 200 }, new Widget('ListView', shown.settings, { ...shown.attributes, data }, [], row)),
    label('Next box', { x: 500, y: 20, tapped: [box.add(1)] }),
  );
  // Runs before the scene is shown, so the path already names a box when the list first reads it.
  scene.prepares(box.set(1));
  hall.tells('Post.', openScene(scene), 'Done.');
  reader = await openWork(work, { drawsOnDemand: true });
  const { DataStore } = reader.engine;
  DataStore.instance.setVal(boxes.path, [['Letter 1', 'Letter 2'], ['Letter 3']]);
  await reader.tap();
  await reader.until(() => seen().length > 0);
  expect(seen()).toEqual(['Letter 1', 'Letter 2']);
  await reader.stage.tapText('Next box');
  await reader.stage.frames(5);
  expect(seen()).toEqual(['Letter 3']);
  // Here the places count from 0, so `.1` is the second box, the one that `item-2` names at this
  // point. The change is made behind the scene's back and must still show.
  DataStore.instance.setVal(`${boxes.path}.1`, ['Letter 4']);
  await reader.stage.frames(5);
  expect(seen()).toEqual(['Letter 4']);
});

it('a long one can be read to its end; what is dragged is not picked', async () => {
  await desk(names(200));
  expect(reader.stage.sees('Letter 30')).toBe(false);
  // The finger is pressed and released on the rows, yet the number must still be 0 afterwards: a
  // drag picks nothing.
  await drag(1000, 500);
  expect(seen()).not.toContain('Letter 1');
  expect(reader.stage.sees('Number 0')).toBe(true);
  await reader.stage.tapText('Letter 9');
  await reader.stage.frames(5);
  expect(reader.stage.sees('Number 9')).toBe(true);
  // Stops as soon as the last letter is in view; the limit only keeps a list that can't reach its
  // end from running on. The letter must then lie below its neighbour and be open to a tap.
  for (let times = 0; times < 60 && !reader.stage.sees('Letter 200'); times++) await drag(1050, 250);
  expect(reader.stage.find('Letter 200')!.y).toBeGreaterThan(reader.stage.find('Letter 199')!.y);
  await reader.stage.tapText('Letter 200');
  await reader.stage.frames(5);
  expect(reader.stage.sees('Number 200')).toBe(true);
});

it('comes back from a save with what was picked, and can be scrolled again', async () => {
  await desk(names(60), { selectedItem: 2 });
  expect(reader.stage.sees('Number 2')).toBe(true);
  await drag(1000, 300);
  await reader.stage.tapText('Letter 12');
  await reader.stage.frames(5);
  // Saved with 12 picked and the list scrolled. What follows, another pick and a burned letter,
  // must be gone after loading.
  await reader.bookmark(1);
  await reader.stage.tapText('Letter 14');
  await reader.stage.tapText('Burn one');
  await reader.openBookmark(1);
  await reader.stage.frames(5);
  // Letter 1 is back, and the list starts at its top again. The picked number is checked on the
  // screen and in the scene's variable, as the two could differ.
  expect(seen().slice(0, 2)).toEqual(['Letter 1', 'Letter 2']);
  expect([reader.stage.sees('Number 12'), pickedNow()]).toEqual([true, 12]);
  await drag(1000, 300);
  await reader.stage.tapText('Letter 13');
  await reader.stage.frames(5);
  expect(reader.stage.sees('Number 13')).toBe(true);
});

it('lets several be picked, as many as its author says', async () => {
  await desk(names(4), { checkModel: 1, checkLimit: 2, selectedItem: '3,9' });
  // Each pair is a letter to tap and what must be picked afterwards. Of '3,9' only 3 remains, as
  // there are four letters. Tapping 1 gives 1 and 3, in order. Tapping 2 changes nothing, because
  // two is the limit. Tapping 3 again lets it go.
  const picks = [
    ['', '[3]'],
    ['Letter 1', '[1,3]'],
    ['Letter 2', '[1,3]'],
    ['Letter 3', '[1]'],
  ];
  for (const [letter, picked] of picks) {
    if (letter) await reader.stage.tapText(letter);
    await reader.stage.frames(5);
    expect(reader.stage.texts()).toContain(`Number ${picked}`);
  }
});

it('begins where its author has picked, and shows no more rows than he wants', async () => {
  await desk(names(60), { selectedItem: '[30]', itemCount: 40 });
  expect(reader.stage.sees('Number 30')).toBe(true);
  // The list begins at y 200 and a row is 120 high, so the first row reaches from 200 to 320 in a
  // scene 2200 high, converted here to the window's height. Letter 30 within it means that the
  // list has scrolled to its pick.
  const firstRow = [200, 320].map(y => (y * windowInfo.height) / 2200);
  expect(reader.stage.find('Letter 30')!.y).toBeGreaterThan(firstRow[0]);
  expect(reader.stage.find('Letter 30')!.y).toBeLessThan(firstRow[1]);
  for (let times = 0; times < 5; times++) await drag(1050, 250);
  expect(seen().at(-1)).toBe('Letter 40');
  // There are still 40 rows, but without Letter 1 they reach one further, to Letter 41. The limit
  // holds for the rows, not for certain letters.
  await reader.stage.tapText('Burn one');
  await reader.stage.frames(5);
  expect(seen().at(-1)).toBe('Letter 41');
});

it('rows out of view go on with their scripts, and come back with what has changed', async () => {
  const work = new Work('Clocks');
  const clocks = work.list();
  const coins = work.number('coins');
  const hall = work.chapter('Hall');
  const row = work.showcase('Clock', { w: 800, h: 100 });
  const name = row.takes(row.text());
  const ticks = row.number();
  // Each row counts for itself, while `coins` belongs to the work and is the same for all. One
  // shows whether a row's script goes on, the other whether a row notices a change from outside.
  row.shows(label(`${name} for ${coins}, at ${ticks}`)).goesOn(ticks.add(1));
  const wall = work.scene('Wall');
  wall.shows(
    group({ y: 200 }, list(clocks, row, { w: 800, h: 1800 })),
    label('Dearer', { x: 800, y: 20, tapped: [coins.add(1)] }),
  );
  hall.tells('Clocks.', openScene(wall));
  reader = await openWork(work, { drawsOnDemand: true });
  reader.engine.DataStore.instance.setVal(clocks.path, names(80));
  await reader.tap();
  const { stage } = reader;
  // Reads the last word of a text such as 'Letter 1 for 0, at 12'. The ' for' keeps Letter 10 from
  // passing as Letter 1. A row that isn't drawn gives NaN, which fails any comparison.
  const ticksOf = (row: string) =>
    Number(
      stage
        .texts()
        .find(text => text.startsWith(`${row} for`))
        ?.split(' ')
        .at(-1),
    );
  await stage.frames(10);
  const before = ticksOf('Letter 1');
  for (let times = 0; times < 3; times++) await drag(1600, 300);
  expect(stage.sees('Letter 1 for')).toBe(false);
  // Changed while Letter 1 is out of view, so its row can show the new value only if it is brought
  // up to date on its return.
  await stage.tapText('Dearer');
  await stage.frames(100);
  for (let times = 0; times < 4; times++) await drag(300, 1600);
  await stage.frames(2);
  expect(stage.sees('Letter 1 for 1,')).toBe(true);
  // A hundred frames have passed out of sight, besides those of the drags. A row that had paused,
  // or had begun again at 0, would fall short.
  expect(ticksOf('Letter 1')).toBeGreaterThan(before + 100);
});

it('a tap in a list within a list is none on the outer one', async () => {
  const work = new Work('Drawers');
  const drawers = work.list();
  const letters = work.list();
  const hall = work.chapter('Hall');
  const paper = work.showcase('Paper', { w: 300, h: 80 });
  const title = paper.takes(paper.text());
  paper.shows(label(`${title}`));
  const drawer = work.showcase('Drawer', { w: 800, h: 400 });
  const name = drawer.takes(drawer.text());
  drawer.shows(label(`${name}`), group({ x: 300 }, list(letters, paper, { w: 300, h: 300 })));
  const scene = work.scene('Desk');
  const picked = scene.number();
  scene.shows(
    list(drawers, drawer, { w: 800, h: 1000, picked }),
    label('Leave', { y: 1500, tapped: [closeScene()] }),
  );
  hall.tells('Drawers.', openScene(scene));
  reader = await openWork(work, { drawsOnDemand: true });
  reader.engine.DataStore.instance.setVal(drawers.path, ['Old', 'New']);
  reader.engine.DataStore.instance.setVal(letters.path, ['To Ada', 'To Ben', 'To Cem']);
  await reader.tap();
  await reader.stage.tapText('New');
  await reader.stage.frames(5);
  // The letter lies inside a row of the outer list, so the tap touches both lists. The outer one
  // must keep its pick, drawer 2.
  await reader.stage.tapText('To Ada');
  await reader.stage.frames(5);
  expect(pickedNow()).toBe(2);
});

it('a row is tapped wherever it is touched, once', async () => {
  const work = new Work('Stamps');
  const stamps = work.list();
  const red = work.background('red.png');
  const hall = work.chapter('Hall');
  const seal = work.showcase('Seal', { w: 200, h: 200 }).shows(picture(red));
  // Catches taps itself, and is one of five things of 200 by 200 side by side in the row: a
  // picture, one that lets taps through, a showcase, a label and this.
  const plate = new Widget('Container', { x: 800, w: 200, h: 200 }, { interceptEvent: 1 });
  const row = work.showcase('Row', { w: 1000, h: 200 });
  row.shows(
    picture(red),
    picture(red, { x: 200, isPassedThrough: true }),
    place(seal, [], { x: 400 }),
    label('Mine', { x: 600, w: 200, h: 200 }),
    plate,
  );
  const album = work.scene('Album');
  const picked = album.list();
  const rows = list(stamps, row, { w: 1000, h: 1000 });
  // Lets several rows be picked, so a second tap on the same row undoes the first. What is picked
  // goes into the list `picked`, where the test reads it.
  const selection = { checkModel: 1, checkLimit: 9, bindSelectType: 1, bindSelectKey: picked.path };
  album.shows(
    new Widget('ListView', rows.settings, { ...rows.attributes, ...selection }, [], row),
    label('Leave', { y: 1500, tapped: [closeScene()] }),
  );
  hall.tells('Stamps.', openScene(album));
  const files = { 'red.png': coloredPicture('#f00', 200, 200) };
  reader = await openWork(work, { drawsOnDemand: true, files });
  reader.engine.DataStore.instance.setVal(stamps.path, ['A']);
  await reader.tap();
  await reader.until(() => reader.stage.sees('Mine'));
  const { _dataManager: variables } = reader.engine.SysMainManager.instance.updateModel[0];
  // Converts from a scene 2200 high to the window. The scene is 1100 wide and stands in the
  // middle, so `left` is the margin beside it.
  const scale = windowInfo.height / 2200;
  const left = (windowInfo.width - 1100 * scale) / 2;
  const found: unknown[] = [];
  // The middle of each of the five parts. The single row must change between picked and not picked
  // at every tap; a tap that is missed or counted twice would leave the result as it was.
  for (const x of [100, 300, 500, 700, 900]) {
    await reader.stage.tap(left + x * scale, 50 * scale);
    await reader.stage.frames(3);
    found.push(JSON.stringify(variables.getValue(picked.path)));
  }
  expect(found).toEqual(['[1]', '[]', '[1]', '[]', '[1]']);
});

it('a picture that comes late stays away from a row that has another one by now', async () => {
  const work = new Work('Stamps');
  const stamps = work.list();
  const found = work.text();
  const [red, green] = ['red.png', 'green.png'].map(file => work.background(file));
  const hall = work.chapter('Hall');
  const row = work.showcase('Row', { w: 200, h: 200 });
  const stamp = row.takes(row.text());
  row.shows(new Widget('ImgView', { isPassedThrough: true }, { src: `${stamp}` }));
  const album = work.scene('Album');
  album.shows(
    list(stamps, row, { w: 200, h: 1000 }),
    label('Find one', { x: 500, y: 20, tapped: [stamps.insert(found, 1)] }),
    label('Lose one', { x: 500, y: 120, tapped: [stamps.pop(0)] }),
  );
  hall.tells(found.set(red.key), 'Stamps.', openScene(album));
  // Only the red picture is held back. The green one arrives as usual, so each row has something
  // to show in the meantime.
  const redFile = red.publishedName('red.png');
  const files = {
    [redFile]: coloredPicture('#f00', 200, 200),
    [green.publishedName('green.png')]: coloredPicture('#0f0', 200, 200),
  };
  reader = await openWork(work, { drawsOnDemand: true, files });
  const { stage } = reader;
  const { network } = stage.machine;
  const send = network.send.bind(network);
  // Replaced at once, as a promise runs its function while it is being made. Calling it later lets
  // the red picture through, then and from then on.
  let arrive = () => {};
  const isThere = new Promise<void>(resolve => {
    arrive = resolve;
  });
  network.send = async request => {
    if (request.url.endsWith(redFile)) await isThere;
    return send(request);
  };
  reader.engine.DataStore.instance.setVal(stamps.path, [green.key]);
  // Takes one pixel inside the row at this place, counted from 0. Each pixel has four bytes, of
  // which the first three are its color.
  const colorOf = (place: number) => {
    const at = (100 + place * 170) * windowInfo.width + 150;
    return [...stage.pixels().subarray(at * 4, at * 4 + 3)].join();
  };
  await reader.tap();
  await stage.frames(60);
  expect(colorOf(0)).toBe(GREEN);
  await stage.tapText('Find one');
  await stage.frames(10);
  // The red stamp now stands first and the green one second, but the first row keeps its old green
  // picture while it waits for the red one.
  expect([colorOf(0), colorOf(1)]).toEqual([GREEN, GREEN]);
  // Takes the red stamp away before its picture has come, so the first row is green again. When
  // the picture arrives after that, it must not be put there.
  await stage.tapText('Lose one');
  await stage.frames(10);
  arrive();
  await stage.frames(10);
  expect(colorOf(0)).toBe(GREEN);
  // The red picture is here by now. Showing it in first place proves that it was kept out before
  // for being late, and not because it failed to load.
  await stage.tapText('Find one');
  await stage.frames(10);
  expect([colorOf(0), colorOf(1)]).toEqual(['255,0,0', GREEN]);
});

import { openWork, type WorkReader } from '../tests/kit/WorkReader';
import { openScene } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { label, list } from '../works/writer/widgets';
import { type Figure, median } from './Figure';
import { timeFrame } from './timeFrame';

/** Fill the screen wherever they are scrolled to. */
const SCREENFUL = 20;
const LONG = 100;
const ENDLESS = 1000;
const ROUNDS = 7;
const FRAMES = 200;
/** Frames until the code is warm. */
const WARM_UP = 100;
/** Canvas pixels: where a finger scrolls, and how far with each frame. */
const MIDDLE = 540;
const LOW = 580;
const HIGH = 180;
const SCROLL = 10;

/** A scene that shows a list of the story: in each row a title, a price and something to tap. */
function market() {
  const work = new Work('Market');
  const goods = work.list();
  const square = work.chapter('Square');
  const row = work.showcase('Row', { w: 900, h: 150 });
  const name = row.takes(row.text());
  row.shows(
    label(`${name}`, { w: 600, h: 140, color: '#303030' }),
    label('3 coins', { x: 620, w: 200, h: 140 }),
  );
  const stall = work.scene('Stall');
  stall.shows(list(goods, row, { x: 100, y: 100, w: 900, h: 600 }));
  square.tells('Noon.', openScene(stall), 'Evening.');
  return { work, goods };
}

/** Opens the scene with so many rows; answers the milliseconds until all of them stand. */
async function openList(rows: number): Promise<{ reader: WorkReader; time: number }> {
  const { work, goods } = market();
  const reader = await openWork(work);
  const names = Array.from({ length: rows }, (_, at) => `Apple ${at + 1}`);
  reader.engine.DataStore.instance.setVal(goods.path, names);
  globalThis.gc!();
  const start = performance.now();
  await reader.tap();
  await reader.until(() => reader.stage.sees('Apple 9'));
  return { reader, time: performance.now() - start };
}

async function timeOpening(rows: number): Promise<number> {
  const { reader, time } = await openList(rows);
  reader.close();
  return time;
}

/** Milliseconds of a frame in which a finger scrolls, up and down within what the shorter list has. */
async function timeScrolling(rows: number): Promise<number> {
  const { reader } = await openList(rows);
  const { stage } = reader;
  const [surface] = stage.machine.surfaces;
  const times: number[] = [];
  for (let y = LOW; times.length < WARM_UP + FRAMES; y = LOW + HIGH - y) {
    const step = y === LOW ? -SCROLL : SCROLL;
    await stage.press(MIDDLE, y);
    for (let to = y + step; to >= HIGH && to <= LOW; to += step) {
      surface.point('move', { x: MIDDLE, y: to });
      times.push((await timeFrame(reader))[0]);
    }
    // A finger that rests throws nothing.
    await stage.wait(200);
    await stage.release(MIDDLE, LOW + HIGH - y);
  }
  reader.close();
  return median(times.slice(WARM_UP));
}

async function ratio(
  measure: (rows: number) => Promise<number>,
  rows: number,
  others: number,
): Promise<number> {
  const ratios: number[] = [];
  for (let round = 0; round < ROUNDS; round++) ratios.push((await measure(rows)) / (await measure(others)));
  return median(ratios);
}

/** What long lists in scenes cost. */
export async function measureLists(): Promise<Figure[]> {
  return [
    {
      name: `opening a scene's list of ${ENDLESS} rows, against one of ${LONG}`,
      value: await ratio(timeOpening, ENDLESS, LONG),
      bound: 12,
    },
    {
      name: `a frame while a scene's list of ${ENDLESS} rows is scrolled, against one of ${SCREENFUL}`,
      value: await ratio(timeScrolling, ENDLESS, SCREENFUL),
      bound: 1.5,
    },
  ];
}

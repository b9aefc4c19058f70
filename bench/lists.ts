import { openWork, type WorkReader } from '../tests/kit/WorkReader';
import { openScene } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { label, list } from '../works/writer/widgets';
import { type Figure, median } from './Figure';
import { timeFrame } from './timeFrame';

const SCREENFUL = 20;
const LONG = 100;
const ENDLESS = 1000;
const ROUNDS = 7;
const FRAMES = 200;
/** Frames until the code is warm. */
const WARM_UP = 100;
/** Canvas pixels that a finger moves with each frame. */
const SCROLL = 24;

/** A scene that shows a list of the story: in each row a title, a price and something to tap. */
function market() {
  const work = new Work('Market');
  const goods = work.list();
  const square = work.chapter('Square');
  const row = work.showcase('Row', { w: 900, h: 110 });
  const name = row.takes(row.text());
  row.shows(
    label(`${name}`, { w: 600, h: 100, color: '#303030' }),
    label('3 coins', { x: 620, w: 200, h: 100 }),
  );
  const stall = work.scene('Stall');
  stall.shows(list(goods, row, { x: 100, y: 100, w: 900, h: 1800 }));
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

/** Milliseconds of a frame in which a finger scrolls. */
async function timeScrolling(rows: number): Promise<number> {
  const { reader } = await openList(rows);
  const { stage } = reader;
  const { width, height } = windowInfo;
  const [surface] = stage.machine.surfaces;
  const times: number[] = [];
  while (times.length < WARM_UP + FRAMES) {
    const isUp = Math.floor(times.length / 40) % 2 === 0;
    const [from, to] = isUp ? [0.8, 0.3] : [0.3, 0.8];
    await stage.press(width / 2, height * from);
    for (let at = 0; at < 40; at++) {
      surface.point('move', { x: width / 2, y: height * from + at * (isUp ? -SCROLL : SCROLL) });
      times.push((await timeFrame(reader))[0]);
    }
    await stage.release(width / 2, height * to);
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
  console.log(ratios);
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

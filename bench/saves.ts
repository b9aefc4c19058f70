import { randomBytes } from 'node:crypto';
import { MemoryStore } from '../host/node/MemoryStore';
import type { SaveRecord } from '../src/engine/corePack/SaveLoad/SaveRecord';
import { SNOWY_TAPS } from '../tests/kit/snowyTaps';
import { openWork } from '../tests/kit/WorkReader';
import { snowyNight } from '../works/snowyNight';
import { type Figure, median } from './Figure';

const MANY = 100;
const FEW = 10;
const ROUNDS = 9;
/** Bytes of a moment's picture. */
const PICTURE_SIZE = 6000;

/** A device on which a reader has saved at each of his first lines. */
async function deviceWith(slots: number): Promise<MemoryStore> {
  const store = new MemoryStore();
  const reader = await openWork(snowyNight, { store, withoutViews: true, taps: SNOWY_TAPS });
  const { SaveLoad, recordWithScenes } = reader.engine;
  const records: SaveRecord[] = [];
  while (records.length < slots) {
    const record = recordWithScenes(reader.core);
    // Without views there is nothing to be seen in a picture.
    record.viewData.src = `data:image/jpeg;base64,${randomBytes(PICTURE_SIZE).toString('base64')}`;
    records.push(record);
    await reader.next(reader.options().length > 0 ? reader.openOptions()[0] : undefined);
  }
  await SaveLoad.instance.saveDataToServer(records);
  reader.close();
  return store;
}

/** Milliseconds until the save page shows its rows, the first time in a run. */
async function timeOpening(store: MemoryStore): Promise<number> {
  const reader = await openWork(snowyNight, { store, withoutViews: true, drawsOnDemand: true });
  globalThis.gc!();
  const start = performance.now();
  reader.engine.CustomFunc.instance.openType('showSave');
  await reader.until(() => reader.stage.sees('覆盖'));
  const time = performance.now() - start;
  reader.close();
  return time;
}

/** What many bookmarks cost. */
export async function measureSaves(): Promise<Figure[]> {
  const [many, few] = [await deviceWith(MANY), await deviceWith(FEW)];
  const ratios: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    ratios.push((await timeOpening(many)) / (await timeOpening(few)));
  }
  return [
    { name: `opening the save page with ${MANY} bookmarks, against ${FEW}`, value: median(ratios), bound: 3 },
  ];
}

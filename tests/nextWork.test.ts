/*
 * Reads one work with a bookmark and the game view opened, then goes on with a second in the same
 * page, which must start with its own values and no saves.
 */
import { expect, it } from 'vitest';
import { Work } from '../works/writer/Work';
import { openWork } from './kit/WorkReader';

it('nothing of a work is left in the next one that is read in the same page', async () => {
  const [first, second] = ['Sea', 'Wood'].map((name, at) => {
    const work = new Work(name, { id: String(at + 1) });
    const number = work.number('n');
    work.chapter(name).tells(number.add(1), `${name} 1, ${number}`, `${name} 2`, `${name} 3`);
    return work;
  });
  let reader = await openWork(first, { withoutViews: true });
  await reader.bookmark(0);
  await reader.tap();
  reader.engine.CoreMgrFun.parseGameView();
  reader = await reader.goOnWith(second);
  const { SaveLoad } = reader.engine;
  // Wood adds 1 to its own `n`; a value kept from Sea would make this 2.
  expect(reader.line()).toBe('Wood 1, 1');
  expect(await SaveLoad.instance.getAllSaveData()).toBe(null);
  console.info(JSON.stringify(SaveLoad.instance.getCurrentData(reader.core), null, 1));
  reader.close();
});

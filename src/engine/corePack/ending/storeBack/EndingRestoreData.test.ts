import { afterEach, expect, it } from 'vitest';
import type { SaveRecord } from '../../SaveLoad/SaveRecord';
import { EndingRestoreData } from './EndingRestoreData';

const record = (curSid: string, more = {}) => ({ curSid, ...more }) as SaveRecord;
const data = EndingRestoreData.instance;
const kept = () => data.restoreDataList.map(({ curSid }) => curSid);

afterEach(() => data.dispose());

it('keeps the last ten choices, without what they held of others', () => {
  for (let at = 1; at <= 11; at++)
    data.insterRestoreData(record(`${at}`, { endingRestoreData: [], way: 'w' }));
  expect([kept().length, kept()[0], kept()[9]]).toEqual([10, '2', '11']);
  expect(data.restoreDataList[9]).toEqual({ curSid: '11', way: 'w' });
});

it('keeps the choices of a save, and hands out copies', () => {
  data.restore([record('1'), record('2')]);
  data.restore(null);
  expect(kept()).toEqual(['1', '2']);
  data.save()[0].curSid = 'other';
  expect(kept()).toEqual(['1', '2']);
});

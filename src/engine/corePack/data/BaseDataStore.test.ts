import { afterEach, expect, it, vi } from 'vitest';
import { freshStore } from '../../../../tests/kit/freshStore';
import { BaseDataStore } from './BaseDataStore';
import { DataStore } from './DataStore';

afterEach(() => vi.unstubAllGlobals());

it('a preview shows the values of its moment, and those kept across replays as they are now', () => {
  const { store } = freshStore({ term_list: [{ index: 0, term_name: 'Key' }] });
  store.setValue(DataStore.VAR, 3, 4);
  store.setValue(DataStore.QUERYSTR, 1, 5);
  const preview = new BaseDataStore();
  preview.restore(store.save());
  store.setValue(DataStore.VAR, 3, 9);
  store.setValue(DataStore.PLUS_VAR, 2, 6);
  expect([
    preview.getValue('var', 3),
    preview.getValue('queryString', 1),
    preview.getValue('PlusVar', 2),
  ]).toEqual([4, 5, 6]);
  expect([preview.getValue('term', 0), preview.getValue('string', 0), preview.getSysVar(0)]).toEqual([
    {},
    '',
    null,
  ]);
});

it('a preview of a moment before there was a system value shows its start', () => {
  const { store } = freshStore({ values: [], system_value: [{ index: 0, var_type: 'int', var_val: 2 }] });
  const preview = new BaseDataStore();
  preview.restore({ data_ver: 2 });
  store.setValue(DataStore.SYS_VAR, 0, 5);
  expect(preview.getValue('sysvar', 0)).toBe(2);
});

it('its own form keeps empty tables, and older forms bring terms', () => {
  freshStore();
  const preview = new BaseDataStore();
  const empty = {
    data_ver: 2,
    dataVar: null,
    dataStr: null,
    dataSys: null,
    dataTerm: null,
    dataQueryStr: null,
  };
  expect(preview.save()).toEqual(empty);
  const term = { index: 0, term_name: 'Key' };
  preview.restore({ dataTerm: { _data: { _keys: ['0'], _values: [term] } } });
  expect(preview.save()).toEqual({ ...empty, dataTerm: { 0: term } });
  preview.restore(null);
  expect(preview.save()).toEqual(empty);
});

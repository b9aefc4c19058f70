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

it('its own form keeps empty tables, and older forms bring terms', () => {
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

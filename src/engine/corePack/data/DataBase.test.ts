import { expect, it, vi } from 'vitest';
import { DataBase } from './DataBase';

function table(values: Record<string, unknown>): DataBase {
  const made = new DataBase('var');
  made.restoreDaveVer2(values);
  return made;
}

it('a number and its text are one key, which keeps its place', () => {
  const values = table({ b: 1, a: 2 });
  values.setValue(3, 'x');
  values.setValue('3', 'y');
  values.setValue('b', null);
  expect(values.getKeys()).toEqual(['b', 'a', '3']);
  expect([values.getValue(3), values.getValue('b'), values.getValue('none')]).toEqual(['y', null, null]);
  values.deleteValue(3);
  expect(values.getAllValue()).toEqual([null, 2]);
});

it('both save forms are read, each in its own way', () => {
  const values = table({ a: 1, b: 2 });
  values.restoreDaveVer2({ b: 3, c: 4 });
  expect(values.saveVer2()).toEqual({ a: 1, b: 3, c: 4 });
  values.restoreDaveVer2(null);
  values.setData({ _data: { _keys: ['x', 'y'], _values: [1, { z: 2 }] } });
  expect(values.saveVer2()).toEqual({ x: 1, y: { z: 2 } });
  for (const broken of [undefined, {}, { _data: { _keys: ['x'] } }]) {
    values.setData(broken);
    expect(values.saveVer2()).toBeNull();
  }
});

it('watchers outlive new values, but not the end of the table', () => {
  const values = table({ a: 1 });
  const watcher = vi.fn();
  values.watch(watcher);
  values.init();
  values.notice('a', 2);
  values.clear();
  values.notice('a', 3);
  expect(watcher.mock.calls).toEqual([['a', 2]]);
});

it('numbered values come as a list with gaps', () => {
  const list = table({ 2: 'c', 0: 'a', name: 'x' }).getArrayData();
  expect([list.length, 1 in list, list[0], list[2]]).toEqual([3, false, 'a', 'c']);
});

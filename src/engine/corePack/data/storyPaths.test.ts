/*
 * Checks how a DataStore reads and writes story values by text paths such as
 * "root.obj-1.home.town". The path table only reads, while the cases below it write first and then
 * read back through the same store. Each case opens a story of its own, so values written in one
 * don't reach the next. The constant library GOODS is shared by them all, and so must stay
 * unchanged whatever a case writes.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import { constants, freshStore } from '../../../../tests/kit/freshStore';
import type { SystemPack } from '../../sal/SYSInterface';
import { DataStore } from './DataStore';

afterEach(() => {
  // The fakes are set outside the store, so a system package left behind would go on collecting
  // the writes of later tests.
  fakeUpper({ systemPack: undefined, dataOperator: undefined });
  vi.unstubAllGlobals();
});

/**
 * The price of 0 is there on purpose: `unwrap` leaves an empty value in its "data" wrapper, so a
 * read that didn't end with `unwrapResult` would give the wrapper instead of 0.
 */
const GOODS = constants({ name: 'Sword', price: 0 }, { name: 'Shield', price: 5 });

/** A story with a value of each kind. */
function openStory() {
  const { store } = freshStore(
    { values: [], system_value: [{ index: 0, var_val: '10', var_type: 1 }] },
    GOODS,
  );
  // The paths with "#v{...}" in the table take this 1 as list number and as position, and so read
  // "root.list-1.1".
  store.setVal('root.int-3', 1);
  store.setVal('root.str-1', 'a text');
  store.setVal('root.plus_int-2', 8);
  // One element of each sort: a reference to the row of the Shield, a plain text, and a record
  // whose list lies in a "data" wrapper that reading steps through without naming it.
  store.setVal('root.list-1', [{ sourceKey: 'root.constant_lib-0-1' }, 'two', { bag: { data: ['x'] } }]);
  store.setVal('root.obj-1', { name: 'Ann', home: { town: 'Bree' } });
  // Refers to the row of the Sword and has a member that the row lacks, so that both own and
  // borrowed members can be read.
  store.setVal('root.obj-2', { sourceKey: 'root.constant_lib-0-0', own: 1 });
  return store;
}

// A step counts only from behind its last dash, so "a-b-2" is position 2. An entry that doesn't
// exist reads as the empty value of its kind (0, an empty text, [] or {}), even with steps behind
// it, but a missing member of an existing entry reads as undefined. Names that records and lists
// merely inherit, such as "constructor", count as missing, and "length" is no position.
it.each([
  ['root.int-3', 1],
  ['root.int-3.more', 1],
  ['sys_root.int-0', '10'],
  ['root.str-1', 'a text'],
  ['sys_root.str-1', 'a text'],
  ['root.plus_int-2', 8],
  ['root.list-1.1', 'two'],
  ['root.list-1.item-1', 'two'],
  ['root.list-1.a-b-2.bag.0', 'x'],
  ['root.list-#v{ root.int-3 }.#v{root.int-3}', 'two'],
  ['root.obj-1.home.town', 'Bree'],
  ['root.constant_lib-0-1.name', 'Shield'],
  ['root.constant_lib-0.1.price', 5],
  ['root.constant_lib-0-0.price', 0],
  // A reference reads as what it stands for
  ['root.list-1.0.name', 'Shield'],
  ['root.obj-2.name', 'Sword'],
  ['root.obj-2.price', 0],
  ['root.obj-2.own', 1],
  // Missing entries, whatever follows
  ['root.int-9', 0],
  ['sys_root.int-9', 0],
  ['root.str-9', ''],
  ['root.obj-9.name', {}],
  ['root.list-9.0', []],
  ['sys_root.list-1', []],
  ['root.constant_lib-9-1.name', {}],
  ['root.obj', {}],
  // Nothing
  ['', undefined],
  ['root', undefined],
  ['other.int-3', undefined],
  ['root.other-3', undefined],
  ['root.obj-1.none.town', undefined],
  ['root.list-1.9.name', undefined],
  ['root.list-1.length', undefined],
  ['root.obj-1.name.0', undefined],
  ['root.obj-1.constructor', undefined],
  ['root.obj-1.__proto__', undefined],
  ['root.obj-1.__proto__.toString', undefined],
])('%s reads as %j', (path, value) => {
  expect(openStory().getVal(path)).toEqual(value);
});

it('a write makes what is missing on its way', () => {
  const store = openStory();
  store.setVal('root.obj-5.home.town', 'Rivendell');
  // The list is missing as well. Position 2 is reached by filling 0 and 1 with null, and then gets
  // a new object to hold the name.
  store.setVal('root.list-5.2.name', 'third');
  store.setVal('sys_root.list-5.0', 'system');
  expect(store.getVal('root.obj-5')).toEqual({ home: { town: 'Rivendell' } });
  expect(store.getVal('root.list-5')).toEqual([null, null, { name: 'third' }]);
  expect(store.getVal('sys_root.list-5')).toEqual(['system']);
});

it('a member written into a reference hides the one that it stands for', () => {
  const store = openStory();
  // The element holds only a "sourceKey", so the name becomes its own member and is found before
  // the one of the source. The price is still missing in it and goes on coming from the Shield.
  store.setVal('root.list-1.0.name', 'Axe');
  store.setVal('root.obj-2.name', 'Bow');
  expect([store.getVal('root.list-1.0.name'), store.getVal('root.obj-2.name')]).toEqual(['Axe', 'Bow']);
  expect(store.getVal('root.list-1.0.price')).toBe(5);
  // Writing through to the source would change the name for every other reference to that row.
  expect(GOODS.data.map(row => row.data.name.data)).toEqual(['Sword', 'Shield']);
});

it('no path reaches an object that is not the story’s', () => {
  const store = openStory();
  // The first two are refused as soon as the path is parsed, because "__proto__" is a step or a
  // key. The third is an ordinary write: "constructor" isn't an own member of the record, so a new
  // object is made there.
  for (const path of ['obj-1.__proto__.bad', 'obj-__proto__.bad', 'obj-1.constructor.prototype.bad']) {
    store.setVal(`root.${path}`, 'bad');
    // A fresh object would inherit the member if a write had landed on the prototype that all
    // objects share.
    expect(({} as { bad?: string }).bad).toBeUndefined();
  }
  store.setVal('root.list-1.length', 0);
  // Both writes must leave the three elements alone: "length" isn't made of digits, and this
  // position lies beyond the 50,000 members that a list may have.
  store.setVal('root.list-1.4000000000', 1);
  expect(store.getVal('root.list-1')).toHaveLength(3);
});

it('open scenes are told of every write that names a place, unless the writer says no', () => {
  const changes: unknown[] = [];
  fakeUpper({
    systemPack: {
      isActive: () => true,
      saveStaticData: () => {},
      dipatchChangeRootData: (...change) => changes.push(change),
    } as Partial<SystemPack>,
  });
  const store = openStory();
  const warning = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Filling the story has already sent notices, which don't belong to the expected ones.
  changes.length = 0;
  store.setVal('root.obj-1.name', 'Bob', false);
  // An empty path, a kind without a key and an unknown root name no place, so none of them may
  // appear among the changes.
  for (const nowhere of ['', 'root.obj', 'other.int-1']) store.setVal(nowhere, 1);
  // The notice carries the path with its inner path replaced: int-3 is 1, so it tells of
  // "root.obj-1.name".
  store.setVal('root.obj-#v{root.int-3}.name', 'Cid');
  store.setVal('sys_root.int-7', 1);
  // Constants can't be written. The scenes are told all the same, but the store warns and the name
  // stays "Sword".
  store.setVal('root.constant_lib-0-0.name', 'Stick');
  expect(changes).toEqual([
    ['root.obj-1.name', 'Cid'],
    ['sys_root.int-7', 1],
    ['root.constant_lib-0-0.name', 'Stick'],
  ]);
  expect(warning.mock.calls).toEqual([['有这个key: constant_lib 吗？']]);
  expect(store.getVal('root.constant_lib-0-0.name')).toBe('Sword');
  warning.mockRestore();
});

it('the system package reads, writes and asks for outside values', () => {
  const store = openStory();
  const pending = {} as never;
  fakeUpper({
    dataOperator: {
      // Any other operand gives null, so the test fails if type and value arrive swapped or
      // changed.
      getDataVar: operand => (operand.c_type === 18 && operand.c_value === 4 ? pending : null!),
    },
  });
  expect(store.cultivateData({ key: 'set', index: 'root.int-3', value: 6 })).toBeUndefined();
  expect(store.cultivateData({ key: 'get', index: 'root.int-3' })).toBe(6);
  // For "internet" the index is passed on as `c_type` and the value as `c_value`; what the
  // operator returns comes back as the same object.
  expect(store.cultivateData({ key: 'internet', index: 18, value: 4 })).toBe(pending);
  expect(store.cultivateData({ key: 'close', index: 'root.int-3' })).toBeUndefined();
  expect(store.getValue(DataStore.VAR, 3)).toBe(6);
});

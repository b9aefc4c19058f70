/*
 * Exercises the variable store end to end: reading, writing, saving, parameters, labels and
 * picture lookup. Each test opens its own store over a fake scene, whose request handler answers
 * from one shared object in place of the story, and collects the keys of change notices as they
 * arrive. Constants come from SceneData, which has to be filled before a store is opened, because
 * the store picks them up when its parameters are registered. The hooks therefore set the shared
 * state before each test and take it down afterwards.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { packageRoot } from '../../../tests/kit/scenes/packageRoot';
import { HTTPURL } from '../../engine/config/HTTPURL';
import type { SystemPackageData } from '../../engine/corePack/file/systemDocument';
import type { ScriptOwner } from '../interface/CultivateInterface';
import { SceneData } from '../SceneData';
import { SceneInterfaceFunc } from '../SceneInterfaceFunc';
import { upper } from '../upper';
import { DataManager } from './DataManager';

/**
 * Members are wrapped in `data` on purpose: a key that starts at a reference takes only wrapped
 * values from the source.
 */
const sword = { name: { data: 'Sword' }, int1: { data: 4 }, marks: { data: ['old'] } };
const rows = [
  { ID: 1, data: sword },
  { ID: 2, data: {} },
];
/**
 * Two layers are unwrapped on the way in: `this.constant_lib-0` gives the rows, and step 0 gives
 * the `data` of the first row, which is `sword`.
 */
const constants = [{ data: rows }];
const story: Record<string, unknown> = {};

/** A scene's store; the story's values lie in `story`. */
function openStore() {
  const requests = new SceneInterfaceFunc();
  requests.initInterFunc(message => {
    const { key, index, value } = message as { key: string; index: string; value: unknown };
    if (key === 'set') story[index] = value;
    return story[index];
  });
  const widgets: Record<string, object> = { hero: { getProperty: (name: string) => `its ${name}` } };
  const scene = {
    sceneInterfaceFunc: requests,
    syncUpdateRootData: vi.fn(),
    view: { getTargetByName: (name: string) => widgets[name] },
  };
  const store = new DataManager(scene as unknown as ScriptOwner);
  // Loads the constant table. Without this call, keys into `constant_lib` would read as null.
  store.registRootData([], []);
  const changes: string[] = [];
  store.watch(DataManager.CHANGE_VALUE, (key: string) => changes.push(key));
  return { store, scene, changes };
}

beforeEach(() => {
  // The handler reads this very object, so it is emptied in place and not replaced.
  for (const key of Object.keys(story)) delete story[key];
  SceneData.sceneData = { constant_lib: constants } as unknown as SystemPackageData;
  packageRoot();
});
afterEach(() => {
  SceneData.sceneData = undefined;
  upper.mainManager = undefined;
});

// Positions in "#v{key}" count from 1: `this.int-1` holds 1, so `this.list-0-#v{this.int-1}` reads
// element 0, 'a'. A key without further steps returns the reference itself; its source is
// consulted only once a step leads into it.
it.each([
  ['this.int-0', 3],
  ['this.int-9', 0],
  ['this.str-9', ''],
  ['this.list-9', []],
  ['this.obj-9', {}],
  ['this.list-9-0', null],
  ['this.list-0.0', 'a'],
  ['this.list-0-1.bag.size', 7],
  ['this.list-0-#v{this.int-1}', 'a'],
  ['this.list-0.length', null],
  ['this.obj-0.constructor', null],
  // A reference reads as what it stands for, and its own members go before
  ['this.obj-1', { sourceKey: 'this.constant_lib-0-0', own: 1 }],
  ['this.obj-1.name', 'Sword'],
  ['this.obj-1.own', 1],
  ['this.list-0-2.int1', 4],
  // One that leads to itself
  ['this.obj-2.a', null],
  ['this.constant_lib-0-0.name', 'Sword'],
  ['sys_constant_lib', null],
  ['this.constant_lib-7', null],
  ['this.p.in-0', null],
  ['this.static_int-4', 0],
  ['root.int-3', 12],
  ['sys_root.int-3', null],
  ['this.int', null],
  ['this.other-0', null],
  ['this', null],
  ['', undefined],
])('reads %j', (key, value) => {
  const { store } = openStore();
  store.setValue('this.int-0', 3);
  store.setValue('this.int-1', 1);
  const reference = { sourceKey: 'this.constant_lib-0-0' };
  // Element 1 has a wrapped member, so `bag.size` passes through `data`. Element 2 is a reference
  // met halfway along a key, which takes another path than one lying in the slot itself, as in
  // `this.obj-1`.
  store.setValue('this.list-0', ['a', { bag: { type: 'obj', data: { size: 7 } } }, reference]);
  store.setValue('this.obj-1', { ...reference, own: 1 });
  // Reading `a` asks for the source, which is the same key again. The limit on nested reads ends
  // this with null.
  store.setValue('this.obj-2', { sourceKey: 'this.obj-2.a' });
  story['root.int-3'] = 12;
  expect(store.getValue(key)).toEqual(value);
});

it('creates a variable when it is read, and saves what it holds', () => {
  const { store } = openStore();
  expect(store.getSaveData()).toEqual({ isCallerType: 0 });
  // The read alone puts a 0 into the table, which is why the save has `int: { 5: 0 }`.
  store.getValue('this.int-5');
  store.setValue('this.list-0.2', 'third');
  store.setValue('this.obj-0.name', 'fox');
  // Incoming parameters are kept as keys, outgoing ones as the values they have at this moment:
  // 'fox', not the key.
  store.setInOutData(['this.int-5'], ['this.obj-0.name']);
  store.isCallerType = 1;
  const save = JSON.parse(JSON.stringify(store.getSaveData()));
  expect(save).toEqual({
    isCallerType: 1,
    int: { 5: 0 },
    list: { 0: [null, null, 'third'] },
    obj: { 0: { name: 'fox' } },
    inData: ['this.int-5'],
    outData: ['fox'],
  });

  const { store: other, changes } = openStore();
  other.restoreData(save, { obj: { 0: { alias: 'Pet' } } });
  // One notice per kind, not per variable, since a restore swaps whole tables.
  expect(changes).toEqual(['this.int', 'this.str', 'this.list', 'this.obj', 'this.p.in', 'this.p.out']);
  expect(other.getValue('this.obj-0.name')).toBe('fox');
  // Constants aren't part of the save; the restore takes them from SceneData again.
  expect(other.getValue('this.constant_lib-0-0.int1')).toBe(4);
  expect(other.getTypeByKey('this.obj-0.name')).toEqual({ name: 'Pet', type: '显示实例属性' });
  expect(other.getSaveData()).toEqual(save);
  // Tables are replaced, not merged, so nothing of the earlier save remains.
  other.restoreData({});
  expect(other.getSaveData()).toEqual({ isCallerType: 0 });
});

it('writes into wrappers, and never into what a reference stands for', () => {
  const { store, changes } = openStore();
  const hp = { type: 'int', data: 3 };
  store.setValue('this.int-0', hp);
  // The slot already holds a wrapper, so only its `data` changes, and `hp`, being that same
  // object, changes with it.
  store.setValue('this.int-0', 0);
  expect([store.getValue('this.int-0'), hp]).toEqual([0, { type: 'int', data: 0 }]);

  store.setValue('this.obj-1', { sourceKey: 'this.constant_lib-0-0' });
  // Lands as a member of the reference object, where it goes before the 4 of the source.
  store.setValue('this.obj-1.int1', 5);
  expect(store.getValue('this.obj-1.int1')).toBe(5);
  expect(store.getValue('this.constant_lib-0-0.int1')).toBe(4);
  // The list found here belongs to the constants. The store sees that `this.obj-1` doesn't hold it
  // itself and writes an extended copy there.
  store.ListPush('this.obj-1.marks', 'new');
  expect(store.getValue('this.obj-1.marks')).toEqual(['old', 'new']);
  expect(store.getValue('this.constant_lib-0-0.marks')).toEqual(['old']);
  expect(() => store.ListPush('this.constant_lib-0-0.marks', 'new')).toThrow();

  changes.length = 0;
  store.setValue('this.int-1', 2);
  // `this.int-1` is 2, so the write goes to position 1, and the notice carries the resolved key
  // `this.list-0-1`.
  store.setValue('this.list-0-#v{this.int-1}', 'b');
  store.ListPush('this.list-0', 'c');
  // The read inside ListPush has already created an empty list, so this appends in place and tells
  // of one change.
  store.ListPush('this.list-1', 'first');
  expect(changes).toEqual(['this.int-1', 'this.list-0-1', 'this.list-0', 'this.list-1']);
  expect([store.getValue('this.list-0'), store.getValue('this.list-1')]).toEqual([
    [null, 'b', 'c'],
    ['first'],
  ]);
});

it.each([
  'this.constant_lib-0-0.int1',
  'this.other-0',
  'this.int',
  'this',
  '',
  'this.obj-0.missing.name',
  'this.obj-0.__proto__.polluted',
  'this.list-0-5000000',
])('refuses to write at %j', key => {
  const { store, changes } = openStore();
  expect(() => store.setValue(key, 1)).toThrow();
  // Notices go out only after a write has succeeded, so a refused one stays silent.
  expect(changes).toEqual([]);
  expect(({} as { polluted?: unknown }).polluted).toBeUndefined();
});

it('shares static values between scenes, and hands story values to the story', () => {
  const { store: one, scene, changes } = openStore();
  const { store: other } = openStore();
  one.isCallerType = 1;
  one.setValue('this.static_int-2', 8);
  expect(other.getValue('this.static_int-2')).toBe(8);
  // A static write returns before this store's own notice and before the step that informs the
  // story.
  expect(changes).toEqual([]);
  one.setValue('root.int-3', 5);
  expect(story).toEqual({ 'root.int-3': 5 });
  expect(scene.syncUpdateRootData).not.toHaveBeenCalled();

  // Its own values may be parameters that the story follows.
  one.setValue('this.int-0', 1);
  // With `false` the value is stored and watchers are told, but the story isn't: hence two notices
  // for this key and one sync call.
  one.setValue('this.int-0', 2, false);
  expect(scene.syncUpdateRootData.mock.calls).toEqual([['this.int-0', 1]]);
  expect(changes).toEqual(['root.int-3', 'this.int-0', 'this.int-0']);
  expect(() => upper.mainManager!.staticDataManager.setValue('root.int-3', 1)).toThrow();
});

it('puts values into texts, and positions into keys', () => {
  const { store } = openStore();
  store.setValue('this.int-0', 3);
  // "$&" has a special meaning in replacement strings of `String.replace`; it has to come out
  // unchanged. As a position, this text gives NaN.
  store.setValue('this.str-0', '$& abc');
  store.setValue('this.list-0', [1, { a: 2 }]);
  expect(store.cheakBineText('#v{this.int-0} #v{this.str-0} #v{this.str-1}')).toBe('2 NaN -1');
  expect(store.replaceI('#i{this.int-0}, #i{this.str-0}, #i{this.list-0}, #i{this.constant_lib-9}.')).toBe(
    '3, $& abc, [1,{"a":2}], .',
  );
});

it('takes parameters: copies, lists of references, and defaults', () => {
  const { store } = openStore();
  const error = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const list = [1];
  // Values and keys pair up by index. A reference bound for a `this.list` key becomes one
  // reference per element, so the two rows give two; a source that holds no list gives an empty
  // one.
  const values = [list, { sourceKey: 'this.constant_lib-0' }, { sourceKey: 'root.list-1' }, 1, 2];
  store.registRootData(values, ['this.list-1', 'this.list-2', 'this.list-3', '', 'this.int-0']);
  // Parameters are copied when taken, so this later change doesn't reach the store.
  list.push(2);
  expect(store.getValue('this.list-1')).toEqual([1]);
  expect(store.getValue('this.list-2')).toEqual([
    { sourceKey: 'this.constant_lib-0-0' },
    { sourceKey: 'this.constant_lib-0-1' },
  ]);
  expect(store.getValue('this.list-3')).toEqual([]);
  // A parameter without a place doesn't keep the others out.
  expect(store.getValue('this.int-0')).toBe(2);
  // The one report is for the empty key, whose failure is caught on its own.
  expect(error).toHaveBeenCalledOnce();
  error.mockRestore();

  // Only null and undefined count as missing, so the 0 stays. A default is a key, not a literal:
  // '5' names no variable and gives null.
  const definitions = [{}, { default_value: 'this.int-0' }, { default_value: '5' }];
  expect(store.cheakDefaultIndata([0, undefined, null, null], definitions)).toEqual([0, 2, null, null]);
});

it('knows widgets, names and pictures', () => {
  const { store } = openStore();
  expect([store.getPropByAlias('hero', 'width'), store.getPropByAlias('nobody', 'width')]).toEqual([
    'its width',
    0,
  ]);
  store.registRootData([], [], { int: { 3: { alias: 'Health' } } });
  // A label depends on the shape of the key: a position after the slot makes a list element, a
  // further dot makes a property, and an unknown kind gets an empty name and type.
  const types = ['this.int-3', 'this.str-0', 'this.list-0-1', 'this.constant_lib-0-0.name', 'this.p.in-0'];
  expect(types.map(key => Object.values(store.getTypeByKey(key)).join())).toEqual([
    'Health,显示数值',
    ',显示字符串',
    ',显示数组元素',
    ',显示常量库一个属性',
    ',',
  ]);

  const picture = { type: 'string', data: `${HTTPURL.CDN_URL}res_ver3/7/hat.png` };
  // The search goes down through lists and plain objects. The same picture lies in two places and
  // is listed twice, while 'hat' lacks the mark of a material address.
  store.setValue('this.obj-0', { name: { type: 'string', data: 'hat' }, looks: [picture, { picture }] });
  expect(store.getPreLoadData()).toEqual([picture.data, picture.data]);
});

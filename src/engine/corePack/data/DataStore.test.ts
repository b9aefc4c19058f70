import { afterEach, expect, it, vi } from 'vitest';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import { constants, freshStore } from '../../../../tests/kit/freshStore';
import { PublicWatch } from '../../root/PublicWatch';
import type { SystemPack } from '../../sal/SYSInterface';
import { CoreObserver } from '../CoreObserver';
import { DataStore, type ValuesFile } from './DataStore';
import { ProjectMgr } from './ProjectMgr';

/** All that was told, in order. */
let told: unknown[];

/** The store of a story that just began, with an ear on everything that it tells. */
function openStore(...story: Parameters<typeof freshStore>) {
  const fresh = freshStore(...story);
  told = [];
  const { observe } = PublicWatch.instance;
  const names = [
    'sendStoreData',
    'change_var_value',
    'change_sys_value',
    'change_string_value',
    'translated',
  ];
  for (const name of [...names, 'checkAutoSameOperate']) {
    observe.removeAllWatch(name);
    observe.watch(name, value => told.push([name, structuredClone(value)]));
  }
  CoreObserver.instance.watchToast(text => told.push(['toast', text]));
  return fresh;
}

afterEach(() => {
  CoreObserver.instance.dispose();
  fakeUpper({ systemPack: undefined, dataProgressMgr: undefined });
  ProjectMgr.workPlaySid = 2;
  vi.unstubAllGlobals();
});

/** A work with two numbers, two system values, a system list, terms and a kept value. */
const FILE: ValuesFile = {
  values: [
    { index: 0, key_name: 'gold' },
    { index: 1, key_name: 'luck' },
  ],
  system_value: [
    { index: 0, var_val: '10', var_type: 1 },
    { index: 1, var_val: 'Ann', var_type: 'String' },
  ],
  term_list: [
    { index: 0, term_name: 'Key' },
    { index: 1, term_name: 'Secret', isHidden: 1 },
  ],
  pc_desktop_data: { sys_list: [['a', 'b']], plus_values: [{ index: 4, key_name: 'runs' }] },
};

it('a missing value reads as the default of its kind and is not stored', () => {
  const { store } = freshStore();
  expect([
    store.getValue(DataStore.VAR, 5),
    store.getValue(DataStore.STRING, 5),
    store.getValue(DataStore.SYS_VAR, 5),
    store.getValue(DataStore.QUERYSTR, 5),
    store.getValue(DataStore.PLUS_VAR, 5),
    store.getValue(DataStore.TERM, 5),
    store.getValue(DataStore.LIST, 5),
    store.getValue(DataStore.OBJ, 5),
  ]).toEqual([0, '', 0, '', 0, {}, [], {}]);
  expect(store.save()).toEqual({ data_ver: 2 });
});

it.each([
  ['int', '10', 10],
  [1, ' -3 apples', -3],
  ['1', '2.9', 2],
  [1, '', 0],
  ['String', '10', '10'],
  [2, '', ''],
  ['Image', 'fox.png', 'fox.png'],
  ['other', '1', undefined],
])('a system value of type %j that holds %j is %j', (var_type, var_val, value) => {
  const { store } = freshStore({ values: [], system_value: [{ index: 0, var_type, var_val }] });
  expect(store.getValue(DataStore.SYS_VAR, 0)).toBe(value);
});

it('a changed number is toasted, stored, logged and told, in this order', () => {
  const { store, host } = openStore(FILE);
  store.watch(DataStore.VAR, (key, value) => told.push(['watch', key, value, store.getVal('root.int-1')]));
  store.setValue(DataStore.VAR, 1, 12, true, '*=', 3);
  const names = [
    { index: 0, key: 'gold' },
    { index: 1, key: 'luck', value: 12 },
  ];
  expect(told).toEqual([
    ['toast', 'luck × 3&nbsp;&nbsp;&nbsp;&nbsp;当前luck 12'],
    ['sendStoreData', names],
    ['change_var_value', { key: 1, value: 12 }],
    ['checkAutoSameOperate', '1|1'],
    ['watch', 1, 12, 12],
  ]);
  expect(host.log).toEqual([
    ['改变了变量', 'key:', 1, 'value:', 12],
    ['自定义数值', 'key:', 1, 'value:', 12],
  ]);
});

it('a change is toasted only when asked for, and only for an operator that changes something', () => {
  const { store } = openStore(FILE);
  const toasts = (operator: string, isShown = true) => {
    told = [];
    store.setValue(DataStore.PLUS_VAR, 4, 2, isShown, operator, 1);
    return told;
  };
  expect(toasts('+=')).toEqual([['toast', 'runs + 1&nbsp;&nbsp;&nbsp;&nbsp;当前runs 2']]);
  expect([toasts('>='), toasts('+=', false)]).toEqual([[], []]);
  expect(store.getValue(DataStore.PLUS_VAR, 4)).toBe(2);
});

it('system values and terms take texts, and only where the work defines them', () => {
  const { store } = openStore(FILE);
  store.setValue(DataStore.SYS_VAR, 7, 1);
  store.setValue(DataStore.TERM, 1, 1);
  expect(told).toEqual([]);
  store.setValue(DataStore.SYS_VAR, 0, 15, 1, '+=', 5);
  const sysValue = { index: 0, var_val: '15', var_type: 1 };
  expect(told).toEqual([
    ['change_sys_value', { sysValue, conditionType: '+=', changeVar: 5, isShowAni: 1 }],
    ['checkAutoSameOperate', '0|0'],
  ]);
  told = [];
  store.setValue(DataStore.TERM, 0, 3);
  const term = { index: 0, term_name: 'Key', term_val: '3' };
  expect([store.getValue(DataStore.TERM, 0), store.getAllvalue('term')]).toEqual([term, [term]]);
  store.getValue(DataStore.TERM, 1);
  expect(told).toEqual([
    ['translated', term],
    ['translated', null],
  ]);
});

it('a text of the library never names itself, and a number in it reads as text', () => {
  const { store } = openStore();
  store.setValue(DataStore.QUERYSTR, 3, '#q[3]a#q[4]#q[3]');
  expect(told).toEqual([['change_string_value', { key: 3, value: 'a#q[4]' }]]);
  expect(store.getValue(DataStore.QUERYSTR, 3)).toBe('a#q[4]');
  store.setValue(DataStore.QUERYSTR, 3, 0);
  expect(store.getValue(DataStore.QUERYSTR, 3)).toBe('0');
});

it('a fresh reading has the values of the file again, system lists included', () => {
  const { store } = openStore(FILE);
  const start = store.save();
  expect(start).toEqual({
    data_ver: 2,
    dataSys: { 0: FILE.system_value![0], 1: FILE.system_value![1] },
    dataSysList: { 0: ['a', 'b'] },
  });
  (store.getVal('sys_root.list-0') as unknown[]).pop();
  store.setValue(DataStore.SYS_VAR, 0, 99);
  store.setValue(DataStore.VAR, 0, 5);
  store.dispose();
  DataStore.instance.init();
  expect(DataStore.instance.save()).toEqual(start);
  expect(DataStore.instance.debugVar).toEqual([
    { index: 0, key: 'gold' },
    { index: 1, key: 'luck' },
  ]);
});

it('with the value bar every system value begins where the bar does', () => {
  ProjectMgr.workPlaySid = 3;
  const bar = { progressData: { value_area: { start_value: '40' } } };
  fakeUpper({ dataProgressMgr: bar });
  const { store } = openStore(FILE);
  expect(store.getValue(DataStore.SYS_VAR, 0)).toBe(40);
});

it('a save shares nothing with the store and puts back what was, but not terms and kept values', () => {
  let staticData: unknown;
  fakeUpper({
    systemPack: {
      isActive: () => false,
      getStaticData: () => staticData,
      saveStaticData: data => {
        staticData = data;
      },
    } as Partial<SystemPack>,
  });
  const { store } = openStore(FILE, constants({ name: 'Sword' }));
  staticData = { shop: 1 };
  store.setVal('root.int-0', 1);
  store.setVal('root.obj-0.name', 'Ann');
  store.setVal('root.list-0', [1]);
  store.setValue(DataStore.STRING, 0, 'text');
  const saved = store.save();
  const text = JSON.stringify(saved);

  const watcher = vi.fn();
  store.watch(DataStore.VAR, watcher);
  (store.getVal('root.list-0') as unknown[]).push(2);
  store.setVal('root.obj-0.name', 'Bob');
  store.setVal('root.int-9', 1);
  store.setValue(DataStore.TERM, 0, 'seen');
  store.setValue(DataStore.PLUS_VAR, 4, 7);
  staticData = { shop: 2 };
  expect(JSON.stringify(saved)).toBe(text);

  watcher.mockClear();
  store.restore(saved);
  expect(store.save()).toEqual(saved);
  expect(staticData).toEqual({ shop: 1 });
  store.restore({ data_ver: 1 });
  expect(staticData).toEqual({ shop: 1 });
  expect([store.getValue(DataStore.PLUS_VAR, 4), store.getValue(DataStore.TERM, 0).term_val]).toEqual([
    7,
    'seen',
  ]);
  expect(store.getVal('root.constant_lib-0-0.name')).toBe('Sword');
  told = [];
  store.setVal('root.int-0', 2);
  expect([watcher.mock.calls.length, told.length]).toEqual([0, 3]);
});

it('a value that stands in several places is one after a load, too', () => {
  const { store } = openStore(FILE);
  const hero = { name: 'Ann', bag: ['rope'] };
  store.setVal('root.obj-0', hero);
  store.setVal('root.list-1', [hero, hero.bag, { name: 'Bob' }]);
  store.setVal('root.list-0', [store.getVal('root.list-1')]);
  store.restore(JSON.parse(JSON.stringify(store.save())));
  store.setVal('root.obj-0.name', 'Eve');
  store.setVal('root.list-1.1.0', 'lamp');
  const party = [{ name: 'Eve', bag: ['lamp'] }, ['lamp'], { name: 'Bob' }];
  expect([store.getVal('root.list-1'), store.getVal('root.list-0')]).toEqual([party, [party]]);
});

it('a save of an older build is read in its own form', () => {
  const { store } = openStore();
  const old = (...values: unknown[]) => ({
    _data: { _keys: values.map((_, at) => `${at}`), _values: values },
  });
  store.setVal('root.list-0', ['gone']);
  store.restore({ dataVar: old(1, 2), dataStr: old('text'), dataObj: old({ a: 1 }) });
  expect(store.save()).toEqual({
    data_ver: 2,
    dataVar: { 0: 1, 1: 2 },
    dataStr: { 0: 'text' },
    dataObj: { 0: { a: 1 } },
  });
});

it('a save knows how much there was, and the work what it is: whatever came later begins', () => {
  const { store } = openStore(FILE);
  store.setValue(DataStore.SYS_VAR, 0, 0);
  store.setVal('sys_root.list-0', []);
  const saved = { ...store.save() };
  const named = (index: number, key_name: string, var_val: string, var_type: string | number = 'int') => ({
    index,
    key_name,
    var_type,
    var_val,
  });
  const free = named(2, '', '0');
  saved.dataSys = { ...saved.dataSys, 2: free, 3: named(3, 'age', '9'), 4: named(4, '', '7') };
  const later = [
    named(0, 'trust', '10'),
    named(1, 'friends', '2'),
    named(2, 'guards', '3'),
    named(3, 'years', '1', 1),
    named(4, 'mood', '5'),
    named(5, 'fame', '6'),
  ];
  store.init({ ...FILE, system_value: later, pc_desktop_data: { sys_list: [['a', 'b'], ['c']] } });
  store.restore(saved);
  const kept = later.map((value, at) => ({ ...value, var_val: ['0', '2', '3', '9', '7', '6'][at] }));
  expect(store.save()).toEqual({
    data_ver: 2,
    dataSys: Object.fromEntries(kept.entries()),
    dataSysList: { 0: [], 1: ['c'] },
  });
});

/*
 * Pins down what becomes of the codes in a story's texts: how values take their place, how display
 * codes and terms are taken out, and how wide a text counts. The replacement cases start from one
 * small store, whose values show up in the expected texts; the stripping cases depend on their
 * input alone. Two cases use values that refer to each other or to themselves, where replacement
 * must still end.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { freshStore } from '../../../tests/kit/freshStore';
import { BaseDataStore } from '../corePack/data/BaseDataStore';
import { DataStore } from '../corePack/data/DataStore';
import { UtilFun } from './UtilFun';
import { Utils } from './Utils';

afterEach(() => vi.unstubAllGlobals());

function openStory(): DataStore {
  const { store } = freshStore({
    values: [],
    system_value: [{ index: 1, var_val: 'Ann', var_type: 'String' }],
    term_list: [{ index: 2, term_name: 'Key' }],
  });
  store.setValue(DataStore.VAR, 1, 5);
  store.setValue(DataStore.VAR, 2, 7.5);
  store.setValue(DataStore.PLUS_VAR, 1, 3);
  store.setValue(DataStore.QUERYSTR, 1, '#V[2]');
  // These signs are special in a replacement string of String.replace; they come out as written
  // only because values are inserted through functions.
  store.setValue(DataStore.QUERYSTR, 2, '$& $1');
  store.setVal('root.list-1', ['a', 'b']);
  return store;
}

it.each([
  ['Gold: #V[1] / #v[2]', 'Gold: 5 / 7.5'],
  ['#X[1]#Sys[1]#V[9]', '3Ann0'],
  ['#t[2] and [extra]', '#t[{"text":"Key","url":"","index":2}] and [extra]'],
  ['#t[{"text":"Old"}]#t[9]', '#t[{"text":"Old"}]#t[{"url":"","index":9}]'],
  ['#q[1]', '7.5'],
  ['#q[2]', '$& $1'],
  ['Hello \u3000\n', 'Hello'],
  ['   ', ''],
  ['', ''],
  ['#v{ root.int-1 }, #v{root.int-1}', '5, 5'],
  ['#v{root.list-1} #v{nowhere}.', 'a,b .'],
  ['#W[1]#S[xl]', '#W[1]#S[xl]'],
])('%j is shown as %j', (text, shown) => {
  openStory();
  expect(Utils.replaceVTX(text)).toBe(shown);
});

it('texts that name each other end', () => {
  const store = openStory();
  // Each round through the two texts adds one "a", so no pass leaves the text unchanged and only a
  // limit ends it.
  store.setValue(DataStore.QUERYSTR, 1, 'a#q[2]');
  store.setValue(DataStore.QUERYSTR, 2, '#q[1]');
  expect(Utils.replaceVTX('#q[1]')).toMatch(/^a+#q\[\d\]$/);
});

it('texts that name themselves again and again, and values that lead to themselves, end soon', () => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => {});
  const store = openStory();
  store.setVal('root.obj-1', { a: 'a#v{root.obj-1.a}'.repeat(40), b: 1 });
  store.setVal('root.obj-2', { sourceKey: 'root.obj-2.c' });
  store.setVal('root.int-1', '#t[2]'.repeat(40));
  // The value of root.obj-1.a has 17 * 40 = 680 characters, so 40 codes would bring 27,200 at the
  // first level alone, more than the length allowed below.
  const codes = '#v{root.obj-1.a}#v[1]'.repeat(40);
  expect(Utils.replaceVTX(`${codes}#v{root.obj-2.c}!`).length).toBeLessThan(20_000);
  expect(Utils.replaceVTX('#v{root.obj-2.c} #v{root.obj-1.b}')).toBe(' 1');
  expect(told.mock.calls.join()).toMatch(/too long.*"#v{root.obj-1.a}.*"root.obj-2.c" leads on/);
  told.mockRestore();
});

it('a replayed line has the values of its time, but for those found by a path', () => {
  const store = openStory();
  const then = new BaseDataStore();
  then.restore(store.save());
  store.setValue(DataStore.VAR, 1, 6);
  // The numbered code reads the kept 5, the path the present 6.
  expect(Utils.replaceVTX('#V[1]#v{root.int-1}  ', then, false)).toBe('56  ');
});

/**
 * The name holds a "]", so a search that ended a term at the first one would cut its record short.
 */
const TERM = '#t[{"text":"Key [2]","url":"","index":2}]';

it.each([
  // text, without show codes, without any, as an effect's text
  ['#W[1.5]Hi#S[xxl]#c[255,0,0]#P[c]#B[on]#u[off]#=#>', 'Hi', 'Hi', 'Hi'],
  ['#v[3]#Q[1]#x[1]!', '#v[3]#Q[1]#x[1]!', '#x[1]!', '!'],
  [`The ${TERM}.`, `The ${TERM}.`, 'The Key [2].', 'The Key [2].'],
  ['a#hb', 'a#hb', 'ab', ''],
  ['#H text', '#H text', ' text', '#H text'],
  ['#&gt;1#&gt;2', '1#&gt;2', '1#&gt;2', '#&gt;1#&gt;2'],
  ['#t[3]', '#t[3]', '#t[3]', ''],
  ['', '', '', ''],
])('%j loses its codes', (text, shown, plain, effect) => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  expect([Utils.filterVTX(text), UtilFun.filterAllVTX(text), Utils.replaceEffectText(text)]).toEqual([
    shown,
    plain,
    effect,
  ]);
});

it('a term that cannot be read stays, with all that follows it', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(console, 'log').mockImplementation(() => {});
  // Each search starts from the front and would meet the broken record again for ever, so the
  // readable term behind it stays too.
  expect(Utils.filterTerm(`${TERM}#t[{broken}]${TERM}`)).toBe(`Key [2]#t[{broken}]${TERM}`);
  expect(error).toHaveBeenCalledWith('词条过滤报错 Utils.filterTerm');
});

it('wide characters count twice', () => {
  expect([Utils.getStrRealLength('ab中^'), Utils.getStrRealLength(undefined)]).toEqual([6, 0]);
});

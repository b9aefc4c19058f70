/*
 * Runs the value events as small scripts on a scene's store and checks what the store holds
 * afterwards. One table covers the plain cases; the tests after it cover refused targets, story
 * values, copies, late values, comparisons and the closing of a scene. The result of run tells
 * whether the script got to its end; with a late value it takes a later onUpdate to get there.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { quietConsole, sceneScript } from '../../../../../tests/kit/scenes/sceneScript';
import { ProjectMgr } from '../../../../engine/corePack/data/ProjectMgr';
import type { SystemPackageData } from '../../../../engine/corePack/file/systemDocument';
import { NPromise } from '../../../../engine/utils/NPromise';
import { SceneData } from '../../../SceneData';
import type { AnyEvent } from '../../EventFactory';
import { CompareVar } from '../flow/CompareVar';
import { GetVar } from './GetVar';
import { ListClear } from './ListClear';
import { ListInsert } from './ListInsert';
import { ListPop } from './ListPop';
import { ListPush } from './ListPush';
import { SetLength } from './SetLength';
import { SetList } from './SetList';
import { SetObj } from './SetObj';
import { SetString } from './SetString';
import { SetVar } from './SetVar';
import { StrSplit } from './StrSplit';

// One test mocks the console and another sets isAlone to false; neither may reach the next test.
afterEach(() => {
  vi.restoreAllMocks();
  ProjectMgr.isAlone = true;
});

const INT = 'this.int-0';
const TEXT = 'this.str-0';
const LIST = 'this.list-0';
/**
 * An operand with its value in the script; as a position it counts from 0.
 */
const fixed = (c_value: unknown) => ({ c_type: 5, c_value });
/**
 * An operand that names a key; as a position it counts from 1.
 */
const variable = (key: string) => ({ c_type: 16, key });
/**
 * In these tests key 0 adds, 2 multiplies, 3 divides and rounds down (-7 by 2 gives -4), 4
 * replaces and 5 asks whether the target is greater.
 */
const change = (target: string, key: number, value: unknown) => ({
  var_operate: variable(target),
  key,
  var_operated: fixed(value),
});
/**
 * What takeFrom leaves for a row of the constants, counted from 0.
 */
const constant = (at: number) => ({ sourceKey: `this.constant_lib-0-${at}` });

/**
 * The same key is written before and read after, so StrSplit with its result in LIST shows that
 * the source text stays 'a,b'.
 */
type Case = [event: new () => AnyEvent, argv: object, key: string, before: unknown, after: unknown];

// this.int-1 holds 2 in these cases: as a position it means index 1, so popping there turns [1, 2,
// 3] into [1, 3], and #v{this.int-1} leads to row 1. this.p.in-4 has no value, which a list keeps
// as null and a push turns into {}. StrSplit cuts the JSON text, so the pieces of 'a,b' still
// carry the quotes, and a howmany of -1 drops the last piece.
it.each<Case>([
  [SetVar, change(INT, 3, 2), INT, -7, -4],
  [SetVar, change(INT, 0, ''), INT, 7, 7],
  [SetVar, change(INT, 2, null), INT, 7, 0],
  [SetVar, change(INT, 0, '3'), INT, '12', 15],
  [SetVar, change('this.obj-0.a', 0, 1), 'this.obj-0.a', 'a', Number.NaN],
  [SetString, change('this.obj-0.a', 0, 'a'), 'this.obj-0.a', 0, '0a'],
  [SetString, change(TEXT, 0, 'a'), TEXT, '', 'a'],
  [SetString, change(TEXT, 4, 1.5), TEXT, 'x', '1.5'],
  [SetString, change(TEXT, 4, { a: [1] }), TEXT, 'x', '{"a":[1]}'],
  [SetString, change(TEXT, 4, [1, null, ['b']]), TEXT, 'x', '1,null,b'],
  [SetString, change(TEXT, 1, 'a'), TEXT, 'x', 'x'],
  [SetString, change(TEXT, 99, 'a'), TEXT, 'x', 'x'],
  [SetObj, { source_obj: 'this.int-9', target_obj: 'this.obj-0' }, 'this.obj-0', { a: 1 }, {}],
  [SetObj, { source_obj: 'this.constant_lib-0-#v{this.int-1}', target_obj: LIST }, LIST, [], constant(1)],
  [
    SetList,
    { source_obj: [INT, 'this.p.in-4', 'this.constant_lib-0-1'], target_obj: LIST },
    LIST,
    0,
    [0, null, constant(1)],
  ],
  [SetList, { source_obj: TEXT, target_obj: TEXT }, TEXT, '[1, 2]', [1, 2]],
  [SetList, { source_obj: TEXT, target_obj: TEXT }, TEXT, 'no JSON', 'no JSON'],
  [SetList, { source_obj: 'this.constant_lib-0', target_obj: LIST }, LIST, 0, [constant(0), constant(1)]],
  [SetList, { source_obj: 'this.constant_lib-0-0.name', target_obj: LIST }, LIST, [1], []],
  [ListPush, { target: LIST, obj: { c_value: 0 } }, LIST, [1], [1, 0]],
  [
    ListPush,
    { target: LIST, obj: ['this.int-1', 'this.p.in-4', 'this.constant_lib-0-1'] },
    LIST,
    0,
    [2, {}, constant(1)],
  ],
  [ListPop, { target: LIST }, LIST, [1, 2], [1]],
  [ListPop, { target: LIST }, LIST, [], []],
  [ListPop, { target: LIST, indexOperate: fixed(2) }, LIST, [3, 0, 5], [3, 0]],
  [ListPop, { target: LIST, indexOperate: fixed(1) }, LIST, [3, 0, 5], [3, 0, 5]],
  [ListPop, { target: LIST, indexOperate: fixed(null) }, LIST, [3, 0, 5], [0, 5]],
  [ListPop, { target: LIST, indexOperate: variable('this.int-1') }, LIST, [1, 2, 3], [1, 3]],
  [ListInsert, { target: LIST, obj: 'this.int-1' }, LIST, 0, [2]],
  [ListInsert, { target: LIST, obj: 'this.p.in-4', indexOperate: fixed(1) }, LIST, [1, 3], [1, null, 3]],
  [ListInsert, { target: LIST, obj: { c_value: 'x' }, indexOperate: fixed(1) }, LIST, 0, []],
  [
    ListInsert,
    { target: LIST, obj: { c_value: 'x' }, indexOperate: variable('this.int-1') },
    LIST,
    [1, 2],
    [1, 'x', 2],
  ],
  [
    ListInsert,
    { target: LIST, obj: { c_value: 'x' }, indexOperate: fixed(-4), replace: 1 },
    LIST,
    [1, 2],
    ['x', 2],
  ],
  [
    ListInsert,
    { target: LIST, obj: { c_value: 'x' }, indexOperate: fixed(2), replace: 1 },
    LIST,
    [1, 2],
    [1, 2, 'x'],
  ],
  [SetLength, { target: LIST, len: INT }, INT, 9, 0],
  [SetLength, { target: 'this.int-1', len: INT }, INT, 9, 0],
  [
    SetLength,
    { target: 'this.obj-0', len: 'this.obj-0' },
    'this.obj-0',
    { sourceKey: 'this.constant_lib-0' },
    2,
  ],
  [StrSplit, { target_obj: TEXT, separator: ',', result: LIST }, TEXT, 'a,b', 'a,b'],
  [StrSplit, { target_obj: TEXT, separator: ',', result: TEXT }, TEXT, 'a,b', ['"a', 'b"']],
  [StrSplit, { target_obj: TEXT, separator: ',', howmany: 2, result: TEXT }, TEXT, '1,2,3,4', ['"1', '2']],
  [StrSplit, { target_obj: TEXT, separator: ',', howmany: -1, result: TEXT }, TEXT, '1,2', ['"1']],
  [StrSplit, { target_obj: TEXT, result: TEXT }, TEXT, [1, 2], ['[1,2]']],
  [StrSplit, { separator: ',', result: TEXT }, TEXT, 'a,b', 'a,b'],
  [ListClear, { target: LIST }, LIST, 5, []],
  [ListClear, { target: INT }, INT, 0, 0],
  [GetVar, {}, INT, 1, 1],
  [CompareVar, change(INT, 5, 1), INT, 1, 1],
])('%o %j: %s %j becomes %j', (event, argv, key, before, after) => {
  // Two rows, so a reference to the whole table has length 2, while the name 'Sword' is no list
  // and gives an empty one.
  const rows = [{ data: { name: { data: 'Sword' } } }, { data: {} }];
  SceneData.sceneData = { constant_lib: [{ data: rows }] } as unknown as SystemPackageData;
  const { store, run } = sceneScript();
  store.registRootData([], []);
  store.setValue('this.int-1', 2);
  store.setValue(key, before);
  // An event that changes nothing has to finish as well, or the script would stop at it.
  expect(run([event, argv])).toBe(true);
  expect(store.getValue(key)).toEqual(after);
});

it('what is no list, or no place, changes nothing, and the script goes on', () => {
  const error = quietConsole('error');
  const { store, run } = sceneScript();
  store.setValue(TEXT, 'abc');
  const element = { c_value: 1 };
  // The first five meet a text instead of a list, or a key that the store refuses; the last one
  // shows that the script still gets through.
  const done = run(
    [ListPush, { target: TEXT, obj: element }],
    [ListInsert, { target: TEXT, obj: element }],
    [ListPop, { target: TEXT }],
    [SetVar, change('this.nowhere-0', 0, 1)],
    [SetLength, { target: LIST, len: 'nowhere' }],
    [SetVar, change(INT, 4, 7)],
  );
  expect([done, store.getValue(TEXT), store.getValue(INT)]).toEqual([true, 'abc', 7]);
  // One report for each of the first five events; the last adds none.
  expect(error).toHaveBeenCalledTimes(5);
});

it('story values are changed in the story', () => {
  const { story, run } = sceneScript();
  Object.assign(story, { 'root.int-2': 3, 'root.str-2': 'a' });
  // The operand names only a number; keyOfTarget adds the kind, so SetVar changes root.int-2 and
  // SetString root.str-2.
  const target = { c_type: 1, c_value: 2 };
  run(
    [SetVar, { var_operate: target, key: 0, var_operated: fixed(1) }],
    [SetString, { var_operate: target, key: 0, var_operated: fixed('b') }],
    // Only variables can be changed.
    [SetVar, { var_operate: fixed(1), key: 0, var_operated: fixed(1) }],
  );
  // The whole object is compared, so the event with a fixed target may not leave a stray key
  // either.
  expect(story).toEqual({ 'root.int-2': 4, 'root.str-2': 'ab' });
});

it('copies share nothing with their source', () => {
  const { store, run } = sceneScript();
  store.setValue('this.obj-0', { bag: ['a'] });
  run(
    [SetObj, { source_obj: 'this.obj-0', target_obj: 'this.obj-1' }],
    [ListPush, { target: LIST, obj: 'this.obj-0' }],
    [SetList, { source_obj: 'this.obj-0.bag', target_obj: 'this.list-1' }],
  );
  // The source grows only after the copies were made; a shared array would show 'b' in them too.
  store.ListPush('this.obj-0.bag', 'b');
  expect(['this.obj-1.bag', 'this.list-0-0.bag', 'this.list-1'].map(key => store.getValue(key))).toEqual([
    ['a'],
    ['a'],
    ['a'],
  ]);
});

it('waits for values that the platform knows; when they fail, nothing changes', () => {
  // Each request makes a new promise and puts its two functions here, so they belong to the latest
  // one.
  let settle!: (value?: unknown) => void;
  let fail!: () => void;
  const { store, run, interpreter } = sceneScript(
    () =>
      new NPromise((resolve, reject) => {
        settle = resolve;
        fail = reject;
      }),
  );
  const late = { c_type: 12 };
  const add = { var_operate: variable(INT), key: 0, var_operated: late };
  store.setValue(INT, 1);
  // The second event has to wait too: 1 plus 2, then times 10, gives 30, while the other order
  // would give 12.
  expect(run([SetVar, add], [SetVar, change(INT, 2, 10)])).toBe(false);
  settle(2);
  interpreter.onUpdate();
  expect([interpreter.finish, store.getValue(INT)]).toEqual([true, 30]);

  // An insertion would leave [30]; the failure skips it, and the next event still sets 5.
  run([ListInsert, { target: LIST, obj: INT, indexOperate: late }], [SetVar, change(INT, 4, 5)]);
  fail();
  interpreter.onUpdate();
  expect([store.getValue(LIST), store.getValue(INT)]).toEqual([[], 5]);
});

it('a loop hears what a comparison says, also when a value can’t be had', () => {
  // Each request fails at once, which only the operand of c_type 12 brings about; the fixed ones
  // need none.
  const { scene, interpreter } = sceneScript(() => new NPromise((_, reject) => reject()));
  scene._dataManager.setValue(INT, 4);
  const compare = (operated: object) => {
    // The event is set up by hand instead of through run, so that compare can be called with a
    // listener of the test's own.
    const event = new CompareVar();
    const argv = { var_operate: variable(INT), key: 5, var_operated: operated };
    event.init({ cmd_event: { code: 60411, argv } } as never, interpreter);
    const heard = vi.fn();
    event.compare(scene, heard);
    return [heard.mock.calls, event.finish];
  };
  // 4 is greater than 3 but not than 4, and a failed value counts as false. Each listener hears
  // exactly one answer, as a second call would add an entry.
  expect([fixed(3), fixed(4), { c_type: 12 }].map(compare)).toEqual([
    [[[true]], true],
    [[[false]], true],
    [[[false]], true],
  ]);
});

it('a scene that asks for an app’s account closes where there is none', () => {
  const { scene, run } = sceneScript();
  const closed = vi.fn();
  // Both functions report to one mock, so its calls also show that the loading closes before the
  // scene.
  Object.assign(scene, { closeLoading: () => closed('loading'), closeScene: closed });
  ProjectMgr.isAlone = false;
  const account = { var_operate: variable(TEXT), key: 4, var_operated: { c_type: 27 } };
  run([SetString, { ...account, paramsOutKeys: [INT] }]);
  // The keys in paramsOutKeys reach closeScene as they were given.
  expect(closed.mock.calls).toEqual([['loading'], [[INT], true]]);
});

/*
 * Checks the value commands from outside: a test puts values into a fresh store, runs a command
 * found by its script code, then reads the store, the finish flag or the recorded warnings. The
 * hooks build the store anew before each test and reset the shared switches after it. Helpers turn
 * readable operators and operands into the argument shape that the commands take. Most
 * expectations are read right after init, so those commands must settle synchronously; the login
 * is the case that stays open until a reply comes.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { base64Encode } from '../../../../../codec/base64';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { constants, type FreshStore, freshStore } from '../../../../../tests/kit/freshStore';
import { PublicWatch } from '../../../root/PublicWatch';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { CoreObserver } from '../../CoreObserver';
import type { CommandArguments } from '../../createScript/chapterScript';
import { ProjectMgr } from '../../data/ProjectMgr';
import type { StoryValue } from '../../data/storyValues';
import type { BaseCore } from '../BaseCore';
import type { BaseEvent } from './BaseEvent';
import { commandRegistry } from './commandRegistry';
import { NullEvent } from './NullEvent';
import { registerValueCommands } from './registerValueCommands';

/**
 * Values are given as texts even for numeric entries. The type decides how a change works: entry 0
 * is a String, so adding to it appends, while entries with type 1 are reckoned with.
 */
const systemValue = (index: number, var_val: string, var_type: number | string = 1) => ({
  index,
  var_val,
  var_type,
});

let story: FreshStore;
let warnings: unknown[][];

beforeEach(() => {
  // The figures matter to the tests below: number 1 is shown as Gold, and system values 3 to 6 are
  // the starting point of the money cases. The two constants are reached as root.constant_lib-0-0
  // and root.constant_lib-0-1.
  story = freshStore(
    {
      values: [{ index: 1, key_name: 'Gold' }],
      system_value: [
        systemValue(0, '12', 'String'),
        systemValue(3, '100'),
        systemValue(4, '90'),
        systemValue(5, '5'),
        systemValue(6, '7'),
      ],
    },
    constants({ name: 'Rose' }, { name: 'Iris' }),
    { SAL_request: () => {} },
  );
  warnings = [];
  // Keeps each call's whole argument list, so a test can compare both the number of warnings and
  // their wording, while the console stays quiet.
  vi.spyOn(console, 'warn').mockImplementation((...values) => warnings.push(values));
  registerValueCommands();
});
// These switches live outside the store, so a fresh store doesn't reset them. A replay flag left
// on, for instance, would keep number changes in later tests from taking effect.
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  fakeUpper({ fileMap: undefined });
  NqCommon.isBackStoreView = false;
  WindowStatic.GameInfo = undefined;
});

/**
 * Builds the command as the registry has it and calls init without arguments, then hands it back
 * so that finish can be read. The core is absent unless a test passes the parts that its command
 * uses. An unregistered code would fail at the constructor call.
 */
function run(code: number, argv: CommandArguments, core?: Partial<BaseCore>): BaseEvent {
  const Command = commandRegistry.get(code)!;
  const command = new Command({ code, argv }, core as BaseCore) as BaseEvent & { init(): unknown };
  command.init();
  return command;
}

/**
 * The position of an operator is the number by which a command knows it, so the order must not
 * change: '+=' is 0 and '=' is 4. A text that isn't listed, such as '??', becomes -1 and serves as
 * an unknown operator.
 */
const OPERATORS = ['+=', '-=', '*=', '/=', '=', '>', '>=', '<', '<=', '==', '%=', '&&', '||', '!='];

/**
 * Without further arguments the target is number 1 of the table 'var'. The tests reach other
 * targets by c_type: 0 for a system value, 17 for PlusVar, and 16 for a path, which then stands in
 * key. The operand is handed over as a value with c_type 4.
 */
function operation(
  operator: string,
  operand: StoryValue,
  c_type = 1,
  c_value: number | string = 1,
  key = '',
) {
  const type = OPERATORS.indexOf(operator);
  return { type, var_operate: { c_type, c_value, key }, var_operated: { c_type: 4, c_value: operand } };
}

describe('a number', () => {
  const change = (...data: Parameters<typeof operation>) =>
    run(ScriptCode.SET_VAR, { data: operation(...data), show_animation: 1 });

  // Results are rounded down, not towards zero: -7 / 2 is -3.5 and is kept as -4, and -2.1 as -3.
  // A text is worked out first, so '3+4' adds 7 to 10. A comparison such as '>' leaves the 7
  // alone, and an endless result is kept as 0; none of these warns.
  it.each([
    [10, '+=', '3+4', 17],
    [10, '=', '2*-3', -6],
    [7, '/=', 2, 3],
    [-7, '/=', 2, -4],
    [-7, '%=', 2, -1],
    [7, '=', 2.9, 2],
    [7, '=', -2.1, -3],
    [7, '=', true, 1],
    [7, '>', 5, 7],
    [7, '=', 'Infinity', 0],
  ])('%s %s %s gives %s', (before, operator, operand, after) => {
    story.store.setValue('var', 1, before);
    expect(change(operator, operand).finish).toBe(true);
    expect(story.store.getValue('var', 1)).toBe(after);
    expect(warnings).toEqual([]);
  });

  // Entry 0 begins as the text '12': adding 3 appends and gives '123', but subtracting 3 reckons
  // with 123 and gives '120', again stored as a text. The path shows that a plain assignment may
  // also turn a number into a text.
  it('of any table changes, and a text grows by what is added to it', () => {
    change('+=', 4, 17, 2);
    expect(story.store.getValue('PlusVar', 2)).toBe(4);
    story.store.setVal('root.obj-1.count', 5);
    change('+=', 4, 16, '', 'root.obj-1.count');
    expect(story.store.getVal('root.obj-1.count')).toBe(9);
    change('=', 'a word', 16, '', 'root.obj-1.count');
    expect(story.store.getVal('root.obj-1.count')).toBe('a word');
    change('+=', 3, 0, 0);
    expect(story.store.getValue('sysvar', 0)).toBe('123');
    change('-=', 3, 0, 0);
    expect(story.store.getValue('sysvar', 0)).toBe('120');
  });

  // Each case adds 5 to the text '10', so 15 means that it was read as a number and 105 that it
  // was joined. System value 0 joins because it is declared a String.
  it.each([
    // A system value is kept as a text, whatever it is.
    ['sys_root.int-3', '10', 15],
    ['sys_root.int-0', '10', 105],
    ['sys_root.int-#v{root.int-8}', '10', 15],
    // Scenes may have put a text there.
    ['root.int-1', '10', 15],
    ['root.plus_int-1', '10', 15],
    ['root.str-1', '10', 105],
    ['root.obj-1.count', '10', 105],
  ])('at the path %s is reckoned with, a text joined', (path, before, after) => {
    // Must be set before the path is used: the case with #v{root.int-8} then leads to
    // sys_root.int-4.
    story.store.setVal('root.int-8', 4);
    story.store.setVal(path, before);
    change('+=', 5, 16, '', path);
    // Number() makes a result that is stored as a text comparable with the figures in the table.
    expect(Number(story.store.getVal(path))).toBe(after);
  });

  // The warning names the c_type of the target. Five unusable operands and the unknown operator
  // give six warnings with 1, and the target with c_type 3 gives the last one. The command still
  // finishes each time, so a bad operand doesn't hold up the story.
  it('stays as it is when target, operator or operand are none, with a warning', () => {
    story.store.setValue('var', 1, 8);
    const operands = ['', 'abc', 'alert(1)', undefined, { a: 1 }];
    for (const operand of operands) expect(change('+=', operand).finish).toBe(true);
    change('??', 1);
    change('+=', 1, 3, 1);
    expect(story.store.getValue('var', 1)).toBe(8);
    expect(warnings).toEqual([...Array(6).fill(1), 3].map(type => [`这个不是正常的数值操作项 ${type}`]));
  });

  it('stays as it is while the story is replayed', () => {
    NqCommon.isBackStoreView = true;
    // The command has to finish although it changes nothing, or a replay would wait at it; 0 is
    // the value the fresh store began with.
    expect([change('+=', 1).finish, story.store.getValue('var', 1)]).toEqual([true, 0]);
  });

  // The zero is recognised in each of its forms: number, text and false. Once GameInfo is set, a
  // further division by zero no longer calls the watcher, so its count stays at three.
  it('becomes 0 when it is divided by 0, which only an author is told', () => {
    const told = vi.fn();
    PublicWatch.instance.observe.watch('showNumericWindow', told);
    for (const zero of [0, '0', false]) {
      story.store.setValue('var', 1, 8);
      change('/=', zero);
      expect(story.store.getValue('var', 1)).toBe(0);
    }
    expect(told.mock.calls).toEqual([[true], [true], [true]]);
    WindowStatic.GameInfo = { w_index: '77' };
    change('%=', 0);
    expect(told).toHaveBeenCalledTimes(3);
    // The watcher list belongs to a shared instance and would otherwise carry this one into later
    // tests.
    PublicWatch.instance.observe.removeWatch('showNumericWindow', told);
  });

  it('shows its change, in fast-forward only when forced', () => {
    const toast = vi.spyOn(CoreObserver.instance, 'toast').mockImplementation(() => {});
    const data = operation('+=', 3);
    // Built by hand because run calls init without an argument, and here init needs the force
    // flag. The toast is replaced by a spy, so only its arguments are checked.
    const command = new (commandRegistry.get(ScriptCode.SET_VAR)!)({
      code: ScriptCode.SET_VAR,
      argv: { data, show_animation: 1 },
    });
    (command as unknown as { init(force: boolean): void }).init(true);
    expect(toast.mock.calls).toEqual([[expect.stringContaining('Gold + 3'), 500, 'center', true]]);
  });
});

describe('money', () => {
  const balance = () => [4, 5, 6].map(index => story.store.getValue('sysvar', index));

  // The balance starts at 90 left, 5 earned and 7 spent. Adding 50 would make 140, but 100 is
  // kept, the figure of system value 3, while the full 50 counts as earned: 5 + 50 = 55. Taking 30
  // leaves 60 and raises what is spent to 37. A change to 0 by a zero divisor touches neither
  // count.
  it.each([
    ['+=', 50, [100, 55, 7]],
    ['-=', 30, [60, 5, 37]],
    ['%=', 0, [0, 5, 7]],
    ['/=', 0, [0, 5, 7]],
    ['+=', 'x', [90, 5, 7]],
  ])('%s %s leads to what is left, earned and spent: %s', (operator, operand, after) => {
    expect(run(ScriptCode.SET_MONEY, { data: operation(operator, operand, 0, 4) }).finish).toBe(true);
    expect(balance()).toEqual(after);
  });
});

describe('a library text', () => {
  // Type 4 is the '=' of the operator list, and the target is text 2 of the library. The c_type
  // passed in belongs to the source: with 14 the text is written, with 3 the former text stays.
  const write = (text: string, c_type = 14) => {
    const data = {
      type: 4,
      var_operate: { c_type: 14, c_value: 2 },
      var_operated: { c_type, c_value: text },
    };
    run(ScriptCode.SET_STRING, { data });
    return story.store.getValue('queryString', 2);
  };
  const material = (reference: string) => `material://${base64Encode(reference)}`;

  it('holds the values of each time when it is written', () => {
    story.store.setValue('var', 1, 3);
    expect(write('Gold: #V[1]')).toBe('Gold: 3');
    expect(write('other', 3)).toBe('Gold: 3');
  });

  it('holds the address of a picture that is referred to', () => {
    fakeUpper({ fileMap: { getSrc: (key, mood, size) => [key, mood, size].join() } });
    expect(write(material('door.png!{x}'))).toBe('door.png,0,');
    expect(write(material('roleImg_1!{a|b|l|3}!{c}'))).toBe('roleImg_1,3,l');
    expect(write(material('roleImg_1!{a|b|l}'))).toBe('roleImg_1,0,l');
  });
});

describe('lists and objects', () => {
  const at = (path: string) => story.store.getVal(path);
  const set = (path: string, value: StoryValue) => story.store.setVal(path, value);

  // The source is renamed after copying to prove that the two objects share nothing. A constant is
  // stored as its key alone, yet reading a property of the target still follows that key to Iris.
  it('an object is copied; what is missing or empty becomes an empty one, a constant a reference', () => {
    set('root.obj-1', { name: 'Ann', bag: [1] });
    const copy = (source_obj?: string) => {
      run(ScriptCode.SET_OBJ, { source_obj, target_obj: 'root.obj-2' });
      return at('root.obj-2');
    };
    copy('root.obj-1');
    set('root.obj-1.name', 'Bo');
    expect(at('root.obj-2')).toEqual({ name: 'Ann', bag: [1] });
    expect([copy('root.int-9'), copy()]).toEqual([{}, {}]);
    expect(copy('root.constant_lib-0-1')).toEqual({ sourceKey: 'root.constant_lib-0-1' });
    expect(at('root.obj-2.name')).toBe('Iris');
  });

  // An array of paths gives one element per path, whereas a single path copies the list found
  // there. The unset root.int-9 becomes 0 here, though it becomes an empty object when it is
  // copied by SET_OBJ or pushed.
  it('a list is made of values, or copied whole', () => {
    set('root.obj-1', { name: 'Ann' });
    const make = (source_obj: string | string[]) => {
      run(ScriptCode.SET_LIST, { source_obj, target_obj: 'root.list-1' });
      return at('root.list-1');
    };
    expect(make(['root.obj-1', 'root.obj-1.none', 'root.int-9', 'root.constant_lib-0-0'])).toEqual([
      { name: 'Ann' },
      {},
      0,
      { sourceKey: 'root.constant_lib-0-0' },
    ]);
    set('root.list-2', [1, 2]);
    make('root.list-2');
    set('root.list-2.0', 9);
    expect(at('root.list-1')).toEqual([1, 2]);
  });

  it('values are appended as copies, also to a list that is not there yet', () => {
    set('root.str-1', 'key');
    run(ScriptCode.LIST_PUSH, { target: 'root.list-1', obj: ['root.str-1', 'root.int-9'] });
    run(ScriptCode.LIST_PUSH, { target: 'root.list-1', obj: 'root.constant_lib-0-1' });
    expect(at('root.list-1')).toEqual(['key', {}, { sourceKey: 'root.constant_lib-0-1' }]);
    expect(at('root.list-1.2.name')).toBe('Iris');
  });

  // Without indexOperate the end is taken, otherwise the index counts from 0. The element 0 at
  // index 1 counts as empty and so stays in the list.
  it.each([
    ['the last one', undefined, ['a', 0]],
    ['the first one', 0, [0, 'c']],
    ['none that is empty', 1, ['a', 0, 'c']],
    ['none past the end', 3, ['a', 0, 'c']],
  ])('an element is taken out: %s', (_, index, left) => {
    set('root.list-1', ['a', 0, 'c']);
    const indexOperate = index === undefined ? undefined : { c_type: 5, c_value: index };
    expect(run(ScriptCode.LIST_POP, { target: 'root.list-1', indexOperate }).finish).toBe(true);
    expect(at('root.list-1')).toEqual(left);
  });

  // Positions count from 1, unlike those for taking out: 0 and 1 both mean the front, 2.5 is cut
  // to 2, and 3 is the end of a list of two. Position 4 would leave a gap, so nothing is put in.
  // Replacing just behind the end appends, as there is nothing to replace.
  it.each([
    [{}, ['a', 'b', 0]],
    [{ index: 0 }, [0, 'a', 'b']],
    [{ index: '1' }, [0, 'a', 'b']],
    [{ index: 2.5 }, ['a', 0, 'b']],
    [{ index: 3 }, ['a', 'b', 0]],
    [{ index: 4 }, ['a', 'b']],
    [{ index: 2, replace: 1 }, ['a', 0]],
    [{ index: 3, replace: '1' }, ['a', 'b', 0]],
    [{ indexOperate: { c_type: 5, c_value: 2 } }, ['a', 0, 'b']],
    [{ indexOperate: { c_type: 99 } }, [0, 'a', 'b']],
  ])('a value is put in at %o', (place, result) => {
    set('root.list-1', ['a', 'b']);
    run(ScriptCode.LIST_INSERT, { target: 'root.list-1', obj: 'root.int-9', ...place });
    expect(at('root.list-1')).toEqual(result);
  });

  it('a list is measured, and emptied where it is stored', () => {
    set('root.list-1', [1, 2]);
    set('root.obj-1', { length: 5 });
    // Held before the clearing, so the last check shows that this very array was emptied rather
    // than exchanged for a new one.
    const stored = at('root.list-1');
    const measure = (target: string) => {
      run(ScriptCode.LIST_LEN, { target, len: 'root.int-1' });
      return at('root.int-1');
    };
    expect([measure('root.list-1'), measure('root.obj-1')]).toEqual([2, 0]);
    run(ScriptCode.LIST_CLEAR, { target: 'root.list-1' });
    expect([at('root.list-1'), stored]).toEqual([[], []]);
  });

  // Were each round to double the list, 50 rounds would multiply it by 2 to the 50th. The saved
  // text must stay below a million characters, and at most one error may be told over all the
  // rounds.
  it.each<[string, number, CommandArguments]>([
    ['pushed', ScriptCode.LIST_PUSH, { target: 'root.list-1', obj: ['root.list-1', 'root.list-1'] }],
    ['put', ScriptCode.LIST_INSERT, { target: 'root.list-1', obj: 'root.list-1', index: 1 }],
    [
      'listed',
      ScriptCode.SET_LIST,
      { source_obj: ['root.list-1', 'root.list-1'], target_obj: 'root.list-1' },
    ],
    ['listed', ScriptCode.SET_LIST, { source_obj: ['root.list-1'], target_obj: 'root.list-1.0' }],
    ['copied', ScriptCode.SET_OBJ, { source_obj: 'root.list-1', target_obj: 'root.list-1.part' }],
  ])('a list that is %s into itself stays of a size that can be saved', (_, code, argv) => {
    const told = vi.spyOn(console, 'error').mockImplementation(() => {});
    set('root.list-1', ['a', 'b']);
    for (let round = 0; round < 50; round++) run(code, argv);
    expect(JSON.stringify(story.store.save()).length).toBeLessThan(1e6);
    expect(told.mock.calls.length).toBeLessThan(2);
  });

  // The commands meet an object instead of a list; they have to finish all the same, and must not
  // replace it by a list.
  it('what is no list stays as it is', () => {
    set('root.obj-1', { a: 1 });
    for (const code of [
      ScriptCode.LIST_PUSH,
      ScriptCode.LIST_POP,
      ScriptCode.LIST_INSERT,
      ScriptCode.LIST_CLEAR,
    ]) {
      expect(run(code, { target: 'root.obj-1', obj: 'root.int-1' }).finish).toBe(true);
    }
    expect(at('root.obj-1')).toEqual({ a: 1 });
  });
});

describe('the story goes on', () => {
  it('behind the innermost loop after a break', () => {
    const popWhileStack = vi.fn();
    expect(run(ScriptCode.BREAK_EVENT, {}, { popWhileStack }).finish).toBe(true);
    expect(popWhileStack).toHaveBeenCalledOnce();
  });

  // The comment is finished as soon as it is built, without init. NullEvent keeps the arguments
  // but swaps the given code for -1.
  it('at once after comments, function calls and unknown commands', () => {
    const Comment = commandRegistry.get(ScriptCode.COMMENT)!;
    expect(new Comment({ code: ScriptCode.COMMENT, argv: {} }).finish).toBe(true);
    expect(run(ScriptCode.CALL_FUNCTION, {}).finish).toBe(true);
    expect(new NullEvent({ code: 4711, argv: { a: 1 } })).toMatchObject({ code: -1, argv: { a: 1 } });
  });

  it('once the app around the work has answered the login', () => {
    const menu: unknown[] = [];
    const watch = (shown: boolean) => menu.push(shown);
    PublicWatch.instance.observe.watch('show_menu_btn', watch);
    let answer = () => {};
    // Keeps the reply instead of calling it, so the test can look at the command while it waits
    // and then answer at a moment of its choosing.
    vi.stubGlobal('SAL_sendMessage', (_message: string, reply: () => void) => {
      answer = reply;
    });
    const login = run(ScriptCode.Addiction, { age: 18 });
    expect([login.finish, menu]).toEqual([false, [false]]);
    answer();
    expect([login.finish, menu]).toEqual([true, [false, true]]);
    // With this flag off, the command finishes without waiting for a reply. The flag is shared, so
    // it is set back afterwards.
    ProjectMgr.isAlone = false;
    expect(run(ScriptCode.Addiction, {}).finish).toBe(true);
    ProjectMgr.isAlone = true;
    PublicWatch.instance.observe.removeWatch('show_menu_btn', watch);
  });
});

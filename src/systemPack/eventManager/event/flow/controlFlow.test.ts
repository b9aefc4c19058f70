/*
 * Runs small scripts through a real interpreter and checks what they say, in which order, and
 * whether before or after a late value arrives. A fresh owner and interpreter are made before each
 * test. The tests cover waits, branches, loops, function calls and the log lines that these events
 * write.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { EventCode } from '../../../../../codec/EventCode';
import {
  add,
  answer,
  call,
  fallSilent,
  heard,
  interpreter,
  leave,
  list,
  loop,
  N,
  type PlainOwner,
  say,
  scriptOwner,
  wait,
  when,
  whenLate,
} from '../../../../../tests/kit/scenes/scriptOwner';
import type { ScriptRecord } from '../../../../engine/corePack/file/systemDocument';
import { SceneData } from '../../../SceneData';
import { SystemLog } from '../../../tool/SystemLog';
import type { BaseEventManagerT } from '../../BaseEventManagerT';

/**
 * An operand whose value is not there at once; the tests either answer the question or let it fall
 * silent.
 */
const ASKED = { c_type: 7 };
let owner: PlainOwner;
let manager: BaseEventManagerT;

/** A loop's record with another condition. */
function until(exe_condition: unknown, ...scripts: ScriptRecord[]): ScriptRecord {
  // The helper builds an ordinary loop first, and its condition is then replaced, so the bounds
  // given here don't matter.
  const record = loop(N, 0, ...scripts);
  record.cmd_event.argv.exe_condition = exe_condition;
  return record;
}

/**
 * Both sides are asked for, so the condition stays open until the values have come.
 */
const isAsked = {
  cmd_event: { code: EventCode.COMPARE_VAR, argv: { var_operate: ASKED, key: 9, var_operated: ASKED } },
};

beforeEach(() => {
  // The function says its two inputs and hands its list back, so a test can see both what went in
  // and what came out.
  SceneData.sceneData = {
    function_lib: [
      {
        func_index: 1,
        alias: 'f',
        params: { in_key: ['this.str-0', 'this.list-0'], out_key: ['this.list-0'] },
        scripts: [say('#i{this.str-0} #i{this.list-0}')],
      },
    ],
  } as never;
  owner = scriptOwner([{ id: 2, eventsName: 'hello', hello: [] }]);
  manager = interpreter(owner);
});

// The last two columns are what is heard before and after the answer. In the row without an end,
// "1" makes the loop endless, so its body has to leave: at 5 the condition on N fails, the other
// branch leaves, and "5" is said.
it.each<[string, ScriptRecord[], string, string]>([
  ['waits', [wait('100'), say('a')], '', 'a'],
  ['waits for a time that the platform knows', [wait(ASKED), say('a')], '', 'a'],
  ['takes no frame for no time', [wait(0), wait('soon'), wait({ c_type: 4 }), say('a')], 'a', 'a'],
  ['decides late', [whenLate(2, [say('a')], [say('b')]), say('c')], '', 'a c'],
  [
    'loops on a late condition',
    [until(isAsked, add(N), when(N, 2, [], [leave()])), say('#i{this.int-0}')],
    '',
    '',
  ],
  ['loops without an end', [until('1', add(N), when(N, 5, [], [leave()])), say('#i{this.int-0}')], '5', '5'],
])('%s', (_what, scripts, atOnce, later) => {
  manager.onInitData(scripts, 0, 'init');
  // Checked before the answer, which proves that a waiting script holds back what follows it.
  expect(heard.join(' ')).toBe(atOnce);
  answer(1);
  manager.onUpdate();
  expect(heard.join(' ')).toBe(later);
});

it('what can’t be asked makes conditions false, and no wait', () => {
  manager.onInitData([whenLate(2, [say('a')], [say('b')]), until(isAsked, say('c')), wait(ASKED), say('d')]);
  // The branch, the loop and the wait ask one after the other, so there is a round for each. The
  // branch then says "b", the loop skips "c", and the wait lets "d" through.
  for (let frame = 0; frame < 3; frame++) {
    fallSilent();
    manager.onUpdate();
  }
  expect(heard).toEqual(['b', 'd']);
});

it('functions take values or those of variables, and no list is shared', () => {
  const store = owner._dataManager;
  store.setValue('this.list-1', [1, 2]);
  // The function hands back one result but the call names two variables; N starts at 5 so that the
  // 0 at the end shows it was written as well.
  store.setValue(N, 5);
  const record = call(1, [N, 'this.list-1'], ['this.list-2', N]);
  // The first parameter goes in as the plain text "this.int-0"; the second has no mark, so the
  // value of its variable is passed.
  record.cmd_event.argv.paramsInCustom = [true];
  manager.onInitData([record]);
  // Written after the call: if the result shared its array with the caller's list, this.list-2
  // could change too.
  store.setValue('this.list-1-0', 5);
  expect(heard).toEqual(['this.int-0 [1,2]']);
  expect([store.getValue('this.list-2'), store.getValue(N)]).toEqual([[1, 2], 0]);
});

it('tells the author’s log what it does', () => {
  const log = vi.spyOn(SystemLog.instance, 'sendLog').mockImplementation(() => {});
  vi.spyOn(SystemLog.instance, 'isSendLog', 'get').mockReturnValue(true);
  SystemLog.instance.changeLogStatus(true);
  // The loop compares 0 < 0, so it logs its condition once and ends.
  manager.onInitData([when(N, 1, []), loop(N, 0), wait(0), call(1, [], [N]), list(2)]);
  const told = log.mock.calls.map(([record]) => record as { type: string; name: string; value: string });
  expect(told.map(({ type, name, value }) => [type, name, value])).toEqual([
    ['条件分歧', '', '操作数1 = {\n系统变量:this.int-0:0\n}\n符号 = 7\n操作数2 = {\n固定变量:1\n}'],
    [
      '循环',
      null,
      [
        '循环运行条件：',
        '变量1 = {',
        '    系统变量:this.int-0 : {"c_type":16,"key":"this.int-0"} : 0',
        '}',
        '符号 = <',
        '变量2 = {',
        '    固定变量 : {"c_type":5,"c_value":0} : 0',
        '}',
        '',
      ].join('\n            '),
    ],
    ['等待事件', '', '等待0毫秒'],
    [
      '调用函数',
      '函数编号：1\n函数名称：f',
      '传入参数：["this.str-0","this.list-0"]\n传出参数：["this.list-0"]',
    ],
    ['调用函数', '函数编号：2\n函数名称：hello', '传入参数：[]\n传出参数：[]'],
  ]);
});

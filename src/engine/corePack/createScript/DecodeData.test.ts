/*
 * Checks the nodes and links that DecodeData builds from small chapters written with the test kit.
 * The chapters are decoded into a bare core that holds two tables and a way back into
 * DecodeData.link for nested lists. The tests then read linkDic for where the story goes after a
 * node, and sqList for the commands that a node holds. The command registry is shared, so it is
 * filled before each test and put back afterwards.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../codec/ScriptCode';
import {
  aside,
  chapter,
  choice,
  leaveLoop,
  line,
  loop,
  type Node,
  node,
} from '../../../../tests/kit/chapters';
import { Dictionary } from '../../../lib/Dictionary';
import type { BaseCore } from '../core/BaseCore';
import { BaseEvent } from '../core/cmdEvent/BaseEvent';
import { commandRegistry } from '../core/cmdEvent/commandRegistry';
import type { CmdSquecence } from './CmdSquecence';
import { DecodeData } from './DecodeData';
import type { LinkBase } from './LinkBase';

/**
 * Copied while the module loads, before the first beforeEach, so it holds none of the entries set
 * below.
 */
const before = new Map(commandRegistry);

beforeEach(() => {
  // Linking reads just a command's code and argv, so the plain base class serves for these codes.
  for (const code of [
    ScriptCode.SHOW_TEXT,
    ScriptCode.SHOW_ASIDE,
    ScriptCode.SHOW_TEXT_DIFF,
    ScriptCode.WHILE_EVENT,
    ScriptCode.BREAK_EVENT,
  ]) {
    commandRegistry.set(code, BaseEvent);
  }
});

afterEach(() => {
  // Setting the old entries alone would leave behind codes that had none before.
  commandRegistry.clear();
  for (const [code, command] of before) commandRegistry.set(code, command);
});

function tables(): BaseCore {
  const core = {
    sqList: new Dictionary<CmdSquecence>(),
    linkDic: new Dictionary<LinkBase>(),
    // DecodeData calls this without the core, which is put in front here. It closes the recursion:
    // link meets a branch, hands each option's list back to the core, and so enters link again.
    // The option's index comes last and link ignores it.
    makeSquecenceListEx: (...rest: unknown[]) =>
      (DecodeData.link as (...all: unknown[]) => void)(core, ...rest),
  };
  return core as unknown as BaseCore;
}

function decode(nodes: Node[], id = 'c'): BaseCore {
  const core = tables();
  DecodeData.decode(chapter(id, nodes), core);
  return core;
}

/** Where the story goes after each node, the first one left out. */
function ways(core: BaseCore): Record<string, string | null> {
  const all: Record<string, string | null> = {};
  // Cutting two characters strips the "c-" of the default chapter id, so "c-7" becomes "7"; a
  // longer chapter id would break this.
  core.linkDic.forEach((sid, link) => {
    if (!sid.endsWith('_firstId')) all[sid.slice(2)] = link.next_s_id?.slice(2) ?? null;
  });
  return all;
}

it('puts an empty line that starts the chapter before its first node', () => {
  const core = decode([line('one'), line('two')]);
  // An empty chapter still gets its first node, since decode inserts that before it links the
  // list.
  expect(core.linkDic.keys).toEqual(['c_firstId', 'c-1', 'c-2']);
  expect(core.linkDic.values.map(link => link.next_s_id)).toEqual(['c-1', 'c-2', null]);
  expect(core.linkDic.values.map(link => link.isLast)).toEqual([0, 0, 1]);
  const first = core.sqList.getValue('c_firstId')!;
  expect([first.core![0].sid, first.core![0].argv]).toEqual(['c_firstId', { pic_express_id: '', status: 1 }]);
  expect(decode([]).linkDic.keys).toEqual(['c_firstId']);
});

describe('links', () => {
  const inner = () => choice({ a: [line('3')], b: [choice({ c: [line('5')], d: [] })] });

  // Ids count from 1 in reading order, a parent before its children. In the endless loop 3 is the
  // choice, 4 the break and 5 the line of option b: 4 leads out to 6, while 5 ends the body and
  // leads back to 2.
  it.each<[string, Node[], Record<string, string | null>]>([
    [
      'the ends of options, however deep, lead to the node after the choice',
      [choice({ a: [line('2')], b: [inner()] }), line('last')],
      { 1: '7', 2: '7', 3: '7', 4: '7', 5: '7', 6: '7', 7: null },
    ],
    ['a choice at the end ends the chapter', [choice({ a: [line('2')] })], { 1: null, 2: null }],
    [
      'a body leads back to its start, a break out of the loop',
      [loop('endless', [line('2'), choice({ a: [leaveLoop()], b: [line('5')] })]), line('6')],
      { 1: '6', 2: '3', 3: '2', 4: '6', 5: '2', 6: null },
    ],
    [
      'breaks of a loop inside lead out of that one only',
      [loop(2, [loop(3, [leaveLoop(), line('4')]), leaveLoop(), line('6')]), line('7')],
      { 1: '7', 2: '5', 3: '5', 4: '3', 5: '7', 6: '2', 7: null },
    ],
    [
      'a loop that ends a body leads back to the start of the outer one',
      [loop(2, [line('2'), loop(2, [leaveLoop()])]), line('5')],
      { 1: '5', 2: '3', 3: '2', 4: '2', 5: null },
    ],
    ['a break outside any loop leads nowhere', [leaveLoop(), line('2')], { 1: null, 2: null }],
  ])('%s', (_name, nodes, expected) => {
    expect(ways(decode(nodes))).toEqual(expected);
  });

  it('tells the end of a body where the loop is left to', () => {
    // The body can end at 4, through option a, or at the choice 3 itself, as option b is empty;
    // both therefore name 5. Links are inserted after their nested ones, which puts 4 before 3 and
    // the loop 1 after its body.
    const core = decode([loop(2, [line('2'), choice({ a: [line('4')], b: [] })]), line('5')]);
    const marks = core.linkDic.values.map(link => [
      link.s_id,
      link.whileSid,
      link.isWhileChild,
      link.endsWhile,
    ]);
    expect(marks.slice(1)).toEqual([
      ['c-2', null, true, false],
      ['c-4', 'c-5', true, true],
      ['c-3', 'c-5', true, true],
      ['c-1', null, false, false],
      ['c-5', null, false, false],
    ]);
  });
});

it('lets a later node with the same id take the place of the earlier one', () => {
  const core = decode([
    { ...line('old'), s_id: 'x' },
    { ...line('new'), s_id: 'x' },
  ]);
  expect(core.sqList.getValue('x')!.core![0].argv.text).toBe('new');
});

it('keeps the first nodes of two chapters in one core apart', () => {
  const core = decode([line('a')], 'parent');
  // Both chapters share the tables, where a first id not built from the chapter's id would replace
  // the earlier entry.
  DecodeData.decode(chapter('child', [line('b')]), core);
  expect(core.linkDic.keys.filter(sid => sid.endsWith('_firstId'))).toEqual([
    'parent_firstId',
    'child_firstId',
  ]);
});

it('goes on past a command that it does not know', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const core = decode([node({ code: 1005, argv: {} }), aside('on')]);
  expect(core.sqList.getValue('c-1')!.core![0].code).toBe(ScriptCode.NULL_EVENT);
  expect(error).toHaveBeenCalledWith('未找到对应事件1005');
  error.mockRestore();
});

it('chains the history of a chat behind its anchor', () => {
  const chat = Object.assign(tables(), {
    firstId: 'c_firstId',
    initHistory: vi.fn(),
    makeHistorySqList: (_entries: unknown, links: LinkBase[]) => links.push({ s_id: 'newest' } as LinkBase),
    historyCmdMgr: { addLink: vi.fn(), addSeq: vi.fn() },
  });
  // An empty list returns before initHistory. With an entry, the anchor's link takes the id of the
  // first link that makeHistorySqList pushed.
  DecodeData.decodeChatHistory([], chat);
  expect(chat.initHistory).not.toHaveBeenCalled();
  DecodeData.decodeChatHistory([{ s_id: 'h' }], chat);
  expect(chat.historyCmdMgr.addLink).toHaveBeenCalledWith(
    'c_firstId',
    expect.objectContaining({ next_s_id: 'newest' }),
  );
});

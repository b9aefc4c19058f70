import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../codec/ScriptCode';
import { choice, command, jumpTo, line, type Node, node } from '../../../../tests/kit/chapters';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import type { BaseCmdMgr } from '../core/BaseCmdMgr';
import type { BaseCore } from '../core/BaseCore';
import { BaseEvent } from '../core/cmdEvent/BaseEvent';
import { commandRegistry } from '../core/cmdEvent/commandRegistry';
import { SwitchChapterList } from '../core/cmdEvent/SwitchChapterList';
import { CmdSquecence } from './CmdSquecence';
import type { NodeEntry } from './chapterScript';

/** Has what the node asks of lines, choices, voices and jumps. */
class Command extends BaseEvent {
  selectIndex = -1;
  play_finish = { finish: false };
  voiceEvent?: Command;
  isSaveDiffRestore = true;
  chapterId = this.argv.id;
}

const known = new Map(commandRegistry);
const ran: number[] = [];
/** Commands that don't finish as soon as they run. */
let slow: number[] = [];

const cmdMgr = {
  run(event: BaseEvent, isRead?: boolean) {
    ran.push(event.code);
    event.isRead = isRead ?? false;
    if (!slow.includes(event.code)) event.finish = true;
  },
} as unknown as BaseCmdMgr;

beforeEach(() => {
  for (const code of Object.values(ScriptCode)) if (code > 0) commandRegistry.set(code, Command);
  commandRegistry.set(ScriptCode.SWITCH_CHAPTER_LIST, SwitchChapterList);
  fakeUpper({
    chapterInfoList: {
      getChapterInfo: (id: string) =>
        id === 'gone'
          ? null
          : { chapterType: 1, expression: { s_id: 2 }, expressionId: id === 'chat' ? 1 : 2 },
    },
  });
  ran.length = 0;
  slow = [];
});

afterEach(() => {
  commandRegistry.clear();
  for (const [code, each] of known) commandRegistry.set(code, each);
  fakeUpper({ chapterInfoList: undefined, coreMgr: undefined });
});

const make = (entry: Node, owner: Partial<BaseCore> = {}) =>
  new CmdSquecence({ ...entry, s_id: 'n' } as NodeEntry, owner as BaseCore);
const side = (...codes: number[]) => codes.map(code => command(code));

it('runs side commands in the order of the tables, unknown ones behind in script order, each time', () => {
  const all = make(line('x', ...side(701, 201, 204, 2001, 301, 120, 0, 504, 203)));
  const expected = [301, 201, 120, 701, 2001, 203, 100, 504, 204];
  all.run(cmdMgr);
  all.update();
  expect([ran, all.finish]).toEqual([expected, true]);
  ran.length = 0;
  all.finish = false;
  expect(all.cmdArr!.some(({ finish }) => finish)).toBe(false);
  all.run(cmdMgr);
  all.update();
  expect(ran).toEqual(expected);
});

it('stays at the first command that takes its time, and steps only that one', () => {
  slow = [100];
  const talk = make(line('x', ...side(301, 704)));
  talk.run(cmdMgr, true);
  const step = vi.spyOn(talk.core![0], 'update');
  talk.update();
  talk.update();
  expect([ran, talk.finish, step.mock.calls.length]).toEqual([[301, 100], false, 2]);
  talk.isUpdate = false;
  talk.core![0].finish = true;
  talk.update();
  expect(ran).toEqual([301, 100]);
  talk.isUpdate = true;
  talk.update();
  expect([ran, talk.finish]).toEqual([[301, 100, 704], true]);
});

it('says when the main command is about to run, once', () => {
  slow = [105];
  const talk = make(choice({ a: [] }, ...side(301)));
  talk.exeCoreCallBack = vi.fn(() => expect(ran).toEqual([301]));
  talk.run(cmdMgr);
  expect(talk.exeCoreCallBack).not.toHaveBeenCalled();
  talk.update();
  talk.finish = false;
  talk.run(cmdMgr);
  expect(talk.exeCoreCallBack).toHaveBeenCalledTimes(1);
});

it('leaves the voice to the line, the last one of several, but not while a save is put back', () => {
  const talk = make(line('x', ...side(303, 303)));
  talk.createListRun();
  const bound = (talk.core![0] as Command).voiceEvent;
  expect(bound).toBe(talk.before![1]);
  const restored = make(line('x', ...side(303)), { isRestoring: true });
  restored.createListRun();
  expect((restored.core![0] as Command).voiceEvent).toBeUndefined();
});

it.each([
  [0, 0, true],
  ['1', 1, true],
  [-1, -1, false],
  ['', -1, false],
  [null, -1, false],
])('started with the option %j, a choice takes %j', (given, taken, isDone) => {
  slow = [105];
  const fork = make(choice({ a: [], b: [] }));
  const main = fork.core![0] as Command;
  const saves: boolean[] = [];
  main.addFinishCallBack(() => saves.push(main.isSaveDiffRestore));
  fork.run(cmdMgr, false, given);
  expect([main.selectIndex, main.finish, saves]).toEqual([taken, isDone, isDone ? [false] : []]);
  expect(main.isSaveDiffRestore).toBe(true);
});

it('leaves values, lists and money out when it runs for a save that has them', () => {
  const talk = make(line('x', ...side(120, 1001, 121, 6045, 301)));
  talk.runRead();
  talk.run(cmdMgr, true);
  talk.update();
  expect(ran).toEqual([301, 100]);
});

describe('jump lists', () => {
  const jumps = (more = {}) => make(line('x', jumpTo(['a', 'gone', 'chat'], more), ...side(504)));

  it.each([
    [0, [100, 504, 118, 116]],
    [1, [100, 504, 118]],
    [-1, [100, 504, 118]],
  ])('run the jump of entry %i last', (selectIndex, expected) => {
    const talk = jumps();
    talk.getAfterChapterList!.selectIndex = selectIndex;
    talk.run(cmdMgr);
    talk.update();
    expect([ran, talk.finish]).toEqual([expected, true]);
  });

  it('keep each jump at its entry, with the curtain of its mode', () => {
    const talk = jumps({ is_plotIndependent: 1 });
    expect(talk.childSq!.map(jump => jump && [jump.chapterId, jump.isIndependent, jump.fadeInTime])).toEqual([
      ['a', 1, 800],
      undefined,
      ['chat', 1, 0],
    ]);
    expect(jumps({ effect_type: 1 }).childSq![2]!.fadeInTime).toBe(800);
    expect(make(line('x')).childSq).toBeNull();
  });
});

it('waits for the check of an automatic ending, unless that ending follows at once', () => {
  let isChecked = false;
  const stage = { checkAutoFinish: () => isChecked, waitJumpChpaterId: '' };
  fakeUpper({ coreMgr: stage });
  const talk = make(line('x'));
  const done = () => {
    talk.update();
    return talk.finish;
  };
  talk.run(cmdMgr);
  expect(done()).toBe(false);
  stage.waitJumpChpaterId = 'end';
  expect(done()).toBe(true);
  talk.run(cmdMgr);
  stage.waitJumpChpaterId = '';
  expect(done()).toBe(false);
  isChecked = true;
  expect(done()).toBe(true);
});

it.each([
  ['a node without main command', node(null), true],
  ['a narration that only stands for a jump', node(command(112, { text: '#>' })), true],
  ['a narration', node(command(112, { text: '#> ' })), false],
  ['a line', line('#>'), false],
])('%s is a step of the reader or not', (_name, entry, isJump) => {
  expect(make(entry).getIsJump()).toBe(isJump);
});

it('has a copy that shares its commands, but neither place nor jumps', () => {
  const talk = make(line('x', jumpTo(['a']), ...side(301)));
  talk.run(cmdMgr);
  talk.update();
  const copy = talk.clone();
  expect([copy.s_id, copy.finish, copy.current_index, copy.cmdArr]).toEqual(['n', false, -1, null]);
  expect([copy.core, copy.before, copy.after]).toEqual([talk.core, talk.before, talk.after]);
  expect(copy.core![0]).toBe(talk.core![0]);
  expect(copy.childSq![0]).not.toBe(talk.childSq![0]);
});

it('makes its first commands anew without touching the others', () => {
  const talk = make(line('x', ...side(204, 301)));
  const { after } = talk;
  talk.before = null;
  talk.creatBeforeEvent();
  expect([talk.before!.map(({ code }) => code), talk.after]).toEqual([[301], after]);
});

it('finishes when only a preset performance was left to run', () => {
  const show = make(node(null, ...side(203)));
  show.clearRestoreEvent();
  expect([show.cmdArr, show.finish]).toEqual([[], true]);
});

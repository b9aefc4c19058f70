/*
 * Plays small chapters through a real BaseCore and compares the lines its view has told, the node
 * it stands on and the calls that reach faked neighbours. A test builds its nodes, opens them,
 * steps the core by frames and takes the lines told since the last look. Nodes are numbered in the
 * order written, bodies and options included, so the first node inside a loop `c-1` is `c-2`.
 * Fakes that the core needs while it opens must be in place before `open`; the values shared by
 * all cores are put back after each test.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../codec/ScriptCode';
import {
  add,
  chapter,
  choice,
  command,
  equals,
  leaveLoop,
  line,
  loop,
  type Node,
  named,
  node,
  when,
} from '../../../../tests/kit/chapters';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import { openChapter, type PlainReader } from '../../../../tests/kit/views/PlainReader';
import { PublicWatch } from '../../root/PublicWatch';
import { NqCommon } from '../../sal/NqCommon';
import { CommonAutoTips } from '../customUI/CommonAutoTips';
import { DataStore } from '../data/DataStore';

let reader: PlainReader;

const open = async (nodes: Node[], sid?: string) => {
  reader = await openChapter(chapter('c', nodes), sid);
  return reader;
};

// Variables, the fast-forward target and the count of started nodes outlive a core. A count left
// at -1, for one, would stop the counting in later tests.
afterEach(() => {
  DataStore.instance.dispose();
  reader.close();
  fakeUpper({ coreMgrFun: undefined, preloadAssets: undefined, gloablData: undefined });
  NqCommon.stopSid = '';
  NqCommon.isRealView = false;
  CommonAutoTips.eventTimes = 0;
  vi.restoreAllMocks();
});

it('plays a chapter to its end, lines that need no time in one frame', async () => {
  const end = vi.fn();
  await open([line('one'), line('two'), choice({ left: [line('L')], right: [line('R')] }), line('last')]);
  reader.core.chapterFinish = end;
  expect(reader.take()).toEqual(['one', 'two']);
  // The choice holds the story: further frames leave it at `c-3` until an option is taken.
  await reader.frames(3);
  expect(reader.core.currentSid).toBe('c-3');
  reader.core.view.choose(1);
  await reader.frames(3);
  expect([reader.take(), end.mock.calls.length]).toEqual([['R', 'last'], 1]);
});

it('stops in place of ending when the mode wants it so', async () => {
  await open([line('one')], 'c-1');
  const finish = vi.spyOn(reader.core, 'chapterFinish');
  reader.core.isAutoEndChapterFinish = false;
  // Making a node current clears `_isOver`, so this start can reach the end whether or not the
  // chapter had ended before.
  reader.core.startRun();
  await reader.frames(2);
  expect([reader.core._stop, finish.mock.calls.length]).toEqual([true, 0]);
});

describe('loops', () => {
  // Tells a line and raises variable 1 by one, so that conditions can count the rounds.
  const round = (text: string) => line(text, add(1, 1));

  // In the break row, variable 1 is 1, 2 and 3 after the three lines `a`; the third time the
  // condition holds and the loop is left before `b`. In the row with `equals(1, 0)`, one round
  // makes the variable 1, and the next check fails.
  it.each<[string, Node[], string]>([
    ['runs as often as it is told', [loop(3, [line('a')]), line('end')], 'a a a end'],
    ['passes over a loop of no rounds', [loop(0, [line('a')]), line('end')], 'end'],
    [
      'passes over it inside an option too',
      [when([], [loop(0, [line('a')]), line('in')]), line('end')],
      'in end',
    ],
    [
      'counts a round of the outer loop when the inner one ends its body',
      [loop(2, [line('a'), loop(2, [line('b')])]), line('end')],
      'a b b a b b end',
    ],
    [
      'leaves a loop by a break inside a condition',
      [loop('endless', [round('a'), when([equals(1, 3)], [leaveLoop()]), line('b')]), line('end')],
      'a b a b a end',
    ],
    [
      'runs on while a condition holds',
      [loop([equals(1, 0)], [line('a'), round('b')]), line('end')],
      'a b end',
    ],
    ['never enters a loop whose condition fails', [loop([equals(1, 7)], [line('a')]), line('end')], 'end'],
    ['runs branches inside again', [loop(2, [when([], [line('a')])])], 'a a'],
  ])('%s', async (_name, nodes, expected) => {
    await open(nodes);
    await reader.frames(40);
    expect(reader.take().join(' ')).toBe(expected);
    // Loops that are left stay on the stack until the next node, or the end, is known. None may
    // remain after that.
    expect(reader.core.saveWhileStack()).toEqual([]);
  });

  it('let skip-read judge the nodes that really run', async () => {
    const judged: string[] = [];
    fakeUpper({
      skipReadData: {
        cheakSid: (sid: string) => judged.push(sid),
      },
    });
    await open([loop(2, [line('a'), loop(1, [line('b')])]), line('end')]);
    await reader.frames(20);
    // `afterEach` doesn't reset this fake. It goes before the expectation, so that a failure can't
    // leave it to later tests.
    fakeUpper({ skipReadData: undefined });
    const round = ['c-2', 'c-3', 'c-4'];
    // `c-3` is judged once per outer round: when the inner loop ends, the outer one is asked in
    // turn, and only the node that comes out of it is judged.
    expect(judged).toEqual(['c_firstId', 'c-1', ...round, ...round, 'c-5']);
  });

  it('that end a chapter leave nothing to go on with', async () => {
    await open([loop(1, [line('a')])]);
    await reader.frames(10);
    // As a late tap does.
    reader.core.current_cmd!.finish = true;
    // `_isOver` stays set until another node becomes current, so the frame step doesn't look for a
    // next node again.
    await reader.frames(10);
    expect(reader.take()).toEqual(['a']);
  });

  it('are saved outermost first, and go on from there', async () => {
    const nodes = () => [loop(4, [line('a'), loop(3, [choice({ on: [line('b')] })])]), line('end')];
    await open(nodes());
    await reader.frames(10);
    reader.core.view.choose(0);
    await reader.frames(10);
    const saved = reader.core.saveWhileStack();
    // `loopTime` counts the rounds still to come after the present one: the outer loop is in round
    // 1 of 4, the inner one, after one choice, in round 2 of 3.
    expect(saved).toEqual([
      { sid: 'c-1', loopTime: 3 },
      { sid: 'c-3', loopTime: 1 },
    ]);
    reader.close();
    await open(nodes(), 'c-4');
    // With no rounds left in either loop, the end of `b` leaves the inner loop, then the outer
    // one, and leads to `end`.
    reader.core.restoreWhileStack([
      { sid: 'c-1', loopTime: 0 },
      { sid: 'c-3', loopTime: 0 },
    ]);
    reader.core.view.choose(0);
    await reader.frames(10);
    expect(reader.take()).toEqual(['b', 'end']);
  });

  it('are left after the round in which the story was entered without them', async () => {
    const body = [line('a'), when([], [choice({ on: [line('b')] })]), line('c')];
    await open([loop(5, body), line('end')], 'c-4');
    reader.core.view.choose(0);
    await reader.frames(10);
    // No loop is open at this start, so `getNextSId` leads from `c` past the loop, not into four
    // more rounds.
    expect(reader.take()).toEqual(['b', 'c', 'end']);
  });
});

it('goes the way that a start at a choice was given', async () => {
  await open([choice({ a: [line('A')], b: [line('B')] })], 'c-1');
  reader.take();
  // The option counts from 0, and `startRun` passes it on only together with a node.
  reader.core.startRun('c-1', false, 1);
  await reader.frames(2);
  expect(reader.take()).toEqual(['B']);
});

it("writes each branch into the reader's path", async () => {
  await open([loop([equals(1, 7)], [line('x')]), when([], [line('a')]), choice({ b: [] })]);
  const tracker = { changeStatus: vi.fn(), next: vi.fn() };
  reader.core.decodeCoreData = tracker as never;
  reader.core.startRun();
  await reader.frames(5);
  reader.core.view.choose(0);
  await reader.frames(2);
  // The loop that fails at once is written with -1 and never opened. The empty option is written
  // as well, though no node follows it.
  expect(tracker.next.mock.calls).toEqual([
    ['c-1', -1, 'while'],
    ['c-3', 0, 'compareIf'],
    ['c-5', 0, undefined],
  ]);
  expect(tracker.changeStatus.mock.calls.flat()).toEqual([1, 0, 1, 0, 1, 0]);
});

it('tells the path of each further round of a loop, and of its end', async () => {
  await open([loop(2, [line('a'), loop(2, [line('b')])]), line('end')]);
  const told: string[] = [];
  const tell = (what: string) => (sid: string, lastSid?: string | number) =>
    told.push(`${what} ${sid} ${lastSid ?? ''}`.trim());
  const tracker = { next: tell('enter'), beginRound: tell('again'), leaveLoop: tell('leave') };
  reader.core.decodeCoreData = { changeStatus: vi.fn(), ...tracker } as never;
  reader.core.startRun();
  await reader.frames(40);
  const inner = ['enter c-3 0', 'again c-3 c-4', 'leave c-3'];
  // The first round is part of entering, so `again` comes from the second on. `again c-1 c-4`
  // names the node read last, not the inner loop that has just ended.
  expect(told).toEqual(['enter c-1 0', ...inner, 'again c-1 c-4', ...inner, 'leave c-1']);
});

it('lets no command through before the role cards have answered, whatever the answer', async () => {
  let refuse = () => {};
  fakeUpper({
    rolesCardView: {
      initJSON: () => new Promise((_done, fail) => (refuse = fail as () => void)),
    },
  });
  await open([line('one')]);
  fakeUpper({ rolesCardView: undefined });
  await reader.frames(3);
  expect(reader.take()).toEqual([]);
  // Refusal activates the dispatcher just as an answer does, and the waiting line runs then.
  refuse();
  await reader.frames(2);
  expect(reader.take()).toEqual(['one']);
});

it('ends fast-forward at its target', async () => {
  await open([choice({ on: [] }), line('a'), named('goal', line('b'))]);
  NqCommon.stopSid = 'goal';
  reader.core.view.choose(0);
  await reader.frames(2);
  expect([NqCommon.stopSid, NqCommon.isQuickSkip]).toEqual(['', false]);
});

it('closes the prompt to start over at the fourth node', async () => {
  const closeAutoReadTips = vi.fn();
  await open([choice({ on: [] }), line('a'), line('b'), line('c'), choice({ on: [] })]);
  fakeUpper({
    coreMgrFun: {
      getStatus: () => 'running',
      getCurrentCore: () => null,
      closeAutoReadTips,
    },
  });
  // The chapter's own first node and the choice have been counted; `a` and `b` make it four, which
  // closes the prompt and sets -1.
  expect(CommonAutoTips.eventTimes).toBe(2);
  reader.core.view.choose(0);
  await reader.frames();
  expect([CommonAutoTips.eventTimes, closeAutoReadTips.mock.calls.length]).toEqual([-1, 1]);
});

it('only updates its view while the live view works through the story', async () => {
  await open([choice({ on: [] })]);
  // Set after opening, because `startRun` does nothing while it is on.
  NqCommon.isRealView = true;
  const update = vi.spyOn(reader.core.view, 'update');
  reader.core.view.choose(0);
  reader.core.startRun();
  await reader.frames(2);
  expect([update.mock.calls.length, reader.core.currentSid]).toEqual([2, 'c-1']);
});

it('saves by itself while it is the current core', async () => {
  await open([line('one')]);
  const autoSave = vi.fn();
  fakeUpper({ saveLoad: { autoSave } });
  let current: unknown = null;
  fakeUpper({ coreMgrFun: { getStatus: () => 'running', getCurrentCore: () => current } });
  reader.core.noticeAutoSave();
  current = reader.core;
  reader.core.noticeAutoSave();
  expect(autoSave.mock.calls).toEqual([[reader.core]]);
  reader.core.isSendAutoSave = false;
  reader.core.noticeAutoSave();
  reader.core.dispose();
  // Goes past the checks of `noticeAutoSave` while the core still counts as current: only the
  // watch removed by `dispose` keeps it from saving.
  PublicWatch.instance.observe.notice('autoSave');
  expect(autoSave).toHaveBeenCalledTimes(1);
  fakeUpper({ saveLoad: undefined });
});

it('runs commands side by side and says when all are shown', async () => {
  await open([line('one')]);
  const done = vi.fn();
  reader.core.runCmdListAsync([], done);
  const talk = reader.core.getCmd('c-1')!;
  reader.core.view.isPatient = true;
  reader.core.runCmdListAsync([...talk.core!, ...talk.core!], done);
  // One call is for the empty list, one for the command listed twice: it is awaited once, and what
  // it tells later is ignored.
  expect(done).toHaveBeenCalledTimes(2);
});

it('is quiet once it is disposed, also when its loops answer later', async () => {
  await open([loop('endless', [line('a')]), line('b')]);
  reader.core.update();
  // No promise can answer between these two calls, so the answer of the loop finds the core
  // disposed, and `watchPlace` makes it drop out.
  reader.core.dispose();
  await reader.frames(3);
  expect(reader.core.isDispose).toBe(true);
});

it('steps a node of mere side commands', async () => {
  await open([node(null, add(1, 5)), node(command(ScriptCode.COMMENT)), line('on')]);
  // A node without a main command doesn't hold the story: the line behind both is told before any
  // further frame.
  expect([DataStore.instance.getValue(DataStore.VAR, 1), reader.take()]).toEqual([5, ['on']]);
});

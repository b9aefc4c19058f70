/*
 * Runs jump commands, jump lists and system-ordered jumps through a real dispatcher that is
 * surrounded by fakes. The fake core, tracker, globals and chapter watcher write into one shared
 * `steps` log, so the tests can check which effects happen and also their order. `beforeEach`
 * rebuilds the fakes and empties the log; `afterEach` restores the shared singletons that a test
 * may have changed. The callbacks of the fakes answer at once, so apart from the condition tests,
 * which need several frames, a jump can be checked right after `run` returns.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import type { FakeHost } from '../../../../../tests/kit/fakeHost';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { commandOf, dispatcherOf, endStory, quietStory } from '../../../../../tests/kit/views/dispatcher';
import { CoreType } from '../../../config/CoreType';
import { PublicWatch } from '../../../root/PublicWatch';
import { NqCommon } from '../../../sal/NqCommon';
import type { SystemPack } from '../../../sal/SYSInterface';
import { upper } from '../../../upper';
import { CoreObserver } from '../../CoreObserver';
import { DataStore } from '../../data/DataStore';
import { ProjectMgr } from '../../data/ProjectMgr';
import { NqModel } from '../../NqModel';
import { BaseEvent } from '../cmdEvent/BaseEvent';
import { commandRegistry } from '../cmdEvent/commandRegistry';
import type { CommandHandlers } from '../ViewManager';

const { SHOW_TEXT_DIFF, SWITCH_CHAPTER, SWITCH_END, SWITCH_CHAPTER_LIST } = ScriptCode;
const [NORMAL, ENDING, CHILD] = [1, 2, 3];
const { HALFCORE, CHATCORE } = CoreType;

/** Type and mode of each chapter of the work. */
const CHAPTERS: Record<string, [type: number, mode: number]> = {
  next: [NORMAL, HALFCORE],
  end: [ENDING, HALFCORE],
  child: [CHILD, HALFCORE],
  chat: [CHILD, CHATCORE],
};

/** The fields of a choice that the list and the dispatcher use. */
class OfferedChoice extends BaseEvent {
  data: unknown[] = [];
  isSwitchChapter = false;
  selectedCallBack!: (index: number) => void;
}

let host: FakeHost;
let store: DataStore;
/** What the jump did to the path, the scripts at hand and the stage, in order. */
let steps: unknown[][];
/**
 * Makes a stub that logs its name and arguments. It looks up `steps` when called, so stubs made
 * earlier still write to the right log after a test replaces the array.
 */
const step =
  (name: string) =>
  (...args: unknown[]) =>
    void steps.push([name, ...args]);

beforeEach(() => {
  ({ host, store } = quietStory());
  steps = [];
  // An id that is not in the table leaves `chapterType` undefined, and the lookup gives undefined:
  // the case in which `jumpChapter` warns.
  const getChapterInfo = (id?: string | null) => {
    const [chapterType, expressionId] = CHAPTERS[id ?? ''] ?? [];
    if (!chapterType) return undefined;
    return { chapterType, expressionId, chapter_name: `The ${id}`, endSetting: { end_type: 4 } };
  };
  // A chapter's number is its position in `CHAPTERS`: 1 gives 'end', and 99 gives undefined.
  const getChapterIdByNumId = (number: number) => Object.keys(CHAPTERS)[number];
  fakeUpper({
    chapterInfoList: { getChapterInfo, getChapterIdByNumId },
    gloablData: {
      _wayKey: [
        { chapterId: 'c', value: [], childPlot: [{ parentCurSid: 'n', chapterId: 'child', way: null }] },
      ],
      _allDataStore: [],
      // Calls back at once, so that entering a child chapter is over when `run` returns.
      addChapterDetial: (_ids: string[], done: () => void) => done(),
      // Must give an object: without a script, `goOnInChild` answers false and the jump becomes a
      // chapter change.
      getChapterDetialByChapterId: (chapter_id: string) => ({ chapter_id }),
      clearOtherDetail: step('clearOtherDetail'),
      pushDataStoreById: step('snapshot'),
    },
    roleStoreRestoreData: { endStory: () => false, addSubStory: step('addSubStory') },
  });
  CoreObserver.instance.watchChapterChange((chapterId, _sid, _isEnd, fade) => {
    steps.push(['change', chapterId, fade.fadeInTime, fade.fadeOutTime]);
  });
});
afterEach(() => {
  CoreObserver.instance.dispose();
  // One test clears this flag, and an ending is reported only while it is set.
  ProjectMgr.isAlone = true;
  endStory();
});

const trackerOf = () => ({
  setWay: step('setWay'),
  saveChildChapterData: step('child'),
  // JSON text, because `goOnInChild` parses the parent's way before it hands it to the child's
  // tracker.
  getWay: () => '[{"chapterId":"c"}]',
  getChildDecodeViewBase: () => childTracker,
});
const childTracker = { restoreWay: vi.fn() };

function coreOf() {
  return {
    chapterId: 'c',
    coreType: HALFCORE,
    isAutoEndChapterFinish: true,
    current_sid: 'here',
    decodeCoreData: trackerOf() as unknown,
    closeLeftLoops: () => {},
    // These are the loops that a child's plot must hold as `whileStack` once the parent has been
    // left.
    saveWhileStack: () => [{ sid: 'loop', loopTime: 2 }],
    refreshDataByChapterId: step('become'),
    decodeData: step('decode'),
    initSkipData: step('marks'),
    startRun: step('start'),
    chapterFinish: step('finish'),
  };
}

/**
 * Stands alone unless `more` says otherwise, since `more` is spread last and replaces the
 * defaults.
 */
const jumpTo = (chapterId: string, more = {}, code: number = SWITCH_CHAPTER) =>
  commandOf(code, {}, { chapterId, isIndependent: 0, ...more });

const messages = () => host.of('SAL_sendMessage').map(([text]) => JSON.parse(text as string));

describe('a jump', () => {
  it('writes the exit into the path and asks for the chapter, with the usual curtain or its own', () => {
    const mgr = dispatcherOf({}, coreOf());
    const jump = jumpTo('next');
    mgr.run(jump);
    expect(steps).toEqual([
      ['addSubStory'],
      ['setWay', 'jumpChapter', 'n'],
      ['clearOtherDetail'],
      ['change', 'next', 800, 800],
    ]);
    // The jump stays unfinished, so the story does not run on past it; the one empty array is the
    // room made for the next chapter's values.
    expect([upper.gloablData!._allDataStore, jump.finish]).toEqual([[[]], false]);
    // Zero is a time like others: only a missing time brings back the usual 800.
    mgr.run(jumpTo('next', { fadeInTime: 0, fadeOutTime: 0 }));
    expect(steps.at(-1)).toEqual(['change', 'next', 0, 0]);
  });

  it('ends with a warning when the work lacks the chapter', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    const jump = jumpTo('gone');
    dispatcherOf({}, coreOf()).run(jump);
    // The chapter is looked up before anything else, so a failed jump leaves no trace in the path
    // and ends, letting the story go on.
    expect([jump.finish, steps, warn.mock.calls.length]).toEqual([true, [], 1]);
    warn.mockRestore();
  });

  it('tells the app of an ending, in the package of this one work', () => {
    ProjectMgr.wIndex = '77';
    dispatcherOf({}, coreOf()).run(jumpTo('end'));
    const data = {
      event_name: 'end_event',
      c_id: 'end',
      p_id: '77',
      p_name: '',
      c_name: 'The end',
      c_type: 4,
    };
    expect(messages()).toEqual([{ type: 'nqum', data }]);
    // Within a larger app the ending is not reported, so the count stays at the one message from
    // before.
    ProjectMgr.isAlone = false;
    dispatcherOf({}, coreOf()).run(jumpTo('end'));
    expect(messages()).toHaveLength(1);
  });

  it('waits for the view: until narrations have gone, or until the view makes it itself', () => {
    let faded: (() => void) | undefined;
    const clear_diff = vi.fn();
    const fade_message: CommandHandlers['fade_message'] = done => {
      faded = done;
    };
    dispatcherOf({ clear_diff, fade_message }, coreOf()).run(jumpTo('next', {}, SWITCH_END));
    // `switchEnd` has cleared the choice once by now; the jump itself waits for the callback that
    // the view was given.
    expect([steps, clear_diff.mock.calls.length]).toEqual([[], 1]);
    faded!();
    expect(steps.at(-1)?.[1]).toBe('next');

    steps = [];
    // A view with `switch_chapter` takes the jump over entirely, and nothing happens until it
    // calls `jumpChapter` itself.
    const mgr = dispatcherOf({ switch_chapter: vi.fn() }, coreOf());
    const jump = jumpTo('next');
    mgr.run(jump);
    expect(steps).toEqual([]);
    mgr.jumpChapter(jump as never);
    expect(steps.at(-1)?.[1]).toBe('next');
  });

  it('asks the recorder first, which may end the chapter instead', () => {
    NqCommon.model = NqModel.RECORD;
    const getSeleceIndex = vi.fn(() => -1);
    const recordEnd = (done: () => void) => done();
    fakeUpper({ videoMgr: { getSeleceIndex, recordEnd } });
    const core = coreOf();
    fakeUpper({ coreMgrFun: { getCurrentCore: () => core } });
    const mgr = dispatcherOf({}, core);
    mgr.run(jumpTo('next'));
    // The answer -1 means that no way is left to record, so the chapter finishes and the jump is
    // not made.
    expect(steps).toEqual([['finish']]);
    // A jump that comes from a free choice was already decided there, so the recorder is not asked
    // again and its count stays at 1.
    mgr.run(jumpTo('next', { parent: { isFreeSelect: 1 } }));
    expect([steps.at(-1)?.[1], getSeleceIndex.mock.calls.length]).toEqual(['next', 1]);
  });
});

describe('a jump to a child chapter', () => {
  it('goes on in the same core when the chapter is linked and of the same mode', () => {
    const core = coreOf();
    const jump = jumpTo('child', { isIndependent: 1 });
    dispatcherOf({}, core).run(jump);
    // The order matters: the parent's data is saved first, and the core takes on the child's id
    // before it decodes the child's script. No chapter change is announced.
    expect(steps).toEqual([
      ['child', jump],
      ['become', 'child'],
      ['decode', { chapter_id: 'child' }],
      ['marks'],
      ['start'],
    ]);
    expect(core.decodeCoreData).toBe(childTracker);
    expect(childTracker.restoreWay).toHaveBeenCalledWith([{ chapterId: 'c' }]);
  });

  // Each row breaks one of the three conditions for staying in the same core: a truthy
  // `isIndependent`, an equal mode, and a core that ends its chapter by itself.
  it.each([
    ['when it stands alone', 'child', 0, true],
    ['when it is of another mode', 'chat', 1, true],
    ['from a page that stays', 'child', 1, false],
  ])(
    'asks for the chapter %s, and keeps the open loops for the way back',
    (_name, id, isIndependent, isAutoEndChapterFinish) => {
      // Points the only plot at the chapter of this row, so that the loops have an entry to be
      // kept in.
      const plot = upper.gloablData!._wayKey![0]!.childPlot![0];
      plot.chapterId = id;
      const core = { ...coreOf(), isAutoEndChapterFinish };
      dispatcherOf({}, core).run(jumpTo(id, { isIndependent }));
      expect(steps.map(([name]) => name)).toEqual(['child', 'addSubStory', 'change']);
      expect(plot.whileStack).toEqual([{ sid: 'loop', loopTime: 2 }]);
      // A child chapter does not pass through `leaveChapter`, so no new room for values is added.
      expect(upper.gloablData!._allDataStore).toEqual([]);
    },
  );
});

describe('a jump list', () => {
  // Holds when variable 1 equals `value`; the test below sets that variable to 7.
  const equals = (value: number) => [
    { type: 9, var_operate: { c_type: 1, c_value: 1 }, var_operated: { c_type: 5, c_value: value } },
  ];
  const listOf = (data: unknown[] | undefined, more = {}) =>
    commandOf(SWITCH_CHAPTER_LIST, { data }, { data, conditionItem: data, selectIndex: -1, ...more });

  // When nothing holds, the index is the number of entries: 2 after two failures, and 0 for an
  // empty list.
  it.each([
    ['the first entry that holds', [equals(1), equals(7), equals(7)], 1],
    ['an entry without conditions', [[], equals(7)], 0],
    ['none when nothing holds', [equals(1), equals(2)], 2],
    ['none of an empty list', [], 0],
  ])('takes %s', async (_name, conditions, expected) => {
    store.setValue(DataStore.VAR, 1, 7);
    const mgr = dispatcherOf({}, coreOf());
    const list = listOf(conditions.map(each => ({ conditions: each })));
    mgr.run(list);
    // The test of conditions goes on frame by frame. The limit of 12 makes a list that never
    // finishes fail the check below instead of hanging.
    for (let frame = 0; frame < 12 && !list.finish; frame++) {
      mgr.update();
      await Promise.resolve();
    }
    expect([list.finish, list.selectIndex, mgr.compareAll]).toEqual([true, expected, null]);
  });

  it('lets the reader choose, and remembers choice and values', () => {
    // The registry is shared, so the class found here, if there is one, is put back at the end.
    const getClass = commandRegistry.get(SHOW_TEXT_DIFF);
    commandRegistry.set(SHOW_TEXT_DIFF, OfferedChoice);
    const tip = vi.fn();
    PublicWatch.instance.observe.watch('changeJumpEndChapterTip', tip);
    NqCommon.isSkipRead = true;
    const offered: OfferedChoice[] = [];
    const show_text_diff = (choice: unknown) => void offered.push(choice as OfferedChoice);
    const mgr = dispatcherOf({ show_text_diff }, coreOf());
    // Only entry 1 is the ending that the tip speaks of, so choosing entry 0 alone takes the tip
    // away.
    const checkTipEndChapter = (index: number) => index === 1;
    for (const index of [0, 1]) {
      const list = listOf([{ title: 'The hill' }, { title: 'The end' }], {
        isFreeSelect: 1,
        checkTipEndChapter,
      });
      mgr.run(list);
      expect([offered[index].sid, offered[index].isSwitchChapter, list.finish]).toEqual(['n', true, false]);
      offered[index].selectedCallBack(index);
      expect([list.selectIndex, list.finish]).toEqual([index, true]);
    }
    // The values are stored when the reader chooses, before the jump itself is made.
    expect(steps[0]).toEqual(['snapshot', 'n', store.save(), null, true]);
    // Until the jump is made, a save offers the chapters again.
    mgr.run(jumpTo('next', { parent: { isFreeSelect: 1, selectIndex: 1 } }));
    expect(steps.filter(([name]) => name === 'setWay')).toEqual([
      ['setWay', 'n', 1],
      ['setWay', 'jumpChapter', 'n'],
    ]);
    // The tip stays when the chosen chapter is the ending that it speaks of.
    expect([NqCommon.isSkipRead, tip.mock.calls]).toEqual([false, [[false]]]);
    PublicWatch.instance.observe.removeWatch('changeJumpEndChapterTip', tip);
    if (getClass) commandRegistry.set(SHOW_TEXT_DIFF, getClass);
    else commandRegistry.delete(SHOW_TEXT_DIFF);
  });

  it('ends at once without entries', () => {
    // With neither a free choice nor conditions there is nothing to wait for, and the index keeps
    // its initial -1.
    const list = listOf(undefined);
    dispatcherOf({}, coreOf()).run(list);
    expect([list.finish, list.selectIndex]).toEqual([true, -1]);
  });
});

describe('a jump that a system scene orders', () => {
  const order = (storyId: number, isShowEndingTip = false) => {
    let jump: Parameters<SystemPack['setjumpStoryFun']>[0] | undefined;
    // Catches the function that `insertJumpFun` hands to the system scenes, so that the test can
    // call it as a scene would.
    const setjumpStoryFun: SystemPack['setjumpStoryFun'] = each => {
      jump = each;
    };
    fakeUpper({ systemPack: { setjumpStoryFun } });
    const mgr = dispatcherOf({}, coreOf());
    mgr.insertJumpFun();
    return [jump!(storyId, { fadeInTime: 1, fadeOutTime: 2, isShowEndingTip }), mgr.viewMgr.visible];
  };

  it('leaves the node that is shown, and says when an ending is near', () => {
    const tip = vi.fn();
    PublicWatch.instance.observe.watch('changeJumpEndChapterTip', tip);
    expect(order(1, true)).toEqual([true, false]);
    // No command stands behind this jump, so the exit is written at the core's current node,
    // 'here', rather than at 'n'.
    expect(steps).toContainEqual(['setWay', 'jumpChapter', 'here']);
    expect(steps.at(-1)).toEqual(['change', 'end', 1, 2]);
    // The tip is raised, but no message goes to the app: this path does not report the ending.
    expect([tip.mock.calls, messages()]).toEqual([[[true]], []]);
    PublicWatch.instance.observe.removeWatch('changeJumpEndChapterTip', tip);
  });

  it('answers false for a number that no chapter has', () => {
    // The answer comes before the path or the view is touched, so the view stays visible.
    expect([order(99), steps]).toEqual([[false, true], []]);
  });
});

it('fades the music at the end of a chapter, and reports endings', () => {
  const fadeout = vi.fn();
  const uploadEnd = vi.fn();
  fakeUpper({ audioMgr: { fadeout }, coreMgrFun: { uploadEnd } });
  const mgr = dispatcherOf();
  mgr.showTheEnd('next');
  mgr.showTheEnd('end');
  // The music fades for both chapters, but only 'end' is of the ending type and is uploaded, with
  // its end type 4.
  expect([fadeout.mock.calls, uploadEnd.mock.calls]).toEqual([[[2000], [2000]], [['end', 4]]]);
});

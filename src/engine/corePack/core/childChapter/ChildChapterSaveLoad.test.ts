/*
 * Brings a child chapter to its end and checks where the reader goes on: in the same core, in a
 * reloaded parent, or nowhere. endOfChild opens the child, gives its core the parent's nodes, a
 * tracker and a path, then answers the last choice, which sets off the return. The fakes for
 * returnTo and the stage catch what is handed to them. Fakes that matter during the return have to
 * be set before endOfChild is called. The last two tests call ChildChapterSaveLoad directly.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { add, chapter, choice, command, line, loop, type Node } from '../../../../../tests/kit/chapters';
import { fakeHost } from '../../../../../tests/kit/fakeHost';
import { clearUpper, fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { openChapter, type PlainReader } from '../../../../../tests/kit/views/PlainReader';
import { DataStore } from '../../data/DataStore';
import { StoryChange } from '../../StoryChange';
import type { BaseCore } from '../BaseCore';
import type { CorePath, SavedLoop } from '../rebuild/readerPath';
import { ChildChapterSaveLoad } from './ChildChapterSaveLoad';

const CHILD = 3;

let reader: PlainReader;
/**
 * The same object that upper holds as _wayKey, so a test can read here what keepLoops wrote.
 */
let way: CorePath;
/** What the parent's tracker would be. */
const parentTracker = { getWay: () => '', beginRound: vi.fn(), leaveLoop: vi.fn() };
const stage = {
  getStatus: () => 'running',
  getCurrentCore: () => null,
  closeAutoReadTips: () => {},
  getGameView: () => 'view',
  getCoreWay: () => 'the way',
  setCurrentCore: vi.fn(),
  errorRestoreChapter: vi.fn(),
};
const returnTo = vi.fn();

beforeEach(() => {
  vi.clearAllMocks();
  fakeHost();
  // A return whose load never settles leaves its story change under way, and two tests expect none
  // to be current.
  StoryChange.giveUp();
  fakeUpper({
    coreMgrFun: stage,
    dataStore: { save: () => ({}) },
    saveLoad: { returnTo, getScreenShot: async () => '' },
    chapterInfoList: {
      // Parent and child both get expression 2, so they count as one mode and isIndependent
      // decides whether the core is kept.
      getChapterInfo: (id: string) => ({
        chapterType: id === 'child' ? CHILD : 0,
        expression: { s_id: 2 },
        expressionId: id === 'chat' ? 1 : 2,
      }),
      getChapterEventById: () => [],
    },
  });
});

afterEach(() => {
  DataStore.instance.dispose();
  // Only endOfChild sets the reader, so each test calls it, even one that needs no chapter.
  reader.close();
  clearUpper();
});

/** A child chapter that was entered from a node of its parent, whose nodes are at hand, and has come to its end. */
async function endOfChild(parent: Node[], jump: string, isIndependent: number, loops?: SavedLoop[]) {
  way = [
    {
      chapterId: 'p',
      value: [],
      childPlot: [{ way: null, parentCurSid: jump, isIndependent, chapterId: 'child', whileStack: loops }],
    },
  ];
  // The choice holds the child open until everything below is in place; its branch is empty, so
  // answering it ends the chapter.
  reader = await openChapter(chapter('child', [choice({ on: [] })], { type: CHILD }));
  reader.core.decodeData(chapter('p', parent));
  // Without a tracker chapterFinish would end the story and not look for the parent.
  reader.core.decodeCoreData = {
    parentPlotDecodeViewBase: parentTracker,
    getParentDecodeViewBase: () => parentTracker,
    changeStatus: vi.fn(),
    next: vi.fn(),
  } as never;
  fakeUpper({
    gloablData: {
      _wayKey: way,
      _allDataStore: [[{ sid: 'x' }]],
      pushDataStoreById: vi.fn(),
    },
  });
  reader.core.view.choose(0);
  await reader.frames();
  return reader.core;
}

describe('the return to the parent chapter', () => {
  it('goes on in the same core when the child was linked and of the same mode', async () => {
    const marked: string[] = [];
    fakeUpper({
      skipReadData: {
        initData: (_sids: string[], chapterId: string) => marked.push(`nodes of ${chapterId}`),
        cheakSid: (sid: string) => marked.push(sid),
      },
    });
    const core = await endOfChild([line('jump'), line('after')], 'p-1', 1);
    await reader.frames();
    expect([core.chapterId, core.chapterType, core.decodeCoreData]).toEqual(['p', 0, parentTracker]);
    expect(reader.take()).toEqual(['after']);
    // Leaves out what was marked while the child was read.
    expect(marked.slice(marked.indexOf('nodes of p'))).toEqual(['nodes of p', 'p-2']);
    expect([returnTo.mock.calls.length, StoryChange.current]).toEqual([0, undefined]);
  });

  it('loads the parent otherwise, like a save at its next node that was made before anything there', async () => {
    const parentCore = {};
    returnTo.mockResolvedValue(parentCore);
    fakeUpper({ termModel: { lockedTermArr: [4] } });
    await endOfChild([line('jump'), line('after', add(1, 5), command(ScriptCode.CHANGE_BG))], 'p-1', 0);
    expect(returnTo).toHaveBeenCalledWith(
      expect.objectContaining({
        chapterId: 'p',
        curSid: 'p-2',
        cmdCode: 118,
        version: 1,
        way: 'the way',
        whileStack: [],
        lockedTerm: [4],
        allDataStore: [[{ sid: 'x' }]],
      }),
      'view',
    );
    // The node has never run, so all its side commands must still wait: here the two beside its
    // text.
    expect(returnTo.mock.calls[0][0].waitingSide).toBeGreaterThanOrEqual(2);
    expect(stage.setCurrentCore).toHaveBeenCalledWith(parentCore);
  });

  // The loop is p-1, its lines are p-2 and p-3, and 'after' is p-4. With loopTime 1 another round
  // is due: reading goes back to p-2 and 0 are left. With 0 the loop is over, so it goes on at p-4
  // without an entry on the stack.
  it.each([
    [1, 'p-2', 0],
    [0, 'p-4', undefined],
  ])('counts a round of the loop that it jumped from: %d left', async (loopTime, next, left) => {
    returnTo.mockReturnValue(new Promise(() => {}));
    const parent = [loop(3, [line('a'), line('jump')]), line('after')];
    await endOfChild(parent, 'p-3', 0, [{ sid: 'p-1', loopTime }]);
    const [record] = returnTo.mock.calls[0];
    expect([record.curSid, record.whileStack[0]?.loopTime]).toEqual([next, left]);
  });

  it("starts over when the parent can't be loaded", async () => {
    returnTo.mockRejectedValue([null]);
    await endOfChild([line('jump'), line('after')], 'p-1', 0);
    expect(stage.errorRestoreChapter).toHaveBeenCalledTimes(1);
  });

  it('ends the story with the child when nothing follows the jump', async () => {
    const core = await endOfChild([line('jump')], 'p-1', 0);
    // Nothing follows p-1 and p has no parent of its own, so jumpMainPlot answers false before it
    // moves the core or begins a story change.
    expect([core.chapterId, core._finish, returnTo.mock.calls.length]).toEqual(['child', true, 0]);
    expect(StoryChange.current).toBeUndefined();
  });
});

it("notes the parent's loops in the path when the reader leaves it", async () => {
  await endOfChild([line('jump')], 'p-1', 0);
  const loops = [{ sid: 'l', loopTime: 2 }];
  ChildChapterSaveLoad.instance.keepLoops(
    { closeLeftLoops: () => {}, saveWhileStack: () => loops } as unknown as BaseCore,
    'child',
  );
  expect(way[0]!.childPlot![0].whileStack).toBe(loops);
});

it("carries the parent's save along that an older save brought", async () => {
  await endOfChild([line('jump')], 'p-1', 0);
  const keeper = ChildChapterSaveLoad.instance;
  const parentChapter = { curSid: 'n', childPlot: { n: { way: 'old' } } };
  keeper.restore({ parentChapter });
  // Records without a parent's save must leave the kept one in place.
  keeper.restore({});
  keeper.restore();
  const record = { way: 'new', dataStore: 'values' };
  // The path goes to the plot under the parent's curSid, here 'n'.
  keeper.refreshSaveDataByChildData(record);
  expect(record).toEqual({
    way: 'new',
    dataStore: 'values',
    parentChapter: { curSid: 'n', dataStore: 'values', childPlot: { n: { way: 'new' } } },
  });
  keeper.clearChildChapter();
  const later = {};
  keeper.refreshSaveDataByChildData(later);
  expect(later).toEqual({});
});

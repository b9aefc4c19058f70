/*
 * Checks which tracker a new core gets: one taken from its parent's tracker, one of its own, or
 * none in a live preview. The store is faked, so that the parent's, the child's and the own
 * tracker can be told apart by identity. open() writes the path into the store and then opens
 * chapter "c", whose core looks the path up while it is made. Mocks are cleared before each test,
 * and the reader and global flags are put back after it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { chapter, line } from '../../../../../tests/kit/chapters';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { openChapter, type PlainReader } from '../../../../../tests/kit/views/PlainReader';
import { NqCommon } from '../../../sal/NqCommon';
import { upper } from '../../../upper';

const CHILD = 3;

let reader: PlainReader;
const details = {
  p: chapter('p', [line('parent')]),
  linked: chapter('linked', [line('linked')], { type: CHILD }),
};

/**
 * The screen that the parent left. Both records name a node of the parent, which the child's core
 * knows only after it has decoded the parent's script.
 */
const childTracker = {
  restore: () => ({
    bg: { code: ScriptCode.CHANGE_BG, sid: 'p-1', argv: { res_id: 'b' } },
    fg: { code: ScriptCode.CHANGE_FG, sid: 'p-1', argv: { res_id: 'f' } },
  }),
};
const parentTracker = {
  restoreWay: vi.fn(),
  start: vi.fn(),
  reStart: vi.fn(),
  restoreByWay: vi.fn(),
  getChildDecodeViewBase: vi.fn(() => childTracker),
};
const ownTracker = { start: vi.fn() };

/**
 * One step into a chapter from node p-1. With isIndependent at 1 it stands for a linked chapter.
 */
const plot = (chapterId: string, isIndependent = 0) => ({
  way: null,
  parentCurSid: 'p-1',
  isIndependent,
  chapterId,
});

beforeEach(() => {
  vi.clearAllMocks();
  fakeUpper({
    gloablData: {
      _wayKey: null,
      getChapterDetialByChapterId: (id: keyof typeof details) => details[id],
      getAnalySisActuatorById: () => parentTracker,
      createAnalySisActuator: () => ownTracker,
    },
  });
});

afterEach(() => {
  reader.close();
  fakeUpper({ gloablData: undefined, loadWorkFile: undefined });
  NqCommon.readingFile = false;
});

const open = async (type: number, childPlot: object[]) => {
  // Has to be there before the chapter is opened; a path set later would go unread.
  upper.gloablData!._wayKey = [{ chapterId: 'p', value: [], childPlot }] as never;
  reader = await openChapter(chapter('c', [line('x')], { type }));
  return reader.core;
};

it("begins a child chapter with its parent's screen, and has the parent's nodes for the way back", async () => {
  // The last step of the list counts: "c" comes after "other" and so is where the reader is now.
  const core = await open(CHILD, [plot('other'), plot('c')]);
  expect([core.decodeCoreData, core.getCmd('p-1')?.s_id]).toEqual([childTracker, 'p-1']);
  expect(parentTracker.start).toHaveBeenCalledTimes(1);
  // The parent's tracker needs the path before it starts to follow it.
  expect(parentTracker.restoreWay.mock.invocationCallOrder[0]).toBeLessThan(
    parentTracker.start.mock.invocationCallOrder[0],
  );
});

it('starts the parent where the preview began, when a save is read', async () => {
  fakeUpper({
    loadWorkFile: {
      getClientModuleStartSid: () => 'p-1',
      getClientModuleFirstChapterId: () => 'p',
    },
  });
  NqCommon.readingFile = true;
  await open(CHILD, [plot('c')]);
  // All three conditions hold here: a save is being read, a start node is given, and "p" is the
  // first chapter. Without any one of them start() would be called.
  expect([parentTracker.reStart.mock.calls, parentTracker.start.mock.calls]).toEqual([[['p-1']], []]);
});

it.each<[string, number, object[]]>([
  ['an ordinary chapter', 0, [plot('c')]],
  ["a child chapter that wasn't entered from another", CHILD, []],
  ['a child chapter after another one', CHILD, [plot('c'), plot('other')]],
])('follows %s by itself', async (_name, type, childPlot) => {
  const core = await open(type, childPlot);
  // In the last case "c" is on the path, but a later step follows it, so the parent's scene isn't
  // taken.
  expect([core.decodeCoreData, core.nIndependent]).toEqual([ownTracker, false]);
  expect(ownTracker.start).toHaveBeenCalledTimes(1);
});

it('takes in the linked child chapters that the path names', async () => {
  const core = await open(0, [plot('linked', 1), plot('p'), plot('missing', 1)]);
  // "p" has a script but isn't independent, and "missing" is independent but has no script; both
  // are passed over without an error.
  expect(core.decodeChapterArr).toEqual(['c', 'linked']);
});

it('follows nothing in the live preview', async () => {
  NqCommon.isRealPreview = true;
  const core = await open(0, []);
  // Reset before the check, so that a failed expectation doesn't leave the flag set for other
  // tests.
  NqCommon.isRealPreview = false;
  expect(core.decodeCoreData).toBeUndefined();
});

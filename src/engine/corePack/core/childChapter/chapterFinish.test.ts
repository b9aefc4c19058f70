/*
 * Calls chapterFinish on an opened one-line chapter and checks which end it takes: the end page
 * with its picture, the way back from a side story, or the end of a clip. EndView notes what each
 * end page is made with, so an empty list means that none was shown. The page comes only after a
 * timer and the picture's promise, which is why the tests wait some frames before they look.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { chapter, line } from '../../../../../tests/kit/chapters';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { openChapter, type PlainReader } from '../../../../../tests/kit/views/PlainReader';
import { PublicWatch } from '../../../root/PublicWatch';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { ChapterTypeEnum } from '../../file/ChapterTypeEnum';
import { NqModel } from '../../NqModel';
import { StoryChange } from '../../StoryChange';

let reader: PlainReader;
const getScreenShot = vi.fn(() => Promise.resolve('picture'));
const shown: unknown[] = [];

class EndView {
  constructor(...made: unknown[]) {
    shown.push(made);
  }
}

beforeEach(async () => {
  shown.length = 0;
  getScreenShot.mockClear();
  reader = await openChapter(chapter('c', [line('x')]));
  // chapterFinish returns at once while this is set, so each test starts with it cleared.
  reader.core.setFinish(false);
  reader.core._stop = true;
  reader.core.cmdMgr.showTheEnd = vi.fn();
  fakeUpper({
    saveLoad: { getScreenShot },
    endView: EndView,
    coreMgrFun: {
      getStatus: () => 'running',
      addCustomViewChild: vi.fn(),
    },
  });
});

afterEach(() => {
  reader.close();
  // These fakes and the model are shared; a side story or recorder left behind would steer the
  // next test's ending.
  for (const name of ['coreMgrFun', 'saveLoad', 'endView', 'roleStoreRestoreData', 'videoMgr'] as const) {
    fakeUpper({ [name]: undefined });
  }
  NqCommon.model = NqModel.NORMAL;
});

it('shows the end once, with a picture of the last screen', async () => {
  const notices = vi.fn();
  const { observe } = PublicWatch.instance;
  for (const name of [PublicWatch.CHAPTER_FINISH_ING, PublicWatch.CHAPTER_FINISH_END]) {
    observe.watch(name, () => notices(name));
  }
  reader.core.chapterFinish();
  // The second call must do nothing: one page, and each notice once.
  reader.core.chapterFinish();
  await reader.frames(2);
  expect(reader.core.cmdMgr.showTheEnd).toHaveBeenCalledWith('c');
  expect([shown, notices.mock.calls.flat()]).toEqual([
    [['c', 'picture']],
    [PublicWatch.CHAPTER_FINISH_ING, PublicWatch.CHAPTER_FINISH_END],
  ]);
  // The observer outlives the test, so its watchers are taken off by hand.
  observe.removeAllWatch(PublicWatch.CHAPTER_FINISH_ING);
  observe.removeAllWatch(PublicWatch.CHAPTER_FINISH_END);
});

it('shows no end over a save that the reader opens in that moment', async () => {
  reader.core.chapterFinish();
  // Begun after the ending but before the picture arrives. It has to stay current until the frames
  // have passed, or the page would be shown.
  const change = StoryChange.begin();
  await reader.frames(2);
  change.end();
  expect(shown).toEqual([]);
});

// The picture keeps the screen's ratio and covers at least 675 by 1200. For 900 by 1200 the ratio
// is 0.75: a width of 675 gives a height of only 900, so the height becomes 1200 and the width
// 900. For 1080 by 2400 it is 0.45, and 675 gives 1500.
it.each([
  [1080, 1920, 675, 1200],
  [900, 1200, 900, 1200],
  [1080, 2400, 675, 1500],
])('takes on a screen of %d by %d a picture of %d by %d', async (width, height, ...size) => {
  Object.assign(windowInfo, { width, height });
  WindowStatic.reset();
  reader.core.chapterFinish();
  await reader.frames(2);
  expect(getScreenShot).toHaveBeenCalledWith(999, ...size);
  Object.assign(windowInfo, { width: 1080, height: 1920 });
  WindowStatic.reset();
});

it('goes back to where a side story was opened', async () => {
  const endStory = vi.fn(() => true);
  fakeUpper({ roleStoreRestoreData: { endStory } });
  reader.core.chapterFinish();
  await reader.frames(2);
  expect([endStory.mock.calls, shown]).toEqual([[['c']], []]);
});

it('ends a child chapter that was read by itself, whatever the path says of others', async () => {
  // The only plot is that of 'other', so the path holds no way back from 'c'.
  const plot = { way: null, parentCurSid: 'c_firstId', chapterId: 'other' };
  const path = [{ chapterId: 'p', value: [], childPlot: [plot] }];
  fakeUpper({ gloablData: { _wayKey: path } });
  reader.core.chapterType = ChapterTypeEnum.CHILD;
  reader.core.chapterFinish();
  await reader.frames(2);
  expect(shown).toEqual([['c', 'picture']]);
  // The clean-up after each test doesn't cover this one.
  fakeUpper({ gloablData: undefined });
});

it('ends the clip and goes on with the next branch while it is recorded', async () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  const recorder = { recordEnd: vi.fn((done: () => void) => done()), restoreData: vi.fn() };
  fakeUpper({ videoMgr: recorder });
  NqCommon.model = NqModel.RECORD;
  reader.core.chapterFinish();
  expect(log).toHaveBeenCalledWith('章节结束');
  expect([recorder.recordEnd.mock.calls[0][1 as never], recorder.restoreData.mock.calls.length]).toEqual([
    true,
    1,
  ]);
  // The clip ends at once; the wait shows that no page follows later.
  await reader.frames(2);
  expect(shown).toEqual([]);
  log.mockRestore();
});

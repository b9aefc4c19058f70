/*
 * Ends chapters on a bare stage and checks the way from a chapter's type to the page the reader
 * sees. `EndView` works out a state, saves a reached ending, and in a later turn asks for a page
 * over the bus of `EndingFun`, where `EndingMgr` stacks it. The tests listen on that same bus, so
 * a listener has to be there before the view is made, and frames must pass before anything is
 * checked. Chapters live in a shared list that is emptied after each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { coloredPicture } from '../../../../../tests/kit/coloredPicture';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import type { Stage } from '../../../../../tests/kit/Stage';
import { closeBareStage, openBareStage } from '../../../../../tests/kit/views/bareStage';
import { registerServed } from '../../../../../tests/kit/views/markup';
import { CoreMgrFun } from '../../CoreMgrFun';
import { CoreObserver } from '../../CoreObserver';
import { ScriptDataMgr } from '../../createScript/ScriptDataMgr';
import { ChapterInfoList } from '../../file/ChapterInfoList';
import { EndingFun, type EndingRequest } from './EndingFun';
import { EndingMgr } from './EndingMgr';
import { EndingStatic } from './EndingStatic';
import { type EndingData, EndView } from './EndView';
import { endInfos } from './endStates';

let stage: Stage;

beforeEach(async () => {
  stage = await openBareStage({
    files: { 'last.png': coloredPicture('#357', 675, 1200) },
    realTextWidths: true,
  });
  registerServed('ending');
});
afterEach(() => {
  closeBareStage(stage);
  ChapterInfoList.instance.dispose();
});

/** A chapter with a type, and with the type of its ending. */
const addChapter = (id: string, chapter_type: number, end_type?: number | string) =>
  ChapterInfoList.instance.addChapterDetail({
    chapter_id: id,
    chapter_name: `第${id}章`,
    chapter_type,
    chapter_expression: { s_id: 2 },
    end_setting: end_type === undefined ? undefined : { end_type },
  });

/** Ends a chapter, and answers what the page was opened with. */
const end = async (id: string) => {
  // Collects the requests rather than just the last, so that a page asked for twice would be
  // noticed.
  const opened: EndingRequest[] = [];
  EndingFun.instance.observe.watch(EndingStatic.OPEN_VIEW, (request: EndingRequest) => opened.push(request));
  const view = new EndView(id, 'last.png');
  CoreMgrFun.addCustomViewChild(view);
  // The request is sent from a promise, so `opened` is still empty right after the constructor.
  await stage.frames(2);
  return { view, opened, data: opened[0]?.data as EndingData };
};
/**
 * Relies on the callback being called before `getEndChapters` returns; a later answer would leave
 * the list empty.
 */
const reached = () => {
  let ids: string[] = [];
  CoreMgrFun.getEndChapters(found => {
    ids = found;
  });
  return ids;
};

// An id equals its place in the list, from 0 to 13. The view looks states up by id and falls back
// to the first entry.
it('has a text for each state, in their order', () => {
  expect(endInfos.map(({ id }) => id)).toEqual(Array.from({ length: 14 }, (_, id) => id));
});

// Only type 2 counts as an ending and is saved. A missing ending type is read as 0 and gives state
// 5, and the string "2" is parsed to a number. The unknown 7 leaves the initial state 0, yet the
// chapter still counts as reached. For the types 1 and 0 the ending type plays no part: both give
// state 1.
it.each([
  [2, 1, 2, '好结局'],
  [2, '2', 3, '坏结局'],
  [2, 3, 6, '角色结局'],
  [2, 4, 4, '死亡结局'],
  [2, undefined, 5, '普通结局'],
  [2, 7, 0, undefined],
  [1, undefined, 1, undefined],
  [0, 1, 1, undefined],
])('a chapter of type %s with the ending %s ends in state %i', async (type, endType, state, name) => {
  addChapter('1', type, endType);
  // A second chapter that is an ending: without it, the rows of type 1 and 0 would find no endings
  // in the work and get another state.
  addChapter('home', 2);
  const { opened, data } = await end('1');
  expect(opened).toHaveLength(1);
  expect([data.endInfo.id, data.endInfo.endType, data.screenShot]).toEqual([state, name, 'last.png']);
  expect(reached()).toEqual(type === 2 ? ['1'] : []);
});

it.each([
  ['an ending to find', true, false, '继续阅读，探索更多精彩结局'],
  ['no endings, where works can be favourites', false, true, '收藏作品，作品更新实时追'],
  ['no endings, elsewhere', false, false, '未完待续'],
])(
  'tells of a chapter that is no ending what there is to tell: %s',
  async (_, hasEnding, isOnWorkPage, tip) => {
    const { PLAT_SUPERVIEW, PLAT_CLIENTPREVIEW } = ScriptDataMgr;
    // The platform decides whether the hint about favourites may stand. Elsewhere the view puts
    // the state's title in its place, which is the third tip.
    ScriptDataMgr.CURRENT_PLAT = isOnWorkPage ? PLAT_SUPERVIEW : PLAT_CLIENTPREVIEW;
    addChapter('1', 1);
    if (hasEnding) addChapter('home', 2);
    await end('1');
    await stage.frames(2);
    expect(stage.texts()).toEqual(['第1章', tip, '重新选择', '从头开始']);
  },
);

it('tells the reader what he has reached, and begins anew once he can have seen the buttons', async () => {
  // Both chapters are good endings but only the first is played to its end, which gives the
  // progress 1/2.
  for (const id of ['1', '2']) addChapter(id, 2, 1);
  await end('1');
  await stage.frames(2);
  stage.picture('ending.png');
  expect(stage.texts()).toEqual([
    '好结局：第1章',
    expect.stringMatching(/^达成时间：/),
    '全部结局达成进度：1/2',
    '重新选择',
    '从头开始',
  ]);
  // The spy stands in for the real restart, which would otherwise run on the bare stage.
  const restart = vi.spyOn(CoreObserver.instance, 'dispachChangerChange').mockImplementation(() => {});
  for (let taps = 0; taps < 2; taps++) {
    // Checked before each tap: the second round proves that the first tap, made soon after the
    // page came, has restarted nothing even a second later. After the second tap there is exactly
    // one call, and the page has gone.
    expect(restart).not.toHaveBeenCalled();
    await stage.tapText('从头开始');
    await stage.wait(1000);
  }
  expect([stage.texts(), restart.mock.calls]).toEqual([[], [[undefined, undefined, true]]]);
});

it('opens no page when the reader has left meanwhile', async () => {
  addChapter('1', 1);
  const opened = vi.fn();
  const { observe } = EndingFun.instance;
  observe.watch(EndingStatic.OPEN_VIEW, opened);
  const view = new EndView('1', '');
  // Sent in the same turn as the constructor, before the promise that opens the page can go on.
  // That step then finds the view disposed and stops.
  observe.notice(EndingStatic.CLOSE_ALL);
  await stage.frames(2);
  expect([view._isDispose, opened.mock.calls]).toEqual([true, []]);
});

describe('the pages', () => {
  it('lie above each other, and the last one takes the bus along', async () => {
    addChapter('1', 1);
    const { view } = await end('1');
    const pages = view.childList[0] as EndingMgr;
    const { observe } = EndingFun.instance;
    // Asking for the same type again puts a second page on the stack, whereas the unknown type 7
    // is ignored; so two pages remain, with the upper one visible.
    pages.openView({ type: EndingStatic.ViewType.EndingMainView, data: pages.viewDataList[0].data });
    pages.openView({ type: 7, data: null });
    expect(pages.viewList.map(page => page.visible)).toEqual([false, true]);
    // Three is more than the two open pages, so nothing closes. The 0 that follows counts as 1 and
    // closes the top page.
    observe.notice(EndingStatic.BACK_VIEW, 3);
    observe.notice(EndingStatic.BACK_VIEW, 0);
    expect(pages.viewList.map(page => page.visible)).toEqual([true]);
    observe.notice(EndingStatic.HIDE);
    expect(pages.visible).toBe(false);
    // Without a count one page closes. It is the last, so the stack disposes itself and removes
    // all watchers from the bus, among them the view's own: `CLOSE_ALL` no longer reaches it.
    observe.notice(EndingStatic.BACK_VIEW);
    observe.notice(EndingStatic.CLOSE_ALL);
    expect([pages._isDispose, view._isDispose]).toEqual([true, false]);
  });

  it('leave the way back to a choice to the menu', () => {
    const notice = vi.fn();
    fakeUpper({ customFunc: { observe: { notice }, openType() {} } });
    // This type is passed on to the menu's bus before any page is looked up, so the stack stays
    // empty.
    new EndingMgr().openView({ type: EndingStatic.ViewType.StoreBackView, data: null });
    expect(notice.mock.calls).toEqual([['store_back_view', 1]]);
    fakeUpper({ customFunc: undefined });
  });
});

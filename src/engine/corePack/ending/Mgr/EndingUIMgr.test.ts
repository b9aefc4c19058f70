/*
 * Opens the ending page on a bare stage, with chapters registered by hand and the network
 * replaced. The first test reads and taps what the page shows. The second answers the held request
 * itself and looks at what the page writes into the data it was given. Chapters must be registered
 * before a page opens, since `open` looks them up.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Stage } from '../../../../../tests/kit/Stage';
import { closeBareStage, openBareStage } from '../../../../../tests/kit/views/bareStage';
import { registerServed } from '../../../../../tests/kit/views/markup';
import { AxiosProxy } from '../../../utils/AxiosProxy';
import { CoreMgr } from '../../CoreMgr';
import { CoreMgrFun } from '../../CoreMgrFun';
import type { EndingData } from '../../core/TheEnd/EndView';
import { CustomFunc } from '../../customMenuUI/func/CustomFunc';
import { ChapterInfoList } from '../../file/ChapterInfoList';
import { type EndFinishInfo, EndingUIMgr } from './EndingUIMgr';

type PageData = EndingData & { endFinishInfo?: EndFinishInfo };

/**
 * State 8 is one of those that count as a reached ending, so the page asks the community about it;
 * state 13 below isn't.
 */
const GOOD = { id: 8, title: '', status: '', tips: '', endType: '好结局' };
const NO_ENDING = { id: 13, title: '', status: '', tips: '继续阅读' };

let stage: Stage;
/**
 * Settles the latest request. Until a test calls it, the page stays without an answer.
 */
let answer: (reply: object) => void;

beforeEach(async () => {
  stage = await openBareStage({ realTextWidths: true });
  registerServed('ending');
  // Two chapters of type 2 are the work's endings, hence the "/2" in each progress; "start" isn't
  // one of them.
  for (const [chapter_id, chapter_type] of Object.entries({ home: 2, 1002: 2, start: 0 })) {
    const detail = { chapter_id, chapter_name: chapter_id, chapter_type, chapter_expression: { s_id: 2 } };
    ChapterInfoList.instance.addChapterDetail(detail);
  }
  const ask = () =>
    new Promise<object>(resolve => {
      answer = resolve;
    });
  vi.spyOn(AxiosProxy, 'syncRequest2').mockImplementation(ask as never);
});

afterEach(() => {
  ChapterInfoList.instance.dispose();
  vi.restoreAllMocks();
  closeBareStage(stage);
});

/**
 * Returns the very object that the page holds, because the community's answer is added to it
 * later.
 */
const open = async (chapterId: string, endInfo: EndingData['endInfo']): Promise<PageData> => {
  const chapterInfo = ChapterInfoList.instance.getChapterInfo(chapterId)!;
  const data: PageData = { chapterInfo, endInfo, screenShot: '' };
  CoreMgr.instance.MLCanvas!.addChild(new EndingUIMgr(data));
  await stage.frames(3);
  return data;
};

it('tells what was reached, and leads back to a choice or to the start', async () => {
  const log = vi.spyOn(console, 'warn').mockImplementation(() => {});
  CoreMgrFun.saveEndChapterIdToLocal('home');
  // Saved like the first, but no chapter of this work: the progress must stay at 1/2.
  CoreMgrFun.saveEndChapterIdToLocal("another work's");
  await open('home', GOOD);
  const texts = stage.texts();
  expect(texts).toEqual(
    expect.arrayContaining(['好结局：home', '全部结局达成进度：1/2', '重新选择', '从头开始']),
  );
  const asked = vi.fn();
  const restart = vi.spyOn(CoreMgrFun, 'rebackTitle').mockImplementation(() => {});
  CustomFunc.instance.observe.watch('store_back_view', asked);
  await stage.wait(1000);
  await stage.tapText('重新选择');
  await stage.tapText('从头开始');
  CustomFunc.instance.observe.removeWatch('store_back_view', asked);
  // Each tap has one effect: the way back is asked for once, with the argument 1, and the restart
  // is called once.
  expect([asked.mock.calls, restart.mock.calls.length]).toEqual([[[1]], 1]);
  log.mockRestore();
});

it('keeps what the community knows of an ending for the share card', async () => {
  const year = new Date().getFullYear();
  // The id is a number here and a text in the chapter list, so they match only when compared as
  // texts. The row "gone" belongs to no ending and isn't counted.
  const rows = [
    { game_node: 1002, create_time: new Date(year - 1, 11, 30).getTime(), count: 1000 },
    { game_node: 'gone', create_time: 0, count: 5 },
  ];
  const data = await open('1002', GOOD);
  answer({ isOk: true, data: { result: rows } });
  await stage.frames(1);
  // An ending reached in an earlier year is dated with its year; one of this year would have only
  // month and day.
  const date = `${String(year - 1).slice(-2)}-12-30`;
  expect(data.endFinishInfo).toEqual({ date, endingProgress: '1/2', finishedReaderNum: '999+' });
  // Forgets the first page's request, so that the check below sees only what the second page does.
  vi.mocked(AxiosProxy.syncRequest2).mockClear();
  await open('start', NO_ENDING);
  expect(AxiosProxy.syncRequest2).not.toHaveBeenCalled();
});

/*
 * Drives a report counter against a fake host and reads the recorded requests and messages back to
 * see what would be sent. Setup gives the tests a fresh counter, a token and the mode inside the
 * platform; tests of the stand-alone package switch the mode themselves. There the fake answers
 * the question for the ids within the same call, so a report can be checked without waiting.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { base64Encode, baseDecode } from '../../../../codec/base64';
import { ScriptCode } from '../../../../codec/ScriptCode';
import type { FakeHost } from '../../../../tests/kit/fakeHost';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import { commandOf, endStory, quietStory } from '../../../../tests/kit/views/dispatcher';
import { HTTPURL } from '../../config/HTTPURL';
import { NqCommon } from '../../sal/NqCommon';
import type { ShowTextDiff } from '../core/cmdEvent/ShowTextDiff';
import { ProjectMgr } from './ProjectMgr';
import { UploadExData } from './UploadExData';
import { UserMgr } from './UserMgr';

/**
 * Split at the colons, the third part becomes the reader's key, so KEY must turn up inside the
 * signed report.
 */
const TOKEN = base64Encode('42:fox:KEY');

let host: FakeHost;
let report: UploadExData;
beforeEach(() => {
  ({ host } = quietStory({
    SAL_sendMessage: (text, callback) => {
      if (JSON.parse(text).type === 'getDeviceAndUser') callback?.(0, { deviceId: 'D1', userId: 'U1' });
    },
  }));
  UserMgr.token = TOKEN;
  ProjectMgr.wIndex = '77';
  ProjectMgr.isAlone = false;
  // Built anew instead of taken from the shared instance, so that the totals start at zero.
  report = new UploadExData();
});
afterEach(() => {
  UserMgr.clearToken();
  ProjectMgr.isAlone = true;
  endStory();
});

const requests = () => host.of('SAL_request').map(([url, , , , form, , save]) => ({ url, form, save }));
const messages = () => host.of('SAL_sendMessage').map(([text]) => JSON.parse(text as string));

/** The record in a report, whose encoded text has the reader's key inside. */
function recordIn(readTimeJson: string) {
  // The key sits in the middle of the base64 text and would spoil the decoding. With a key of
  // three characters it fills places 10 to 12, which are cut out before decoding.
  const encoded = decodeURIComponent(readTimeJson);
  expect(encoded.slice(10, 13)).toBe('KEY');
  return JSON.parse(baseDecode(encoded.slice(0, 10) + encoded.slice(13)));
}

it('reports the reading of the run, and fast-forward apart from it', () => {
  // The text codes are stripped before counting, which leaves the 5 characters of Hello.
  report.plusAddReadWord('#s[xl]Hello#=');
  report.plusReadTime(3000);
  NqCommon.isQuickSkip = true;
  // With the flag up these 4 characters go to the fast-forward total, so the normal total stays at
  // 5.
  report.plusAddReadWord('fast');
  report.uploadReadInfo();
  report.uploadQuickInfo(500);
  const forms = requests().map(({ url, form }) => {
    expect(url).toBe(HTTPURL.UPLOAD_REDN_TIME_WORD);
    const { readTimeJson, speedflag, token } = form as Record<string, string>;
    const { readWordsNum, readTime, gindex, uniqueId } = recordIn(readTimeJson);
    expect([token, gindex, uniqueId]).toEqual([TOKEN, '77', report.id]);
    return [speedflag, readWordsNum, readTime];
  });
  expect(forms).toEqual([
    [0, 5, 3000],
    [1, 4, 500],
  ]);
});

it('tells the app around the work, and asks it for its ids', () => {
  ProjectMgr.isAlone = true;
  report.plusAddReadWord('Hello');
  // Whole seconds are rounded down: 2999 ms gives 2.
  report.plusReadTime(2999);
  report.uploadReadInfo();
  expect(messages()[0].data).toMatchObject({ run_time: 2999, run_time_s_i: 2, read_words: 5, p_id: '77' });
  const [{ url, form, save }] = requests();
  expect([form, save]).toEqual([undefined, false]);
  // The ids come from the fake's answer, and each pair in the query ends with an ampersand, the
  // last one too.
  expect(url).toMatch(
    /\?readTimeJson=[\w%.~!*'()-]+&speedflag=0&token=.+&equipmentId=D1&independentUid=U1&$/,
  );
  // The total of 2999 ms stays, while the counts since the last report have gone back to zero.
  // Each report sends two messages, reading first and then the question for the ids, so the second
  // reading is at index 2.
  report.uploadReadInfo();
  // What was read since the last report.
  expect(messages()[2].data).toMatchObject({ run_time: 2999, run_time_s_i: 0, read_words: 0 });
});

it('reports the option that was taken, with the line before it; no choice of chapters', () => {
  ProjectMgr.isAlone = true;
  fakeUpper({ replayViewData: { replayList: [], lastNameWord: { name: 'Fox', word: 'Well?' } } });
  const choice = (more = {}) =>
    commandOf(
      ScriptCode.SHOW_TEXT_DIFF,
      {},
      { data: [{}, { title: 'Run', i_id: 'i2' }], selectIndex: 1, core: { chapterId: 'c' }, ...more },
    ) as unknown as ShowTextDiff;
  report.uploadExButtonInfo(choice({ isSwitchChapter: true }), 10);
  report.uploadExButtonInfo(choice());
  const [{ url, form }, ...more] = requests();
  expect([url, more.length]).toEqual([HTTPURL.UPLOAD_REDN_EX_OPTION, 0]);
  const record = JSON.parse((form as { optionJson: string }).optionJson);
  expect(record).toMatchObject({
    chapterId: 'c',
    optionDesc: 'Fox:Well?',
    title: 'Run',
    sId: 'n',
    iId: 'i2',
  });
  // Without a hesitation time the member is undefined, and JSON leaves it out.
  expect(record).not.toHaveProperty('hesitate_time');
  expect(messages().map(({ data }) => [data.event_name, data.o_id])).toEqual([['option', 'i2']]);
});

it('counts and sends nothing in the live preview', () => {
  NqCommon.isRealPreview = true;
  const get = vi.fn();
  report.plusAddReadWord('Hello');
  report.plusReadTime(1);
  report.uploadQuickInfo(1);
  report.uploadReadInfo();
  // Reading the core would call the mock, so its empty call list proves that the preview returns
  // before any record is built.
  report.uploadExButtonInfo({
    get core() {
      return get();
    },
  } as unknown as ShowTextDiff);
  expect([report.readWordNum, report.readTime, requests(), get.mock.calls]).toEqual([0, 0, [], []]);
});

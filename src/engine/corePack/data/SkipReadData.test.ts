/*
 * Plays a reader's way through small chapters and checks which nodes count as read, where the
 * marks are kept and when skip-read stops. Requests are only recorded by the fake host, so a test
 * decides itself when an answer arrives, with what status, and for which login. The first group
 * covers the platform's copy, the second replaces the device's storage by a map with delayed
 * answers, and the last watches the notices that skip-read sends. Login, play mode and skip flags
 * are shared state, which the hooks set up and clear around each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { base64Encode } from '../../../../codec/base64';
import { ScriptCode } from '../../../../codec/ScriptCode';
import type { FakeHost } from '../../../../tests/kit/fakeHost';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import { endStory, quietStory } from '../../../../tests/kit/views/dispatcher';
import { CoreType } from '../../config/CoreType';
import { HTTPURL } from '../../config/HTTPURL';
import { PublicWatch } from '../../root/PublicWatch';
import { NqCommon } from '../../sal/NqCommon';
import type { BaseCore } from '../core/BaseCore';
import { ProjectMgr } from './ProjectMgr';
import { SkipReadData } from './SkipReadData';
import { UserMgr } from './UserMgr';

const { SHOW_TEXT, SHOW_TEXT_DIFF, SIMPLE_SHOW, COMMENT, SHOW_SCENE, BREAK_EVENT } = ScriptCode;

let host: FakeHost;
let marks: SkipReadData;
let notices: unknown[][];

beforeEach(() => {
  ({ host } = quietStory());
  ProjectMgr.isAlone = false;
  marks = new SkipReadData();
  fakeUpper({ skipReadData: marks, scriptDataMgr: { CURRENT_PLAT: 1, PLAT_SUPERVIEW: 1 } });
  const getChapterInfo = () => ({ expressionId: CoreType.HALFCORE });
  fakeUpper({ chapterInfoList: { getChapterInfo } });
  // The marks were built before this login, so the first initData finds another reader id and
  // takes it over; requests then carry 42.
  UserMgr.token = base64Encode('42:fox:KEY');
  notices = [];
  const { observe } = PublicWatch.instance;
  for (const name of [PublicWatch.SHOW_SKIP_BUTTON, PublicWatch.SKIP_READ_MEET_OPTION]) {
    // The observer is shared, so watchers from an earlier test would otherwise go on collecting.
    observe.removeAllWatch(name);
    observe.watch(name, (...args) => notices.push([name, ...args]));
  }
});
afterEach(() => {
  ProjectMgr.isAlone = true;
  UserMgr.clearToken();
  endStory();
});

/** A chapter of nodes a, b, c... with these main commands. */
function coreOf(codes: number[]) {
  // These nodes have no core, so cheakSid finds no isNullShow and takes a text node for one that
  // is really shown.
  const nodes = codes.map((code, at) => ({ s_id: 'abcdefgh'[at], cmd_squecen: { cmd_event: { code } } }));
  return {
    sids: nodes.map(({ s_id }) => s_id),
    getCmd: (sid: string) => nodes.find(({ s_id }) => s_id === sid),
  };
}

function enter(core: ReturnType<typeof coreOf>, chapterId = 'one'): void {
  marks.initData(core.sids, chapterId, core as unknown as BaseCore);
}

const line = SHOW_TEXT;
const sent = (address: string) =>
  host
    .of('SAL_request')
    .filter(([url]) => url === address)
    .map(([, , , callback, form]) => ({ form: form as Record<string, string>, callback: callback as never }));
const uploads = () => sent(HTTPURL.UPLOAD_READ_PROGRESS).map(({ form }) => [form.chapterId, form.readRate]);
/**
 * Replies to the first download only; a later one has to be answered through its own callback.
 */
const answer = (data: unknown, status = 200) =>
  (sent(HTTPURL.DOWNLOAD_READ_PROGRESS)[0].callback as (...reply: unknown[]) => void)(status, { data });

describe('the marks', () => {
  it.each([200, 0])('come from the platform once, and go there when a chapter is left: status %i', status => {
    enter(coreOf([line, line, line]));
    marks.readSid('a');
    // Until the download is answered, uploadData returns early, so a partial record can't replace
    // the platform's.
    marks.uploadData();
    expect(uploads()).toEqual([]);
    // The answer is merged: a keeps its mark from this visit, b gains one, c stays unread, and
    // gone is dropped because the chapter has no such node. The broken text for two counts as no
    // marks.
    answer({ one: '{"b":{"isRead":true},"gone":{"isRead":true}}', two: 'no JSON' }, status);
    expect(['a', 'b', 'c', 'gone'].map(sid => marks.checkJump(sid))).toEqual([true, true, false, false]);
    enter(coreOf([line]), 'two');
    expect(uploads()).toEqual([['one', '{"a":{"isRead":true},"b":{"isRead":true}}']]);
    expect(marks.checkJump('a')).toBe(false);
    enter(coreOf([line, line]));
    expect([marks.checkJump('a'), sent(HTTPURL.DOWNLOAD_READ_PROGRESS).length]).toEqual([true, 1]);
  });

  it('go there at every tenth node, each half minute and after a fast-forward, if there are new ones', () => {
    // Ids count down from 100 to 88. A plain record would list such number-like keys in ascending
    // order, so 91 would come before 100 in the uploaded text.
    const sids = Array.from({ length: 13 }, (_, at) => String(100 - at));
    marks.initData(sids, 'one', coreOf([]) as unknown as BaseCore);
    answer(null);
    for (const sid of sids.slice(0, 9)) marks.readSid(sid);
    expect(uploads()).toEqual([]);
    marks.readSid(sids[9]);
    expect(uploads()).toHaveLength(1);
    // In the order of the nodes, also of those whose ids are numbers.
    expect(uploads()[0][1]).toMatch(/^\{"100":.*"99":.*"91":\{"isRead":true\}\}$/);
    marks.readSid(sids[10]);
    const arrive = () => {
      for (const { callback } of sent(HTTPURL.UPLOAD_READ_PROGRESS))
        (callback as (status: number) => void)(200);
    };
    // A completed upload restarts the half-minute timer. The first period sends the eleventh mark;
    // the second finds nothing new, so the count stays at two.
    arrive();
    vi.advanceTimersByTime(30_000);
    arrive();
    vi.advanceTimersByTime(30_000);
    expect(uploads()).toHaveLength(2);
    // During a fast-forward readSid only sets the mark; the third upload comes when the flag is
    // taken back.
    NqCommon.isQuickSkip = true;
    marks.readSid(sids[11]);
    NqCommon.isQuickSkip = false;
    expect(uploads()).toHaveLength(3);
  });

  it("are never sent over those that the platform couldn't give", () => {
    enter(coreOf([line]));
    answer(undefined, 502);
    marks.readSid('a');
    enter(coreOf([line]), 'two');
    expect(uploads()).toEqual([]);
  });

  it('are those of whoever is logged in, also when an answer comes late', () => {
    const core = coreOf([line, line, line]);
    enter(core);
    answer({ one: '{"a":{"isRead":true}}' });
    marks.readSid('b');
    UserMgr.token = base64Encode('7:owl:KEY');
    // Entering uploads b's mark first, still under 42, and only then changes the reader, empties
    // the lists and downloads for 7.
    enter(core);
    const [[before], [, download]] = [
      sent(HTTPURL.UPLOAD_READ_PROGRESS),
      sent(HTTPURL.DOWNLOAD_READ_PROGRESS),
    ];
    expect([before.form.uid, download.form.uid, marks.checkJump('a')]).toEqual(['42', '7', false]);
    // This late reply belongs to the download of 42. The callback compares the id it was started
    // with, so nothing is taken over and uploads stay blocked until 7's own answer.
    answer({ one: '{"a":{"isRead":true}}' });
    marks.uploadData();
    expect([marks.checkJump('a'), uploads().length]).toEqual([false, 1]);
    (download.callback as (...reply: unknown[]) => void)(200, { data: { one: '{"c":{"isRead":true}}' } });
    expect([marks.checkJump('a'), marks.checkJump('c')]).toEqual([false, true]);
  });

  it('stay in memory for a reader without a login, and elsewhere', () => {
    UserMgr.clearToken();
    enter(coreOf([line]));
    marks.readSid('a');
    enter(coreOf([line]), 'two');
    expect(host.of('SAL_request')).toEqual([]);
  });
});

describe('the marks of a package', () => {
  let stored: Map<string, string>;
  /** Answers that the device still owes. */
  let owed: (() => void)[];

  beforeEach(() => {
    ProjectMgr.isAlone = true;
    stored = new Map();
    owed = [];
    vi.stubGlobal('SAL_getStorage', (key: string, callback: (text?: string) => void) => {
      // The map is read when the answer is given, not when it is asked for, so writes made in
      // between are seen.
      owed.push(() => callback(stored.get(key)));
    });
    vi.stubGlobal('SAL_setStorage', (key: string, text: string) => stored.set(key, text));
    vi.stubGlobal('SAL_removeStorage', (key: string) => stored.delete(key));
  });

  const answerAll = () => {
    while (owed.length > 0) owed.shift()!();
  };
  const readOf = (core: ReturnType<typeof coreOf>) => core.sids.filter(sid => marks.checkJump(sid));

  it('are there again wherever the reader has left, however late the device answers', () => {
    const [one, two] = [coreOf([line, line, line, line]), coreOf([line, line, line])];
    enter(one);
    marks.readSid('a');
    answerAll();
    marks.readSid('b');
    enter(two, 'two');
    marks.readSid('a');
    answerAll();
    enter(one);
    marks.readSid('c');
    // A new instance without dispose stands for a sudden end: c was never uploaded and can come
    // back only through what readSid handed to deviceMarks.
    marks = new SkipReadData();
    enter(two, 'two');
    answerAll();
    expect(readOf(two)).toEqual(['a']);
    enter(one);
    answerAll();
    expect(readOf(one)).toEqual(['a', 'b', 'c']);
  });

  it('take little room, and a line writes little, however long the story is', () => {
    // In the upload form a mark with a sixteen-character id takes 34 characters plus a comma. An
    // average below ten written per line therefore rules out storing that text.
    const sids = Array.from({ length: 2000 }, (_, at) => String(at).padStart(16, '0'));
    marks.initData(sids, 'one', coreOf([]) as unknown as BaseCore);
    answerAll();
    const sizes = sids.map(sid => {
      marks.readSid(sid);
      return stored.get('read_rate_0')?.length ?? 0;
    });
    expect(Math.max(...sizes)).toBeLessThan(600);
    expect([...stored.values()].join('').length / sids.length).toBeLessThan(10);
  });
});

describe('skip-read', () => {
  // The columns are the code of node b, whether it was read before, and whether skip-read has to
  // end there. Choices and system scenes end it even when read, since they wait for the reader;
  // new nodes end it only if they tell something.
  it.each([
    ['a new line', line, false, true],
    ['a line that was read', line, true, false],
    ['a new preset performance', SIMPLE_SHOW, false, false],
    ['a new comment', COMMENT, false, false],
    ['a new way out of a loop', BREAK_EVENT, false, false],
    ['a choice that was read', SHOW_TEXT_DIFF, true, true],
    ['a system scene that was read', SHOW_SCENE, true, true],
  ])('at %s', (_name, code, isRead, isEnd) => {
    enter(coreOf([line, code]));
    // The mark has to be set before skip-read starts, because readSid itself ends skip-read at an
    // unread node.
    if (isRead) marks.readSid('b');
    NqCommon.isSkipRead = true;
    marks.cheakSid('b');
    expect([NqCommon.isSkipRead, NqCommon.isQuickSkip]).toEqual([!isEnd, !isEnd]);
    expect(notices.some(([name]) => name === PublicWatch.SKIP_READ_MEET_OPTION)).toBe(isEnd);
  });

  it('is offered before nodes that were read, not at the end', () => {
    enter(coreOf([line, line]));
    marks.readSid('b');
    // With skip-read off, each call just reports the button's state: a is unread, b was read, and
    // null means that no node follows.
    for (const sid of ['a', 'b', null]) marks.cheakSid(sid);
    expect(notices.map(([, isRead]) => isRead)).toEqual([false, true, false]);
  });
});

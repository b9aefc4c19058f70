/*
 * Moves a fake clock through reading, idling, hiding and fast-forward, and compares the reading
 * times that reach the host with the time that should count. The current chapter is a variable
 * that tests can remove or turn into an article, because the timers ask for it again whenever they
 * measure. Activity is played by refreshing the hourglass, visibility by a notice, and
 * fast-forward by assigning its flag. Interval saves are counted by a mock.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { base64Encode } from '../../../../codec/base64';
import type { FakeHost } from '../../../../tests/kit/fakeHost';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import { endStory, quietStory } from '../../../../tests/kit/views/dispatcher';
import { CoreType } from '../../config/CoreType';
import { HTTPURL } from '../../config/HTTPURL';
import { PublicWatch } from '../../root/PublicWatch';
import { NqCommon } from '../../sal/NqCommon';
import { ProjectMgr } from './ProjectMgr';
import { UploadExData } from './UploadExData';
import { UploadInterval } from './UploadInterval';
import { UserMgr } from './UserMgr';

let host: FakeHost;
let core: { coreType: number } | undefined;
const intervalSave = vi.fn();
/**
 * The spy still runs the real method, so a fast-forward also sends its own request; that goes to
 * another address, which the reading times filter out.
 */
const uploadQuickInfo = vi.spyOn(UploadExData.prototype, 'uploadQuickInfo');

beforeEach(() => {
  ({ host } = quietStory());
  core = { coreType: CoreType.HALFCORE };
  intervalSave.mockClear();
  uploadQuickInfo.mockClear();
  fakeUpper({
    coreMgrFun: { getCurrentCore: () => core, intervalSave },
    scriptDataMgr: { CURRENT_PLAT: 1, PLAT_SUPERVIEW: 1 },
  });
  UserMgr.token = base64Encode('42:fox:KEY');
  ProjectMgr.isAlone = false;
});
afterEach(() => {
  UserMgr.clearToken();
  ProjectMgr.isAlone = true;
  endStory();
});

const seconds = (count: number) => vi.advanceTimersByTime(count * 1000);
const setHidden = (hidden: boolean) => PublicWatch.instance.observe.notice('visiblechangelistener', hidden);

/** The reading times that were reported, in seconds but for the 1 ms of the first report. */
const times = () =>
  host
    .of('SAL_request')
    .filter(([url]) => url === HTTPURL.ADD_READ_GAME)
    .map(([, , , , form]) => (form as { readTime: number }).readTime / 1000);

it('reports at once, then the last stretch of a reader who does nothing, and then no more', () => {
  UploadInterval.instance.startHourGlass();
  expect(times()).toEqual([0.001]);
  // The hourglass starts at 7, reaches 0 after seven ticks and closes the stretch at the eighth,
  // so 8 s count. The poll at 10 s reports them and stops.
  seconds(60);
  expect(times()).toEqual([0.001, 8]);
  // This is the save three seconds after the start; the idle reader falls far short of the 180
  // active ticks for another.
  expect(intervalSave).toHaveBeenCalledTimes(1);
});

it('says that the work was opened before its first chapter stands', () => {
  const story = core;
  // With no chapter only the opening report may pass. The chapter is put back before the clock
  // moves, or the stretch wouldn't be measured.
  core = undefined;
  UploadInterval.instance.startHourGlass();
  core = story;
  seconds(60);
  expect(times()).toEqual([0.001, 8]);
});

it('reports every ten seconds while the reader finishes lines', () => {
  UploadInterval.instance.startHourGlass();
  // Seven lines make 35 s without a gap of 8 s, so the polls at 10, 20 and 30 s each find a full
  // ten seconds.
  for (let line = 0; line < 7; line++) {
    seconds(5);
    UploadInterval.instance.refreshHourGlass();
  }
  expect(times()).toEqual([0.001, 10, 10, 10]);
});

it('adds up the stretches of a reader who takes longer for a line than the hourglass runs', () => {
  UploadInterval.instance.startHourGlass();
  for (let line = 0; line < 49; line++) {
    seconds(12);
    UploadInterval.instance.refreshHourGlass();
  }
  seconds(20);
  const sum = times().reduce((one, other) => one + other);
  // The start and the 49 refreshes begin 50 stretches of 8 s. The opening report adds 1 ms, which
  // a precision of two decimals tolerates.
  expect(sum).toBeCloseTo(50 * 8, 2);
});

it('reports what was read when the app is hidden, and each stretch only once', () => {
  UploadInterval.instance.startHourGlass();
  seconds(4);
  setHidden(true);
  seconds(100);
  expect(times()).toEqual([0.001, 4]);
  setHidden(false);
  seconds(30);
  expect(times()).toEqual([0.001, 4, 8]);
  // The hourglass has run out: nothing new was read.
  UploadInterval.instance.uploadProjectInfo();
  // The poll skips an empty stretch, but a direct call still sends it, as 0.
  expect(times().at(-1)).toBe(0);
});

it('reports a fast-forward apart, from its first flag to its end', () => {
  UploadInterval.instance.startHourGlass();
  seconds(3);
  NqCommon.isQuickSkip = true;
  expect(times()).toEqual([0.001, 3]);
  seconds(2);
  // The watcher hears repeated assignments too. Taking this one as a new start would shorten the
  // reported length from 12 s to 10 s.
  NqCommon.isQuickSkip = true;
  UploadInterval.instance.refreshHourGlass();
  seconds(10);
  NqCommon.isQuickSkip = false;
  NqCommon.isQuickSkip = false;
  expect([times().length, uploadQuickInfo.mock.calls]).toEqual([2, [[12000]]]);
});

it('reports nothing in an article, and goes on after a fast-forward that ended there', () => {
  UploadInterval.instance.startHourGlass();
  NqCommon.isQuickSkip = true;
  const count = times().length;
  // The core changes before the flag falls, because the end of a fast-forward looks at the current
  // core to decide whether to report. The flag must still be taken back there, or later reading
  // would stay blocked.
  core!.coreType = CoreType.ARTICLE_CORE;
  NqCommon.isQuickSkip = false;
  UploadInterval.instance.refreshHourGlass();
  seconds(20);
  expect([times().length, uploadQuickInfo.mock.calls]).toEqual([count, []]);
  core!.coreType = CoreType.HALFCORE;
  UploadInterval.instance.refreshHourGlass();
  seconds(10);
  expect(times().length).toBe(count + 1);
});

it('saves after three minutes of activity; idle and hidden time does not count', () => {
  const read = (minutes: number) => {
    for (let at = 0; at < minutes * 6; at++) {
      UploadInterval.instance.refreshHourGlass();
      seconds(10);
    }
  };
  // This gives 150 ticks. An activity is good for 29 counted ticks, 10 of them already used, so
  // the idle time adds 19 and the count stops at 169, below 180.
  read(2.5);
  seconds(300);
  setHidden(true);
  seconds(300);
  expect(intervalSave).not.toHaveBeenCalled();
  setHidden(false);
  // Eleven more ticks reach 180 and save; the remaining 49 are too few for a second save.
  read(1);
  expect(intervalSave).toHaveBeenCalledTimes(1);
});

it('counts nothing any more once it is destroyed', () => {
  const ticker = UploadInterval.instance;
  ticker.startHourGlass();
  ticker.destroy();
  seconds(60);
  // Hiding would normally report at once, so this shows that the listener is gone too.
  setHidden(true);
  expect(times()).toEqual([0.001]);
  expect(UploadInterval.instance).not.toBe(ticker);
});

/*
 * Drives the Android bridge from both ends: the observer raises requests as the engine would, and
 * the functions that the bridge puts on `windowInfo` are called as the app would call them. The
 * fake app object only records its calls, so an answer comes when a test gives it. That lets the
 * tests choose the order of requests and answers, which decides whom a shared reply function
 * speaks for.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type FakeReader, fakeReader, tokenOf } from '../../tests/kit/fakeReader';
import { fakeUpper } from '../../tests/kit/fakeUpper';
import { UserMgr } from '../engine/corePack/data/UserMgr';
import { NqCommon } from '../engine/sal/NqCommon';
import type { PelBox } from './appObjects';
import { ToolAndriod } from './ToolAndriod';

let reader: FakeReader;
/** The calls on the app's object, as it gets them. */
let calls: unknown[][];

beforeEach(() => {
  reader = fakeReader();
  calls = [];
  // Puts the method's name before its arguments: for `openAndroidFun` index 1 is the action's code
  // and index 2 the name of the reply function.
  const note =
    (name: string) =>
    (...args: unknown[]) =>
      void calls.push([name, ...args]);
  windowInfo.pel_box = {
    openAndroidFun: note('openAndroidFun'),
    jumpAndroidController: note('jumpAndroidController'),
    openEndingShare: note('openEndingShare'),
    openEndingComment: note('openEndingComment'),
  } as unknown as PelBox;
  new ToolAndriod();
});

afterEach(() => vi.unstubAllGlobals());

it('asks for actions by their codes, and the answer counts for the latest one', () => {
  for (const name of ['openReward', 'actFavor', 'openShare', 'actLike']) NqCommon.observer.notice(name);
  expect(calls.map(([, code]) => code)).toEqual([4, 2, 3, 1]);
  // All four requests named the same reply function, and `actLike` came last. So each answer moves
  // the like flag alone, whichever request it was meant for. '1' and 1 both switch it on; 0 or a
  // missing second argument switches it off.
  for (const [answer, on] of [
    [['', '1'], true],
    [['', 0], false],
    [['', 1], true],
    [['1'], false],
  ] as const) {
    windowInfo[calls[0][2] as string](...answer);
    expect([NqCommon.bLike, NqCommon.bFavor]).toEqual([on, false]);
  }
  NqCommon.observer.notice('openShare');
  // After `openShare` the same function speaks for a share, so a 1 no longer touches either flag.
  windowInfo.defaultAndroidCallBack('', 1);
  expect([NqCommon.bLike, NqCommon.bFavor]).toEqual([false, false]);
});

it('takes a login that comes by itself and builds the story anew', () => {
  // Nobody is logged in yet, so building the bridge has asked the server for nothing.
  expect(reader.host.of('SAL_request')).toEqual([]);
  const answer = windowInfo.jumpAndroidControllerCallBack;
  // Only a status of 1, as number or text, is a login: 2 leaves the token empty and raises no
  // notice.
  answer({ token: tokenOf('5'), status: 2 });
  expect([UserMgr.token, reader.notices]).toEqual(['', []]);
  answer({ token: tokenOf('5'), status: '1' });
  expect([UserMgr.userId, NqCommon.bLike, NqCommon.bFavor]).toEqual(['5', true, false]);
  expect(reader.host.of('SAL_request')[0][4]).toEqual({ token: tokenOf('5'), opusId: '77' });
  expect(reader.refreshRestoreCmd).toHaveBeenCalledTimes(1);
  expect(reader.notices).toEqual([['toLoginSuccess']]);
  // A login with an empty token still raises its notice, the second one, but reader '5' stays.
  answer({ token: '', status: 1 });
  expect([UserMgr.userId, reader.notices.length]).toEqual(['5', 2]);
});

it('shows nobody what another reader likes', () => {
  const login = (id: string) => windowInfo.jumpAndroidControllerCallBack({ token: tokenOf(id), status: 1 });
  login('5');
  // Keeps the reply function of reader 5's request, to answer it only after reader 7 has logged
  // in.
  const answer = reader.host.of('SAL_request')[0][3] as (status: number, reply: object) => void;
  login('7');
  // Starts from a known state, so that a flag set by the late answer would show.
  NqCommon.setLike(false);
  answer(200, { data: { praise_num: 1, is_collection: 1 } });
  expect([NqCommon.bLike, NqCommon.bFavor]).toEqual([false, false]);
});

it('opens the pages of login and top-up', () => {
  NqCommon.observer.notice('toPay');
  // `toPay` has put its own function in place of the login's, so this '1' is read as a payment.
  windowInfo.jumpAndroidControllerCallBack('1');
  expect(reader.notices).toEqual([['toPaySuccess']]);
  NqCommon.observer.notice('noLogin', '');
  const [title, text, button, press] = reader.alerts[0];
  expect([title, text, button]).toEqual(['当前未登录', '请及时登录继续阅读', '立即登录']);
  press();
  expect(calls).toEqual([
    ['jumpAndroidController', 'androidCrystal', '', 'jumpAndroidControllerCallBack'],
    ['jumpAndroidController', 'androidLogin', '', 'jumpAndroidControllerCallBack'],
  ]);
});

it('shares the ending as one picture, and hears of it once', () => {
  NqCommon.observer.notice('openEndingShare', 'picture');
  expect(calls[0].slice(1)).toEqual([
    '{"shareTitle":"1","shareCover":"picture","shareUrl":"","shareDes":"","shareWBDes":"","sharePosition":2,' +
      '"shareBlock":1,"shareMiniPro":0,"shareOneImg":"image"}',
    'openAndriodShareCallBack',
  ]);
  windowInfo.openAndriodShareCallBack(2);
  NqCommon.observer.notice('openEndingComment');
  windowInfo.openEndingCommentCallBack('done');
  expect(reader.notices).toEqual([
    ['endingShareCallBack', 2],
    ['endingCommentCallBack', 'done'],
  ]);
  // The reply function is gone after its first answer, so the app can't report the same share
  // twice.
  expect(windowInfo.openAndriodShareCallBack).toBeUndefined();
});

it('opens the ending card for an ending that is handed over', () => {
  const openType = vi.fn();
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  fakeUpper({ endingFun: { openType } });
  NqCommon.observer.notice('openShareEndingView', { shareData: { ending: 1 } });
  expect(openType).toHaveBeenCalledWith({ type: 1003, data: { ending: 1 } });
  expect(log).toHaveBeenCalledWith('结局分享');
  log.mockRestore();
  fakeUpper({ endingFun: undefined });
});

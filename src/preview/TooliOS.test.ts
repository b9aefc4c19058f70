/*
 * Drives the bridge from both ends: notices on `NqCommon.observer` stand for the engine's
 * requests, and calls to the functions on `windowInfo` stand for the app's answers. Before each
 * test a fresh fake reader is set up, and a fake message handler collects the outgoing records in
 * `posted`. Constructing the bridge is enough, since its constructor registers all listeners.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type FakeReader, fakeReader, tokenOf } from '../../tests/kit/fakeReader';
import { UserMgr } from '../engine/corePack/data/UserMgr';
import { NqCommon } from '../engine/sal/NqCommon';
import { TooliOS } from './TooliOS';

let reader: FakeReader;
let posted: unknown[];

beforeEach(() => {
  reader = fakeReader();
  posted = [];
  // `postToIos` looks the handler up at each post, so it has to be here before the first notice.
  // The first test expects exactly six records, which also means that construction itself posts
  // none.
  windowInfo.webkit = { messageHandlers: { iOSWKMethod: { postMessage: message => posted.push(message) } } };
  new TooliOS();
});

afterEach(() => vi.unstubAllGlobals());

it('posts a record for each request', () => {
  for (const name of ['openReward', 'actLike', 'toLogin', 'toPay', 'openEndingComment']) {
    NqCommon.observer.notice(name);
  }
  NqCommon.observer.notice('openEndingShare', 'picture');
  const page = { key: 'jumpiOSController', callBack: 'jumpiOSControllerCallBack' };
  expect(posted).toEqual([
    { key: 'calliOSWorkPPCS', data: { type: 0 }, callBack: 'defaultiOSCallBack' },
    { key: 'calliOSWorkPPCS', data: { type: 1 }, callBack: 'defaultiOSCallBack' },
    { ...page, data: { targetPage: 'iOSLogin', targetValue: '' } },
    { ...page, data: { targetPage: 'iOSCrystal', targetValue: '' } },
    { key: 'calliOSWorkComment', data: { type: '', value: '' }, callBack: 'calliOSWorkCommentCallBack' },
    {
      key: 'openiOSShare',
      data: {
        shareTitle: '1',
        shareCover: 'picture',
        shareUrl: '1',
        shareDes: '1',
        shareWBDes: '1',
        sharePosition: 2,
        shareBlock: 1,
        shareMiniPro: 0,
        shareOneImg: 'image',
      },
      callBack: 'openiOSShareCallBack',
    },
  ]);
});

it('takes actions only from answers that say success as a number', () => {
  NqCommon.observer.notice('actLike');
  // Success as the text "1" fails the strict comparison, so this answer is dropped although its
  // status is 1. The status itself may be a text, as the next answer shows.
  windowInfo.defaultiOSCallBack({ success: '1', status: 1 });
  expect(NqCommon.bLike).toBe(false);
  windowInfo.defaultiOSCallBack({ success: 1, status: '1' });
  expect(NqCommon.bLike).toBe(true);
  // These reports carry no success flag. Type 2 sets the favour, while type 3 with status 0 is a
  // share and must leave both flags as they are.
  windowInfo.refreshWorkDetailStatus({ type: 2, status: 1 });
  windowInfo.refreshWorkDetailStatus({ type: 3, status: 0 });
  expect([NqCommon.bLike, NqCommon.bFavor]).toEqual([true, true]);
});

it('logs in once the page says so', () => {
  NqCommon.observer.notice('toLogin');
  // The text "1" doesn't count as success here, yet the answer uses up the reply function. That is
  // why the login has to be asked for again before the app can answer a second time.
  windowInfo.jumpiOSControllerCallBack({ token: tokenOf('5'), success: '1' });
  expect(UserMgr.token).toBe('');
  expect(windowInfo.jumpiOSControllerCallBack).toBeUndefined();
  NqCommon.observer.notice('toLogin');
  windowInfo.jumpiOSControllerCallBack({ token: tokenOf('5'), uid: '9', success: 1 });
  // The reader's id is the one in the token, "5"; the "9" beside it is not passed on by
  // `loginCallBack`.
  expect([UserMgr.userId, reader.notices]).toEqual(['5', [['toLoginSuccess']]]);
  expect(reader.refreshRestoreCmd).toHaveBeenCalledTimes(1);
});

it('takes a newer login of the app before it asks the reader', async () => {
  NqCommon.observer.notice('noLogin');
  windowInfo.refreshToken({ token: tokenOf('5'), uid: '6', name: 'fox' });
  // `refreshToken` only resolves the promise; the bridge goes on in a microtask, which runs before
  // this await returns.
  await Promise.resolve();
  expect([UserMgr.token, UserMgr.userId, UserMgr.userName]).toEqual([tokenOf('5'), '6', 'fox']);

  // A token listed here counts as outdated, so the same answer that logged in above now leads to
  // the question with the given message.
  UserMgr.behindTokens = [tokenOf('5')];
  NqCommon.observer.notice('noLogin', '登录后使用书签功能。');
  windowInfo.refreshToken({ token: tokenOf('5') });
  await Promise.resolve();
  expect(reader.alerts.map(([, text]) => text)).toEqual(['登录后使用书签功能。']);
  // The fourth entry of a recorded alert is the function that goes on to the login page.
  reader.alerts[0][3]();
  expect(posted.at(-1)).toMatchObject({ data: { targetPage: 'iOSLogin' } });
});

it('hands the newest login to the shop, which reads it where the app keeps its own', async () => {
  const iOSinfo = { token: tokenOf('3'), uid: '3', ver: '2.4' };
  windowInfo.iOSinfo = iOSinfo;
  const logIn = (answer: object) => {
    NqCommon.observer.notice('toLogin');
    windowInfo.jumpiOSControllerCallBack(answer);
  };
  // Neither a failed answer with a token nor a successful one without it may touch the app's
  // object.
  logIn({ token: tokenOf('4'), success: 0 });
  logIn({ success: 1 });
  expect(iOSinfo).toEqual({ token: tokenOf('3'), uid: '3', ver: '2.4' });
  logIn({ token: tokenOf('5'), success: 1 });
  expect(iOSinfo).toEqual({ token: tokenOf('5'), uid: '5', ver: '2.4' });
  NqCommon.observer.notice('noLogin');
  windowInfo.refreshToken({ token: tokenOf('6'), uid: '6' });
  await Promise.resolve();
  expect(iOSinfo).toMatchObject({ token: tokenOf('6'), uid: '6' });
  // An older app gives only its version.
  windowInfo.iOSinfo = '1.9';
  // With `iOSinfo` a text there is no object to write into, so only `UserMgr` learns of the login.
  logIn({ token: tokenOf('7'), success: 1 });
  expect([windowInfo.iOSinfo, UserMgr.userId]).toEqual(['1.9', '7']);
});

it('plays adverts, also when the next one is asked for as soon as one was missed', () => {
  const watched = vi.fn();
  // Asks again from within the reply. The first answer runs `missed`, which installs a new
  // function under the same name; the second answer then reaches `watched`. Were the name cleared
  // after the reply instead, the new function would be lost.
  const missed = vi.fn(() => NqCommon.observer.notice('watchAd', watched, missed));
  NqCommon.observer.notice('watchAd', watched, missed);
  expect(posted).toEqual([{ key: 'openAdPage', data: { workId: '77' }, callBack: 'watchAdCallBack' }]);
  windowInfo.watchAdCallBack({ status: 0 });
  windowInfo.watchAdCallBack({ status: '1' });
  expect([missed, watched].map(each => each.mock.calls.length)).toEqual([1, 1]);
  expect(windowInfo.watchAdCallBack).toBeUndefined();
});

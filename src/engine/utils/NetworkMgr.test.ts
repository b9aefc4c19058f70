/*
 * Runs the request helpers and the shared `NetworkMgr` against a host whose calls are only
 * recorded. A test sends something, picks the recorded call by its place and answers it by hand,
 * then looks at what reached the caller, the watchers and the login state in `UserMgr`. The
 * manager, `UserMgr` and `HTTPURL` are shared by all tests, so `beforeEach` resets the first two,
 * and a test that changes an address puts it back itself.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { base64Encode } from '../../../codec/base64';
import type { HostApi, ReplyCallback } from '../../../host/HostApi';
import { ERRORCODE } from '../config/ERRORCODE';
import { environment } from '../config/environment';
import { HTTPURL } from '../config/HTTPURL';
import { UserMgr } from '../corePack/data/UserMgr';
import { NqCommon } from '../sal/NqCommon';
import { upper } from '../upper';
import { AxiosProxy } from './AxiosProxy';
import type { ErrorRequest } from './ErrorRequest';
import { NetworkMgr } from './NetworkMgr';
import { RequestUtils } from './RequestUtils';
import { UtilFun } from './UtilFun';
import { Utils } from './Utils';

const EXPIRED = { isOk: false, message: { code: 3700 } };
/**
 * Two different tokens let a test change the login between a sending and its answer.
 */
const TOKEN = base64Encode('42:fox:key');
const OTHER_TOKEN = base64Encode('43:owl:key');

/**
 * The arguments of one host call, in order: address, method, reply type, reply callback, form
 * data, headers and whether to save.
 */
type Sent = Parameters<HostApi['SAL_request']>;
let sent: Sent[];

/** The host answers the request sent at that place. */
function answer(at: number, ...reply: Parameters<ReplyCallback>): void {
  sent[at][3](...reply);
}

/**
 * Counts the "noLogin" notices, which `_endLogin` sets off through `NqCommon.notifyLogin`.
 */
let loginsAsked: number;
const askForLogin = () => loginsAsked++;

beforeEach(() => {
  sent = [];
  vi.stubGlobal('SAL_request', (...request: Sent) => sent.push(request));
  vi.stubGlobal('SAL_wallTime', () => 1000);
  // This timer never fires, so no request here is lost by being late; a loss comes only from an
  // answer with status -1.
  vi.stubGlobal('SAL_setTimeout', () => 1);
  vi.stubGlobal('SAL_clearTimeout', () => {});
  UserMgr.token = TOKEN;
  UserMgr.behindTokens = [];
  Utils.networkMgr.removeAllWatch();
  loginsAsked = 0;
  // Removing before watching keeps one registration across tests; a second one could count a
  // single notice twice.
  NqCommon.observer.removeWatch('noLogin', askForLogin);
  NqCommon.observer.watch('noLogin', askForLogin);
});

/**
 * The list is returned empty and fills while the test runs. A request that is lost twice appears
 * twice, as the same `ErrorRequest`.
 */
function failures(): ErrorRequest[] {
  const list: ErrorRequest[] = [];
  Utils.networkMgr.watchErrorRequest(request => list.push(request));
  return list;
}

describe('a request', () => {
  it('reaches the host with everything that the caller gave, and answers with everything the host gave', () => {
    const done = vi.fn();
    UtilFun.request('/a', 'post', 'json', done, { x: 1 }, 'application/json', true);
    UtilFun.request('/b', 'get', 'text');
    RequestUtils.request('/c', 'get', 'text');

    expect(sent[0]).toEqual([
      '/a',
      'post',
      'json',
      expect.any(Function),
      { x: 1 },
      { 'Content-Type': 'application/json' },
      true,
    ]);
    // Without a word from the caller, `UtilFun` asks the host to save and `RequestUtils` doesn't.
    expect(sent.map(([url, , , , , headers, save]) => [url, headers, save]).slice(1)).toEqual([
      ['/b', undefined, true],
      ['/c', undefined, false],
    ]);
    (sent[0][3] as (...reply: unknown[]) => void)(200, { isOk: true }, 'more');
    expect(done.mock.calls).toEqual([[200, { isOk: true }, 'more']]);
    answer(1, 200, 'nobody listens');
  });

  const { ADD_INFO, FIND_INFO_LIST, ADD_READ_GAME, UPLOAD_REDN_TIME_WORD, IS_SHARE } = HTTPURL;
  // The rows take different ways past the checks. A `.bin` file that fails outright and a report
  // listed in `noCheckUrl` go straight to the caller, and the list is compared without the query.
  // Login and message checks apply to status 200 only, and an empty `message` object is enough for
  // the save service.
  it.each([
    ['a work file without a network', '/story/values.bin?v=1', -1, undefined, [-1, undefined]],
    ['a report without a network', ADD_READ_GAME, -1, undefined, [-1, undefined]],
    ['a report with fields in its address', `${UPLOAD_REDN_TIME_WORD}?a=1`, -1, undefined, [-1, undefined]],
    ['an error status', IS_SHARE, 404, 'lost', [404, 'lost']],
    ['an expired login in a status 0 answer', IS_SHARE, 0, EXPIRED, [0, EXPIRED]],
    ['an answer without a message where none is needed', IS_SHARE, 200, undefined, [200, undefined]],
    ['a save service answer with a message', ADD_INFO, 200, { message: {} }, [200, { message: {} }]],
    ['an error status of the save service', ADD_INFO, 500, undefined, [500, undefined]],
  ])('hands on %s unchanged', (_what, url, status, data, expected) => {
    const done = vi.fn();
    const announced = failures();
    UtilFun.request(url, 'get', 'json', done);
    answer(0, status, data);
    expect(done.mock.calls).toEqual([expected]);
    expect(announced).toEqual([]);
    expect(UserMgr.token).toBe(TOKEN);
  });

  // A checked service must send a `message` with status 200. The caller still sees 200, but with
  // the error data in place of the missing answer, and the log names the address without its
  // query.
  it('turns an unreadable answer of a checked service into an error answer, and logs no token', () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    const done = vi.fn();
    UtilFun.request(`${FIND_INFO_LIST}?token=${TOKEN}`, 'get', 'json', done);
    answer(0, 200, undefined);
    expect(done.mock.calls).toEqual([[200, ERRORCODE.SYSTEM_ERROR]]);
    expect(log.mock.calls.join()).toContain(FIND_INFO_LIST);
    expect(log.mock.calls.join()).not.toContain(TOKEN);
  });
});

describe('an expired login', () => {
  it('is cleared, listed and asked for once, however many answers tell of it', () => {
    const silent = vi.fn();
    const told = vi.fn();
    UtilFun.request('/a', 'get', 'json', silent);
    UtilFun.request('/b', 'get', 'json', told, undefined, undefined, true);
    // The code comes as text here and is parsed to 3050. This first answer empties the current
    // token, so the second one, which speaks of the old token, no longer matches and asks for
    // nothing. Only the second caller set `isNoLogin` and hears of it.
    answer(0, 200, { message: { code: '3050' } });
    answer(1, 200, EXPIRED);
    expect(silent).not.toHaveBeenCalled();
    expect(told.mock.calls).toEqual([[200, EXPIRED]]);
    expect([UserMgr.token, UserMgr.behindTokens, loginsAsked]).toEqual(['', [TOKEN], 1]);
  });

  // The token is noted at sending, so the answer is compared with the login that the request went
  // out with.
  it('of an older token leaves the reader who has logged in since alone', () => {
    UtilFun.request('/a', 'get', 'json');
    UserMgr.token = OTHER_TOKEN;
    answer(0, 200, EXPIRED);
    expect([UserMgr.token, UserMgr.behindTokens, loginsAsked]).toEqual([OTHER_TOKEN, [], 0]);
  });

  it('asks nothing of a reader who was never logged in', () => {
    UserMgr.clearToken();
    UtilFun.request('/a', 'get', 'json');
    answer(0, 200, EXPIRED);
    expect([UserMgr.behindTokens, loginsAsked]).toEqual([[], 0]);
  });
});

describe('a request without a network', () => {
  it('is announced once and repeated as it was, until an answer reaches the first caller', () => {
    // Records whether the success notice or the caller comes first: `_receive` ends the lost
    // request, which sends the notice, before it calls back.
    const order: string[] = [];
    const done = vi.fn(() => order.push('answered'));
    const announced = failures();
    Utils.networkMgr.watchRestartSuccessRequest(() => order.push('success'));

    UtilFun.request(
      HTTPURL.ADD_INFO,
      'post',
      'json',
      done,
      { fileStr: 'x' },
      'application/json',
      true,
      false,
    );
    answer(0, -1);
    expect(announced).toHaveLength(1);
    announced[0].reStart();
    answer(1, -1);
    // The manager keeps one `ErrorRequest` per request, so this is the object already restarted
    // above, announced again after its second loss.
    announced[1].reStart();
    expect(done).not.toHaveBeenCalled();

    // `send` makes a new reply callback for each sending, so place 3 is left out of the
    // comparison.
    const withoutCallback = (request: Sent) => request.filter((_, at) => at !== 3);
    expect(withoutCallback(sent[1])).toEqual(withoutCallback(sent[0]));
    expect(withoutCallback(sent[2])).toEqual(withoutCallback(sent[0]));
    answer(2, 200, { message: {} });
    expect(done.mock.calls).toEqual([[200, { message: {} }]]);
    expect(order.at(-1)).toBe('answered');
    expect(order).toContain('success');
  });

  // Status 404 is still an answer: it ends the repeating and reaches the caller, but doesn't count
  // as a success.
  it('answers its caller also when the repeat ends in an error status', () => {
    const done = vi.fn();
    const succeeded = vi.fn();
    const announced = failures();
    Utils.networkMgr.watchRestartSuccessRequest(succeeded);
    UtilFun.request('/a', 'get', 'json', done);
    answer(0, -1);
    announced[0].reStart();
    answer(1, 404, 'lost');
    expect(done.mock.calls).toEqual([[404, 'lost']]);
    expect(succeeded).not.toHaveBeenCalled();
  });

  // A repeat sends the same stored request, whose token stays the one of the first sending. It
  // differs from the new login, which is therefore kept.
  it('repeated after a new login still speaks of its old token', () => {
    const announced = failures();
    UtilFun.request('/a', 'post', 'json', undefined, { token: TOKEN });
    answer(0, -1);
    UserMgr.token = OTHER_TOKEN;
    announced[0].reStart();
    answer(1, 200, EXPIRED);
    expect(UserMgr.token).toBe(OTHER_TOKEN);
  });
});

describe('a wrapped answer', () => {
  // The host is asked for plain text and the wrapper is taken off here. The brackets inside "3
  // (three)" show that the data may hold some of its own, and a 200 whose content isn't wrapped
  // JSON becomes 502. A lost connection is told at once instead of being repeated.
  it.each([
    [
      'a call',
      200,
      'reply1000({"status":1,"data":{"num":"3 (three)"}});',
      [200, { status: 1, data: { num: '3 (three)' } }],
    ],
    ['code', 200, 'reply1000(alert(1))', [502]],
    ['a page', 200, '<html></html>', [502]],
    ['an error status', 500, 'reply1000({})', [500]],
    ['no network', -1, undefined, [-1]],
  ])('of %s is read and never run', (_what, status, text, expected) => {
    const done = vi.fn();
    const announced = failures();
    UtilFun.request('/shop?uid=1', 'get', 'jsonp', done);
    expect(sent[0].slice(0, 3)).toEqual(['/shop?uid=1&jsonCallBack=reply1000', 'get', 'text']);
    answer(0, status, text);
    expect(done.mock.calls).toEqual([expected]);
    expect(announced).toEqual([]);
  });
});

// All four requests must go out before the first `await`, since the answers are given by place.
// `asyncRequest` gives status and answer as a pair, `syncRequest2` rejects with the message of a
// status 0 answer, and `syncRequest` ignores the status.
it('promises settle as their callers rely on', async () => {
  const list = UtilFun.asyncRequest('/a', 'get', 'json');
  const checked = AxiosProxy.syncRequest2({ url: '/b', method: 'post', params: { x: 1 } });
  const refused = AxiosProxy.syncRequest2({ url: '/c', method: 'get' });
  const any = AxiosProxy.syncRequest('/d', 'get');
  answer(0, 500, 'broken');
  answer(1, 200, { data: 1 });
  answer(2, 0, { message: 'why' });
  answer(3, 404, 'lost');
  expect(sent[1][4]).toEqual({ x: 1 });
  expect(await list).toEqual([500, 'broken']);
  expect(await checked).toEqual({ data: 1 });
  await expect(refused).rejects.toBe('why');
  expect(await any).toBe('lost');
});

// Reading the shared instance for the first time also puts it into `upper`; a manager made with
// `new` has an observer of its own and isn't put there.
it('there is one manager, which lower layers reach too', () => {
  const slow = vi.fn();
  expect(RequestUtils.networkMgr).toBe(Utils.networkMgr);
  expect(new NetworkMgr()).not.toBe(Utils.networkMgr);
  Utils.networkMgr.watchSlowNetWork(slow);
  upper.networkMgr?.sendSlowNetWork(7, 1);
  expect(slow.mock.calls).toEqual([[7, 1]]);
});

it('the service addresses settle at once, or with the catalogue where a build asks for it', () => {
  const settled = vi.fn();
  UtilFun.refreshURLConfig(settled);
  expect([settled.mock.calls.length, sent.length]).toEqual([1, 0]);

  const { IS_SHARE } = HTTPURL;
  environment.useCatalogue = true;
  UtilFun.refreshURLConfig(settled);
  // The flag is put back before the answer arrives, so it matters only during the call itself.
  environment.useCatalogue = false;
  answer(0, 200, { data: { community_engine_is_share: 'https://moved.example/share' } });
  expect(settled).toHaveBeenCalledTimes(2);
  expect(HTTPURL.IS_SHARE).toBe('https://moved.example/share');
  // `HTTPURL` is shared, so the moved address would otherwise stay for whatever runs later.
  HTTPURL.IS_SHARE = IS_SHARE;
});

/*
 * Sends requests of the system package through getMessage and compares what the callback gets, and
 * the address that went out, with what is expected. A test sets `reply`, calls `ask`, and may then
 * read the sent parameters with `query`. The stage, `reply` and the login spy are shared, so they
 * are set up before a test and cleared after it. A test for another host closes its stage and
 * calls `open` again before it sets `reply`, because `open` empties it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { MD5 } from '../../../codec/md5';
import { tokenOf } from '../../../tests/kit/fakeReader';
import { fakeUpper } from '../../../tests/kit/fakeUpper';
import { openStage, type Stage } from '../../../tests/kit/Stage';
import { PublicWatch } from '../root/PublicWatch';
import { host } from '../sal/host';
import { NqCommon } from '../sal/NqCommon';
import { CoreObserver } from './CoreObserver';
import { DataStore } from './data/DataStore';
import { ProjectMgr } from './data/ProjectMgr';
import { UserMgr } from './data/UserMgr';
import { SystemInterface } from './SystemInterface';

let stage: Stage;
/** What the platform answers; absent: it isn't reached. */
let reply: object | undefined;
/**
 * Counts how often the reader is led to the login; cleared after each test, since some expect
 * exactly one call.
 */
const login = vi.fn();

/**
 * Starts a host with the given window properties, outside the preview: CURRENT_PLAT 1 is not
 * PLAT_CLIENTPREVIEW 2.
 */
async function open(info = {}): Promise<void> {
  reply = undefined;
  stage = await openStage({
    windowInfo: info,
    answer: ({ url }) => {
      // The answer is a script that calls the function named in the address, so the name must be
      // read from each request.
      const name = new URL(url).searchParams.get('jsonCallBack');
      return reply ? `${name}(${JSON.stringify(reply)})` : 404;
    },
  });
  // The platform is read once, when the instance is made. One left from an earlier stage would
  // keep the old platform.
  SystemInterface.instance.dispose();
  fakeUpper({ scriptDataMgr: { CURRENT_PLAT: 1, PLAT_SUPERVIEW: 1, PLAT_CLIENTPREVIEW: 2 } });
  ProjectMgr.wIndex = '77';
  // A test may open twice; the earlier watch goes first, so that one login is counted once.
  NqCommon.observer.removeWatch('toLogin', login);
  NqCommon.observer.watch('toLogin', login);
}

beforeEach(() => open());

afterEach(() => {
  NqCommon.observer.removeWatch('toLogin', login);
  login.mockClear();
  UserMgr.clearToken();
  fakeUpper({ scriptDataMgr: undefined });
  SystemInterface.instance.dispose();
  stage.close();
});

/** Sends a request of the system package and answers with what comes back. */
async function ask(key: string, data: object = {}): Promise<unknown[]> {
  // Collects every call of the callback: an empty list means that it never ran, and a second
  // answer would show as well.
  const answers: unknown[] = [];
  SystemInterface.instance.getMessage({ key, data }, answer => answers.push(answer));
  await stage.frames();
  return answers;
}

/** The query of the last request, without the name of its call. */
function query(): string {
  // Needs at least one request. The name of the call must stand at the start or the end of the
  // query, since the ampersands on both its sides are cut.
  const { url } = stage.machine.network.requests.at(-1)!;
  return url.slice(url.indexOf('?') + 1).replace(/&?jsonCallBack=\w+&?/, '');
}

/**
 * Works on an instance that exists already, because isClientPreview compares the two values anew
 * at each request.
 */
const preview = () => {
  fakeUpper({ scriptDataMgr: { CURRENT_PLAT: 2, PLAT_SUPERVIEW: 1, PLAT_CLIENTPREVIEW: 2 } });
};

describe('the shop of a preview', () => {
  beforeEach(preview);

  it('keeps what was bought, gifts included', async () => {
    // Ids are compared as text and amounts turned into numbers, so 7 and '7' are one entry with 2
    // + 2 = 4. It keeps the id of the first purchase, the number 7.
    await ask('buyGoods', { goods_id: 7, buy_num: 2 });
    await ask('buyGoods', { goods_id: '7', buy_num: '2' });
    expect(await ask('getUserHavePropNum', { goods_id: '7' })).toEqual([
      { status: 1, msg: 'successful', data: [{ using_num: 4, goods_id: 7 }] },
    ]);
    expect(await ask('buyGoods', { goods_id: 9, buy_num: 1, gifts_data: [3, 4] })).toEqual([
      { status: 1, msg: 'successful', data: { order_id: 0 } },
    ]);
    // Without an id the whole shop comes back in the order of purchase. Gifts are entered after
    // their article and from the last to the first: 9, then 4, then 3.
    const [all] = (await ask('getUserHaveAllPropNum')) as [{ data: { goods_id: number }[] }];
    expect(all.data.map(({ goods_id }) => goods_id)).toEqual([7, 9, 4, 3]);
    expect(await ask('getUserHavePropNumAndTime', { goods_id: 7 })).toMatchObject([
      { data: { using_num: 4, expire_time: 0 } },
    ]);
    expect(await ask('getUserHavePropNum', { goods_id: 1 })).toMatchObject([{ data: [] }]);
  });

  it('has money enough, and asks nobody', async () => {
    const money = { coin_count: 999999999999, coin2: { coin_count: 999999999999 } };
    expect(await ask('getMyTotalConsumeMoney')).toMatchObject([{ data: money }]);
    expect(await ask('getMyAccountMoney')).toMatchObject([{ data: money }]);
    expect(await ask('getMyAccountAllMoney')).toMatchObject([{ data: { num: 0 } }]);
    expect(await ask('jumpPay')).toEqual([]);
    expect(stage.machine.network.requests).toEqual([]);
  });
});

describe('on the platform', () => {
  // The id is encoded, so '5&token=x' stays one value and can't add a second token. The reader's
  // token and the order's own fields are spread after the script's data and win over equal names;
  // gifts_data is left out.
  it('purchases name the reader, the device and the work, whatever a script adds to an id', async () => {
    stage.close();
    await open({ plat: 'android' });
    UserMgr.token = tokenOf('31');
    reply = { status: 1 };
    const request = vi.spyOn(host, 'SAL_request');
    expect(await ask('buyGoods', { goods_id: '5&token=x', buy_num: 1, gifts_data: [] })).toEqual([reply]);
    const token = encodeURIComponent(tokenOf('31'));
    expect(query()).toBe(
      `goods_id=5%26token%3Dx&buy_num=1&token=${token}&device=app&engine=h5&gindex=77&pmode=0&plat_id=0`,
    );
    // The mark comes from the empty form that buyGoods hands over; requests without a form don't
    // ask for it.
    expect(stage.machine.network.requests.at(-1)).toMatchObject({ once: true });
    // Some hosts send what isn't in the address as a body, which no service reads here.
    const [address, , , , form] = request.mock.lastCall!;
    expect([address, form]).toEqual([expect.stringContaining('gindex=77'), {}]);
    request.mockRestore();
  });

  // Two balances come in whole flowers and are converted: 12 * 100 = 1200, and (30 - 10) * 100 =
  // 2000 once tanhua_flower_num is taken off. The third is in hundredths already and stays 12.
  it.each([
    {
      key: 'getMyTotalConsumeMoney',
      reply: { status: 1, data: { coin2: { coin_count: 12 } } },
      data: { coin2: { coin_count: 1200 } },
    },
    {
      key: 'getMyAccountAllMoney',
      reply: { status: 1, data: { num: 30, tanhua_flower_num: 10 } },
      data: { num: 2000 },
    },
    {
      key: 'getMyAccountMoney',
      reply: { status: 1, data: { coin_count: 12 } },
      data: { coin_count: 12 },
    },
  ])('$key counts in hundredths of a flower', async ({ key, reply: sent, data }) => {
    reply = sent;
    expect(await ask(key)).toMatchObject([{ status: 1, data }]);
    // A web page has its session, so no token is sent.
    expect(query()).toBe('gindex=77');
  });

  // In the first case the login kept by UserMgr is that of 30, and what the app tells must win. In
  // the others the app gives no token or uid, be it a plain string or an object, and UserMgr steps
  // in with 31.
  it.each([
    ['the app tells of itself', { token: tokenOf('31'), uid: '31' }, '30'],
    ['the app tells only its version', '1.9', '31'],
    ['the app tells nothing of its reader', { ver: '2.4' }, '31'],
  ])("an iPhone's reader is found by his login where %s", async (_case, iOSinfo, userId) => {
    stage.close();
    await open({ plat: 'ios', iOSinfo });
    UserMgr.token = tokenOf(userId);
    reply = { status: 1, data: { 31: { rest_flower: 4 } } };
    // The answer is keyed by reader: entry 31 has 4 flowers, which makes 400.
    expect(await ask('getMyTotalConsumeMoney')).toEqual([
      { status: 1, data: { coin2: { coin_count: 400 } } },
    ]);
    expect(query()).toBe(`token=${encodeURIComponent(tokenOf('31'))}&action=user_info`);
  });

  it("nobody is asked about an app's reader without a login", async () => {
    stage.close();
    await open({ plat: 'android' });
    expect(await ask('getMyAccountAllMoney')).toEqual([{ status: -2 }]);
    // The login is called before anything is sent, and the package still gets its answer.
    expect([login.mock.calls.length, stage.machine.network.requests]).toEqual([1, []]);
  });

  it('leads to the login when that is what the answer asks for', async () => {
    reply = { status: -2 };
    // Here the request does go out. The list is built from left to right, so the calls are counted
    // after the answer has come.
    expect([await ask('getUserHavePropNum'), login.mock.calls.length]).toEqual([[{ status: -2 }], 1]);
  });

  // Without data the conversion throws, and the success becomes a failure. The 404 of the first
  // case gives a plain failure too, without isLost.
  it.each([
    ['a request that fails', undefined],
    ['an answer without the balance', { status: 1 }],
  ])('%s is answered with a failure', async (_name, sent) => {
    reply = sent;
    expect(await ask('getMyTotalConsumeMoney')).toEqual([{ status: 0 }]);
  });

  it.each([0, 1234])('takes only signed answers on what expires at %s', async expire_time => {
    UserMgr.userId = '31';
    // The inner hash covers the expiry and the work, the outer one reader 31, article 5 and the
    // inner hash. An expiry of 0 counts as empty text: '77' is hashed for 0, '123477' for 1234.
    const md5 = MD5(`315${MD5(`${expire_time || ''}77`, 32)}`, 32);
    reply = { status: 1, data: { using_num: 2, expire_time, md5 } };
    expect(await ask('getUserHavePropNumAndTime', { goods_id: 5 })).toEqual([reply]);
    // The same signature doesn't fit article 6, so the callback never runs.
    expect(await ask('getUserHavePropNumAndTime', { goods_id: 6 })).toEqual([]);
  });
});

it('runs the requests of its table and nothing else', async () => {
  const instance = SystemInterface.instance;
  // These are real members of the class, but not in its table. Had dispose run, the next access
  // would give another instance.
  for (const key of ['dispose', 'constructor', 'formateUrl']) expect(await ask(key)).toEqual([]);
  expect(SystemInterface.instance).toBe(instance);
});

it('reads and writes story values, and passes shop notices on', () => {
  const { instance } = SystemInterface;
  const shown = vi.fn();
  PublicWatch.instance.observe.watch('show_scene_btn', shown);
  const toast = vi.fn();
  CoreObserver.instance.watchToast(toast);
  // Without a callback these are plain notices; the first two reach the watcher as true and false.
  for (const message of ['show_scene', 'close_scene', 'show_flower']) instance.getMessage(message);
  PublicWatch.instance.observe.removeWatch('show_scene_btn', shown);
  expect(shown.mock.calls).toEqual([[true], [false]]);
  expect(toast.mock.calls).toEqual([['请在Pelora平台使用鲜花', 800, 'center']]);
  const cultivateData = vi.spyOn(DataStore.instance, 'cultivateData').mockReturnValue(4);
  // An object without a callback is an access to a story value, and its result is returned at
  // once.
  expect(instance.getMessage({ key: 'get', index: 'root.var-1' })).toBe(4);
  cultivateData.mockRestore();
  CoreObserver.instance.dispose();
});

// Each row builds the window objects of one host, which record what they are called with. An app
// on iOS has either one common handler, which gets the key in its message, or one under the key
// itself, which gets 0.
describe('the page for buying flowers', () => {
  it.each([
    [
      'h5',
      (calls: unknown[]) => ({ open: (url: string) => calls.push(url) }),
      expect.stringMatching(/^http.*\/pay$/),
    ],
    ['android', (calls: unknown[]) => ({ pel_box: { intentToShop: () => calls.push('shop') } }), 'shop'],
    [
      'ios',
      (calls: unknown[]) => ({
        webkit: { messageHandlers: { iOSWKMethod: { postMessage: (sent: unknown) => calls.push(sent) } } },
      }),
      { key: 'show_iOS_menuPayFlower', data: { land: 0 }, callBack: '' },
    ],
    [
      'ios',
      (calls: unknown[]) => ({
        webkit: {
          messageHandlers: { show_iOS_menuPayFlower: { postMessage: (sent: unknown) => calls.push(sent) } },
        },
      }),
      0,
    ],
  ])('opens on %s', async (plat, info, opened) => {
    const calls: unknown[] = [];
    stage.close();
    await open({ plat, ...info(calls) });
    // The page opens, but jumpPay never calls back, hence the empty list.
    expect([await ask('jumpPay'), calls]).toEqual([[], [opened]]);
  });

  // Without a message handler the call throws; jumpPay catches that and logs it once, so the story
  // goes on.
  it('may be missing in an old app', async () => {
    stage.close();
    await open({ plat: 'ios' });
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    expect([await ask('jumpPay'), log.mock.calls.length]).toEqual([[], 1]);
    log.mockRestore();
  });
});

import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { MessageCallback } from '../../../host/HostApi';
import { type FakeHost, fakeHost } from '../../../tests/kit/fakeHost';

// Its state is the whole run's, so each test loads it anew.
let NqCommon: typeof import('./NqCommon').NqCommon;
let fakeUpper: typeof import('../../../tests/kit/fakeUpper').fakeUpper;
let host: FakeHost;
let notices: unknown[][];
let now: number;
/** The app's open callbacks, by message type. */
let replies: Record<string, MessageCallback>;
let timers: Map<number, () => void>;

const EVENTS = [
  'volume musicVolume effectVolume voiceVolume changePlayAnim quickSkipStatus bAutoPlayStory',
  'change_hover_button startDrawCircle setQuick actLike actFavor openShare openReward openEndingShare',
  'openEndingComment openShareEndingView actFollow toLogin noLogin toPay watchAdSuccess watchAderror',
].flatMap(line => line.split(' '));

beforeEach(async () => {
  vi.resetModules();
  const kit = await import('../../../tests/kit/fakeUpper');
  kit.clearUpper();
  ({ fakeUpper } = kit);
  ({ NqCommon } = await import('./NqCommon'));
  now = 1_000_000;
  replies = {};
  timers = new Map();
  host = fakeHost({
    SAL_wallTime: () => now,
    SAL_setTimeout: callback => {
      timers.set(timers.size + 1, callback!);
      return timers.size;
    },
    SAL_clearTimeout: id => void timers.delete(id ?? 0),
    SAL_sendMessage: (message, callback) => {
      replies[JSON.parse(message).type] = callback!;
    },
  });
  vi.stubGlobal('windowInfo', { plat: 'h5' });
  notices = [];
  for (const name of EVENTS) NqCommon.observer.watch(name, (...args) => notices.push([name, ...args]));
});

afterEach(() => vi.unstubAllGlobals());

describe('fast-forward', () => {
  it('tells its watchers before the value changes, also when it stays the same', () => {
    const seen: unknown[] = [];
    NqCommon.observer.watch('quickSkipStatus', on => seen.push([on, NqCommon.isQuickSkip]));
    NqCommon.isQuickSkip = true;
    NqCommon.isQuickSkip = true;
    expect(seen).toEqual([
      [true, false],
      [true, true],
    ]);
    expect(notices.slice(0, 2)).toEqual([
      ['changePlayAnim', [false]],
      ['quickSkipStatus', true],
    ]);
    expect(NqCommon.isPlayAnim).toBe(false);
  });

  it('is locked by stopQuick and by a stop target until they go', () => {
    NqCommon.stopQuick = true;
    NqCommon.isQuickSkip = true;
    expect([NqCommon.isQuickSkip, notices]).toEqual([false, []]);
    NqCommon.stopQuick = false;

    NqCommon.stopSid = '12';
    NqCommon.clearStatus();
    expect(NqCommon.isQuickSkip).toBe(true);
    NqCommon.stopSid = undefined;
    expect([NqCommon.isQuickSkip, NqCommon.stopSid]).toEqual([false, '']);
  });

  it.each<[string, () => void]>([
    ['a finger that lifts', () => NqCommon.setQuickSkipEnd()],
    ['the end of skip-read', () => (NqCommon.isSkipRead = false)],
    ['a load', () => (NqCommon.stopSid = '')],
    ['a gesture or a scene', () => NqCommon.holdQuick({})],
    ["a chapter's end", () => NqCommon.clearStatus()],
  ])('is over with %s, whatever it was for, and the read marks go up once', (_name, end) => {
    const uploadData = vi.fn();
    fakeUpper({ skipReadData: { uploadData } });
    NqCommon.isQuickSkip = false;
    expect(uploadData).not.toHaveBeenCalled();
    NqCommon.isSkipRead = true;
    end();
    const { isQuickSkip, isSkipRead, quickFrame, disableQuick } = NqCommon;
    expect([isQuickSkip, isSkipRead, quickFrame, disableQuick]).toEqual([false, false, 2, false]);
    expect(uploadData).toHaveBeenCalledTimes(1);
  });
});

describe('skip-read', () => {
  it('puts auto-play aside without a word and brings it back, also when entered twice', () => {
    NqCommon.bAutoPlayStory = true;
    NqCommon.isSkipRead = true;
    NqCommon.isSkipRead = true;
    expect([NqCommon.bAutoPlayStory, NqCommon.quickFrame, NqCommon.disableQuick]).toEqual([false, 0, true]);
    NqCommon.isSkipRead = false;
    expect([NqCommon.bAutoPlayStory, NqCommon.quickFrame, NqCommon.disableQuick]).toEqual([true, 2, false]);
    expect(notices.filter(([name]) => name === 'bAutoPlayStory')).toEqual([]);
  });
});

it('tells of settings with their values, and of mutes without', () => {
  NqCommon.setMusicVolume(30);
  NqCommon.muteMusic = true;
  NqCommon.isShowSceneButton = true;
  NqCommon.isStoreBack = true;
  expect(notices).toEqual([
    ['musicVolume', 30],
    ['musicVolume'],
    ['change_hover_button'],
    ['changePlayAnim', [false]],
  ]);
  NqCommon.dispose();
  expect([NqCommon.musicVolume, NqCommon.muteMusic]).toEqual([80, true]);
});

describe('the long press', () => {
  it('has one timer, which a release ends', () => {
    NqCommon.setQuickSkipStart();
    NqCommon.setQuickSkipStart();
    expect(timers.size).toBe(1);
    expect(host.of('SAL_setTimeout')[1][1]).toBe(1000);
    NqCommon.setQuickSkipEnd();
    expect(timers.size).toBe(0);
  });

  it('draws the ring, then fast-forwards until the release', () => {
    NqCommon.setQuickSkipStart();
    for (const run of timers.values()) run();
    NqCommon.drawCircleEnd(true);
    expect(notices.map(([name]) => name)).toEqual([
      'startDrawCircle',
      'changePlayAnim',
      'quickSkipStatus',
      'setQuick',
    ]);
    expect(NqCommon.isQuickSkip).toBe(true);
    NqCommon.setQuickSkipEnd();
    expect(NqCommon.isQuickSkip).toBe(false);
  });
});

describe('requests to the host', () => {
  const toast = vi.fn();
  let loggedIn: boolean;

  beforeEach(() => {
    toast.mockClear();
    loggedIn = false;
    fakeUpper({
      coreObserver: { toast },
      utils: { isLogin: () => loggedIn },
      scriptDataMgr: { CURRENT_PLAT: 1, PLAT_SUPERVIEW: 1 },
    });
  });

  const gated: [string, () => void, needsLogin: boolean, log: string[], notice: unknown[]][] = [
    ['reward', () => NqCommon.openReward(), true, ['打赏'], ['openReward']],
    ['like', () => NqCommon.actLike(), true, ['设置点赞'], ['actLike']],
    ['share', () => NqCommon.openShare(), false, ['分享'], ['openShare']],
    ['favour', () => NqCommon.actFavor(), true, ['设置收藏'], ['actFavor']],
    ['picture', () => NqCommon.openEndingShare('p'), true, ['唤起结局分享'], ['openEndingShare', 'p']],
    ['comment', () => NqCommon.endingComment(), true, ['结局评论'], ['openEndingComment']],
    ['card', () => NqCommon.openShareEndingView({}, 2), true, [], ['openShareEndingView', {}, 2]],
  ];

  it.each(gated)('%s goes out from the detail page only', (_name, ask, needsLogin, log, notice) => {
    fakeUpper({ scriptDataMgr: { CURRENT_PLAT: 2, PLAT_SUPERVIEW: 1 } });
    ask();
    expect(toast.mock.calls).toEqual([['预览模式暂时不支持此功能~', 1000]]);
    expect([notices, host.log]).toEqual([[], []]);

    fakeUpper({ scriptDataMgr: { CURRENT_PLAT: 1, PLAT_SUPERVIEW: 1 } });
    ask();
    expect(notices).toEqual([needsLogin ? ['toLogin'] : notice]);

    loggedIn = true;
    notices.length = 0;
    host.take();
    ask();
    expect([notices, host.log]).toEqual([[notice], log]);
  });

  it('a favour without a login logs only that the login page opens', () => {
    NqCommon.actFavor();
    expect(host.log).toEqual(['打开登录界面']);
  });
});

describe('the rewarded advert', () => {
  it('counts only the reply to its own request in the Android app', () => {
    windowInfo.plat = 'android';
    fakeUpper({ projectMgr: { wIndex: '77', isAlone: true } });
    const advert = fakeHost({ SAL_showADVideo: () => 5 });
    NqCommon.watchAd();
    const [[watched, missed, mark]] = advert.of('SAL_showADVideo') as [
      MessageCallback,
      MessageCallback,
      string,
    ][];
    expect(mark).toBe('77');
    watched(0, { requestCode: 4 });
    watched(0);
    expect(notices).toEqual([]);
    watched(0, { requestCode: 5 });
    missed(0, { requestCode: 5 });
    expect(notices).toEqual([['watchAdSuccess'], ['watchAderror']]);
  });

  it('is left to the bridge in the iOS app, and to the callers elsewhere', () => {
    const ask = vi.fn();
    NqCommon.observer.watch('watchAd', ask);
    NqCommon.watchAd();
    expect(ask).not.toHaveBeenCalled();
    windowInfo.plat = 'ios';
    NqCommon.watchAd();
    ask.mock.calls[0][1]();
    expect(notices).toEqual([['watchAderror']]);
  });

  it('counts as missed in an iOS app without a bridge', () => {
    windowInfo.plat = 'ios';
    NqCommon.watchAd();
    expect(notices).toEqual([['watchAderror']]);
  });
});

describe('messages to the stand-alone app', () => {
  const sent = () => host.of('SAL_sendMessage').map(([text]) => text);

  beforeEach(() => {
    fakeUpper({ projectMgr: { wIndex: '77', isAlone: true } });
  });

  it('puts work and screen into the caller record of the anti-addiction login', () => {
    const data = { a: 1, width: 9 };
    NqCommon.Addiction(data);
    expect(sent()).toEqual(['{"type":"callLogin","data":{"a":1,"width":0,"wIndex":"77","height":0}}']);
    expect(data).toMatchObject({ wIndex: '77', width: 0 });
  });

  it('shows the account, with empty texts for what the app leaves out', async () => {
    const menuButton = vi.fn();
    fakeUpper({ publicWatch: { observe: { notice: menuButton } } });
    const account = NqCommon.callRegisterOnlyInterface();
    expect(menuButton).toHaveBeenCalledWith('show_menu_btn', false);
    replies.callRegisterOnlyInterface(200, { userName: 'fox' });
    expect(await account).toBe('账号：fox\n密码：');

    fakeUpper({ projectMgr: { wIndex: '77', isAlone: false } });
    expect(NqCommon.callRegisterOnlyInterface()).toMatch(/^账号：nq\d{10}\n密码：\d{6}\(默认密码 可修改\)$/);
  });

  it('sends one login-only message in two seconds, and answers the calls between with it', () => {
    const answers: string[] = [];
    const reply = (name: string) => (_status: number, user: string) => void answers.push(name + user);
    NqCommon.callLoginOnlyInterface(3, reply('first '));
    now += 1999;
    NqCommon.callLoginOnlyInterface(3, reply('early '));
    expect(sent()).toEqual(['{"type":"callLoginOnlyInterface","data":{"type":3,"wIndex":"77"}}']);
    expect(answers).toEqual([]);
    replies.callLoginOnlyInterface(200, 'fox');
    NqCommon.callLoginOnlyInterface(3, reply('late '));
    expect(answers).toEqual(['first fox', 'early fox', 'late fox']);
    now += 1;
    NqCommon.callLoginOnlyInterface(3);
    expect(sent()).toHaveLength(2);
  });
});

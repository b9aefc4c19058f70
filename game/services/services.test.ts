import { createHash } from 'node:crypto';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { bareGame } from '../../tests/kit/game/bareGame';
import { openStage, type Stage } from '../../tests/kit/Stage';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { Account } from './Account';
import { services } from './addresses';
import { CloudProxy } from './CloudProxy';
import { CountServer } from './CountServer';
import { changeFileData } from './changeFileData';
import { ServerAjax } from './ServerAjax';
import { WebConfig } from './WebConfig';

interface Sent {
  url: string;
  /** Its fields, in the address or not. */
  form?: Record<string, unknown>;
}

const md5 = (text: string) => createHash('md5').update(text).digest('hex');

let stage: Stage;
let sent: Sent[];
/** By the end of the address. */
let answers: Record<string, unknown>;

beforeEach(async () => {
  stage = await openStage();
  bareGame(stage, { System: { SaveData: { max: 3 } }, rt: { guid: 'work', gIndex: '12', ver: '3' } });
  Object.assign(GloableData.getInstance(), {
    userData: { uid: 7, token: 'a+b/c=', platform: 'Web', isLogin: true, channel_id: 5 },
    gameInfo: { gName: '灯塔' },
  });
  Object.assign(rt, { webConfig: new WebConfig(), serverAjax: new ServerAjax() });
  sent = [];
  answers = { getkey: { status: 1, data: 'secret' }, runtime: { status: 1 } };
  type Reply = (status: number, answer?: unknown) => void;
  vi.stubGlobal('SAL_request', (url: string, _: string, __: string, callback: Reply, form?: Sent['form']) => {
    sent.push({ url, form: { ...Object.fromEntries(new URL(url, 'http://a').searchParams), ...form } });
    const answer = Object.entries(answers).find(([end]) => url.split('?')[0].endsWith(end))?.[1];
    callback(answer ? 200 : -1, answer);
  });
});
afterEach(() => {
  vi.unstubAllGlobals();
  stage.close();
});

const to = (end: string) => sent.filter(({ url }) => url.split('?')[0].endsWith(end));
const stored = (key: string) => {
  let text: string | null | undefined;
  host.SAL_getStorage(key, found => {
    text = found;
  });
  return text || undefined;
};

it('a token reaches the services as it is', () => {
  rt.serverAjax.getAddictionPreventionTime(() => {});
  expect(new URL(sent[0].url).searchParams.get('token')).toBe('a+b/c=');
});

it('phones have services of their own', () => {
  const web = rt.webConfig;
  GloableData.getInstance().userData.platform = 'Android';
  const phone = new WebConfig('beta-');
  expect(phone.GAT_AD_List).not.toBe(web.GAT_AD_List);
  expect(phone.CLOUD_SAVE).toBe(`http://beta-${services.cloud}/cloud/v1/index/cloud_save`);
});

describe('the counter', () => {
  const start = () => {
    const counter = new CountServer('12');
    counter.gamePlayTime();
    return counter;
  };
  const counts = () => to('runtime').map(({ form }) => JSON.parse(String(form?.data)).run[12]);

  it('reports what is played, signed, while somebody plays', async () => {
    const counter = start();
    await stage.wait(31_500);
    expect(counts()).toEqual([1, 10, 10]);
    expect(counter.cumulativeEffectiveTime).toBe(29);
    const { data, uid, ts, check } = to('runtime')[1].form!;
    expect(check).toBe(md5(`${data}${uid}${ts}secret`));
    counter.upEffectiveClick();
    await stage.wait(2000);
    expect(counter.cumulativeEffectiveTime).toBe(31);
    counter.dispose();
    await stage.wait(20_000);
    expect(counter.cumulativeEffectiveTime).toBe(31);
  });

  it('reports at once when the older marker is there, unless nobody plays', async () => {
    host.SAL_setStorage('712time', '1');
    const counter = start();
    expect(counts()).toEqual([0, 1]);
    // The next hour brings another key, long after the last touch.
    await stage.wait(31_500);
    const later = host.SAL_wallTime() + 3_600_000;
    vi.stubGlobal('SAL_wallTime', () => later);
    await stage.wait(1000);
    expect([to('getkey').length, counts()]).toEqual([2, [0, 1, 10, 10]]);
    counter.dispose();
  });

  it('signs with the key of whoever reads', async () => {
    const counter = start();
    GloableData.getInstance().userData.uid = 8;
    await stage.wait(20_500);
    expect([to('getkey').map(({ form }) => form?.uid), counts()]).toEqual([
      ['7', '8'],
      [1, 20],
    ]);
    counter.dispose();
  });

  it('keeps what it cannot report, for all works', async () => {
    host.SAL_setStorage('gameRuntime', '{"3":40}');
    answers.runtime = undefined;
    const counter = start();
    await stage.wait(10_500);
    expect(JSON.parse(stored('gameRuntime') ?? '')).toEqual({ 3: 40, 12: 10 });
    answers.runtime = { status: 1 };
    await stage.wait(10_000);
    expect(JSON.parse(String(to('runtime').at(-1)?.form?.data)).run).toEqual({ 3: 40, 12: 20 });
    expect(stored('gameRuntime')).toBeUndefined();
    counter.dispose();
  });

  it('knows nothing of guests, nor without a key', async () => {
    answers.getkey = { status: 0 };
    const counter = start();
    GloableData.getInstance().userData.uid = 0;
    const guest = start();
    await stage.wait(3000);
    expect([to('getkey').length, to('runtime').length]).toEqual([1, 0]);
    expect([counter.cumulativeEffectiveTime, guest.cumulativeEffectiveTime]).toEqual([0, 0]);
  });

  it('reports traffic in portions; that of a voice mod apart', () => {
    const counter = new CountServer('12');
    counter.submitAllFlow(10_485_760, 1);
    counter.submitAllFlow('10485761', 1, 'group', 'mod');
    expect(sent.map(({ form }) => [form?.fb, form?.wmod_id])).toEqual([['10485761', 'mod']]);
    counter.submitAllFlow(1, 1);
    expect(sent[1].form).toMatchObject({ op: '201', fb: '10485761', fc: '2', uid: '7' });
  });

  it('finds out who holds a token', () => {
    answers.user_info = { status: 1, data: [{ uid: '8' }, { uid: '9' }] };
    vi.stubGlobal('SAL_getUserData', () => ({ uid: 0, token: 'a+b/c=' }));
    Object.assign(rt, { tv: null, account: new Account() });
    const found = vi.fn();
    new CountServer('12').getUidByToken(found);
    expect([GloableData.getInstance().userData.uid, found.mock.calls.length]).toEqual([9, 1]);
  });
});

describe('the cloud', () => {
  it('gets requests that prove where they come from, and tells the reader when it is out of reach', () => {
    Object.assign(rt, { hintMessage: { setHint: vi.fn() } });
    const cloud = new CloudProxy();
    answers.cloud_save = { status: 1 };
    const saved = vi.fn();
    cloud.upSaveCloudData({ 2: { Header: {} } as never }, saved);
    const { form, url } = sent[0];
    expect(form).toMatchObject({ guid: 'work', uid: 7, content: '{"2":{"Header":{}}}', newClient_type: 7 });
    expect(form?.newSign).toBe(md5(`client_type=7&ts=${form?.newTs}${services.signingText}`));
    expect(new URL(url).searchParams.get('sign')).toBe(form?.newSign);
    const r = md5(String(form?.newTs)).slice(1, 4);
    expect(decodeURIComponent(String(form?.auth))).toBe(Buffer.from(`{"r":"${r}"}`).toString('base64'));
    const loaded = vi.fn();
    cloud.downSaveData(loaded);
    expect(rt.hintMessage.setHint).toHaveBeenCalledExactlyOnceWith('网络异常!');
    cloud.downSaveExData('normal', loaded);
    expect([saved.mock.calls.length, loaded.mock.calls.length]).toEqual([1, 0]);
    expect(rt.hintMessage.setHint).toHaveBeenCalledOnce();
  });
});

describe("a guest's saves", () => {
  beforeEach(() => {
    GloableData.getInstance().savekey = 'savework7';
    for (const name of ['2', '-100', 'icon']) host.SAL_setStorage(`savework0${name}`, `guest ${name}`);
  });

  it('become those of a reader without any', () => {
    changeFileData();
    expect(['2', '-100', 'icon'].map(name => stored(`savework7${name}`))).toEqual([
      'guest 2',
      'guest -100',
      'guest icon',
    ]);
    expect(stored('savework02')).toBeUndefined();
  });

  it.each([
    ['an older one', 1, 'own'],
    ['a newer one', 3, 'guest'],
  ])('leave the reader at the newest place: %s', (_which, time, newest) => {
    const place = (SaveTime: number, Name: string) =>
      JSON.stringify({ Header: { SaveTime, Name }, Logic: {} });
    host.SAL_setStorage('savework7-100', place(2, 'own'));
    host.SAL_setStorage('savework0-100', place(time, 'guest'));
    changeFileData();
    expect(stored('savework7-100')).toContain(newest);
  });

  it('come with his values, of which the cloud knows nothing yet', () => {
    host.SAL_setStorage('savework0varsEx', 'varsEx=1|0|4|#time=900#limit=1');
    changeFileData();
    expect(stored('savework7varsEx')).toBe('varsEx=1|0|4|#time=900#limit=1#new=true#platform=#shared=0|');
  });

  it("stay the guest's when the reader has his own, or when there is no room", () => {
    host.SAL_setStorage('savework73', 'own');
    changeFileData();
    expect([stored('savework72'), stored('savework02')]).toEqual([undefined, 'guest 2']);
    host.SAL_removeStorage('savework73');
    const { SAL_setStorage } = host;
    vi.stubGlobal('SAL_setStorage', () => {
      throw new Error('full');
    });
    changeFileData();
    vi.stubGlobal('SAL_setStorage', SAL_setStorage);
    expect(stored('savework02')).toBe('guest 2');
  });
});

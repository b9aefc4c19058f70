/*
 * Plays the account calls against hand-made devices that carry just the functions a case needs, so
 * an app can be absent, refuse, fail or agree. The table runs one call for each row and compares
 * the full list of callback calls, which checks the arguments and the number of answers together.
 * The last test reads the user and game records, first from the defaults alone and then with
 * fields from the device laid over them.
 */
import { expect, it, vi } from 'vitest';
import type { Host } from '../Host';
import type { HostApi } from '../HostApi';
import type { Device } from '../Machine';
import { accountApi } from './accountApi';

function open(device: Device) {
  const log: string[] = [];
  const machine = { device, log: (line: string) => log.push(line) };
  return { api: accountApi({ machine } as unknown as Host), log };
}

const fail = () => {
  throw new Error('no app');
};

type Ask = (api: ReturnType<typeof accountApi>, onDone: HostApi['SAL_exit']) => void;

const payGoods: Ask = (api, done) => api.SAL_payMoney(1, '3 apples', { imgUrl: 'apple.png' }, null, done);
/**
 * `payGoods` fails in the row that uses this, so a top-up that strayed into the goods branch would
 * answer `[false]` instead of `[]`.
 */
const topUp: Ask = (api, done) => api.SAL_payMoney(3, 0, null, null, done);

it.each<[what: string, ask: Ask, device: Device, answer: unknown[]]>([
  ['a login without an app', (api, done) => api.SAL_Login(done), {}, []],
  ['a login that fails', (api, done) => api.SAL_Login(done), { login: fail }, []],
  ['a menu without an app', (api, done) => api.SAL_openMenu(done), {}, []],
  ['new numbers of flowers', (api, done) => api.SAL_updateUserInfoCoin(done), {}, []],
  ['goods without an app', payGoods, {}, [false]],
  ['goods that are refused', payGoods, { payGoods: () => false }, [false]],
  ['goods whose payment fails', payGoods, { payGoods: fail }, [false]],
  ['paid goods', payGoods, { payGoods: (text, url) => `${text} ${url}` === '3 apples apple.png' }, [true]],
  ['a top-up', topUp, { topUp: () => true, payGoods: fail }, []],
])('answers whoever waits for %s, once and after the call', async (_what, ask, device, answer) => {
  const done = vi.fn();
  ask(open(device).api, done);
  expect(done).not.toHaveBeenCalled();
  // `setImmediate` fires after the promise callbacks that are already waiting, so the answers have
  // arrived by then.
  await new Promise(setImmediate);
  expect(done.mock.calls).toEqual([answer]);
});

it('knows a guest who plays a reviewed work, and whatever the app says otherwise', () => {
  const { api } = open({});
  const guest = api.SAL_getUserData();
  expect(guest).toMatchObject({ uid: 0, isLogin: false, platform: 'h5', token: '' });
  expect(api.SAL_getGameInfo()).toMatchObject({ isPc: true, check_level: 1 });
  // Writing to one record must not reach the next, or the guest defaults would be changed for
  // everybody.
  guest.uid = 5;
  expect(api.SAL_getUserData().uid).toBe(0);
  const reader = open({ user: () => ({ uid: 7, isLogin: true }), gameInfo: () => ({ check_level: 0 }) }).api;
  expect(reader.SAL_getUserData()).toMatchObject({ uid: 7, isLogin: true, platform: 'h5' });
  expect(reader.SAL_getGameInfo()).toMatchObject({ isPc: true, check_level: 0 });
});

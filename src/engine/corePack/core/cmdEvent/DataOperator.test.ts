import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { base64Encode } from '../../../../../codec/base64';
import type { ReplyCallback } from '../../../../../host/HostApi';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { freshStore } from '../../../../../tests/kit/freshStore';
import { BaseDataStore } from '../../data/BaseDataStore';
import type { DataStore } from '../../data/DataStore';
import { ProjectMgr } from '../../data/ProjectMgr';
import { UserMgr } from '../../data/UserMgr';
import { DataOperator } from './DataOperator';

const SUNDAY = new Date(2027, 0, 3, 14, 5, 9, 120).getTime();
const PENDING = 'pending';

let store: DataStore;
let sent: unknown[][];
let answer: ReplyCallback;

beforeEach(() => {
  const sysValue = (index: number, var_val: string, var_type: number) => ({ index, var_val, var_type });
  sent = [];
  store = freshStore({ values: [], system_value: [sysValue(0, '12', 1), sysValue(1, 'Fox', 2)] }, undefined, {
    SAL_wallTime: () => SUNDAY,
    SAL_request: (url, method, type, callback, form) => {
      sent.push([url.split('/').at(-1), method, type, form]);
      answer = callback;
    },
  }).store;
  UserMgr.token = base64Encode('42:fox:key');
  ProjectMgr.wIndex = '77';
});
afterEach(() => {
  fakeUpper({ scriptDataMgr: undefined, systemInterface: undefined });
  vi.unstubAllGlobals();
});

function ask(c_type: number, c_value?: number | string, key?: string) {
  let outcome: unknown = PENDING;
  DataOperator.getDataVar({ c_type, c_value, key }).then(
    value => {
      outcome = value;
    },
    value => {
      outcome = ['failed', value];
    },
  );
  return () => outcome;
}

it('values of the story and constants are there at once', () => {
  store.setValue('var', 3, 8);
  store.setValue('string', 2, 'door');
  store.setValue('queryString', 4, 5);
  store.setVal('root.obj-1.name', 'Ann');
  const cases: [unknown, number, (number | string)?, string?][] = [
    ['', -1],
    [12, 0, 0],
    ['Fox', 2, 1],
    [12, 15, 0],
    [0, 0, 9],
    [8, 1, 3],
    ['door', 3, 2],
    ['12abc', 4, '12abc'],
    [12, 5, '12abc'],
    [2, 5, 2.9],
    [-3, 5, ' -3'],
    [31, 5, '0x1f'],
    [Number.NaN, 5, 'abc'],
    ['5', 14, 4],
    ['Ann', 16, undefined, 'root.obj-1.name'],
    [0, 17, 1],
    [0, 25],
    [undefined, 19, 1],
    [undefined, 26, 1],
  ];
  expect(cases.map(([, ...operand]) => ask(...operand)())).toEqual(cases.map(([value]) => value));
});

it('a replay reads the values of its own moment, but paths as they are now', () => {
  store.setValue('var', 3, 8);
  store.setVal('root.int-5', 1);
  const preview = new BaseDataStore();
  preview.restore(store.save());
  store.setValue('var', 3, 9);
  store.setVal('root.int-5', 2);
  const values: unknown[] = [];
  for (const operand of [
    { c_type: 1, c_value: 3 },
    { c_type: 16, key: 'root.int-5' },
  ]) {
    DataOperator.getDataVar(operand, preview).then(value => values.push(value));
  }
  expect(values).toEqual([8, 2]);
});

it('a random number lies between the smallest and the largest bound, both included', () => {
  const random = vi.spyOn(Math, 'random');
  for (const [draw, value] of [
    [0, 1],
    [0.999, 6],
  ]) {
    random.mockReturnValue(draw);
    expect(['6|1', '1|6', '3|6|1'].map(range => ask(6, range)())).toEqual([value, value, value]);
  }
  expect([ask(6, '3')(), ask(6, '3|x')()]).toEqual([3, Number.NaN]);
  random.mockRestore();
});

it('the clock gives the parts of a time, with Sunday as the seventh day', () => {
  const parts = Array.from({ length: 10 }, (_, part) => ask(18, part)());
  expect(parts).toEqual([2027, 1, 7, 3, 14, 5, 9, SUNDAY, 120, undefined]);
});

it.each([
  ['seconds', Math.floor(SUNDAY / 1000), Math.floor(SUNDAY / 1000) * 1000],
  ['milliseconds', SUNDAY, SUNDAY],
  ['milliseconds as a text', String(SUNDAY), SUNDAY],
])('the network time may come in %s', (_, network_time, time) => {
  const [weekday, whole] = [ask(11, 2), ask(11, 7)];
  expect(weekday()).toBe(PENDING);
  answer(200, { data: { network_time } });
  expect(whole()).toBe(time);
  expect(sent[0]).toEqual(['get_network_time', 'post', 'json', { token: UserMgr.token, opusId: '77' }]);
});

it('the platform is asked only on the page of the work itself', () => {
  expect([7, 9, 10, 12, 13].map(type => ask(type, 'end-1')())).toEqual([0, false, false, 0, 'false']);
  expect(sent).toEqual([]);
  fakeUpper({ scriptDataMgr: { CURRENT_PLAT: 1, PLAT_SUPERVIEW: 1 } });
  const reached = ask(13, 'end-1');
  answer(200, { data: { check: true } });
  expect(reached()).toBe(true);
  expect(sent[0].at(-1)).toEqual({ token: UserMgr.token, opusId: '77', node: 'end-1' });
});

it.each([
  ['an error', 500, { message: 'down' }],
  ['a reply without the record', 200, {}],
  ['an expired login', 200, { isOk: false, message: { code: 3700 } }],
])('%s fails a value, which never stays open', (_, status, reply) => {
  fakeUpper({ scriptDataMgr: { CURRENT_PLAT: 1, PLAT_SUPERVIEW: 1 } });
  const outcomes = [7, 9, 11, 12].map(type => {
    const outcome = ask(type, 0);
    answer(status, reply);
    return outcome();
  });
  expect(outcomes).toEqual([0, false, undefined, undefined].map(value => ['failed', value]));
});

it('the story waits for the server', () => {
  const timers: (() => void)[] = [];
  vi.stubGlobal('SAL_setTimeout', (run: () => void) => timers.push(run));
  fakeUpper({ scriptDataMgr: { CURRENT_PLAT: 1, PLAT_SUPERVIEW: 1 } });
  const isFavourite = ask(9);
  for (const run of [...timers]) run();
  expect(isFavourite()).toBe(PENDING);
  answer(200, { data: { is_collection: 1 } });
  expect(isFavourite()).toBe(1);
});

it.each([
  ['counts whenever it answers', true, 100],
  ['is empty after some attempts', false, 0],
])('an account that says nothing for some seconds %s', (_case, answers, worth) => {
  const SILENCE = 8000;
  let giveUp = () => {};
  vi.stubGlobal('SAL_setTimeout', (run: () => void, time: number) => {
    if (time === SILENCE) giveUp = run;
  });
  const asked: (() => void)[] = [];
  fakeUpper({
    systemInterface: {
      getMyAccountMoney: (_, done) => void asked.push(() => done({ status: 1, data: { coin_count: 100 } })),
    },
  });
  const balance = ask(23);
  for (let attempt = 1; attempt < 3; attempt++) {
    giveUp();
    answer(200, { data: { network_time: 1 } });
    expect([asked.length, balance()]).toEqual([attempt + 1, PENDING]);
  }
  if (answers) asked[0]();
  giveUp();
  expect(balance()).toBe(worth);
});

it.each([
  ['again once the platform answers', 1, 100],
  ['no more when it can never be reached', 9, 0],
])('an account that was lost with the connection is asked %s', (_case, losses, worth) => {
  let asked = 0;
  fakeUpper({
    systemInterface: {
      getMyAccountMoney: (_, done) =>
        done(++asked > losses ? { status: 1, data: { coin_count: 100 } } : { status: 0, isLost: true }),
    },
  });
  const balance = ask(23);
  expect([balance(), sent.at(-1)?.[0]]).toEqual([PENDING, 'get_network_time']);
  for (let times = 0; balance() === PENDING && times < 9; times++) answer(503);
  expect(balance()).toBe(worth);
});

it('balances come from the account, and count 0 unless it answers them', () => {
  let status = 1;
  fakeUpper({
    systemInterface: {
      getMyTotalConsumeMoney: (_, done) => done({ status, data: { coin2: { coin_count: 300 } } }),
      getMyAccountAllMoney: (_, done) => done({ status, data: { num: 200 } }),
      getMyAccountMoney: (_, done) => done({ status, data: { coin_count: 100 } }),
    },
  });
  const balances = () => [21, 22, 23].map(type => ask(type)());
  expect(balances()).toEqual([300, 200, 100]);
  fakeUpper({ scriptDataMgr: { CURRENT_PLAT: 2, PLAT_SUPERVIEW: 1, PLAT_CLIENTPREVIEW: 2 } });
  expect(balances()).toEqual([300, 200, 0]);
  status = -2;
  expect(balances()).toEqual([0, 0, 0]);
});

import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Machine } from '../Machine';
import { Requests } from '../net/Requests';
import { PageNetwork } from './PageNetwork';

let replies: (number | 'lost')[];
const fetched = vi.fn(async (_url: string, _request: RequestInit) => {
  const reply = replies.shift();
  if (reply === 'lost') throw new Error('no connection');
  return new Response('{}', { status: reply });
});

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', fetched);
  fetched.mockClear();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it.each<[string, 'get' | 'post', object | undefined, typeof replies, number, number]>([
  ['a page that is there is fetched once', 'get', undefined, [200], 1, 200],
  ['a lost reading goes out again', 'get', undefined, ['lost', 200], 2, 200],
  ['one that the server failed, too', 'get', undefined, [503, 200], 2, 200],
  ['an order goes out once, whatever comes of it', 'get', { goods_id: 7 }, ['lost', 200], 1, -1],
  ['a form, too', 'post', { text: 'a' }, [503, 200], 1, 503],
])('%s', async (_what, method, form, answers, times, status) => {
  replies = answers;
  const machine = { network: new PageNetwork(), log: () => {} } as unknown as Machine;
  const done = vi.fn();
  new Requests(machine).send('https://shop.example/a', method, 'json', done, form);
  await vi.runAllTimersAsync();
  expect([fetched.mock.calls.length, done.mock.calls[0][0]]).toEqual([times, status]);
});

it.each([
  [true, 'omit'],
  [undefined, 'same-origin'],
])('takes the reader’s logins along unless it’s anonymous: %s', async (anonymous, credentials) => {
  replies = [200];
  await new PageNetwork().send({ url: '/a', method: 'get', headers: {}, anonymous });
  expect(fetched.mock.calls[0][1]).toMatchObject({ credentials });
});

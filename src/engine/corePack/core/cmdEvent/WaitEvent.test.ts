/*
 * Runs the wait on fake timers and checks it one millisecond before its end and at the end.
 * Requests are answered with 500 at once, which makes the row that asks a server come out as no
 * time.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { endStory, quietStory } from '../../../../../tests/kit/views/dispatcher';
import { DataStore } from '../../data/DataStore';
import { WaitEvent } from './WaitEvent';

beforeEach(() => {
  quietStory({ SAL_request: (_url, _method, _type, callback) => callback(500) });
});
afterEach(endStory);

it.each([
  ['a fraction of a second', { c_type: 5, c_value: '1.5' }, 1500],
  ['as long as a value says', { c_type: 1, c_value: 1 }, 3000],
  ['not at all when nobody answers', { c_type: 11, c_value: 0 }, 0],
  ['not at all for what is no number', { c_type: 4, c_value: 'x' }, 0],
  ['not at all without a time', undefined, 0],
])('waits %s', (_, var_operated, time) => {
  DataStore.instance.setValue('var', 1, 3);
  const wait = new WaitEvent({ code: 704, argv: { time: { var_operated } } });
  wait.init();
  if (time > 0) vi.advanceTimersByTime(time - 1);
  // A wait of 0 also goes through a timer, so it isn't finished right after `init` either.
  expect(wait.finish).toBe(false);
  vi.advanceTimersByTime(1);
  expect([wait.finish, wait.showComplete]).toEqual([true, true]);
});

/*
 * Checks which entry of a list of conditions is chosen and how many updates that takes. Each test
 * steps the command by hand until "resetNull" brings the answer; the limit of 20 frames ends a run
 * without one.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { freshStore } from '../../../../../tests/kit/freshStore';
import { CompareAll } from './CompareAll';

beforeEach(() => {
  freshStore();
});
afterEach(() => vi.unstubAllGlobals());

const is = (left: number, right: number) => ({
  conditions: [
    { type: 9, var_operate: { c_type: 4, c_value: left }, var_operated: { c_type: 4, c_value: right } },
  ],
});
const [holds, fails, free] = [is(1, 1), is(1, 2), { conditions: [] }];

it.each([
  ['of an empty list', [], 0, 1],
  ['without conditions', [free, holds], 0, 1],
  ['that holds first', [fails, holds, holds], 1, 6],
  ['when none holds', [fails, fails], 2, 7],
])('the answer is the place of the entry %s', (_, data, place, frames) => {
  const choice = new CompareAll({ code: 105, argv: { data } });
  const answers: number[] = [];
  choice.observer!.watch('resetNull', answer => {
    answers.push(answer);
    choice.dispose();
  });
  let frame = 0;
  while (answers.length === 0 && frame < 20) {
    choice.update();
    frame++;
  }
  expect([answers, frame]).toEqual([[place], frames]);
  // When none holds, the answer is the list's length, one past the last entry, and the command
  // stays unfinished. An empty list answers 0, which is its length too.
  expect(choice.finish).toBe(place < data.length);
});

/*
 * Checks how a loop is entered or passed over, how many rounds it grants and what a save keeps of
 * it. `loop` builds an event and takes it through `init` and one `update`; `rounds` then plays the
 * interpreter, asking `checkLoop` before each node of a body of two. Requests to a server fail at
 * once with 500, so a count that depends on one can't be read.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { freshStore } from '../../../../../tests/kit/freshStore';
import { Timer } from '../../../root/Timer';
import type { DataStore } from '../../data/DataStore';
import type { BaseCore } from '../BaseCore';
import { WhileEvent } from './WhileEvent';

let store: DataStore;

beforeEach(() => {
  ({ store } = freshStore({}, undefined, { SAL_request: (_url, _method, _type, callback) => callback(500) }));
});
afterEach(() => vi.unstubAllGlobals());

const BODY = [{ s_id: 'first' }, { s_id: 'second' }];
/**
 * Shared by the loops of these tests, so a test that counts its calls has to clear it first.
 */
const noticeAutoSave = vi.fn();
const core = { noticeAutoSave, watchPlace: () => () => true } as unknown as BaseCore;

function loop(conditionType: number, more: object, sequence_list: object[] = BODY) {
  const data = [{ conditionType, sequence_list, ...more }];
  const event = new WhileEvent({ code: 131, argv: { data } }, core);
  event.sid = 'loop';
  event.init();
  // Needed for a loop with conditions, whose comparison advances only in `update`; the other kinds
  // are decided by then.
  event.update();
  return event;
}

const counted = (c_value: unknown, c_type = 4) => ({ whileNum: { var_operate: { c_type, c_value } } });

/** Goes through the body until the loop ends; answers the rounds, 10 for a loop without end. */
async function rounds(event: WhileEvent): Promise<number> {
  let count = 0;
  // Arriving at "first" uses up a round, "second" costs nothing. A count of 3 falls to 2, 1 and 0,
  // and the fourth check brings it to -1, which ends the loop.
  while (count < 10 && (await event.checkLoop('first')).isLoop) {
    count++;
    expect(await event.checkLoop('second')).toEqual({ isLoop: true, isFirstSid: false });
  }
  return count;
}

// Even a loop of 0 rounds is entered as branch 0, and its first check ends it. A count that is no
// number stays NaN, which is never below 0, so only the limit of 10 stops it.
it.each([
  ['as often as it counts', 1, counted(3), 3],
  ['by a text', 1, counted('2'), 2],
  ['not at all for 0', 1, counted(0), 0],
  ['not at all without a count', 1, counted(1, 99), 0],
  ['not at all when the count fails', 1, counted(0, 11), 0],
  ['for ever when the count is no number', 1, counted('abc', 5), 10],
  ['for ever without an end', 0, {}, 10],
])('a loop runs %s', async (_, conditionType, more, times) => {
  const event = loop(conditionType, more);
  expect([event.finish, event.selectIndex]).toEqual([true, 0]);
  expect(await rounds(event)).toBe(times);
});

it('a loop without a body is passed over, whatever its kind', () => {
  for (const type of [0, 1, 2]) {
    const event = loop(type, counted(3), []);
    expect([event.finish, event.selectIndex]).toEqual([true, -1]);
  }
});

it('a save keeps the rounds that are left', async () => {
  const event = loop(1, counted(5));
  await event.checkLoop('first');
  await event.checkLoop('first');
  expect(event.saveStack()).toEqual({ sid: 'loop', loopTime: 3 });
  const restored = loop(1, counted(5));
  // `init` has set the count to 5 again, so the saved one has to be put in after it.
  restored.restoreLoopTime(3);
  expect(await rounds(restored)).toBe(3);
});

it('a loop with conditions tests them when it is entered and before each round', async () => {
  const isPoor = { type: 7, var_operate: { c_type: 1, c_value: 1 }, var_operated: { c_type: 4, c_value: 2 } };
  const clock = Timer.instance;
  clock.start();
  const event = loop(2, { conditions: [isPoor] });
  expect([event.finish, event.selectIndex]).toEqual([true, 0]);

  const answers: boolean[] = [];
  for (const gold of [0, 1, 2]) {
    store.setValue('var', 1, gold);
    // Not awaited yet: the comparison is handed over during the call, and the clock has to move it
    // on before there is an answer.
    const answer = event.checkLoop('first');
    clock.update(0);
    answers.push((await answer).isLoop);
  }
  expect(answers).toEqual([true, true, false]);
  // The variable is still 2, so the condition fails on entry as well and the loop is passed over.
  expect(loop(2, { conditions: [isPoor] }).selectIndex).toBe(-1);
  clock.stop();
});

it('asks for a save when it is decided', () => {
  noticeAutoSave.mockClear();
  loop(0, {});
  expect(noticeAutoSave).toHaveBeenCalledOnce();
});

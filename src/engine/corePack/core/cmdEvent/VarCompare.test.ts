/*
 * Checks how VarCompare evaluates a list of conditions against the story's values. Small helpers
 * build operands and conditions; resultOf takes an evaluation through init and update and hands
 * back its result, a text such as 'true', 'false' or '12', or undefined when the conditions can't
 * be read. Values live in a fresh store for each test, and server requests are caught in answer,
 * so a test decides when and how a reply comes.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { ReplyCallback } from '../../../../../host/HostApi';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { type FreshStore, freshStore } from '../../../../../tests/kit/freshStore';
import { BaseDataStore } from '../../data/BaseDataStore';
import type { Operand, Operation } from './operations';
import { isTrueResult, VarCompare } from './VarCompare';

let story: FreshStore;
let answer: ReplyCallback;

beforeEach(() => {
  story = freshStore({ values: [], system_value: [{ index: 0, var_val: '31', var_type: 1 }] }, undefined, {
    SAL_request: (_url, _method, _type, callback) => {
      // The request stays open until a test calls answer; nothing replies by itself.
      answer = callback;
    },
  });
});
afterEach(() => {
  fakeUpper({ dataProgressMgr: undefined });
  vi.unstubAllGlobals();
});

const OPERATORS: Record<string, number> = {
  '=': 4,
  '>': 5,
  '>=': 6,
  '<=': 8,
  '==': 9,
  '&&': 11,
  '||': 12,
  '!=': 13,
};
const NONE: Operand = { c_type: -1 };
const fixed = (c_value: number | string): Operand => ({ c_type: 4, c_value });
const number = (c_value: number): Operand => ({ c_type: 1, c_value });
const text = (c_value: number): Operand => ({ c_type: 3, c_value });

const condition = (var_operate: Operand, operator: string, var_operated: Operand): Operation => ({
  type: OPERATORS[operator],
  var_operate,
  var_operated,
});

/**
 * Fits conditions that need no server, since a single update has to finish them.
 */
function resultOf(conditions: Operation[] | undefined, store?: BaseDataStore) {
  const evaluation = new VarCompare({ conditions });
  evaluation.init(store);
  evaluation.update();
  expect(evaluation.finish).toBe(true);
  return evaluation.result;
}

it('all conditions of a list must hold, and an empty list does', () => {
  story.store.setValue('var', 3, 5);
  story.store.setValue('var', 2, 1);
  const list = [condition(number(3), '>=', fixed('4')), condition(number(2), '==', fixed('1'))];
  expect(resultOf(list)).toBe('true');
  expect(story.host.log).toContainEqual(['5>=4&&1==1', 'varcompare is success']);
  expect(resultOf([...list, condition(number(2), '>', fixed(1))])).toBe('false');
  expect([resultOf([]), resultOf(undefined)]).toEqual(['true', 'true']);
});

// Undefined isn't the same as 'false': a bare word, a list or a missing side can't be read and
// gives undefined, whereas a comparison that fails gives 'false'. Values with no operator between
// them run together, so 1 and 2 make 12.
it.each([
  ['a number and its text', number(3), '==', fixed('5'), 'true'],
  ['texts in quotes', fixed('"Tom"'), '==', fixed("'Tom'"), 'true'],
  ['bare words', text(1), '==', fixed('Tom'), undefined],
  ['something that is no number', { c_type: 5, c_value: 'abc' }, '!=', fixed(1), 'true'],
  ['a value that is not there', { c_type: 16, key: 'nowhere' }, '==', fixed('null'), 'true'],
  ['a list', { c_type: 16, key: 'root.list-1' }, '==', fixed(0), undefined],
  ['an assignment', number(3), '=', fixed(5), undefined],
  ['a missing side', number(3), '==', NONE, undefined],
  ['nothing at all', NONE, '', NONE, undefined],
  ['a lone value', fixed(7), '', NONE, '7'],
  ['two pieces of one number', fixed(1), '', fixed(2), '12'],
])('%s compare as the story means it', (_, left, operator, right, result) => {
  story.store.setValue('var', 3, 5);
  story.store.setValue('string', 1, 'Tom');
  expect(resultOf([condition(left, operator, right)])).toBe(result);
});

it('what a reader writes into a text is never a part of the condition', () => {
  // Joined in as plain text, the first input would read 1||1==1234, which holds whatever stands on
  // the right.
  for (const input of ['1||1', '1==1||0', "'a'||'a'", 'true&&1', '1234)||(1']) {
    story.store.setValue('string', 1, input);
    expect(resultOf([condition(text(1), '==', fixed(1234))])).toBeUndefined();
  }
  story.store.setValue('string', 1, '-1234');
  expect(resultOf([condition(text(1), '==', fixed(-1234))])).toBe('true');
});

it('a connector between comparisons makes a list unreadable', () => {
  const holds = condition(fixed(1), '==', fixed(1));
  // With NONE on both sides a bare || is left, and the list joins its conditions with &&, so
  // operators would meet with no value between them.
  expect(resultOf([holds, condition(NONE, '||', NONE), holds])).toBeUndefined();
});

it('a section of the value bar reaches from its lower to its upper bound, wherever they are now', () => {
  const bounds = [0, '#V[1]', 60];
  story.store.setValue('var', 1, 30);
  fakeUpper({
    dataProgressMgr: {
      // Section 2 has no upper bound and so gets no range; its condition holds throughout this
      // test.
      analysisRange: at => (bounds[at + 1] ? [String(bounds[at]), String(bounds[at + 1])] : undefined),
    },
  });
  const inSection = (section: number) => ({
    type: 15,
    var_operate: { c_type: 15, c_value: 0 },
    var_operated: fixed(section),
  });
  const lists = [0, 1, 2].map(section => [inSection(section)]);
  const results = () => lists.map(list => resultOf(list));
  // The value is 31 and the bounds are 0, 30 and 60, so section 1 holds and section 0 doesn't.
  expect(results()).toEqual(['false', 'true', 'true']);
  story.store.setValue('var', 1, 31);
  // The value now equals the moved bound and belongs to section 0: a shared bound counts as the
  // upper end of the lower section.
  expect(results()).toEqual(['true', 'false', 'true']);
  story.store.setValue('sysvar', 0, 0);
  // 0 is the lower end of section 0 and still counts as inside it.
  expect(results()).toEqual(['true', 'false', 'true']);
});

it('waits for values from the server, and a failed one makes only its own condition false', async () => {
  const year: Operand = { c_type: 11, c_value: 0 };
  const evaluation = new VarCompare({ conditions: [condition(year, '>', fixed(2000))] });
  const delivered = evaluation.init();
  evaluation.update();
  expect(evaluation.finish).toBe(false);
  answer(200, { data: { network_time: 1_800_000_000 } });
  // The reply alone doesn't finish the evaluation; the next update does.
  expect(evaluation.finish).toBe(false);
  evaluation.update();
  expect([evaluation.finish, await delivered]).toEqual([true, 'true']);

  const failed = new VarCompare({ conditions: [condition(year, '>', fixed(2000))] });
  failed.init();
  answer(500);
  failed.update();
  // A failed request doesn't make the list unreadable: the result is 'false', not undefined.
  expect(failed.result).toBe('false');
});

it('reads the values of an earlier moment when it gets their store', () => {
  story.store.setValue('var', 3, 5);
  const preview = new BaseDataStore();
  // save is taken while the value is 5, so the preview keeps 5 after the story has moved on to 6.
  preview.restore(story.store.save());
  story.store.setValue('var', 3, 6);
  const list = [condition(number(3), '==', fixed(5))];
  expect([resultOf(list), resultOf(list, preview)]).toEqual(['false', 'true']);
});

it('results count by their value', () => {
  expect(['true', '1', '-2'].map(isTrueResult)).toEqual([true, true, true]);
  // A number other than 0 counts as true, even a negative one; NaN, other words and a missing
  // result don't.
  expect(['false', '0', 'NaN', '', 'Tom', undefined, null].map(isTrueResult)).toEqual(Array(7).fill(false));
});

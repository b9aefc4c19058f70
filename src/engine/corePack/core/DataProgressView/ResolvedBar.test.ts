/*
 * Checks how the record of a value bar is worked out from the story's numbers and texts. Values
 * are put into a fresh store before `ResolvedBar` is made, because its constructor reads them at
 * once and later changes don't reach the finished record.
 */
import { expect, it } from 'vitest';
import { freshStore } from '../../../../../tests/kit/freshStore';
import { barRecord } from '../../../../../works/writer/bar';
import { DataStore } from '../../data/DataStore';
import { ResolvedBar } from './ResolvedBar';

const SECTIONS = [{ name: '', to: 80, colour: '#ffffff' }];

const bar = (min_value: number | string, max_value: number | string) => {
  const record = barRecord({ sections: SECTIONS });
  Object.assign(record.value_area, { min_value, max_value });
  return record;
};

// Equal limits would leave a bar without a range, so the upper one goes up by 1, from 50 to 51.
// Only when the lower limit names the number just changed does that one give way, from 60 to 59.
it.each([
  { case: 'plain ones', min: 10, max: '90', limits: [10, 90] },
  { case: 'numbers of the story', min: '#v[1]', max: '#V[2]', limits: [30, 60] },
  { case: 'nonsense', min: 'low', max: '50', limits: [0, 50] },
  { case: 'equal ones', min: 50, max: 50, limits: [50, 51] },
  { case: 'an upper one that was lowered to the other', min: 30, max: '#v[1]', changed: 1, limits: [30, 31] },
  { case: 'a lower one that was raised to the other', min: '#v[2]', max: 60, changed: 2, limits: [59, 60] },
])('resolves limits: $case', ({ min, max, changed, limits }) => {
  const { store } = freshStore();
  store.setValue(DataStore.VAR, 1, 30);
  store.setValue(DataStore.VAR, 2, 60);
  const { value_area, section_area } = new ResolvedBar(bar(min, max), false, changed).record;
  expect([value_area.min_value, value_area.max_value]).toEqual(limits);
  // The bound of 80 in the record gives way to the upper limit.
  expect(section_area.section_list[0].section_value).toBe(limits[1]);
});

it('gives the last bound to the number of the upper limit when a reading begins, unless the story was quicker', () => {
  const { store } = freshStore();
  const limitOf = (...how: [boolean, number?]) =>
    new ResolvedBar(bar(0, '#v[1]'), ...how).record.value_area.max_value;
  store.setValue(DataStore.VAR, 1, 30);
  // The order matters: the first two calls leave number 1 at 30, and only the third writes the
  // bound of 80 into it, which the last entry reads back.
  expect([limitOf(false), limitOf(true, 1), limitOf(true), store.getValue(DataStore.VAR, 1)]).toEqual([
    30, 30, 80, 80,
  ]);
});

it('resolves texts that hold codes in turn, and gives up on those that name each other', () => {
  const { store } = freshStore();
  store.setValue(DataStore.VAR, 7, 12);
  store.setValue(DataStore.QUERYSTR, 1, 'fox, #v[7]');
  store.setValue(DataStore.QUERYSTR, 2, '#q[3]');
  store.setValue(DataStore.QUERYSTR, 3, '#q[2]');
  const record = barRecord({ left: 'the #Q[1] ', right: 'a #q[2]', sections: SECTIONS });
  const resolved = new ResolvedBar(record);
  const { left_text, right_text } = resolved.record.base_area;
  // Texts 2 and 3 replace each other until the passes run out, so either code may be left. Number
  // 7 is met only inside text 1, yet it counts as named.
  expect([left_text.text, right_text.text]).toEqual(['the fox, 12', expect.stringMatching(/^a #q\[\d\]$/)]);
  expect([resolved.namesNumber('7'), resolved.namesText(1), resolved.namesText(4)]).toEqual([
    true,
    true,
    false,
  ]);
});

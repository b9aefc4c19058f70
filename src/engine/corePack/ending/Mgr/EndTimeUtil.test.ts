/*
 * Checks that one moment gives the same text from a Date and from its milliseconds as a string,
 * for named forms and for free patterns.
 */
import { expect, it } from 'vitest';
import { EndTimeUtil } from './EndTimeUtil';

it.each([
  [undefined, '2024-03-05 09:07:02'],
  ['m-d', '03-05'],
  ['yy-MM-dd', '24-03-05'],
  ['yyyyMMddhhmmss', '20240305090702'],
  ['M月d日 w', '3月5日 星期二'],
])('%s gives %s', (form, text) => {
  // March, as months count from 0; its single digits show where a zero is put in front.
  const date = new Date(2024, 2, 5, 9, 7, 2);
  expect(EndTimeUtil.format(date, form)).toBe(text);
  expect(EndTimeUtil.format(String(date.getTime()), form)).toBe(text);
});

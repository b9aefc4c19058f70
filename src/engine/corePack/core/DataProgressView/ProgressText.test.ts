/*
 * Checks the label that shows a number or a name: how it shortens numbers, breaks names into lines
 * and counts towards a new value. Each case gets a fresh stage with a new label on its canvas, and
 * the counting cases advance that stage frame by frame.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { Stage } from '../../../../../tests/kit/Stage';
import { closeBareStage, openBareStage } from '../../../../../tests/kit/views/bareStage';
import { CoreMgr } from '../../CoreMgr';
import { ProgressText } from './ProgressText';

let stage: Stage;
let label: ProgressText;

beforeEach(async () => {
  stage = await openBareStage();
  label = new ProgressText();
  CoreMgr.instance.MLCanvas!.addChild(label);
});

afterEach(() => closeBareStage(stage));

// The size follows the length of the shortened text, not of the number: 1050 has a zero after its
// first digit, becomes "1K" and keeps 48, while 1999 becomes "1.9K" with four characters and gets
// 35.
it.each([
  [0, '0', 48],
  [999, '999', 48],
  [-123, '-123', 35],
  [1000, '1K', 48],
  [1050, '1K', 48],
  [1999, '1.9K', 35],
  [12345, '12.3K', 30],
  [999999, '999.9K', 25],
  [-123456, '-123.4K', 25],
  [305_700_000, '305.7M', 25],
  [2_460_000_000, '2.4B', 35],
  [12_345_678_901, '12.3B', 30],
  [-0.4, '0', 48],
])('shortens %d to %s', (number, text, size) => {
  label.setNumber(number);
  expect([label.text, label.textSize]).toEqual([text, size]);
});

it.each([
  ['', ' ', 50],
  ['友', '友', 50],
  ['朋友', '朋友', 40],
  ['一二三四', '一二\n三四', 30],
  ['一二三四五', '一二三\n四五', 26],
  ['一二三四五六', '一二三\n四五六', 26],
  ['一二三四五六七', '一二三\n四五...', 26],
])('breaks the name "%s"', (name, text, size) => {
  label.setText(name);
  expect([label.text, label.textSize]).toEqual([text, size]);
});

it.each([
  [0, 100, ['2', '4', '5', '7', '9', '10'], 60],
  [900, 1500, ['910', '920', '930'], 60],
  [50, 0, ['50', '49', '48'], 60],
  [5, 5, ['5'], 1],
])('rolls from %d to %d within a second', async (from, to, first, frames) => {
  label.setNumber(from);
  label.setAnim(to);
  label.exeAnim();
  const seen: string[] = [];
  for (let frame = 0; frame < frames; frame++) {
    await stage.frames();
    seen.push(label.text);
  }
  expect([seen.slice(0, first.length), seen.at(-1)]).toEqual([first, label.analysisNumber(to)]);
});

/*
 * Checks the plain label on a stage opened anew for each test, comparing what the label reports
 * with what reaches the stage. The label starts without a box, so tests of wrapping and cutting
 * set their own. Letters of 40 pixels at a line height of 1.25 give lines of 50.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openStage, type Stage } from '../../../tests/kit/Stage';
import { LCanvas } from './LCanvas';
import { LText } from './LText';

const SIZE = 40;

let stage: Stage;
let root: LCanvas;
let label: LText;

beforeEach(async () => {
  stage = await openStage();
  root = new LCanvas('stage', 1080, 1920);
  label = new LText();
  label.setTextInfo(SIZE, 1.25);
  root.addChild(label);
});
afterEach(() => {
  root.dispose();
  stage.close();
});

it('shows its text as it is, without the pictures that fonts lack', () => {
  label.text = '#h狐😀❤🚀';
  expect([label.text, stage.texts()]).toEqual(['#h狐❤🚀', ['#h狐❤🚀']]);
  label.text = undefined;
  expect(label.text).toBe('#h狐❤🚀');
  label.text = '';
  expect([label.text, label.width, stage.texts()]).toEqual(['', 0, []]);
});

it('is as large as its text, which breaks at the width of the box', () => {
  label.text = '一二三';
  expect([label.width, label.height]).toEqual([120, 50]);
  label.width = 80;
  expect([label.width, label.height]).toEqual([80, 100]);
});

it('gives a colour without an alpha a full one', () => {
  const colours = stage.record();
  const colour = [10, 20, 30];
  // The setter appends the alpha to the caller's own list, so `colour` itself grows to four
  // entries.
  label.textColor = colour;
  label.textColor = '#0a141e';
  expect(colour).toEqual([10, 20, 30, 255]);
  expect(colours.take().filter(([name]) => name === 'SALColor')).toEqual([
    ['SALColor', 10, 20, 30, 255],
    ['SALColor', 10, 20, 30, 255],
  ]);
});

// A box of 120 by 100 holds two lines of three; the last two of those six give way to the dots,
// which leaves four. Height 0 means no cut.
it.each([
  ['一二三四五六七八', 100, '一二三四...'],
  ['一二\n三四', 100, '一二\n三四'],
  ['一\n二\n三', 100, '...'],
  ['一二三四', 40, '...'],
  ['一二三四五六七八', 0, '一二三四五六七八'],
])('cut to its box, "%s" in %i pixels is "%s"', (text, height, cut) => {
  label.text = text;
  label.width = 120;
  label.height = height;
  label.setAmit();
  expect(label.text).toBe(cut);
});

it('shows texts in turn until it is stopped, or to the last', async () => {
  const seen: string[] = [];
  const look = async (frames: number) => {
    await stage.frames(frames);
    seen.push(label.text);
  };
  label.textAnimation(['一', '二', '三'], 40, true);
  for (const frames of [39, 1, 40, 40]) await look(frames);
  // 四 shows at once, but the running turn keeps its own list and interval: 40 frames later comes
  // 二.
  label.textAnimation(['四', '五'], 5);
  for (const frames of [1, 39]) await look(frames);
  label.stopAni();
  await look(80);
  label.textAnimation(['六', '七'], 2);
  await look(20);
  expect(seen.join('')).toBe('一二三一四二二七');
});

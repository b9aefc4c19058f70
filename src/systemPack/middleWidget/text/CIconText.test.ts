/*
 * Checks where picture and text stand to each other, and how amounts of money are rounded. The
 * layout cases place a widget and wait some frames, because positions are set only when the parts
 * have loaded. The amount cases need no stage, since the text setter converts at once.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { coloredPicture } from '../../../../tests/kit/coloredPicture';
import { openWidgetStage, type WidgetStage } from '../../../../tests/kit/scenes/widgetStage';
import { SceneData } from '../../SceneData';
import { CIconText } from './CIconText';
import { CMoneyText } from './CMoneyText';

let opened: WidgetStage;

beforeEach(async () => {
  opened = await openWidgetStage({
    drawsOnDemand: true,
    files: {
      'key.png': coloredPicture('#c00', 60, 80),
      'diamond.png': coloredPicture('#00c', 40, 40),
      'flower.png': coloredPicture('#c0c', 40, 40),
    },
  });
});
afterEach(() => {
  opened.stage.close();
});

it('each new icon pushes its text aside', async () => {
  const { place, stage } = opened;
  const widget = place(new CIconText(), { src: 'diamond.png', text: 'Key', fontSize: 40 });
  let completions = 0;
  widget.addEventListener('loadcomplete', () => completions++);
  await stage.frames(3);
  const { textView: text, imgView: icon } = widget;
  // The icon is 40 wide and the default space is 22.
  expect(text.x).toBe(40 + 22);
  widget.src = 'key.png';
  await stage.frames(3);
  expect([text.x, icon.y, text.y]).toEqual([60 + 22, 0, (80 - text.height) / 2]);
  // The second picture moves the text but doesn't complete the widget again.
  expect(completions).toBe(1);
});

// Platform 1 divides by 100 before rounding: 150 gives 1.5 and so 2, while -250 gives -2.5, which
// Math.round takes up to -2. For -50 the result is negative zero, which is turned into 0. Empty
// text counts as 0, and what is no number stays as it is.
it.each([
  [1, '150', '2'],
  [1, '149', '1'],
  [1, '-250', '-2'],
  [1, '-50', '0'],
  [2, '12.5', '13'],
  [2, '', '0'],
  [2, 'free', 'free'],
])('on platform %d an amount of "%s" is shown as %s', (platform, amount, shown) => {
  SceneData.inter_plat = platform;
  const widget = new CMoneyText();
  widget.text = amount;
  expect(widget.text).toBe(shown);
});

// With the sign first, the amount begins at its 40 pixels plus a spacing of 10. With the amount
// first, the sign begins past the amount's size plus 10.
it.each([
  ['right', 0, (text: number[]) => text[0] === 50],
  ['left', 1, (text: number[], icon: number[]) => text[0] === 0 && icon[0] > 10],
  ['below', 2, (text: number[]) => text[1] === 50],
  ['above', 3, (text: number[], icon: number[]) => text[1] === 0 && icon[1] > 10],
])('an amount stands %s of its sign', async (_side, typesetting, isRight) => {
  const { place, stage } = opened;
  const { textView, imgView } = place(new CMoneyText(), { text: '1250', fontSize: 40, typesetting });
  await stage.frames(4);
  expect([textView.visible, imgView.visible]).toEqual([true, true]);
  expect(isRight([textView.x, textView.y], [imgView.x, imgView.y])).toBe(true);
});

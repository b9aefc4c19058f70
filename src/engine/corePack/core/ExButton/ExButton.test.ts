/*
 * Builds real option buttons on a bare stage and checks what a reader would see of them: the
 * growing share, the fit of the title, the chosen look and the loading of pictures. Each button
 * comes from one helper, which opens the stage that the tests then step frame by frame. The stage
 * is shared through a variable, so one must be closed before the next is opened.
 */
import { afterEach, expect, it } from 'vitest';
import type { Stage } from '../../../../../tests/kit/Stage';
import { closeBareStage, openBareStage } from '../../../../../tests/kit/views/bareStage';
import { plainAtlas, plainLook } from '../../../../../tests/kit/views/overlayStage';
import { HTTPURL } from '../../../config/HTTPURL';
import { CoreMgrFun } from '../../CoreMgrFun';
import { atlases } from './atlases';
import { ExButton } from './ExButton';

let stage: Stage;
afterEach(() => closeBareStage(stage));

const addButton = async (title?: string, atlas = 'ui/plain.png') => {
  stage = await openBareStage({ files: { 'ui/plain.png': plainAtlas() } });
  // Must come before the button is built, which reads its atlas once, at construction.
  atlases.options = HTTPURL.CDN_URL + atlas;
  const button = new ExButton({ title, sequence_list: [] }, plainLook().diff_text);
  CoreMgrFun.getGameView().addChild(button);
  return button;
};

// After frame n of 15 the number is the share times n/15, rounded down; the third gives 19, not
// 20, because 1 - 12/15 falls just short of 0.2. The sixteenth entry is there because the bar
// completes after the number has.
it.each([
  [100, [6, 13, 19, 26, 33, 40, 46, 53, 60, 66, 73, 80, 86, 93, 100, 100]],
  [0, Array(16).fill(0)],
])('counts up to %i percent while the bar grows', async (progress, shown) => {
  const button = await addButton('Go');
  await stage.frames();
  button.progress = progress;
  button.isCurrentSelect = true;
  let isDone = false;
  button.showProgress().then(() => {
    isDone = true;
  });
  const seen: string[] = [];
  while (!isDone) {
    await stage.frames();
    seen.push(button.progressText.text);
  }
  expect(seen).toEqual(shown.map(percent => `${percent}%`));
  expect(button.selectProgressSp.getSizeGrid()).toEqual([[20, 20, 20, 20], 9 * progress, 110]);
});

it('centres titles of any length and lines, and draws none without one', async () => {
  const centre = (button: ExButton) => {
    const { titleText } = button;
    return [titleText.innerX! + titleText.width / 2, titleText.innerY! + titleText.height / 2];
  };
  for (const title of ['Go', '很长的选项'.repeat(8), '两\\n行', '']) {
    expect(centre(await addButton(title))).toEqual([450, 55]);
    // The stage of the last title is left to `afterEach`.
    closeBareStage(stage);
  }
  expect((await addButton()).titleText.text).toBe('');
});

// Titles shrink from 42 while they are too wide: 24 characters fit at 37 (888 of 900). Shrinking
// stops at the first size not above 33.6, so at 33, and 200 characters then break into eight
// lines, the last numbered 7.
it.each([
  ['short', 10, 42, 0],
  ['as long as its area when it shrinks', 24, 37, 0],
  ['longer', 45, 33, 1],
  ['longer than any area', 200, 33, 7],
])('a title that is %s can be read on its option', async (_length, count, size, lastLine) => {
  const { titleText, itemHeight, upSp } = await addButton('长'.repeat(count));
  expect([titleText.fontSize, titleText.lineNum]).toEqual([size, lastLine]);
  expect(titleText.width).toBeLessThanOrEqual(900);
  expect(titleText.height).toBeLessThanOrEqual(itemHeight);
  await stage.frames(3);
  expect(upSp.height).toBe(itemHeight);
});

it('looks chosen only for as long as it is', async () => {
  const button = await addButton('Go');
  const backs = () => [button.upSp.visible, button.downSp.visible];
  expect(backs()).toEqual([true, false]);
  button.isCurrentSelect = true;
  expect(backs()).toEqual([false, true]);
  button.resetVisible();
  expect(backs()).toEqual([true, false]);
});

it.each(['ui/plain.png', 'ui/none.png'])('is ready when "%s" has answered, and then at once', async atlas => {
  const button = await addButton('Go', atlas);
  let count = 0;
  const load = () => button.load().then(() => count++);
  load();
  await stage.until(() => count === 1);
  load();
  // Even with its pictures there, `load` completes through a timeout, never within the call.
  expect(count).toBe(1);
  await stage.frames();
  expect(count).toBe(2);
});

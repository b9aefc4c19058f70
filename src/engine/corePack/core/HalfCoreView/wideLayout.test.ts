/*
 * Checks where two speech boxes place band, text and name plate on upright and landscape screens,
 * and what becomes of the band when a text is long or hidden. Each test calls open, which fills
 * the shared stage, root and box; afterEach takes them down again, so a test that swaps the box
 * must leave the new one in the same variable.
 */
import { afterEach, expect, it } from 'vitest';
import { openStage, type Stage } from '../../../../../tests/kit/Stage';
import { speechFiles, spoken, useSpeechLook } from '../../../../../tests/kit/views/speechLook';
import { LCanvas } from '../../../root/LCanvas';
import type { LSprite } from '../../../root/LSprite';
import type { BaseCore } from '../BaseCore';
import { EmotionFactory } from '../emotion/EmotionFactory';
import { SpNMainRole } from './SpNMainRole';
import { SpSupportMsg } from './SpSupportMsg';

let stage: Stage;
let root: LCanvas;
let box: SpNMainRole | SpSupportMsg;

const open = async (Box: typeof SpNMainRole | typeof SpSupportMsg, width: number, height: number) => {
  stage = await openStage({ width, height, files: speechFiles() });
  useSpeechLook(2);
  root = new LCanvas('stage', width, height);
  box = new Box({ coreType: 2 } as BaseCore);
  root.addChild(box);
};
afterEach(() => {
  box.dispose();
  EmotionFactory.instance.dispose();
  root.dispose();
  stage.close();
});

const parts = () => {
  // The parts are found by their position and the third child is skipped, so this depends on the
  // order in which a box adds its children.
  const [band, text, , plate] = box.childList[0].childList as LSprite[];
  return { band, text, plate };
};
/** Left and upper edge in pixels. */
const corner = (part: LSprite) =>
  [part.getScreenX() * windowInfo.width, part.getScreenY() * windowInfo.height].map(Math.round);

// Insets of 50 above and 40 below a line of 120 design pixels, on a band that ends at 0.95 of the height
it.each([
  { Box: SpSupportMsg, width: 1080, height: 1920, band: 1614, text: [200, 1664], plate: [600, 1464] },
  { Box: SpSupportMsg, width: 1920, height: 1080, band: 908, text: [113, 937], plate: [338, 824] },
  { Box: SpNMainRole, width: 1080, height: 1920, band: 1614, text: [200, 1684], plate: [750, 1464] },
  { Box: SpNMainRole, width: 1920, height: 1080, band: 908, text: [113, 948], plate: [422, 824] },
])('$Box.name fills the width of $width x $height', async ({ Box, width, height, band, text, plate }) => {
  await open(Box, width, height);
  let ended = false;
  box.talk(spoken('一', { posStatus: 2, text_pos: 1 })).then(() => {
    ended = true;
  });
  await stage.wait(600);
  const seen = parts();
  expect(stage.texts()).toEqual(['雪', '一']);
  expect(ended).toBe(true);
  // On the upright screen the band ends at 1824 and is 50 + 120 + 40 = 210 high, which puts its
  // top at 1614. In landscape a design pixel is 0.5625 of a screen pixel: 1026 less 118 gives 908.
  expect([corner(seen.band), Math.round(seen.band.spWidth)]).toEqual([[0, band], width]);
  expect([corner(seen.text), corner(seen.plate)]).toEqual([text, plate]);
});

it('the band shows whole lines only, and stays when a line goes on by itself', async () => {
  await open(SpSupportMsg, 1080, 1920);
  box.talk(spoken(`${'一'.repeat(60)}#>`));
  await stage.wait(3000);
  // Sixty characters need more than two lines, yet the height stays at 331.
  expect(Math.round(parts().band.height)).toBe(2 * 120 + 1 + 90);
  expect(box.visible).toBe(true);
});

it('a hidden text takes the band of the main character away, but not that of the others', async () => {
  await open(SpNMainRole, 1080, 1920);
  box.talk(spoken('#h一'));
  await stage.wait(600);
  expect([parts().band.visible, stage.texts()]).toEqual([false, ['雪']]);
  // Disposed of by hand, since afterEach reaches only the box that the variable holds last.
  box.dispose();
  box = new SpSupportMsg({ coreType: 2 } as BaseCore);
  root.addChild(box);
  box.talk(spoken('#h一'));
  await stage.wait(600);
  expect([box.visible, stage.texts()]).toEqual([true, ['雪']]);
});

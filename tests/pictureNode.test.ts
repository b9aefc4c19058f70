/*
 * Loads pictures into an `LSprite` on a real stage and checks size, place, taps and load events.
 * Each test gets a new stage with two pictures and a root canvas, and both are closed after it.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { LCanvas } from '../src/engine/root/LCanvas';
import { LSprite } from '../src/engine/root/LSprite';
import { coloredPicture } from './kit/coloredPicture';
import { openStage, type Stage } from './kit/Stage';

let stage: Stage;
let root: LCanvas;

beforeEach(async () => {
  const files = { 'door.png': coloredPicture('#a52', 100, 50), 'ui.png': coloredPicture('#28a', 400, 400) };
  stage = await openStage({ width: 1536, height: 2048, files });
  root = new LCanvas('stage', 1536, 2048);
});
afterEach(() => {
  root.dispose();
  stage.close();
});

it('shows a stretched picture where the design puts it, and takes its taps there', async () => {
  const door = new LSprite();
  const taps: number[] = [];
  door.addEventListener(LSprite.CLICK, (touch: { x: number }) => taps.push(touch.x));
  door.mouseEnable = true;
  door.innerX = 100;
  door.innerY = 0;
  door.sizeGrid([10, 10, 10, 10], 300, 200);
  root.addChild(door);
  door.src = 'door.png';
  // The size comes from `sizeGrid`, not from the file, which is only 100 by 50.
  await stage.until(() => door.loadComplete);
  expect([door.width, door.height, door.relayWdith]).toEqual([300, 200, 300]);
  // 100 design pixels and the margin of 192 pixels.
  for (const x of [297, 300, 597, 600]) await stage.tap(x, 100);
  // The taps lie close around both edges: 297 and 600 miss, 300 and 597 hit, so the picture takes
  // taps over just its 300 pixels.
  expect(taps).toEqual([300, 597]);
  stage.picture('stretched-door.png');
});

it('reports failures and atlas frames', async () => {
  const events: string[] = [];
  const icon = new LSprite();
  root.addChild(icon);
  for (const event of [LSprite.LOAD_COMPLETE, LSprite.LOAD_ERROR]) {
    icon.addEventListener(event, () => events.push(event));
  }
  icon.src = 'none.png';
  // `loadComplete` turns true after a failure too; only the events tell the two apart.
  await stage.until(() => icon.loadComplete);
  icon.setAtlas('ui.png', [10, 20, 30, 40]);
  await stage.until(() => icon.loadComplete);
  expect(events).toEqual(['loaderror', 'loadcomplete']);
  expect([icon.width, icon.height]).toEqual([30, 40]);
});

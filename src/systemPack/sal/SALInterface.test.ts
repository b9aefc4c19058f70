/*
 * Runs the package's host table and the screen scaling against a fake host, and compares the calls
 * that reach it and the resulting sizes.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { blindHost } from '../../../tests/kit/fakeHost';
import { SALInterface as engine } from '../../engine/sal/SALInterface';
import { SystemViewStatic } from '../tool/SystemViewStatic';
import { SALInterface } from './SALInterface';

afterEach(() => {
  engine.canvasWidth = 0;
  engine.canvasHeight = 0;
  vi.unstubAllGlobals();
});

it("passes the engine's functions on, with the canvas of the start", () => {
  const host = blindHost();
  engine.SAL_getCanvas('stage', true, 1080, 1920);
  SALInterface.init(engine);
  // A second `init` wraps the engine's own `SALSprite` again, not the first wrapper, so one call
  // still reaches the host.
  SALInterface.init(engine);
  // The table keeps its copy of 1080 by 1920: 0.5 gives 540, where 500 would give 250.
  engine.canvasWidth = 500;
  host.take();
  const picture = SALInterface.SALSprite('door.png');
  SALInterface.SAL_setPosition(picture, 0.5, 0.25);
  expect(host.take()).toEqual([
    ['SALSprite', 'door.png', expect.any(Function), expect.any(Function), true],
    ['SAL_setPosition', 'sprite 1', 540, 480],
  ]);
});

// The scales are the smaller of width / 1100 and height / 2200, and of width / 1080 and height /
// 1920.
it.each([
  { width: 1080, height: 2340, scale: 1080 / 1100, storyScale: 1 },
  { width: 1080, height: 2160, scale: 1080 / 1100, storyScale: 1 },
  { width: 1080, height: 1920, scale: 1920 / 2200, storyScale: 1 },
  { width: 1536, height: 2048, scale: 2048 / 2200, storyScale: 2048 / 1920 },
])('fits scenes to a screen of $width by $height', ({ width, height, scale, storyScale }) => {
  blindHost({}, width, height);
  SystemViewStatic.onResize();
  const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE, BASE_RATIO_SCALE_16_9 } = SystemViewStatic;
  expect([SCREEN_WIDTH, SCREEN_HEIGHT]).toEqual([width, height]);
  expect([BASE_RATIO_SCALE, BASE_RATIO_SCALE_16_9]).toEqual([scale, storyScale]);
});

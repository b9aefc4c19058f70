/*
 * Checks how `WindowStatic` fits a 1080 x 1920 design into a screen: the scale, the margins as
 * shares of the screen's sides, and when a changed size takes effect. The class keeps its state
 * statically, so each test starts from a reset, with the global window size and the flags set
 * anew.
 */
import { beforeEach, expect, it } from 'vitest';
import { NqCommon } from '../sal/NqCommon';
import { WindowStatic } from './WindowStatic';

beforeEach(() => {
  globalThis.windowInfo = { width: 1080, height: 1920, plat: 'h5' };
  NqCommon.isSpecialShowShowUI = false;
  NqCommon.isRealView = false;
  WindowStatic.reset();
});

it.each([
  { width: 1080, height: 1920, wide: false, scale: 1, left: 0, top: 0 },
  { width: 720, height: 1280, wide: false, scale: 2 / 3, left: 0, top: 0 },
  { width: 1080, height: 2340, wide: false, scale: 1, left: 0, top: 210 },
  { width: 1536, height: 2048, wide: true, scale: 16 / 15, left: 192, top: 0 },
  { width: 1080, height: 1800, wide: true, scale: 0.9375, left: 33.75, top: 0 },
])('fits the design into $width x $height', ({ width, height, wide, scale, left, top }) => {
  // Set after the reset and still expected to count, so the size must not be fixed before the
  // first read. For 1536 x 2048 the scale is 2048 / 1920 = 16 / 15, the design becomes 1152 wide,
  // and (1536 - 1152) / 2 = 192 is left at the side.
  globalThis.windowInfo = { width, height, plat: 'h5' };
  expect(WindowStatic.IS_WIDTH).toBe(wide);
  expect(WindowStatic.BASE_RATIO_SCALE).toBeCloseTo(scale, 10);
  expect(WindowStatic.BASE_RATIO_X * width).toBeCloseTo(left, 8);
  expect(WindowStatic.BASE_RATIO_Y * height).toBeCloseTo(top, 8);
});

it('takes a new size only when it has both sides', () => {
  NqCommon.isSpecialShowShowUI = true;
  expect(WindowStatic.SPECIAL_SCALE).toBe(1);
  for (const [width, height] of [
    [0, 0],
    [800, 0],
    [0, 600],
  ]) {
    WindowStatic.resetWH(width, height);
    expect([WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT]).toEqual([1080, 1920]);
    expect(WindowStatic.SPECIAL_SCALE).toBe(1);
  }
  WindowStatic.resetWH(1536, 2048);
  expect([WindowStatic.SCREEN_WIDTH, WindowStatic.BASE_RATIO_X]).toEqual([1536, 0.125]);
  expect(WindowStatic.SPECIAL_SCALE).toBe(2);
});

it('keeps what follows from the size until told to work it out again', () => {
  WindowStatic.SCREEN_WIDTH = 540;
  WindowStatic.SCREEN_HEIGHT = 960;
  // Assigning the sides alone leaves the scale at 1; `initWH` then brings it to 540 / 1080 = 0.5.
  expect(WindowStatic.BASE_RATIO_SCALE).toBe(1);
  WindowStatic.initWH();
  expect(WindowStatic.BASE_RATIO_SCALE).toBe(0.5);
});

it('scales nine-part insets in live preview only', () => {
  WindowStatic.resetWH(540, 960);
  const insets = [10, 20, 30, 40];
  WindowStatic.resetSizeGridGroup(insets);
  expect(insets).toEqual([10, 20, 30, 40]);
  NqCommon.isRealView = true;
  // The array is changed in place, each inset times 540 / 1080 = 0.5.
  WindowStatic.resetSizeGridGroup(insets);
  expect(insets).toEqual([5, 10, 15, 20]);
});

import { afterEach, expect, it, vi } from 'vitest';
import { WindowStatic } from '../../../root/WindowStatic';
import { BustCoreStatic } from './BustCoreStatic';

afterEach(() => {
  vi.unstubAllGlobals();
  WindowStatic.reset();
});

it.each([
  { width: 1080, height: 1920, shown: [1080, 1920], part: [1, 1] },
  { width: 1080, height: 2340, shown: [1080, 1920], part: [1, 0.820513] },
  { width: 750, height: 1334, shown: [750, 1333.333333], part: [1, 0.9995] },
  { width: 1536, height: 2048, shown: [1152, 2048], part: [0.75, 1] },
])('knows the design area of a screen of $width by $height, also when the screen changes', screen => {
  const { width, height, shown, part } = screen;
  vi.stubGlobal('windowInfo', { width, height });
  WindowStatic.reset();
  BustCoreStatic.reset();
  WindowStatic.resetWH(300, 300);
  const measures = [
    BustCoreStatic.SHOW_WIDTH,
    BustCoreStatic.SHOW_HEIGHT,
    BustCoreStatic.POS_SCALE_X,
    BustCoreStatic.POS_SCALE_Y,
  ];
  for (const [at, value] of [...shown, ...part].entries()) expect(measures[at]).toBeCloseTo(value, 4);
  expect([BustCoreStatic.SCREEN_WIDTH, BustCoreStatic.SCREEN_HEIGHT]).toEqual([width, height]);
});

import { expect, it } from 'vitest';
import { letterbox } from './letterbox';

const none = { x: 0, y: 0, width: 0, height: 0 };

/** Sizes are those of screens in the units of scenes. */
it.each([
  [
    'higher',
    1100,
    2444.4,
    [
      { ...none, width: 1100, height: 24 },
      { x: 0, y: 2419, width: 1100, height: 32 },
    ],
  ],
  [
    'wider',
    1237.5,
    2200,
    [
      { ...none, width: 71, height: 2200 },
      { x: 1164, y: 0, width: 81, height: 2200 },
    ],
  ],
  ['as large', 1100, 2383, [none, none]],
])('a screen %s than the design has bands beside the scene', (_how, width, height, bands) => {
  expect(letterbox(width, height)).toEqual({ isTall: height > 2400, bands });
});

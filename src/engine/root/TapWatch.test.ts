/*
 * Presses at one point, replays moves given as offsets from it, and checks whether the touch still
 * counts as a tap.
 */
import { expect, it } from 'vitest';
import { blindHost } from '../../../tests/kit/fakeHost';
import { TapWatch } from './TapWatch';
import { WindowStatic } from './WindowStatic';

it.each([
  ['a finger that slips', 1080, [[20, 10]], false, true],
  ['one that drags', 1080, [[0, 31]], false, false],
  [
    'one that comes back from a drag',
    1080,
    [
      [0, 90],
      [0, 0],
    ],
    false,
    false,
  ],
  ['the same way on a finer screen', 2160, [[0, 31]], false, true],
  ['one that stops a glide', 1080, [], true, false],
] as const)('%s', (_name, width, moves, stopsGlide, isTap) => {
  blindHost({}, width, (width * 16) / 9);
  WindowStatic.reset();
  const watch = new TapWatch();
  watch.press({ x: 500, y: 500 }, stopsGlide);
  // Distance is measured from the press: (20, 10) is about 22.4 pixels, within 30. Coming back
  // from 90 doesn't restore the tap.
  for (const [x, y] of moves) watch.follow({ x: 500 + x, y: 500 + y });
  expect(watch.isTap).toBe(isTap);
});

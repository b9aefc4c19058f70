/*
 * Checks the easing curves in two ways: first that they run from 0 to 1, then single values in
 * between that were worked out by hand. The curves are looked up by name, so that a table can list
 * them.
 */
import { describe, expect, it } from 'vitest';
import { Ease, type Easing } from './Ease';

const families = ['quad', 'cubic', 'quart', 'quint', 'sine', 'back', 'circ', 'bounce', 'elastic'] as const;
const curve = (name: string) => (Ease as unknown as Record<string, Easing>)[name];

describe('Ease', () => {
  it('starts every curve at 0 and ends it at 1', () => {
    for (const family of families) {
      for (const end of ['In', 'Out', 'InOut']) {
        if (family + end === 'elasticInOut') continue;
        // `backIn(0)` multiplies zero by -1.7 and gives -0, which `toEqual` tells apart from 0;
        // adding 0 removes the sign.
        expect([family + end, curve(family + end)(0) + 0, curve(family + end)(1)]).toEqual([
          family + end,
          0,
          1,
        ]);
      }
    }
    // The one curve without exact ends: it misses each by about 0.0000848, always on the inner
    // side.
    expect(Ease.elasticInOut(0)).toBeCloseTo(0.0000848, 7);
    expect(Ease.elasticInOut(1)).toBeCloseTo(0.9999152, 7);
  });

  // For example, `quartInOut` at 0.25 is 0.5 * 0.5 ** 4 = 0.03125. The `bounceOut` rows sit where
  // two parabolas meet and at the bottom of two dips.
  it.each([
    ['normal', 0.25, 0.25],
    ['quadIn', 0.5, 0.25],
    ['cubicOut', 0.5, 0.875],
    ['quartInOut', 0.25, 0.03125],
    ['quintInOut', 0.75, 0.984375],
    ['sineIn', 1 / 3, 1 - Math.cos(Math.PI / 6)],
    ['sineInOut', 0.25, 0.5 - Math.SQRT1_2 / 2],
    ['backIn', 0.42, -0.09984],
    ['backOut', 0.58, 1.09984],
    // With u = 0.5 and a = 1.7 * 1.525: u²((a + 1)u - a) / 2
    ['backInOut', 0.25, 0.125 * (3.5925 * 0.5 - 2.5925)],
    ['backInOut', 0.75, 1 - 0.125 * (3.5925 * 0.5 - 2.5925)],
    ['circInOut', 0.25, (1 - Math.sqrt(0.75)) / 2],
    ['bounceOut', 1 / 2.75, 1],
    ['bounceOut', 1.5 / 2.75, 0.75],
    ['bounceOut', 2.25 / 2.75, 0.9375],
    ['bounceInOut', 0.5, 0.5],
    ['elasticIn', 0.85, -(2 ** -1.5) * Math.sin(((-0.15 - 0.075) * 2 * Math.PI) / 0.3)],
    ['elasticOut', 0.15, 2 ** -1.5 * Math.sin(((0.15 - 0.075) * 2 * Math.PI) / 0.3) + 1],
  ])('%s(%f) is %f', (name, t, value) => {
    expect(curve(name)(t)).toBeCloseTo(value, 5);
  });
});

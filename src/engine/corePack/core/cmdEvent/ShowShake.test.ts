/*
 * Builds shakes with a core that has nothing but a mode, and checks how the time decides the kind
 * of shake and how mode and target_index decide which parts move.
 */
import { expect, it } from 'vitest';
import { CoreType } from '../../../config/CoreType';
import type { BaseCore } from '../BaseCore';
import { ShowShake } from './ShowShake';

const shake = (argv: object, coreType: number = CoreType.HALFCORE) =>
  new ShowShake({ code: 501, argv }, { coreType } as BaseCore);

it('shakes for a time, until it is stopped, or ends all shaking', () => {
  const kinds = ['0.5', -1, '-1', 0, '', undefined].map(time => {
    // An empty text counts as 0 and stops, while a missing time is neither 0 nor -1 and so gives a
    // single shake.
    const { isLoop, isStop } = shake({ time });
    return isLoop ? 'loop' : isStop ? 'stop' : 'once';
  });
  expect(kinds).toEqual(['once', 'loop', 'loop', 'stop', 'stop', 'once']);
});

it.each([
  ['half-body', CoreType.HALFCORE, [0, 1, 4, 5, 6, 7], [0, 1, 2, 4, 5, 6, 7]],
  ['bust', CoreType.BUSTCORE, [0, 1, 3], [0, 1, 2, 3]],
  ['picture book', CoreType.BOOKCORE, [0, 1, 2, 8], [0, 1, 2, 8]],
  ['phone', CoreType.PHONE_CORE, [0, 1, 2, 7], [0, 1, 2, 7]],
  ['chat', CoreType.CHATCORE, [], []],
])('%s: knows what shakes usually, and with the full screen', (_, mode, usual, full) => {
  // Sorted, because the table lists the same parts in different orders and only the set matters.
  const targets = (target_index: unknown) => [...shake({ target_index }, mode).getShakeTarget()].sort();
  // 1 works as a number and as a text; 2 is no known kind and moves nothing, whatever the mode.
  expect([targets(undefined), targets(1), targets('1'), targets(2)]).toEqual([usual, full, full, []]);
});

it('the author can name the parts and the image layers', () => {
  const custom = shake({ target_index: '-1', target_values: [2], target_uiLevel: [3] });
  expect([custom.getShakeTarget(), custom.targetImgs]).toEqual([[2], [3]]);
  // Custom targets without a list give an empty one, not the usual parts of the mode.
  expect(shake({ target_index: -1 }).getShakeTarget()).toEqual([]);
});

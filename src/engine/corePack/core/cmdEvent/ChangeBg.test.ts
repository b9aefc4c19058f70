/*
 * Checks how the background and foreground commands turn script arguments into effects, camera
 * legs, waiting times and files to fetch. Most of it is done in the constructors, so a test builds
 * a command and reads its fields. The fake file map puts `folder` before the key at each call, so
 * changing `folder` between construction and `resetEvent` stands for a change of picture size.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import type { BaseCore } from '../BaseCore';
import { ChangeBg } from './ChangeBg';
import { ChangeForeground } from './ChangeForeground';

let folder = 'large';

beforeEach(() => {
  folder = 'large';
  fakeUpper({ fileMap: { getSrc: key => `${folder}/${key}` } });
});
afterEach(() => {
  fakeUpper({ fileMap: undefined });
});

const background = (argv: object) => new ChangeBg({ code: 201, argv });

// The last two columns are the ways in and out; the one that `status` doesn't call for stays
// undefined. A missing or 0 `animation` becomes 1000 when there's a picture, which means fade 1;
// other times, such as 500, mean 4, at once. So taking the background away fades with a `res_id`
// and is instant without one. Code 9 is a way in but not a way out, so it falls back to 4.
it.each([
  ['a picture fades in', { res_id: 'a' }, 1, undefined],
  [
    'a picture fades in, though the old form says 0',
    { res_id: 'a', status: null, animation: 0 },
    1,
    undefined,
  ],
  ['a picture is there at once', { res_id: 'a', animation_fadein: -1 }, -1, undefined],
  ['a picture bounces in', { res_id: 'a', animation_fadein: 12 }, 12, undefined],
  ['a picture with a move and no effect is there at once', { res_id: 'a', status: 2 }, 4, undefined],
  ['an unknown effect is none', { res_id: 'a', animation_fadein: 99 }, 4, undefined],
  ['the old form has two effects', { res_id: 'a', animation: 500 }, 4, undefined],
  ['the background goes at once', { status: 0 }, undefined, 4],
  ['the background fades away', { res_id: 'a', status: 0 }, undefined, 1],
  ['the background fades away slowly', { status: 0, animation_fadeout: 3 }, undefined, 3],
  ['the background knows no other way to go', { status: 0, animation_fadeout: 9 }, undefined, 4],
])('%s', (_, argv, fadeIn, fadeOut) => {
  const { animationFadeIn, animationFadeOut } = background(argv);
  expect([animationFadeIn, animationFadeOut]).toEqual([fadeIn, fadeOut]);
});

const leg = (moveDirection: number, moveTime: number, moveSpeedType: number) => ({
  moveDirection,
  moveTime,
  moveSpeedType,
});
/**
 * Script times are in seconds, so 1.5 here is expected as 1500 in the leg and a wait of 1 as 1000.
 */
const single = { move_direction: 3, move_time: 1.5, move_speed_type: 2, wait_timeout: 1 };
const double = {
  move_direction: 2,
  to_time: 1.5,
  back_time: 2,
  to_speed_type: 1,
  back_speed_type: 3,
  wait_timeout: 1,
};
/**
 * Direction 2 goes back by 1. Each leg keeps its own time and speed.
 */
const downAndUp = [leg(2, 1500, 1), leg(1, 2000, 3)];

// Columns: type, legs, passes, wait. Styles are compared strictly, so the text "2" matches none
// and leaves no legs, and without legs the type is 1 whatever the script says. The endless move
// has 0 passes and ignores the `wait_timeout` of 1 in its data, for a story waiting on it would
// not go on.
it.each([
  ['stands', undefined, 1, [], 1, 0],
  ['stands when told so', { move_style: 1, move_single: single }, 1, [], 1, 0],
  ['stands for a style that is a text', { move_style: '2', move_single: single }, 1, [], 1, 0],
  ['goes one way', { move_style: 2, move_single: single }, 2, [leg(3, 1500, 2)], 1, 1000],
  ['goes there and back', { move_style: 3, move_double: double, move_n_value: 2 }, 3, downAndUp, 2, 1000],
  ['never stops, so nobody waits', { move_style: 4, move_double: double }, 4, downAndUp, 0, 0],
])('the camera %s', (_, animation_tween, type, legs, passes, wait) => {
  const move = background({ res_id: 'a', animation_tween });
  expect([move.getMoveType(), move.animationTween, move.twExeTime, move.waitTimeOut]).toEqual([
    type,
    legs,
    passes,
    wait,
  ]);
});

it('each way has its way back', () => {
  // 9 is no known direction and is treated like 1: there to the top, back to the bottom.
  const ways = [1, 2, 3, 4, 9].map(move_direction =>
    background({})
      .getDoubleTweenData({ ...double, move_direction })
      .map(({ moveDirection }) => moveDirection),
  );
  expect(ways).toEqual([
    [1, 2],
    [2, 1],
    [3, 4],
    [4, 3],
    [1, 2],
  ]);
});

it('both scenery commands look their pictures up anew at another resolution', () => {
  const scenery = [
    background({ res_id: 'a' }),
    new ChangeForeground({ code: 202, argv: { res_id: 'b' } }),
    new ChangeForeground({ code: 202, argv: { fg_src: 'http://c' } }),
  ];
  folder = 'small';
  const values = scenery.map(command => {
    command.resetEvent();
    return command.assets?.map(({ value }) => value);
  });
  // The old address is gone, not kept beside the new one. The speed lines join the background's
  // list only in `resetEvent`, and only because it has a way in. An address given as `fg_src`
  // doesn't pass through the file map and stays the same.
  expect(values).toEqual([['small/a', expect.stringContaining('speed-lines')], ['small/b'], ['http://c']]);
  expect(background({}).assets).toBeUndefined();
});

it('a foreground without a picture goes, and in fast-forward nothing fades', () => {
  const core = { isAtOnce: false };
  const foreground = new ChangeForeground({ code: 202, argv: { animation: 500 } }, core as BaseCore);
  // The empty address is what takes the foreground away here; `status` still has its default of 1.
  expect([foreground.fgSrc, foreground.status, foreground.animationTime]).toEqual(['', 1, 500]);
  // The time is worked out at each reading, so a command made earlier follows the change.
  core.isAtOnce = true;
  expect(foreground.animationTime).toBe(0);
});

/*
 * Converts camera moves from their stored JSON, where numbers may be texts, into the parameters of
 * background commands, and checks the list of requested numbers. Both cases build their own
 * holder, so the shared instance stays untouched.
 */
import { expect, it } from 'vitest';
import { BackGroundAnimVO } from './BackGroundAnimVO';

it('turns stored camera moves into those of background commands', () => {
  const moves = new BackGroundAnimVO();
  const back = { goDuration: '2', goSpeed: '1', backDuration: 1, backSpeed: '3' };
  const stored = [
    { moveType: '1', direction: 'left' },
    { moveType: 2, direction: 'right', duration: '1.5', moveSpeed: '2', delay: 2 },
    { moveType: 3, direction: 'top-bottom', moveRepeat: '3', delay: '1', ...back },
    { moveType: 4, direction: 'left-right', ...back },
    { moveType: 9, direction: '' },
  ];
  moves.initData(stored.map((move, index) => ({ index, configJson: JSON.stringify(move) })));
  const both = { to_time: 2, to_speed_type: 1, back_time: 1, back_speed_type: 3 };
  // "top-bottom" counts by its first part and gives 1; delay "1" becomes a wait of 0. Index 4 has
  // type 9, which no branch takes, and index 5 has nothing stored: both give undefined.
  expect([0, 1, 2, 3, 4, 5].map(index => moves.getConfigByOftenIndex(index))).toEqual([
    { move_style: 1 },
    {
      move_style: 2,
      move_single: { move_direction: 4, move_time: 1.5, move_speed_type: 2, wait_timeout: 1 },
    },
    { move_style: 3, move_n_value: 3, move_double: { move_direction: 1, wait_timeout: 0, ...both } },
    { move_style: 4, move_n_value: 4, move_double: { move_direction: 3, ...both } },
    undefined,
    undefined,
  ]);
});

it('knows the place of a number that was asked for', () => {
  const moves = new BackGroundAnimVO();
  for (const index of [7, 3, 7]) moves.addOftenIndex(index);
  expect([7, 3, 1].map(index => moves.hasOften(index))).toEqual([0, 1, -1]);
});

/*
 * Checks how poses follow the screen and who counts as the main character. The poses are taken out
 * of HalfCoreStatic once, yet their scale is computed on reading, so later sizes reach them.
 * HalfCoreStatic keeps its state for the whole page, so it is reset after each test.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { WindowStatic } from '../../../root/WindowStatic';
import { RoleList } from '../../file/RoleList';
import { HalfCoreStatic } from './HalfCoreStatic';

const scope = globalThis as { windowInfo?: object };

beforeEach(() => {
  scope.windowInfo = { width: 1080, height: 2340, plat: 'h5' };
  WindowStatic.reset();
});

afterEach(() => {
  HalfCoreStatic.reset();
  WindowStatic.reset();
  scope.windowInfo = undefined;
});

const { DATA_TALK_LEFT_LISTEN, DATA_TALK_CENTER_READY, DATA_TALK_RIGHT_TALKING } = HalfCoreStatic;
const scales = () =>
  [DATA_TALK_LEFT_LISTEN, DATA_TALK_CENTER_READY, DATA_TALK_RIGHT_TALKING].map(({ scale }) =>
    Number(scale.toFixed(6)),
  );

it('sizes roles by the height of the screen, also those that are on the stage already', () => {
  // 2340 / 1920 gives 1.21875, times 0.8, 0.9 and 1 for listening, ready and talking.
  expect(scales()).toEqual([0.975, 1.096875, 1.21875]);
  HalfCoreStatic.resetWH(1920, 1080);
  const { SCREEN_WIDTH, SCREEN_HEIGHT, K_H } = HalfCoreStatic;
  // The width is the shorter side, but the height stays as given: 1080 / 1920 = 0.5625.
  expect([SCREEN_WIDTH, SCREEN_HEIGHT, K_H]).toEqual([1080, 1080, 0.5625]);
  expect(scales()).toEqual([0.45, 0.50625, 0.5625]);
});

it('forgets the wide layout and the size of an earlier run', () => {
  HalfCoreStatic.resetWH(540, 960);
  DATA_TALK_LEFT_LISTEN.y = 0.6;
  HalfCoreStatic.reset();
  expect([DATA_TALK_LEFT_LISTEN.y, HalfCoreStatic.SCREEN_WIDTH]).toEqual([0.5, 1080]);
});

it('gives the lines of the main character to the box in the first data format alone', () => {
  RoleList.instance.init({
    roles: [
      { role_id: 'me', role_name: 'Me', role_type: 0 },
      { role_id: 'fox', role_name: 'Fox', role_type: 1 },
    ],
  });
  const { checkIsMain } = HalfCoreStatic;
  // Without a version the first format is assumed.
  const answers = [checkIsMain('me'), checkIsMain('me', 1), checkIsMain('me', 3), checkIsMain('fox')];
  expect([...answers, checkIsMain('nobody')]).toEqual([true, true, false, false, false]);
  RoleList.instance.roleList.clear();
});

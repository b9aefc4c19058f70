import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { bareGame } from '../../tests/kit/game/bareGame';
import { openStage, type Stage } from '../../tests/kit/Stage';
import { GloableData } from './GloableData';
import { rt } from './globals';
import {
  type Allowance,
  maintainingTime,
  refreshAddictionPreventionTime,
  updateAddictionPreventionTime,
} from './playTime';
import { type Scene, scenes } from './scenes';

let stage: Stage;
const scene = (kind: string): Scene => ({ kind, update() {}, dispose: vi.fn() });
const allowance = (seconds: number | undefined, next = 0): Allowance => ({
  alert_msg: '休息',
  next_time: next,
  play_time: seconds,
  real_name: 0,
  real_age: 0,
});

beforeEach(async () => {
  stage = await openStage();
  bareGame(stage);
  // biome-ignore lint/complexity/useArrowFunction: made with `new`
  scenes.SAddictionPrevention = vi.fn(function () {
    return scene('SAddictionPrevention');
  }) as never;
  rt.tv.scene = scene('SGame');
});
afterEach(() => stage.close());

const played = (seconds: number) => {
  rt.countServer.cumulativeEffectiveTime = seconds;
  maintainingTime();
  return rt.tv.scene.kind;
};

it('the panel opens once the allowance is used up, also when a second was missed, and only once', () => {
  updateAddictionPreventionTime(allowance(600));
  expect(played(599)).toBe('SGame');
  rt.isLeaving = true;
  expect(played(601)).toBe('SGame');
  rt.isLeaving = false;
  expect(played(602)).toBe('SAddictionPrevention');
  rt.tv.scene = scene('SSavefile');
  expect(played(603)).toBe('SSavefile');
  updateAddictionPreventionTime(allowance(5));
  expect(rt.addictionPreventionFlag).toBe(false);
  expect(played(5)).toBe('SAddictionPrevention');
});

it('without an allowance nobody plays on, but the save screen of the panel stays', () => {
  updateAddictionPreventionTime(allowance(0));
  expect(played(0)).toBe('SAddictionPrevention');
  rt.tv.scene = scene('SSavefile');
  expect(played(0)).toBe('SSavefile');
  updateAddictionPreventionTime(allowance(undefined));
  rt.tv.scene = scene('SGame');
  expect(played(9000)).toBe('SGame');
});

it('a start screen closes before the panel opens', () => {
  const start = scene('SStart');
  rt.tv.scene = start;
  updateAddictionPreventionTime(allowance(1));
  played(1);
  expect(start.dispose).toHaveBeenCalledOnce();
});

it('the clock goes on every second, also between two games, and renews the allowance', () => {
  const sunday = new Date(2026, 0, 31, 23, 59, 59);
  rt.serverTime = { timestramp: sunday.getTime() / 1000 } as never;
  updateAddictionPreventionTime(allowance(600, sunday.getTime() / 1000 + 1));
  const getAddictionPreventionTime = vi.fn();
  Object.assign(rt, { serverAjax: { getAddictionPreventionTime } });
  GloableData.getInstance().userData.uid = 7;
  maintainingTime();
  expect(rt.serverTime).toMatchObject({
    year: 2026,
    month: 2,
    day: 1,
    week: 0,
    hour: 0,
    minute: 0,
    second: 0,
  });
  expect(getAddictionPreventionTime).toHaveBeenCalledOnce();
  rt.tv = null as never;
  maintainingTime();
  expect(rt.serverTime).toMatchObject({ second: 1 });
});

it('the allowance is asked for whoever is known', () => {
  const asked = vi.fn();
  const failed = vi.fn();
  Object.assign(rt, { serverAjax: { getAddictionPreventionTime: asked } });
  rt.countServer.getUidByToken = success => success?.();
  const { userData } = GloableData.getInstance();
  for (const [uid, platform] of [
    [7, 'h5'],
    [0, 'h5'],
    [0, 'Android'],
  ] as const) {
    Object.assign(userData, { uid, platform });
    refreshAddictionPreventionTime(() => {}, failed);
  }
  expect(asked).toHaveBeenCalledTimes(2);
  expect(failed).toHaveBeenCalledOnce();
});

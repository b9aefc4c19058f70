import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { freshStore } from '../../../../tests/kit/freshStore';
import { Timer } from '../../root/Timer';
import { VarCompareController } from './VarCompareController';

beforeEach(() => {
  freshStore();
  Timer.instance.start();
});
afterEach(() => {
  Timer.instance.stop();
  vi.unstubAllGlobals();
});

const is = (left: number, right: number) => ({
  conditions: [
    { type: 9, var_operate: { c_type: 4, c_value: left }, var_operated: { c_type: 4, c_value: right } },
  ],
});

it('answers each caller after the step of the clock, and listens to it only while something is open', async () => {
  const controller = VarCompareController.instance;
  const steps = vi.spyOn(controller, 'update');
  const results: (string | undefined)[] = [];
  controller.test(is(1, 1), result => {
    results.push(result);
    controller.test(is(2, 2), next => results.push(next));
  });
  controller.test(is(1, 2), result => results.push(result));

  Timer.instance.update(0);
  expect(results).toEqual([]);
  await Promise.resolve();
  expect(results.sort()).toEqual(['false', 'true']);
  Timer.instance.update(16);
  await Promise.resolve();
  expect(results.length).toBe(3);
  Timer.instance.update(32);
  expect(steps).toHaveBeenCalledTimes(2);
  steps.mockRestore();
});

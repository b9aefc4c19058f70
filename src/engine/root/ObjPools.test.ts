/*
 * Checks how a pool hands out, remakes and disposes free objects, with a fresh ObjPools in each
 * test so that the shared instance plays no part.
 */
import { expect, it, vi } from 'vitest';
import { ObjPools } from './ObjPools';

class Step {
  dispose = vi.fn();
}

it('hands out the oldest free object, else a new one of the first class registered', () => {
  const pools = new ObjPools();
  pools.setPool('step', Step);
  // Ignored, since the name already has a class; the third getObj below finds the list empty and
  // so makes a Step.
  pools.setPool('step', Date);
  const [one, two] = [new Step(), new Step()];
  pools.putObj('step', one);
  pools.putObj('step', two);
  expect([pools.getObj('step'), pools.getObj('step')]).toEqual([one, two]);
  expect(pools.getObj('step')).toBeInstanceOf(Step);
});

it('knows nothing of types that were never registered', () => {
  const pools = new ObjPools();
  pools.putObj('other', new Step());
  expect(pools.getObj('other')).toBeUndefined();
});

it.each(['clearPool', 'clearAllPool'] as const)('%s disposes free objects for good', clear => {
  const pools = new ObjPools();
  const step = new Step();
  pools.setPool('step', Step);
  pools.setPool('plain', Object);
  pools.putObj('step', step);
  pools.putObj('plain', {});
  pools[clear]('step');
  expect(step.dispose).toHaveBeenCalledOnce();
  expect(pools.getObj('step')).not.toBe(step);
  // Clearing drops the list but keeps the class, so putObj starts a new list here.
  pools.putObj('step', step);
  expect(pools.getObj('step')).toBe(step);
});

/*
 * Chains six states by repeated `with` and cuts the chain back with `first`, which rebuilds
 * earlier states from the kept changes. This is done with the chain as built and with its copy
 * after a trip through JSON, and a second test limits the size.
 */
import { expect, it } from 'vitest';
import { type KeptStates, PastStates } from './PastStates';

/**
 * Neighbours differ in the awkward ways: a null member against an absent one, a list against a
 * record, two equal states, and an own `__proto__` member, which must not reach the prototype of
 * other objects.
 */
const STATES = [
  { coins: 1, way: [{ sid: 'a' }], said: null },
  { coins: 1, way: [{ sid: 'a', at: 2 }, null, [1, [2]]], bag: { lamp: 1 } },
  { coins: 1, way: [{ sid: 'a', at: 2 }, null, [1, [2]]], bag: { lamp: 1 } },
  { coins: '1', way: { 0: 'a' }, bag: null, said: [] },
  { way: [], ['__proto__']: { coins: 7 } },
  { way: [[], {}], bag: { rope: [{}] } },
].map(state => JSON.stringify(state));

it('has each state as it was, also from a save', () => {
  let past = new PastStates<unknown>();
  for (const state of STATES) past = past.with(JSON.parse(state));
  const saved = new PastStates(JSON.parse(JSON.stringify(past.kept)) as KeptStates<unknown>);
  for (const states of [past, saved]) {
    for (let count = STATES.length; count > 0; count--) {
      const { length, last } = states.first(count);
      expect([length, last]).toEqual([count, JSON.parse(STATES[count - 1])]);
    }
  }
  expect([past.first(0).last, past.first(-1).length, past.first(9).length]).toEqual([undefined, 0, 6]);
  expect({}).not.toHaveProperty('coins');
});

it('takes little more room for many states than for one', () => {
  const many = Array.from({ length: 500 }, (_, at) => [at, 0]);
  let past = new PastStates<object>();
  for (let coins = 0; coins < 50; coins++) past = past.with({ ...Object.fromEntries(many), coins });
  const one = JSON.stringify(past.last).length;
  // The last state takes about 3900 characters, and the 49 changes before it, such as
  // {"coins":[48]}, add some 700.
  expect(JSON.stringify(past.kept).length).toBeLessThan(1.5 * one);
});

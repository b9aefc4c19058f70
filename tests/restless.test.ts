/*
 * Lets readers with fixed seeds take 200 steps each through sample works, and expects no trouble.
 * The last check makes sure that a run has compared at least one moment.
 */
import { expect, it } from 'vitest';
import { RestlessReader } from './restless/RestlessReader';
import { sampleWorks } from './restless/sampleWorks';

const STEPS = 200;

/** `npm run restless` has new ones read. */
it.each([
  ['everything', 15],
  ['lastFerry', 13],
  ['snowyNight', 17],
])('whoever taps wherever he likes finds what he left: %s, reader %i', async (work, seed) => {
  const reader = new RestlessReader(sampleWorks[work], seed);
  const { what, circumstances, steps } = (await reader.read(STEPS)) ?? {};
  expect(what, `${circumstances}\n${steps?.join(' | ')}`).toBeUndefined();
  expect(reader.compared).toBeGreaterThan(0);
});

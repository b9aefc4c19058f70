/*
 * Checks picture requests against a host that calls back while it is still being asked. Callbacks
 * push names into a list, which is compared once pending promises have run. The host's isOnline
 * switch decides between success and loss, and its timers run only when a test calls them.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { fakeHost } from '../../../tests/kit/fakeHost';
import { SALInterface } from './SALInterface';

afterEach(() => vi.unstubAllGlobals());

/** A host that answers before a call returns. */
function hastyHost() {
  const state = { isOnline: true, timers: [] as (() => void)[] };
  const answers = new Map<unknown, () => void>();
  fakeHost({
    SALSprite: (url, onLoaded, onFailed) => {
      const element = { kind: 'picture' };
      const answer = () => (state.isOnline ? onLoaded : onFailed)?.();
      answers.set(element, answer);
      if (url) answer();
      return element;
    },
    SAL_resetElement: (element, url) => {
      if (url) answers.get(element)!();
    },
    SAL_destroyElement: element => void answers.delete(element),
    SAL_setTimeout: callback => state.timers.push(callback!),
  });
  return state;
}

it('whoever asks for a picture has the element before he hears of it, and hears of none that is gone', async () => {
  hastyHost();
  const come: string[] = [];
  const ask = (name: string) => SALInterface.SALSprite(`${name}.png`, () => come.push(name));
  const [, second] = [ask('a'), ask('b')];
  SALInterface.SAL_resetElement(second, 'c.png');
  SALInterface.SAL_destroyElement(ask('gone'));
  expect(come).toEqual([]);
  // One turn is enough, as all four answers were queued before it. The destroyed element's is
  // dropped; b comes twice, for b.png and c.png.
  await Promise.resolve();
  expect(come).toEqual(['a', 'b', 'b']);
});

it('pictures that got lost come once each with the first of them', async () => {
  const host = hastyHost();
  host.isOnline = false;
  const come: string[] = [];
  for (const name of ['a', 'b', 'c']) SALInterface.SALSprite(`${name}.png`, () => come.push(name));
  await Promise.resolve();
  host.isOnline = true;
  // Only the first timer runs, so the other two pictures have to follow from its success.
  host.timers[0]();
  await new Promise(setImmediate);
  expect(come.sort()).toEqual(['a', 'b', 'c']);
});

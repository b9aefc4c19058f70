/*
 * Checks in what order listeners run, what they are handed and how registrations end. `ran` lets
 * the first of three listeners change the list while a dispatch is under way, then dispatches
 * again, so its log shows both the immediate and the lasting effect.
 */
import { describe, expect, it } from 'vitest';
import { EventListener } from './EventListener';

/** Listeners "a", "b", "c", of which the first does something, and what ran in two dispatches. */
function ran(first: (node: EventListener, callbacks: Record<string, () => void>) => void): string {
  const node = new EventListener();
  let log = '';
  const callbacks: Record<string, () => void> = {
    a: () => {
      log += 'a';
      first(node, callbacks);
    },
    b: () => {
      log += 'b';
    },
    c: () => {
      log += 'c';
    },
  };
  for (const callback of Object.values(callbacks)) node.addEventListener('tap', callback);
  node.dispatch('tap');
  // The space parts the two dispatches: 'abc bc' means that `a` ran in the first only.
  log += ' ';
  node.dispatch('tap');
  return log;
}

describe('EventListener', () => {
  // A removal counts at once: `b`, removed by `a`, is skipped in the same dispatch. An addition
  // waits for the next one: the second run gives 'abcb', without the `b` added during it.
  it.each<[string, string, Parameters<typeof ran>[0]]>([
    ['removes itself', 'abc bc', (node, { a }) => node.removeEventListener('tap', a)],
    ['removes the next', 'ac ac', (node, { b }) => node.removeEventListener('tap', b)],
    ['removes all', 'a ', node => node.removeListenerByType('tap')],
    ['adds one', 'abc abcb', (node, { b }) => node.addEventListener('tap', b)],
    ['disposes the node', 'a ', node => node.dispose()],
  ])('goes on in order when a listener %s', (_, log, first) => {
    expect(ran(first)).toBe(log);
  });

  it('hands over the data, then the bound arguments, and only what is there', () => {
    const node = new EventListener();
    const calls: unknown[][] = [];
    const note = (...values: unknown[]) => calls.push(values);
    node.addEventListener('plain', note);
    node.addEventListener('bound', note, null, 'mine');
    node.dispatch('plain', 0);
    node.dispatch('plain');
    node.dispatch('bound', 0);
    node.dispatch('bound');
    // A 0 is handed over as data, while a dispatch without data gives an empty list and not one
    // holding undefined.
    expect(calls).toEqual([[0], [], [0, 'mine'], ['mine']]);
  });

  it('runs once what listens once, and takes registrations away one by one', () => {
    const node = new EventListener();
    let count = 0;
    const add = () => {
      count++;
    };
    node.once('tap', add);
    node.addEventListener('tap', add);
    node.addEventListener('tap', add);
    node.dispatch('tap');
    node.removeEventListener('tap', add);
    node.dispatch('tap');
    // Three registrations run in the first dispatch. One has then run out and one is removed,
    // which leaves one for the second: 3 + 1.
    expect(count).toBe(4);
    node.removeEventListener('tap', add);
    // With no callback named, the answer stays true even after the last registration for the type
    // is gone.
    expect([node.hasEventListener('tap'), node.hasEventListener('tap', add)]).toEqual([true, false]);
  });
});

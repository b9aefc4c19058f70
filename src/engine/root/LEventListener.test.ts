import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { blindHost } from '../../../tests/kit/fakeHost';
import { LEventListener } from './LEventListener';

let node: LEventListener;

beforeEach(() => {
  blindHost();
  node = new LEventListener();
});
afterEach(() => vi.unstubAllGlobals());

it.each([
  { args: undefined, data: undefined, gets: [undefined] },
  { args: 5, data: undefined, gets: [5] },
  { args: 5, data: 7, gets: [5, 7] },
  { args: 5, data: 0, gets: [0] },
  { args: undefined, data: 7, gets: [7] },
])('hands over $gets for arguments $args and data $data', ({ args, data, gets }) => {
  const listener = vi.fn();
  node.addEventListener('a', listener, undefined, args);
  node.dispatch('a', data);
  expect(listener.mock.calls).toEqual([gets]);
});

it('removes one entry at a time, by caller when one is given', () => {
  const called: unknown[] = [];
  function listener(this: unknown): void {
    called.push(this);
  }
  const [one, two] = [{ name: 'one' }, { name: 'two' }];
  for (const caller of [one, two, one]) node.addEventListener('a', listener, caller);
  node.removeEventListener('a', listener, two);
  node.removeEventListener('a', listener);
  node.dispatch('a');
  expect(called).toEqual([one]);
});

it('remembers an emptied event until its list is removed', () => {
  const listener = () => {};
  expect(node.hasEventListener('a')).toBe(false);
  node.addEventListener('a', listener);
  expect([node.hasEventListener('a', listener), node.hasEventListener('a', () => {})]).toEqual([true, false]);
  node.removeEventListener('a', listener);
  expect([node.hasEventListener('a'), node.hasEventListener('a', listener)]).toEqual([true, false]);
  node.removeListenerByType('a');
  expect(node.hasEventListener('a')).toBe(false);
});

it('lets listeners come and go during an event', () => {
  const seen: string[] = [];
  const late = () => seen.push('late');
  const removed = () => seen.push('removed');
  node.addEventListener('a', () => {
    node.addEventListener('a', late);
    node.removeEventListener('a', removed);
  });
  node.addEventListener('a', removed);
  node.dispatch('a');
  expect(seen).toEqual(['removed']);
  node.dispatch('a');
  expect(seen).toEqual(['removed', 'late']);
});

it.each([
  ['dispose', () => node.dispose()],
  ['removeAllListener', () => node.removeAllListener()],
  [
    'a new list',
    () => {
      node.removeListenerByType('a');
      node.addEventListener('a', () => {});
    },
  ],
])('stops an event without data at %s', (_, end) => {
  const after = vi.fn();
  node.addEventListener('a', end);
  node.addEventListener('a', after);
  node.dispatch('a');
  expect(after).not.toHaveBeenCalled();
});

it('gives each node its frame after its descendants', () => {
  const seen: string[] = [];
  const make = (name: string, ...children: LEventListener[]) => {
    const made = new LEventListener();
    made.addEventListener(LEventListener.ENTER_FREAM, () => seen.push(name));
    for (const child of children) made.addChild(child);
    return made;
  };
  make('top', make('a'), make('b', make('d')), make('c')).__update();
  expect(seen).toEqual(['a', 'd', 'b', 'c', 'top']);
});

it('takes no listeners once disposed', () => {
  node.dispose();
  node.addEventListener('a', () => {});
  node.removeEventListener('a', () => {});
  node.removeListenerByType('a');
  node.dispatch('a');
  expect(node.hasEventListener('a')).toBe(false);
});

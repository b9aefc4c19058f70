import { expect, it } from 'vitest';
import { DataObserver } from './DataObserver';

let bus: DataObserver;
let calls: string[];

/** A watcher that notes its name and then does something to the bus. */
function watcher(name: string, act?: (self: () => void) => void): () => void {
  const self = () => {
    calls.push(name);
    act?.(self);
  };
  return self;
}

function noticed(...watchers: (() => void)[]): string[] {
  for (const each of watchers) bus.watch('x', each);
  return noticedAgain();
}

function noticedAgain(): string[] {
  calls = [];
  bus.notice('x');
  return calls;
}

it('a watcher that leaves while it is called costs nobody a turn', () => {
  bus = new DataObserver();
  const leaves = watcher('a', self => bus.removeWatch('x', self));
  expect(noticed(leaves, leaves, watcher('b'), watcher('c'))).toEqual(['a', 'b', 'c']);
  expect(noticedAgain()).toEqual(['b', 'c']);
});

it('one that comes is called last, one that is removed before its turn is not', () => {
  bus = new DataObserver();
  const removed = watcher('removed');
  const first = watcher('first', () => {
    bus.removeWatch('x', removed);
    bus.watch('x', watcher('new'));
  });
  expect(noticed(first, removed, watcher('last'))).toEqual(['first', 'last', 'new']);
});

it('dropping all ends the notice at once, and those who come afterwards wait for the next', () => {
  for (const name of ['x', undefined]) {
    bus = new DataObserver();
    const drops = watcher('drops', () => {
      bus.removeAllWatch(name);
      bus.watch('x', watcher('new'));
    });
    expect(noticed(drops, watcher('never'))).toEqual(['drops']);
    expect(noticedAgain()).toEqual(['new']);
  }
});

it('a notice within a notice runs to its end first, also when somebody leaves in it', () => {
  bus = new DataObserver();
  const inner = watcher('inner', self => bus.removeWatch('x', self));
  const outer = watcher('outer', self => {
    bus.removeWatch('x', self);
    bus.notice('x');
  });
  expect(noticed(outer, inner, watcher('last'))).toEqual(['outer', 'inner', 'last', 'last']);
});

it('arguments and receiver arrive unchanged, for each registration', () => {
  bus = new DataObserver();
  const got: unknown[] = [];
  const callback = function (this: unknown, ...values: unknown[]) {
    got.push([this, ...values]);
  };
  const receiver = {};
  bus.watch('x', callback, receiver);
  bus.watch('x', callback, receiver);
  bus.notice('x', 1, [2]);
  bus.notice('unknown');
  expect(got).toEqual([
    [receiver, 1, [2]],
    [receiver, 1, [2]],
  ]);
});

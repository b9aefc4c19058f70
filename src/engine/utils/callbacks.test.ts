/*
 * Pins down how three kinds of callbacks are run: a Handler with its stored arguments, an
 * NqObserver with its registrations, and an NPromise, whose handlers run within the current call.
 * The expectations follow directly on the calls, without waiting, so a result that came later
 * would fail them.
 */
import { describe, expect, it, vi } from 'vitest';
import { Handler } from './Handler';
import { NPromise } from './NPromise';
import { NqObserver } from './NqObserver';

describe('a handler', () => {
  // The argument of the run comes before the stored one, and an undefined one is left out
  // altogether: the callback gets one argument, not two.
  it.each([
    ['run', 'stored', ['run', 'stored']],
    ['run', undefined, ['run']],
    [undefined, 'stored', ['stored']],
  ])('run with %s and made with %s passes %j', (runArgs, stored, expected) => {
    // A `function` and not an arrow, since an arrow would ignore the receiver that is tested here.
    const callback = vi.fn(function (this: unknown) {
      return this;
    });
    const caller = {};
    expect(new Handler(caller, callback, stored).run(runArgs)).toBe(caller);
    expect(callback.mock.calls).toEqual([expected]);
  });

  it('for one run only gives nothing afterwards', () => {
    const handler = new Handler(null, () => 'done', undefined, true);
    expect([handler.run(), handler.run()]).toEqual(['done', undefined]);
  });
});

describe('an observer', () => {
  // Of the registrations a, b, b, one removal takes a single b away, so the dispatch reaches a and
  // b. After `removeAllListener` the count of calls stays at 2.
  it('calls each registration on its receiver, in order, and removes one at a time', () => {
    const observer = new NqObserver();
    const calls: unknown[] = [];
    const listener = function (this: unknown, argument: unknown) {
      calls.push([this, argument]);
    };
    observer.addEventListener('shake', listener, 'a');
    observer.addEventListener('shake', listener, 'b');
    observer.addEventListener('shake', listener, 'b');
    observer.removeEventListener('shake', listener, 'b');
    observer.dispatch('shake', 1);
    expect(calls).toEqual([
      ['a', 1],
      ['b', 1],
    ]);
    observer.removeAllListener();
    observer.dispatch('shake', 2);
    expect([calls.length, observer.hasEventListener('shake')]).toEqual([2, false]);
  });

  // The dispatch walks a copy of the list but asks the live one before each call. Without the
  // copy, the removal of `once` would move 'next' to the place already visited and pass it over;
  // without the question, `last` would still be called.
  it('calls nobody who has left during the dispatch, and passes nobody over', () => {
    const observer = new NqObserver();
    const calls: string[] = [];
    const last = () => calls.push('last');
    const once = () => {
      calls.push('once');
      observer.removeEventListener('x', once);
      observer.removeEventListener('x', last);
    };
    observer.addEventListener('x', once);
    observer.addEventListener('x', () => calls.push('next'));
    observer.addEventListener('x', last);
    observer.dispatch('x');
    expect(calls).toEqual(['once', 'next']);
  });
});

describe('a result of the same turn', () => {
  // Covers a handler added after the result, one added before it, and a rejection with and without
  // a second handler. A native promise would run its handlers only after this test's code, with
  // `got` still empty at the comparison.
  it('runs its handler inside the call that completes the pair, whichever comes last', () => {
    const got: unknown[] = [];
    new NPromise<number>(resolve => resolve(1)).then(value => got.push(value));
    let settle!: (value?: number) => void;
    const late = new NPromise<number>(resolve => {
      settle = resolve;
    });
    late.then(value => got.push(value));
    settle(2);
    new NPromise((_resolve, reject) => reject('no')).then(
      () => got.push('wrong'),
      reason => got.push(reason),
    );
    new NPromise((_resolve, reject) => reject('no')).then(() => got.push('wrong'));
    expect(got).toEqual([1, 2, 'no']);
  });

  // The second member settles first, yet the result is ['a', 'b']: values stand by position in the
  // list, not by time of arrival.
  it('of many keeps their order', () => {
    const settlers: ((value?: string) => void)[] = [];
    const members = [0, 1].map(() => new NPromise<string>(resolve => settlers.push(resolve)));
    const done = vi.fn();
    NPromise.all(members).then(done);
    settlers[1]('b');
    expect(done).not.toHaveBeenCalled();
    settlers[0]('a');
    expect(done.mock.calls).toEqual([[['a', 'b']]]);
  });
});

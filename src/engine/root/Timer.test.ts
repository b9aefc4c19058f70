import { beforeEach, describe, expect, it, vi } from 'vitest';
import { Timer } from './Timer';

let timer: Timer;
let now: number;

/** Steps of the clock, in milliseconds each. */
function steps(...deltas: number[]): void {
  for (const delta of deltas) {
    now += delta;
    timer.update(now);
  }
}

beforeEach(() => {
  timer = new Timer();
  now = 1000;
  timer.start();
});

it('starts with a step of 0 and scales the others', () => {
  const ticks: number[] = [];
  timer.watch('ticker', (delta: number) => ticks.push(delta));
  steps(5, 16);
  timer.timeScale = 3;
  steps(16);
  timer.start();
  steps(1);
  timer.stop();
  steps(100);
  expect(timer.getTime()).toBe(-1);
  timer.start();
  steps(100);
  expect(ticks).toEqual([0, 16, 48, 3, 0]);
});

describe('waits', () => {
  it.each([
    { time: 0, calls: [1, 1, 1] },
    { time: -1, calls: [0, 1, 1] },
    { time: 20, calls: [0, 0, 1] },
  ])('end a wait of $time ms in time', ({ time, calls }) => {
    const done = vi.fn();
    timer.wait(done, time);
    const counts = [done.mock.calls.length];
    for (const delta of [0, 20]) {
      steps(delta);
      counts.push(done.mock.calls.length);
    }
    expect(counts).toEqual(calls);
  });

  it('start counting after the step in which they were added', () => {
    const seen: string[] = [];
    timer.wait(() => {
      seen.push('first');
      timer.wait(() => seen.push('second'), 10);
    }, 10);
    timer.wait(() => seen.push('other'), 10);
    steps(0, 10);
    expect(seen).toEqual(['first', 'other']);
    steps(10);
    expect(seen).toEqual(['first', 'other', 'second']);
  });

  it('are called once, also when a later one fails', () => {
    const good = vi.fn();
    const rest = vi.fn();
    timer.wait(good, 10);
    timer.wait(() => {
      throw new Error('broken callback');
    }, 10);
    timer.wait(rest, 10);
    steps(0);
    expect(() => steps(10)).toThrow('broken callback');
    expect(rest).not.toHaveBeenCalled();
    steps(10, 10);
    expect([good.mock.calls.length, rest.mock.calls.length]).toEqual([1, 1]);
  });
});

it('empties the call-later queue at the end of a running step, with what is added meanwhile', () => {
  const seen: unknown[] = [];
  timer.stop();
  timer.callLater(function (this: unknown) {
    seen.push(this);
    timer.callLater(() => seen.push('second'));
  }, 'owner');
  timer.wait(() => seen.push('wait'), -1);
  steps(10);
  expect(seen).toEqual([]);
  timer.start();
  steps(10);
  expect(seen).toEqual(['wait', 'owner', 'second']);
});

describe('intervals', () => {
  it.each([
    { period: 50, delta: 25, counts: [0, 1, 1, 2] },
    { period: 50, delta: 100, counts: [2, 4, 6, 8] },
    { period: 40, delta: 100, counts: [2, 5, 7, 10] },
    { period: 0, delta: 10, counts: [1, 2, 3, 4] },
  ])('of $period ms keep to their grid in steps of $delta ms', ({ period, delta, counts }) => {
    const tick = vi.fn();
    timer.timeScale = 1;
    timer.setInterval(tick, period);
    const seen = counts.map(() => {
      timer.exeInterval(delta);
      return tick.mock.calls.length;
    });
    expect(seen).toEqual(counts);
  });

  it('can be cleared, also by one another, and never share an id', () => {
    const seen: string[] = [];
    const first: number = timer.setInterval(() => {
      seen.push('first');
      timer.clearInterval(first);
      timer.clearInterval(second);
    }, 10);
    const second = timer.setInterval(() => seen.push('second'), 10);
    const third = timer.setInterval(() => seen.push('third'), 10);
    steps(0, 30);
    expect(seen).toEqual(['first', 'third', 'third', 'third']);
    expect(timer.setInterval(() => {}, 10)).not.toBe(third);
    timer.clearInterval(999);
  });
});

/*
 * Steps a new timer by hand through `update` and compares the order in which callbacks wrote to
 * `log`. The times passed in are the whole clock, so no test waits for real time.
 */
import { beforeEach, expect, it } from 'vitest';
import { SystemTimer } from './SystemTimer';

let timer: SystemTimer;
let log: unknown[];
const note = (entry: unknown) => () => log.push(entry);

beforeEach(() => {
  timer = new SystemTimer();
  log = [];
});

it('runs a frame in order: what was put off to it, ticks, waits, and what is put off to its end', () => {
  timer.callLater(note('late A'));
  timer.callLater(() => {
    log.push('late B');
    timer.callLater(note('late C'));
  });
  timer.callNexter(note('next'));
  timer.setInterval(note('interval'), null, 0);
  timer.watch('ticker', (elapsed: number) => log.push(`ticker ${elapsed}`));
  timer.addTickUpdate(elapsed => log.push(`tick ${elapsed}`));
  // Does nothing before `start`, and what was put off stays queued.
  timer.update(100);
  expect(log).toEqual([]);
  timer.start();
  timer.timeScale = 2;
  timer.update(100);
  expect(log).toEqual(['next', 'ticker 0', 'tick 0', 'interval', 'late B', 'late C', 'late A']);
  log = [];
  // 10 ms after the last frame, doubled by `timeScale`, gives tickers 20.
  timer.update(110);
  expect([log, timer.getTime()]).toEqual([['ticker 20', 'tick 20', 'interval'], 110]);
});

it('calls timeouts once and intervals once a frame, shorter periods mostly first', () => {
  timer.start();
  // A new wait goes just before the last longer one. With `i` the list is A, C, B, E, i, D, so B
  // at 200 runs ahead of E at 150.
  for (const [name, period] of Object.entries({ A: 100, B: 200, C: 50, D: 300, E: 150 })) {
    timer.setTimeout(note(name), null, period);
  }
  const id = timer.setInterval(note('i'), null, 40);
  for (const time of [0, 49, 50]) timer.update(time);
  expect(log).toEqual(['i', 'C']);
  timer.clearInterval(id);
  timer.update(1000);
  timer.update(2000);
  expect(log.join('')).toBe('iCABED');
});

it("doesn't call what was cleared by another callback of the frame, nor one that came in it", () => {
  timer.start();
  let other: number | undefined;
  timer.setTimeout(
    () => {
      timer.clearTimeout(other);
      // -1 isn't zero, so it's queued instead of called at once, and the frame still walks the
      // older list.
      timer.setTimeout(note('new'), null, -1);
    },
    null,
    10,
  );
  other = timer.setTimeout(note('cleared'), null, 10);
  // This frame only sets the time that both waits count from.
  timer.update(0);
  timer.update(10);
  expect(log).toEqual([]);
  timer.update(11);
  expect(log).toEqual(['new']);
});

it.each([0, '0', 'soon', undefined])('waits no time for %o', period => {
  expect([timer.setTimeout(note('now'), null, period), log]).toEqual([undefined, ['now']]);
});

/*
 * Checks the order of timers and frames on a clock that moves only when a test draws a frame.
 */
import { expect, it } from 'vitest';
import { FRAME, SteppedClock } from './SteppedClock';

it('fires timers in the order of their times, each at its own moment, before the frame they fall into', () => {
  const clock = new SteppedClock();
  const log: string[] = [];
  const note = (name: string) => () => log.push(`${name} ${Math.round(clock.now())}`);
  clock.onFrame(note('frame'));
  clock.setTimeout(note('late'), 20);
  clock.setTimeout(note('soon'), 5);
  clock.setTimeout(() => clock.setTimeout(note('nested'), 0), 5);
  const cleared = clock.setTimeout(note('cleared'), 5);
  clock.clear(cleared);
  // An id that no timer has is passed over.
  clock.clear(999);
  clock.frame();
  clock.frame();
  // The nested timer is set at 5 ms, and its delay of 0 is raised to 1. The first frame comes at
  // 16.67 ms, so the timer due at 20 waits for the second.
  expect(log).toEqual(['soon 5', 'nested 6', 'frame 17', 'late 20', 'frame 33']);
});

it('keeps intervals of one frame in step with the frames, until they are cleared', () => {
  const clock = new SteppedClock();
  let calls = 0;
  const id = clock.setInterval(() => {
    calls++;
    if (calls === 1000) clock.clear(id);
  }, FRAME);
  for (let frame = 1; frame <= 1000; frame++) {
    clock.frame();
    // Due times are added up while frame times are multiplied; the clock's small tolerance keeps
    // the two together.
    expect(calls).toBe(frame);
  }
  clock.frame();
  expect(calls).toBe(1000);
});

it('starts every run at the same wall time', () => {
  const clock = new SteppedClock();
  const start = clock.wallTime();
  for (let frame = 0; frame < 60; frame++) clock.frame();
  expect(clock.wallTime() - start).toBe(1000);
  expect(new SteppedClock().wallTime()).toBe(start);
});

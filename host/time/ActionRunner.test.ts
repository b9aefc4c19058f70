/*
 * Checks how actions change a bare element over time and when their callbacks come. Each test gets
 * its own runner, box and list of ends from `setUp`, starts actions at given moments and moves
 * time by handing `step` a number of milliseconds, so no real time has to pass. Actions without
 * duration are settled in a microtask instead of a step, which is why the tests that use them wait
 * before they look.
 */
import '../node/navigator';
import { describe, expect, it } from 'vitest';
import type { ActionDescription, HostAction } from '../HostApi';
import { Element } from '../scene/Element';
import { ActionRunner } from './ActionRunner';

/**
 * Fills in what Element needs from a concrete class; the position, scale, angle and opacity that
 * the tests read come from Element.
 */
class Box extends Element {
  readonly kind = 'box';
  readonly width = 100;
  readonly height = 50;
  setSize(): void {}
}

const action = (type: string, description: Omit<ActionDescription, 'type'>): HostAction => ({
  description: { type, ...description },
});

/** One box under a runner, and the ends that were told, in order. */
function setUp() {
  const runner = new ActionRunner();
  const box = new Box();
  const ends: string[] = [];
  // An action started after some steps needs its own `now`; left at 0, it would count the time
  // gone by as its own.
  const run = (name: string, made: HostAction, now = 0) => runner.run(box, made, now, () => ends.push(name));
  return { runner, box, ends, run };
}

describe('ActionRunner', () => {
  it('brings an action to its target that ends between two frames', async () => {
    const { box, ends, run } = setUp();
    run('fade', action('fadeTo', { duration: 1, opacity: 0.4 }), 0);
    // No frame is stepped here. The move has no duration, so its microtask settles the whole list
    // at 2 ms, when the fade of 1 ms is over as well and is first played to its target.
    run('move', action('moveTo', { targetX: 30, targetY: 0 }), 2);
    await Promise.resolve();
    expect([box.opacity, box.x, ends]).toEqual([0.4, 30, ['fade', 'move']]);
  });

  it('runs actions of different kinds side by side and tells each end once', () => {
    const { runner, box, ends, run } = setUp();
    box.setPosition(100, 0);
    run('fade', action('fadeTo', { duration: 100, opacity: 0 }));
    run('move', action('moveTo', { duration: 200, targetX: 300, targetY: 50 }));
    run('zoom', action('zoomTo', { duration: 200, targetX: 3, targetY: 2 }));
    run('turn', action('rotateTo', { duration: 200, angle: 90 }));

    runner.step(50);
    expect(box.opacity).toBeCloseTo(0.5);
    runner.step(100);
    // The fade is over at 100 ms, the others are halfway: x from 100 to 300 gives 200, the scale
    // from 1 to 3 gives 2, the angle from 0 to 90 gives 45.
    expect([box.x, box.y, box.scaleX, box.scaleY, box.angle]).toEqual([200, 25, 2, 1.5, 45]);
    expect(ends).toEqual(['fade']);
    runner.step(250);
    runner.step(300);
    expect([box.opacity, box.x, box.y, box.scaleX, box.angle]).toEqual([0, 300, 50, 3, 90]);
    expect(ends).toEqual(['fade', 'move', 'zoom', 'turn']);
  });

  it('ends an action without duration in the same turn, after the call has returned', async () => {
    const { runner, box, ends, run } = setUp();
    runner.run(box, action('fadeTo', { opacity: 0.2 }), 0, () => {
      ends.push('first');
      run('second', action('moveTo', { targetX: 7, targetY: 8, duration: 0 }));
    });
    expect(ends).toEqual([]);
    // The second action is started by the first one's callback and waits for a microtask of its
    // own, so one resolved promise would be too short a wait; `setImmediate` comes after all of
    // them.
    await new Promise(resolve => setImmediate(resolve));
    expect(ends).toEqual(['first', 'second']);
    expect([box.opacity, box.x, box.y]).toEqual([0.2, 7, 8]);
  });

  it('replaces an action by a later one on the same property, whose end alone is told', () => {
    const { runner, box, ends, run } = setUp();
    run('old', action('moveTo', { duration: 100, targetX: 100, targetY: 0 }));
    runner.step(50);
    run('new', action('moveTo', { duration: 100, targetX: 0, targetY: 0 }), 50);
    runner.step(100);
    // The new move starts from where the old one had brought the box, x = 50 at 50 ms, so half its
    // time later it is at 25.
    expect(box.x).toBe(25);
    runner.step(200);
    expect(box.x).toBe(0);
    expect(ends).toEqual(['new']);
  });

  it('leaves a group what a later action does not take', () => {
    const { runner, box, ends, run } = setUp();
    const both = [
      action('fadeTo', { duration: 100, opacity: 0 }),
      action('moveTo', { duration: 100, targetX: 100, targetY: 0 }),
    ];
    run('group', action('group', { actions: both }));
    // Takes the opacity from the group, which goes on with the move. Fading to 1 shows it: a group
    // that still wrote the opacity would pull it towards 0.
    run('fade', action('fadeTo', { duration: 100, opacity: 1 }));
    runner.step(100);
    expect([box.opacity, box.x]).toEqual([1, 100]);
    expect(ends).toEqual(['group', 'fade']);
  });

  it('plays a sequence without losing time between its steps, groups within it too', () => {
    const { runner, box, ends, run } = setUp();
    const move = (targetX: number) => action('moveTo', { duration: 100, targetX, targetY: 0 });
    const turnAndMove = action('group', {
      actions: [move(0), action('rotateTo', { duration: 50, angle: 10 })],
    });
    run('all', action('sequence', { actions: [move(100), turnAndMove, action('fadeTo', { opacity: 0 })] }));
    runner.step(90);
    runner.step(150);
    // At 150 ms the first move is played to its end at x = 100 before the group reads that as its
    // start; 50 ms into the group, x is halfway back to 0 and the shorter turn is done.
    expect([box.x, box.angle, box.opacity]).toEqual([50, 10, 1]);
    // One millisecond short of the whole 200 is still outside the half millisecond by which an end
    // may come early.
    runner.step(199);
    expect(ends).toEqual([]);
    runner.step(200);
    expect([box.x, box.opacity]).toEqual([0, 0]);
    expect(ends).toEqual(['all']);
  });

  it('repeats a looping turn until it is stopped, and turns again afterwards', () => {
    const { runner, box, ends, run } = setUp();
    const spin = action('rotateTo', { duration: 1000, angle: 360, targetX: 0.5, targetY: 0.5, loop: true });
    run('spin', spin);
    runner.step(10_250);
    expect(box.angle).toBeCloseTo(90);
    runner.stop(box);
    runner.step(10_500);
    expect(box.angle).toBeCloseTo(90);
    // The turn takes its start angle modulo 360. Starting from 360 itself, it would go from 360 to
    // 360 and stand still.
    box.setRotation(360);
    run('again', spin, 11_000);
    runner.step(11_500);
    expect(box.angle).toBeCloseTo(180);
    expect(ends).toEqual([]);
  });

  it('drops what was stopped or destroyed, also by the callback of another end', async () => {
    const { runner, box, ends, run } = setUp();
    const other = new Box();
    const fade = action('fadeTo', { duration: 100, opacity: 0 });
    runner.run(other, fade, 0, () => {
      ends.push('other');
      runner.stop(box);
    });
    run('stopped by the first', fade);
    // Both fades end in this step and wait in the same list; the callback of `other`, started
    // first, stops the box before its turn comes.
    runner.step(100);
    run('stopped at once', action('moveTo', { targetX: 5, targetY: 5 }));
    runner.stop(box);
    run('destroyed', fade, 100);
    box.destroy();
    await Promise.resolve();
    runner.step(500);
    expect(ends).toEqual(['other']);
  });

  it('tells the other ends on the next frame when a callback throws', () => {
    const { runner, box, ends, run } = setUp();
    runner.run(box, action('fadeTo', { duration: 10, opacity: 0 }), 0, () => {
      throw new Error('in a callback');
    });
    run('move', action('moveTo', { duration: 10, targetX: 1, targetY: 1 }));
    expect(() => runner.step(10)).toThrow('in a callback');
    // The run that threw had already left the list of ended runs, so this step goes on with the
    // one behind it and doesn't throw again.
    runner.step(20);
    expect(ends).toEqual(['move']);
  });
});

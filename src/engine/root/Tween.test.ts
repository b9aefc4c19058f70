/*
 * Drives tweens by hand through `TweenMgr.update`, passing the milliseconds of each frame, so no
 * real time is involved. The targets are plain objects whose properties are read between frames to
 * see how far a step has come. Tweens share the static lists of `TweenMgr`, and
 * `NqCommon.isRealView` is global too, so both are put back after each test. The later groups
 * cover where `SuperTween` differs and how the registry copes with changes during a pass.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { NqCommon } from '../sal/NqCommon';
import { SuperTween } from './SuperTween';
import { Tween } from './Tween';
import { TweenMgr } from './TweenMgr';

const node = () => ({ x: 0, y: 0, alpha: 1, src: '' });

afterEach(() => {
  NqCommon.isRealView = false;
  TweenMgr.removeAllTweens();
  // Removing only empties the entries; this pass has no tween left to step, but it compacts the
  // lists and disposes what was removed.
  TweenMgr.update(0);
});

describe('Tween', () => {
  it('runs its steps one after the other and hands left-over time on within the frame', () => {
    const target = node();
    const log: string[] = [];
    const tween = Tween.get(target)
      .to({ x: 10 }, 100)
      .call(() => log.push(`x ${target.x}`))
      .wait(50)
      .to({ x: 20, y: 8 }, 100);
    expect(target.x).toBe(0);
    TweenMgr.update(40);
    expect(target.x).toBe(4);
    // The time reaches exactly 100 here. A step with a duration finishes once its time exceeds it,
    // so x is 10 already while the function waits for the next frame.
    TweenMgr.update(60);
    expect([target.x, log]).toEqual([10, []]);
    target.y = 4;
    // The first step stands at 100, so all 75 ms are left over; the wait takes 50 and the last
    // step runs for 25 of its 100: x = 10 + 0.25 * 10 = 12.5. Its start values are read only now,
    // hence y = 4 + 0.25 * 4 = 5.
    TweenMgr.update(75);
    expect(log).toEqual(['x 10']);
    expect([target.x, target.y]).toEqual([12.5, 5]);
    TweenMgr.update(1000);
    expect([target.x, target.y]).toEqual([20, 8]);
    expect(tween.target).toBeUndefined();
    expect(TweenMgr.hasTween(target)).toBe(false);
  });

  it('puts the end values of a 0 ms step in place even in a frame without time', () => {
    const target = node();
    Tween.get(target).wait(0).to({ alpha: 0 }, 0).to({ x: 5 }, 10);
    TweenMgr.update(0);
    expect([target.alpha, target.x]).toEqual([0, 0]);
  });

  it('begins each cycle of a loop with the values from before the first step', () => {
    const target = node();
    const cycles: number[] = [];
    const tween = Tween.get(target, true);
    tween
      .to({ x: 10 }, 100)
      .to({ y: 10 }, 100)
      .call(() => cycles.push(tween.time));
    TweenMgr.update(150);
    expect([target.x, target.y]).toEqual([10, 5]);
    // The step for y needs 50 of these 100 ms; the other 50 go to a new cycle, which first puts x
    // and y back to 0 and then moves x to 5.
    TweenMgr.update(100);
    expect([target.x, target.y, cycles]).toEqual([5, 0, [1]]);
    // A cycle lasts 200 ms, so 50 + 600 ms complete three more and stop 50 ms into the fifth.
    TweenMgr.update(600);
    expect([target.x, target.y, cycles]).toEqual([5, 0, [1, 2, 3, 4]]);
  });

  it('keeps the values of its beginning for the next cycle when steps are added on the way', () => {
    const target = node();
    const tween = Tween.get(target, true).to({ x: 10 }, 100).to({ y: 10 }, 100);
    TweenMgr.update(150);
    // By now y is 5, but its beginning was noted as 0 when a step first named it, and that value
    // stays.
    tween.to({ y: 20 }, 100);
    TweenMgr.update(200);
    expect([target.x, target.y]).toEqual([5, 0]);
  });

  it('turns a loop that takes no time once a frame', () => {
    let turns = 0;
    // The function hands back all 16 ms, so the queue must notice that a whole turn used no time,
    // or the frame would never end.
    Tween.get(node(), true).call(() => turns++);
    for (let frame = 0; frame < 3; frame++) TweenMgr.update(16);
    expect(turns).toBe(3);
  });

  it('shows pictures by the clock, the last one for good unless they loop', () => {
    const [once, looping] = [node(), node()];
    let done = false;
    Tween.get(once)
      .registFrameAnim(['a', 'b', 'c'], 100, false)
      .call(() => {
        done = true;
      });
    Tween.get(looping).registFrameAnim(['a', 'b', 'c'], 100);
    // The totals are 50, 150, 250 and 350 ms, which give picture 0, 1, 2 and 3; the looping list
    // takes 3 % 3 = 0, while the other has finished at 'c'.
    const seen = [50, 100, 100, 100].map(delta => {
      TweenMgr.update(delta);
      return once.src + looping.src + done;
    });
    expect(seen).toEqual(['aafalse', 'bbfalse', 'cctrue', 'catrue']);
  });

  it('sets a picture only when it changes, since every address is loaded anew', () => {
    const loads: string[] = [];
    const target = {
      get src() {
        return loads.at(-1) ?? '';
      },
      set src(src: string) {
        loads.push(src);
      },
    };
    Tween.get(target).registFrameAnim(['a', 'b'], 100);
    for (let frame = 0; frame < 10; frame++) TweenMgr.update(25);
    expect(loads).toEqual(['a', 'b', 'a']);
  });

  it('completes everything in the next pass while animations are off', () => {
    const target = node();
    let calls = 0;
    const tween = Tween.get(target, true)
      .to({ x: 10 }, 1000)
      .call(() => calls++)
      .wait(500)
      .to({ x: 30 }, 1000);
    NqCommon.isRealView = true;
    TweenMgr.update(16);
    expect([target.x, calls, tween.target]).toEqual([30, 1, undefined]);
    NqCommon.isRealView = false;
    TweenMgr.update(16);
    expect([target.x, calls]).toEqual([30, 1]);
  });

  it('stays at its end when its last step switches the animations off', () => {
    const target = node();
    Tween.get(target, true)
      .to({ x: 10 }, 100)
      .call(() => {
        NqCommon.isRealView = true;
      });
    // 50 ms are left when the loop turns; ending has to cancel the pending return to x = 0 before
    // the next cycle begins.
    TweenMgr.update(150);
    expect(target.x).toBe(10);
  });

  it('ends at once, calling functions that have run before, and takes new steps afterwards', () => {
    const target = node();
    let calls = 0;
    const tween = Tween.get(target)
      .call(() => calls++)
      .to({ x: 10 }, 100);
    TweenMgr.update(50);
    tween.end();
    tween.end();
    expect([target.x, calls, tween.isActive]).toEqual([10, 2, false]);
    tween.to({ x: 20 }, 100);
    // The first frame passes the step that was ended.
    TweenMgr.update(50);
    TweenMgr.update(50);
    expect(target.x).toBe(15);
  });

  it('is held by stop and goes on after start', () => {
    const target = node();
    const tween = Tween.get(target).to({ x: 10 }, 100);
    tween.stop();
    TweenMgr.update(50);
    expect(target.x).toBe(0);
    tween.start();
    TweenMgr.update(50);
    expect(target.x).toBe(5);
  });

  it('goes on in the next frame when a function throws', () => {
    const target = node();
    Tween.get(target)
      .call(() => {
        throw new Error('broken');
      })
      .to({ x: 10 }, 100);
    // The step is marked finished before its function runs, so the second frame merely moves past
    // it and the third one moves x.
    expect(() => TweenMgr.update(50)).toThrow('broken');
    TweenMgr.update(50);
    TweenMgr.update(50);
    expect(target.x).toBe(5);
  });

  it('needs a target, and a function to call', () => {
    expect(Tween.get(null)).toBeUndefined();
    const tween = Tween.get(node()).call(null);
    expect([tween.isActive, tween.eventArr.length]).toEqual([false, 0]);
  });
});

describe('SuperTween', () => {
  it('ignores a frame of more than ten seconds, where others jump', () => {
    const [plain, own] = [node(), node()];
    Tween.get(plain).to({ x: 10 }, 100);
    SuperTween.get(own).to({ x: 10 }, 100);
    TweenMgr.update(10001);
    expect([plain.x, own.x]).toEqual([10, 0]);
  });

  it('leaves the registry when all tweens are ended; others stay', () => {
    const [plain, own] = [node(), node()];
    Tween.get(plain).to({ x: 10 }, 100);
    SuperTween.get(own).to({ x: 10 }, 100);
    TweenMgr.end();
    // An ended plain tween is inactive, so this pass leaves it registered with its target, ready
    // for more steps.
    TweenMgr.update(16);
    expect([plain.x, own.x]).toEqual([10, 10]);
    expect([TweenMgr.hasTween(plain), TweenMgr.hasTween(own)]).toEqual([true, false]);
  });
});

describe('TweenMgr', () => {
  it('keeps a pass in order while steps remove and add tweens', () => {
    const [a, b, c] = [node(), node(), node()];
    Tween.get(a).call(() => {
      Tween.removeTween(b);
      Tween.get(a).to({ y: 10 }, 100);
    });
    const removed = Tween.get(b).to({ x: 10 }, 100);
    const last = Tween.get(c).to({ x: 10 }, 100);
    // The pass counts three entries at its start: b's is emptied before its turn, and a's new
    // tween, the fourth, waits for the next pass.
    TweenMgr.update(50);
    expect([a.y, b.x, c.x]).toEqual([0, 0, 5]);
    expect([removed.target, TweenMgr.hasTween(b)]).toEqual([undefined, false]);
    TweenMgr.update(20);
    expect([a.y, c.x]).toEqual([2, 7]);
    expect(TweenMgr.getTweenByID(last.id)).toBe(last);
  });

  it('forgets every tween of a target, and of all targets', () => {
    const [a, b] = [node(), node()];
    Tween.get(a).to({ x: 10 }, 100);
    Tween.get(b).to({ x: 10 }, 100);
    // Now a has entries on both sides of b's, so the removal has to search on past the first
    // match.
    Tween.get(a).to({ y: 10 }, 100);
    Tween.removeTween(a);
    TweenMgr.update(50);
    expect([a.x, a.y, b.x]).toEqual([0, 0, 5]);
    TweenMgr.removeAllTweens();
    TweenMgr.update(50);
    expect([b.x, TweenMgr.tweenArr.length, TweenMgr.targetArr.length]).toEqual([5, 0, 0]);
  });
});

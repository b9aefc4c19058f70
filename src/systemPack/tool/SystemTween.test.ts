/*
 * Builds tweens on plain objects, steps them by passing milliseconds to `SystemTweenMgr.update`,
 * and reads the objects' fields afterwards. The registry is static, so the hook after each test
 * empties it; otherwise a tween left unfinished would be stepped by the next test too.
 */
import { afterEach, expect, it } from 'vitest';
import { SystemTween } from './SystemTween';
import { SystemTweenMgr } from './SystemTweenMgr';

const node = () => ({ x: 0, alpha: 1 });

afterEach(() => SystemTween.removeAllTween());

it('goes from where the target is when the tween is made, later steps from where it is then', () => {
  const target = node();
  const tween = SystemTween.get(target).to({ x: 10 }, 100).to({ alpha: 0 }, 100);
  target.x = 50;
  target.alpha = 0.5;
  SystemTweenMgr.update(50);
  expect(target.x).toBe(5);
  // The first step uses 50 of these 100 ms, the second gets the rest: half its length, so alpha
  // goes from 0.5 to 0.25.
  SystemTweenMgr.update(100);
  expect([target.x, target.alpha]).toEqual([10, 0.25]);
  SystemTweenMgr.update(100);
  expect([target.alpha, tween.target, SystemTweenMgr.hasTween(target)]).toEqual([0, undefined, false]);
});

it('shows the end of a step without a length, also in a frame without time', () => {
  const target = node();
  SystemTween.get(target)
    .to({ x: 10 }, 'soon' as never)
    .to({ alpha: 0 }, 0);
  SystemTweenMgr.update(0);
  expect(target).toEqual({ x: 10, alpha: 0 });
});

it('tells saves where its target will be', () => {
  const [target, idle] = [node(), node()];
  SystemTween.get(target).to({ x: 10 }, 100).to({ x: 20, alpha: 0 }, 100);
  SystemTween.get(target).to({ alpha: 0.5 }, 100);
  SystemTween.get(idle).wait(100);
  // Later tweens win where ends overlap: alpha 0.5 replaces 0.
  expect([target, idle, node()].map(each => SystemTweenMgr.getEndProp(each))).toEqual([
    { x: 20, alpha: 0.5 },
    {},
    null,
  ]);
});

it('lets go of what is stopped or removed, also by another tween in the same frame', () => {
  const [first, second, third] = [node(), node(), node()];
  const stopped = SystemTween.get(third).to({ x: 10 }, 100);
  SystemTween.get(first)
    .to({ x: 10 }, 40)
    .call(() => {
      // Reached after 40 of the 50 ms; if the chain went on, the remaining 10 would bring x back
      // to 0.
      SystemTween.removeTween(first);
      SystemTween.removeTween(second);
    })
    .to({ x: 0 }, 10);
  SystemTween.get(second).to({ x: 10 }, 100);
  stopped.stop();
  SystemTweenMgr.update(50);
  // The update before has dropped this tween from the registry, so starting it again moves
  // nothing.
  stopped.start();
  SystemTweenMgr.update(50);
  expect([first.x, second.x, third.x]).toEqual([10, 0, 0]);
});

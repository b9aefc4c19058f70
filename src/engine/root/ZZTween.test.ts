import { afterEach, describe, expect, it } from 'vitest';
import { NqCommon } from '../sal/NqCommon';
import { TweenMgr } from './TweenMgr';
import { ZZTween, type ZZTweenTarget } from './ZZTween';

const sprite = () =>
  ({ x: 0, y: 0, alpha: 1, src: '', tweenId: null }) as ZZTweenTarget & Record<string, unknown>;

afterEach(() => {
  NqCommon.isRealView = false;
  TweenMgr.removeAllTweens();
  TweenMgr.update(0);
});

describe('ZZTween', () => {
  it('runs steps of different kinds side by side, then lets go of its target', () => {
    const target = sprite();
    const tween = ZZTween.get(target).moveTo(10, 20, 100).fadeTo(0, 50);
    expect(ZZTween.get(target)).toBe(tween);
    TweenMgr.update(25);
    expect([target.x, target.y, target.alpha]).toEqual([2.5, 5, 0.5]);
    TweenMgr.update(50);
    expect([target.x, target.alpha, target.tweenId]).toEqual([7.5, 0, tween.id]);
    TweenMgr.update(50);
    expect([target.x, target.tweenId, tween.target]).toEqual([10, null, undefined]);
    expect(ZZTween.get(target).id).toBeGreaterThan(tween.id);
  });

  it('lets a new step of a kind take over where the running one stands', () => {
    const target = sprite();
    ZZTween.get(target).moveTo(10, 0, 100).registFrameAnim(['a', 'b'], 100);
    TweenMgr.update(50);
    ZZTween.get(target).moveTo(0, 0, 100).registFrameAnim(['c', 'd'], 100);
    TweenMgr.update(20);
    expect([target.x, target.src]).toEqual([4, 'c']);
  });

  it('keeps to the clock while animations are off', () => {
    const target = sprite();
    ZZTween.get(target).moveTo(10, 0, 100);
    NqCommon.isRealView = true;
    TweenMgr.update(50);
    expect(target.x).toBe(5);
  });

  it('ends at once and can be removed', () => {
    const [ended, removed] = [sprite(), sprite()];
    ZZTween.get(ended).moveTo(10, 0, 100).end();
    ended.x = 3;
    ZZTween.get(ended).fadeTo(0, 100);
    ZZTween.get(removed).moveTo(10, 0, 100);
    ZZTween.removeTween(removed);
    TweenMgr.update(50);
    expect([ended.x, ended.alpha]).toEqual([3, 0.5]);
    expect([removed.x, removed.tweenId]).toEqual([0, null]);
    expect(ZZTween.get(null)).toBeUndefined();
  });
});

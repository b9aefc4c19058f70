import type { Tween } from './Tween';

/**
 * The registry of running tweens, stepped once a frame. It imports nothing at run time, so display nodes can
 * take their tweens out of it when they go (`removeTweensByTarget`).
 *
 * Removing a tween only empties its entry: a pass may be under way, and its positions must hold until its end.
 */
export class TweenMgr {
  /** Entry i of one list belongs to entry i of the other. */
  static readonly targetArr: (object | null)[] = [];
  static readonly tweenArr: (Tween | null)[] = [];
  /** Tweens removed since the last pass, disposed after the next one. */
  static readonly removeTweenArr: Tween[] = [];
  static dataChange = false;

  static registTween(tween: Tween, target: object): void {
    TweenMgr.tweenArr.push(tween);
    TweenMgr.targetArr.push(target);
  }

  /** Whether something moves the target; tests ask. */
  static hasTween(target: object | null | undefined): boolean {
    return target != null && TweenMgr.targetArr.includes(target);
  }

  /** Steps every tween that stood here when the pass began; `delta` in ms. */
  static update(delta: number): void {
    const { tweenArr } = TweenMgr;
    const count = tweenArr.length;
    for (let i = 0; i < count; i++) {
      const tween = tweenArr[i];
      if (tween?.isPlay) tween.update(delta);
    }
    if (TweenMgr.dataChange) TweenMgr._sweep();
  }

  static getTweenByID(id: number): Tween | undefined {
    for (const tween of TweenMgr.tweenArr) if (tween?.id === id) return tween;
    return undefined;
  }

  /** Called for every display node that is disposed. */
  static removeTweensByTarget(target: object): void {
    const { targetArr } = TweenMgr;
    for (let at = targetArr.indexOf(target); at >= 0; at = targetArr.indexOf(target, at + 1)) {
      TweenMgr._empty(at);
    }
  }

  static removeTween(tween: Tween): void {
    const at = TweenMgr.tweenArr.indexOf(tween);
    if (at >= 0) TweenMgr._empty(at);
  }

  /** Tests begin with it. */
  static removeAllTweens(): void {
    for (let at = 0; at < TweenMgr.tweenArr.length; at++) if (TweenMgr.tweenArr[at]) TweenMgr._empty(at);
  }

  /** Ends every tween at once, as at the end of a chapter. */
  static end(): void {
    const { tweenArr } = TweenMgr;
    const count = tweenArr.length;
    for (let i = 0; i < count; i++) tweenArr[i]?.end();
  }

  private static _empty(at: number): void {
    const tween = TweenMgr.tweenArr[at]!;
    tween.isActive = false;
    TweenMgr.removeTweenArr.push(tween);
    TweenMgr.tweenArr[at] = null;
    TweenMgr.targetArr[at] = null;
    TweenMgr.dataChange = true;
  }

  private static _sweep(): void {
    const { tweenArr, targetArr, removeTweenArr } = TweenMgr;
    let kept = 0;
    for (let at = 0; at < tweenArr.length; at++) {
      if (!tweenArr[at]) continue;
      tweenArr[kept] = tweenArr[at];
      targetArr[kept++] = targetArr[at];
    }
    tweenArr.length = kept;
    targetArr.length = kept;
    while (removeTweenArr.length) removeTweenArr.pop()!.dispose();
    TweenMgr.dataChange = false;
  }
}

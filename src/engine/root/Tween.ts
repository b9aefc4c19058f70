import { NqCommon } from '../sal/NqCommon';
import { TweenChain } from './TweenChain';
import { TweenMgr } from './TweenMgr';

/** Something of a stage, which knows whether everything is there at once. */
interface Staged {
  readonly isAtOnce?: boolean;
}

/** The story's tweens, on the engine's clock: `Tween.get(node).to({ alpha: 1 }, 300).wait(500).call(next)`. */
export class Tween extends TweenChain {
  private static _lastId = 0;

  readonly id = ++Tween._lastId;

  /** Makes and registers a tween; none without a target. */
  static get(target: object, loop?: boolean): Tween;
  static get(target: object | null | undefined, loop?: boolean): Tween | undefined;
  static get(target: object | null | undefined, loop = false): Tween | undefined {
    if (!target) return undefined;
    const tween = new this(target, loop);
    TweenMgr.registTween(tween, target);
    return tween;
  }

  static removeTween(target: object | null | undefined): void {
    if (target) TweenMgr.removeTweensByTarget(target);
  }

  remove(): void {
    TweenMgr.removeTween(this);
  }

  protected override get _endsAtOnce(): boolean {
    return (this.target as Staged).isAtOnce ?? !NqCommon.isPlayAnim;
  }
}

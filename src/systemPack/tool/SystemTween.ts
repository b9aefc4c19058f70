import { Ease, type Easing } from '../../engine/root/Ease';
import { TweenChain } from '../../engine/root/TweenChain';
import type { TweenProps } from '../../engine/root/TweenEvent';
import type { TweenObjEvent } from '../../engine/root/TweenObjEvent';
import type { Movement } from './movement';
import { SystemTweenMgr } from './SystemTweenMgr';

/**
 * The tweens of system scenes, on the package's clock: `SystemTween.get(widget).to({ alpha: 0 }, 300).call(next)`. One
 * that was stopped leaves the registry with the next frame, and its target as it is.
 */
export class SystemTween extends TweenChain {
  private static _lastId = 0;

  readonly id = ++SystemTween._lastId;
  /** Of a widget's movement: saves hold it. */
  movement?: Movement;
  private readonly _ends: TweenProps = {};

  static get(target: object, loop?: boolean): SystemTween;
  static get(target: object | null | undefined, loop?: boolean): SystemTween | undefined;
  static get(target: object | null | undefined, loop = false): SystemTween | undefined {
    if (!target) return undefined;
    const tween = new SystemTween(target, loop);
    SystemTweenMgr.registTween(tween);
    return tween;
  }

  static removeTween(target: object | null | undefined): void {
    if (target) SystemTweenMgr.removeTweensByTarget(target);
  }

  static removeAllTween(): void {
    SystemTweenMgr.removeAllTweens();
  }

  /** The first step goes from where the target is now, later ones from where it is when their turn comes. */
  override to(props: TweenProps, duration: number, ease: Easing = Ease.normal): this {
    super.to(props, Number(duration) || 0, ease);
    Object.assign(this._ends, props);
    const [first] = this.eventArr;
    if (this.target && this.eventArr.length === 1) (first as TweenObjEvent).begin(this.target);
    return this;
  }

  override wait(duration: number): this {
    return super.wait(Number(duration) || 0);
  }

  /** Where the target will be at last. */
  getEndProp(): TweenProps {
    return { ...this._ends };
  }

  override remove(): void {
    SystemTweenMgr.removeTween(this);
  }
}

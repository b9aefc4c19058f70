import { Ease } from './Ease';
import { Tween } from './Tween';
import type { TweenEvent, TweenProps } from './TweenEvent';
import { TweenMgr } from './TweenMgr';
import { TweenObjEvent } from './TweenObjEvent';

/** What a target needs so that its tween can be found again. */
export interface ZZTweenTarget {
  /** Id of the target's running tween. */
  tweenId?: number | null;
}

/**
 * The one tween of its target, whose steps run side by side: a new step of a kind takes over from the running
 * one of that kind, and the others go on. It goes by the clock alone, also while animations are off.
 */
export class ZZTween extends Tween {
  /** The target's tween, made when there is none. */
  static override get(target: ZZTweenTarget): ZZTween;
  static override get(target: ZZTweenTarget | null | undefined): ZZTween | undefined;
  static override get(target: ZZTweenTarget | null | undefined): ZZTween | undefined {
    if (!target) return undefined;
    const running = target.tweenId ? TweenMgr.getTweenByID(target.tweenId) : undefined;
    if (running) return running as ZZTween;
    const tween = new ZZTween(target);
    TweenMgr.registTween(tween, target);
    target.tweenId = tween.id;
    return tween;
  }

  /** Removes every tween of the target, of whatever class. */
  static override removeTween(target: ZZTweenTarget | null | undefined): void {
    if (!target) return;
    target.tweenId = null;
    TweenMgr.removeTweensByTarget(target);
  }

  moveTo(x: number, y: number, ms: number): this {
    return this._change('moveto', { x, y }, ms);
  }

  fadeTo(alpha: number, ms: number): this {
    return this._change('fadeto', { alpha }, ms);
  }

  scaleTo(scaleX: number, scaleY: number, ms: number): this {
    return this._change('scaleto', { scaleX, scaleY }, ms);
  }

  rotationTo(rotation: number, ms: number): this {
    return this._change('rotateto', { rotation }, ms);
  }

  moveInnerTo(innerX: number, innerY: number, ms: number): this {
    return this._change('innerto', { innerX, innerY }, ms);
  }

  /** Every step gets the whole time; what one has left over when it is done is dropped. */
  override update(delta: number): void {
    const { eventArr } = this;
    if (!eventArr.length) return;
    for (let i = eventArr.length - 1; i >= 0 && this.isActive; i--) {
      const event = eventArr[i];
      if (!event.finish) event.exe(this.target!, delta);
      if (event.finish) this._drop(event);
    }
    if (this.isActive && !eventArr.length) this.remove();
  }

  override remove(): void {
    const target = this.target as ZZTweenTarget | undefined;
    if (target) target.tweenId = null;
    super.remove();
  }

  protected override _add(event: TweenEvent): this {
    const running = event.type && this.eventArr.find(({ type }) => type === event.type);
    if (running) this._drop(running);
    return super._add(event);
  }

  private _change(type: string, props: TweenProps, ms: number): this {
    return this._add(new TweenObjEvent(props, ms, Ease.normal, type));
  }

  private _drop(event: TweenEvent): void {
    const at = this.eventArr.indexOf(event);
    if (at >= 0) this.eventArr.splice(at, 1);
  }
}

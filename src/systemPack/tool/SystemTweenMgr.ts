import type { TweenProps } from '../../engine/root/TweenEvent';
import type { SystemTween } from './SystemTween';

/** The running tweens of system scenes, stepped once a frame. */
export class SystemTweenMgr {
  /** Each change puts a new list in place, so that a step under way keeps its own. */
  private static _tweens: readonly SystemTween[] = [];

  static registTween(tween: SystemTween): void {
    SystemTweenMgr._tweens = [...SystemTweenMgr._tweens, tween];
  }

  /** Steps every tween that stood here when the step began; in milliseconds. */
  static update(elapsed: number): void {
    for (const tween of SystemTweenMgr._tweens) {
      if (tween.isPlay) tween.update(elapsed);
      else SystemTweenMgr._tweens = SystemTweenMgr._tweens.filter(each => each !== tween);
    }
  }

  static removeTween(tween: SystemTween): void {
    SystemTweenMgr._remove(each => each === tween);
  }

  static removeTweensByTarget(target: object): void {
    SystemTweenMgr._remove(each => each.target === target);
  }

  static removeAllTweens(): void {
    SystemTweenMgr._remove(() => true);
  }

  /** Where the tweens of a target will leave it; none when it has no tween. */
  static getEndProp(target: object): TweenProps | null {
    const tweens = SystemTweenMgr.tweensOf(target);
    return tweens.length > 0 ? Object.assign({}, ...tweens.map(tween => tween.getEndProp())) : null;
  }

  static tweensOf(target: object): SystemTween[] {
    return SystemTweenMgr._tweens.filter(each => each.target === target);
  }

  static hasTween(target: object | null | undefined): boolean {
    return SystemTweenMgr._tweens.some(each => each.target === target);
  }

  static getTweenByID(id: number): SystemTween | undefined {
    return SystemTweenMgr._tweens.find(each => each.id === id);
  }

  private static _remove(isMeant: (tween: SystemTween) => boolean): void {
    const removed = SystemTweenMgr._tweens.filter(isMeant);
    if (removed.length === 0) return;
    SystemTweenMgr._tweens = SystemTweenMgr._tweens.filter(each => !isMeant(each));
    for (const tween of removed) tween.dispose();
  }
}

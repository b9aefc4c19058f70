import type { HostAction } from '../../host/HostApi';
import type { Element } from '../../host/scene/Element';
import { ActionRunner } from '../../host/time/ActionRunner';
import { makeStep } from '../../host/time/makeStep';

/** Sums of frame times are off by less, in milliseconds. */
const ROUNDING = 0.5;

/**
 * Actions as other hosts may run them: each plays to its end, also when a later one changes the same property, and none
 * ends before the next frame.
 */
export class LooseActions extends ActionRunner {
  private _loose: { element: Element; play: (now: number) => boolean; onDone?: (() => void) | null }[] = [];

  override run(element: Element, action: HostAction, start: number, onDone?: (() => void) | null): void {
    const step = makeStep(action);
    const play = (now: number) => {
      const isOver = now - start >= step.duration - ROUNDING;
      step.play(element, isOver ? step.duration : Math.max(now - start, 0), step.properties);
      return isOver;
    };
    this._loose.push({ element, play, onDone });
  }

  override stop(element: Element): void {
    this._loose = this._loose.filter(each => each.element !== element);
  }

  override step(now: number): void {
    const ended = this._loose.filter(({ element, play }) => !element.destroyed && play(now));
    this._loose = this._loose.filter(each => !each.element.destroyed && !ended.includes(each));
    for (const { onDone } of ended) onDone?.();
  }
}

/*
 * Joins several steps into one that changes all their properties and lasts until the latest of
 * them ends.
 */
import type { Element } from '../scene/Element';
import type { ActionStep } from './ActionStep';

/** Several steps at once, or one after another. */
export class StepList implements ActionStep {
  readonly properties: number;
  readonly duration: number;
  /** When each step begins. */
  private readonly _starts: number[] = [];

  constructor(
    private readonly _steps: ActionStep[],
    inTurn: boolean,
  ) {
    let end = 0;
    let properties = 0;
    for (const step of _steps) {
      const start = inTurn ? end : 0;
      this._starts.push(start);
      end = Math.max(end, start + step.duration);
      properties |= step.properties;
    }
    this.properties = properties;
    this.duration = end;
  }

  play(element: Element, time: number, owned: number): void {
    for (let i = 0; i < this._steps.length; i++) {
      // A property change reads its start values when first played, so a step mustn't be played
      // early. Those already over are played again, which brings them to their targets before the
      // next begins.
      if (time < this._starts[i]) continue;
      this._steps[i].play(element, time - this._starts[i], owned);
    }
  }
}

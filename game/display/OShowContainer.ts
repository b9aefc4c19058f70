import { FPS } from '../runtime/globals';
import {
  type ActionDescription,
  type HostAction,
  type HostElement,
  host,
  type MaybeElement,
} from '../runtime/host';
import { OContainer } from './OContainer';

/** Half a frame: the steps in which a bubble comes in. */
const STEP_MS = 1000 / (2 * FPS);
/** How far a bubble can be seen when it has just begun to come in. */
const FAINT = 75 / 255;
/** The side of somebody who writes on the right. */
const RIGHT = 3;

/** A container that shows nothing beyond its area, with the ways in which a bubble of a chat comes in. */
export class OShowContainer extends OContainer {
  constructor(width: number, height: number) {
    super(width, height);
  }

  protected override _createElement(width: number, height: number): HostElement {
    return host.SALShowContainer(width, height);
  }

  effectFadeIn(alpha: number): void {
    this._play(fade(FAINT, 5), fade(alpha / 255, 2));
  }

  effectSameSideIn(direction: number, alpha: number, x: number, y: number): void {
    const side = sideOf(direction);
    this._play(
      together(fade(FAINT, 6), move(x + 40 * side, y, 6)),
      together(fade(alpha / 255, 4), move(x + 50 * side, y, 4)),
    );
  }

  effectSameSideScale(direction: number, x: number, y: number, width: number): void {
    const side = sideOf(direction);
    const start = side > 0 ? x + 50 : x - 50 + 0.7 * width;
    this._play(together(zoom(0.3, 8), move(start, y, 8)), together(zoom(1, 2), move(x + 50 * side, y, 2)));
  }

  effectDownIn(alpha: number, x: number, y: number): void {
    this._play(
      together(fade(FAINT, 5), move(x, y - 30, 5)),
      together(fade(alpha / 255, 7), move(x, y - 50, 7)),
    );
  }

  /** The bubble and what it says cross on their way in. */
  effectCrossIn(
    direction: number,
    alpha: number,
    x: number,
    y: number,
    content: MaybeElement,
    contentX: number,
    contentY: number,
  ): void {
    const side = sideOf(direction);
    const crossing = [move(contentX - 100 * side, contentY, 3), move(contentX - 140 * side, contentY, 9)];
    host.SAL_runAction(content, inTurn(crossing));
    this._play(
      together(fade(FAINT, 3), move(x + 50 * side, y, 3)),
      together(fade(alpha / 255, 9), move(x + 70 * side, y, 9)),
    );
  }

  effectElastic(direction: number, alpha: number, x: number, y: number): void {
    const side = sideOf(direction);
    this._play(
      together(fade(FAINT, 2), move(x + 40 * side, y, 2)),
      together(fade(alpha / 255, 4), move(x + 70 * side, y, 4)),
      together(fade(alpha / 255, 8), move(x + 50 * side, y, 8)),
    );
  }

  /** Opens from the side of who writes, a little too far at first. */
  effectExtend(direction: number, x: number, y: number, width: number): void {
    const at = (scale: number) => (sideOf(direction) > 0 ? x : x - scale * width);
    const stages: [scale: number, steps: number][] = [
      [0.3, 2],
      [1.1, 5],
      [1, 6],
    ];
    this._play(...stages.map(([scale, steps]) => together(zoom(scale, steps), move(at(scale), y, steps))));
  }

  private _play(...stages: HostAction[]): void {
    host.SAL_runAction(this.element, inTurn(stages));
  }
}

function sideOf(direction: number): 1 | -1 {
  return direction > 0 && direction < RIGHT ? 1 : -1;
}

function timed(steps: number, description: ActionDescription): HostAction {
  return host.SALAction({ ...description, duration: steps * STEP_MS });
}

function fade(opacity: number, steps: number): HostAction {
  return timed(steps, { type: 'fadeTo', opacity });
}

function move(targetX: number, targetY: number, steps: number): HostAction {
  return timed(steps, { type: 'moveTo', targetX, targetY });
}

function zoom(scale: number, steps: number): HostAction {
  return timed(steps, { type: 'zoomTo', targetX: scale, targetY: scale });
}

function together(...actions: HostAction[]): HostAction {
  return host.SALAction({ type: 'group', actions });
}

function inTurn(actions: HostAction[]): HostAction {
  return host.SALAction({ type: 'sequence', actions });
}

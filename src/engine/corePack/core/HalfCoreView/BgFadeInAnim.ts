import type { LSprite } from '../../../root/LSprite';
import { SuperTween } from '../../../root/SuperTween';
import { isAcross, type Overhang, overhangOf, type Side } from './sides';

// Numbers of the ways in which a background comes in; all others show it at once
const ONE_AFTER_THE_OTHER = 1;
const OVER_THE_OLD = 2;
export const SPEED_LINES = 3;
const FIRST_JUMP = 9;

/** Where a background goes that pushes the old one out, or jumps over it. */
const DIRECTIONS: Record<number, Side | undefined> = {
  5: 'left',
  6: 'right',
  7: 'top',
  8: 'bottom',
  9: 'left',
  10: 'right',
  11: 'top',
  12: 'bottom',
};

/** Milliseconds. */
const ENTRY_TIME = 1000;

/** Milliseconds by the way in which a background goes; all others take it away at once. */
const EXIT_TIMES: Record<number, number | undefined> = { 1: 1000, 2: 2000, 3: 4000 };

/** The steps of a jump: how far it springs back from its goal, as a fraction of the screen, and milliseconds. */
const JUMP_STEPS: readonly [back: number, time: number][] = [
  [0, 330],
  [0.05, 140],
  [0, 120],
  [0.01, 100],
  [0, 80],
];

/** How a new background comes in and how the last one goes, in engine time. */
export class BgFadeInAnim implements Overhang {
  constructor(
    readonly diffX: number,
    readonly diffY: number,
  ) {}

  /** Starts an entry; the new background is there at the end of the answered tween, to which more can be added. */
  exe(type: number, outgoing: LSprite | null, incoming: LSprite, speedLines?: LSprite): SuperTween {
    const direction = this.getMoveType(type);
    if (direction && type >= FIRST_JUMP) return this._jump(incoming, direction);
    if (direction) return this._push(outgoing, incoming, direction);
    if (type === ONE_AFTER_THE_OTHER) return this._fadeAfter(outgoing, incoming);
    if (type === OVER_THE_OLD) return this._fadeOver(incoming);
    if (type === SPEED_LINES && speedLines) return this._sweep(incoming, speedLines);
    return SuperTween.get(incoming);
  }

  /** Fades a background away; it stays where it is. */
  outAnim(picture: LSprite, type?: number): SuperTween {
    return SuperTween.get(picture).to({ alpha: 0 }, EXIT_TIMES[type ?? 0] ?? 0);
  }

  /** The side towards which an entry goes; none for those that stand still. */
  getMoveType(type?: number): Side | undefined {
    return DIRECTIONS[type ?? 0];
  }

  private _fadeAfter(outgoing: LSprite | null, incoming: LSprite): SuperTween {
    SuperTween.get(outgoing)?.to({ alpha: 0 }, ENTRY_TIME);
    incoming.alpha = 0;
    return SuperTween.get(incoming).wait(ENTRY_TIME).to({ alpha: 1 }, ENTRY_TIME);
  }

  private _fadeOver(incoming: LSprite): SuperTween {
    incoming.alpha = 0;
    return SuperTween.get(incoming).to({ alpha: 1 }, ENTRY_TIME);
  }

  /** Speed lines rush over the screen, and the new background stands there when they are in its middle. */
  private _sweep(incoming: LSprite, speedLines: LSprite): SuperTween {
    incoming.visible = false;
    SuperTween.get(incoming)
      .wait(ENTRY_TIME / 2)
      .call(() => {
        incoming.visible = true;
      });
    speedLines.middleTB = 0;
    speedLines.left = 1;
    speedLines.visible = true;
    return SuperTween.get(speedLines).to({ right: 1 }, ENTRY_TIME);
  }

  /** Both go as far as a usual background is long, so that the old one is out when the new one is in. */
  private _push(outgoing: LSprite | null, incoming: LSprite, direction: Side): SuperTween {
    const axis = isAcross(direction) ? 'x' : 'y';
    const way = (isAcross(direction) ? 1 + this.diffX : 1 + this.diffY) * signOf(direction);
    if (outgoing) SuperTween.get(outgoing).to({ [axis]: outgoing[axis] + way }, ENTRY_TIME);
    return SuperTween.get(incoming).to({ [axis]: this._goal(incoming, direction) }, ENTRY_TIME);
  }

  private _jump(incoming: LSprite, direction: Side): SuperTween {
    const axis = isAcross(direction) ? 'x' : 'y';
    const goal = this._goal(incoming, direction);
    const jump = SuperTween.get(incoming);
    for (const [back, time] of JUMP_STEPS) jump.to({ [axis]: goal - back * signOf(direction) }, time);
    return jump;
  }

  /** The edge that comes in first ends as far beyond the screen as that of a centred picture. */
  private _goal(incoming: LSprite, direction: Side): number {
    const overhang = overhangOf(incoming, direction, this);
    if (signOf(direction) < 0) return -overhang;
    return (isAcross(direction) ? incoming.x : incoming.y) + 1 + overhang;
  }
}

/** -1 when positions get smaller on the way. */
function signOf(direction: Side): number {
  return direction === 'left' || direction === 'top' ? -1 : 1;
}

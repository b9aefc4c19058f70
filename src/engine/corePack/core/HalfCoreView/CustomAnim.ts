import { Ease, type Easing } from '../../../root/Ease';
import type { LSprite } from '../../../root/LSprite';
import { SuperTween } from '../../../root/SuperTween';
import type { ChangeBg, ChangeBgTween } from '../cmdEvent/ChangeBg';
import { OPPOSITE, type Overhang, overhangOf, type Side } from './sides';

/** Which side of the picture comes into view, by the direction of a leg. */
const SIDES: Record<number, Side | undefined> = { 1: 'top', 2: 'bottom', 3: 'left', 4: 'right' };

const EASINGS: Record<number, Easing | undefined> = { 1: Ease.normal, 2: Ease.cubicIn, 3: Ease.cubicOut };

/** In place of the number of rounds. */
export const ENDLESS = 0;

/**
 * Moves the camera over a background that is larger than the screen: each leg goes on until one side of the picture
 * is in view. At either end as much of the picture stays beyond the screen as of one that is centred.
 */
export class CustomAnim implements Overhang {
  constructor(
    readonly diffX: number,
    readonly diffY: number,
  ) {}

  /** Starts the move of a command. `callback` runs at its end; a move without end, or one that is stopped, has none. */
  exe(picture: LSprite, command: ChangeBg, callback: () => void): SuperTween {
    const { animationTween, twExeTime } = command;
    const move = SuperTween.get(picture, true);
    for (const leg of animationTween) {
      move.to(this.getMoveObj(leg, picture), leg.moveTime, EASINGS[leg.moveSpeedType]);
    }
    return move.call(() => {
      const isOver = move.time >= twExeTime || !move.isActive;
      if (twExeTime === ENDLESS || !isOver) return;
      move.remove();
      callback();
    });
  }

  /** The side that a leg brings into view; none without a leg. */
  getMoveType(leg?: ChangeBgTween): Side | undefined {
    return leg && SIDES[leg.moveDirection];
  }

  /** Puts the picture where the leg begins, with the opposite side in view. */
  initTarget(leg: ChangeBgTween, picture: LSprite): void {
    const side = this.getMoveType(leg);
    if (side) picture[OPPOSITE[side]] = -overhangOf(picture, side, this);
  }

  /** Where a leg ends, as a property of the picture. */
  getMoveObj(leg: ChangeBgTween, picture: LSprite): Partial<Record<Side, number>> {
    const side = this.getMoveType(leg);
    return side ? { [side]: -overhangOf(picture, side, this) } : {};
  }
}

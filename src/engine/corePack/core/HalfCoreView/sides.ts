import type { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';

/** A side of the screen; display nodes have a property of each name, the distance from that side. */
export type Side = 'left' | 'right' | 'top' | 'bottom';

/** What of a usual background lies beyond each edge when it's centred, as fractions of the screen. */
export interface Overhang {
  readonly diffX: number;
  readonly diffY: number;
}

export const OPPOSITE: Readonly<Record<Side, Side>> = {
  left: 'right',
  right: 'left',
  top: 'bottom',
  bottom: 'top',
};

export function isAcross(side: Side): boolean {
  return side === 'left' || side === 'right';
}

/**
 * How far the edges of a background lie beyond the screen, as a fraction of it, where its way begins or ends: as far as
 * those of a usual picture in the middle. A picture that isn't so large stays in the middle, or it would bare the stage.
 */
export function overhangOf(picture: LSprite, side: Side, { diffX, diffY }: Overhang): number {
  const [length, usual] = isAcross(side)
    ? [(picture.width * picture.scaleX) / WindowStatic.SCREEN_WIDTH, diffX]
    : [(picture.height * picture.scaleY) / WindowStatic.SCREEN_HEIGHT, diffY];
  return Math.min(usual, Math.max(length - 1, 0) / 2);
}

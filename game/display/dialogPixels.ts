import { rt } from '../runtime/globals';

/** The shorter side of the works for which dialogs are laid out. */
const SHORT_SIDE = 540;

/** A length within a dialog: those of larger works are larger, so that they are as easy to read and to tap. */
export function dialogPixels(length: number): number {
  const shortSide = Math.min(rt.gGameWidth, rt.gGameHeight);
  return Math.round(length * Math.max(1, shortSide / SHORT_SIDE));
}

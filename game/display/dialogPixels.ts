import { rt } from '../runtime/globals';

/** The shorter side of the works for which dialogs are laid out. */
const SHORT_SIDE = 540;

/** How much larger dialogs are in larger works, so that they're as easy to read and to tap. */
export function dialogScale(): number {
  return Math.max(1, Math.min(rt.gGameWidth, rt.gGameHeight) / SHORT_SIDE);
}

/** A length within a dialog. */
export function dialogPixels(length: number): number {
  return Math.round(length * dialogScale());
}

/** What a thumb covers, in pixels of the work as a phone shows it: 44 of the phone's own. */
export function thumbPixels(): number {
  return dialogPixels(64);
}

import type { LDisplayObject } from '../../../root/LDisplayObject';
import { WindowStatic } from '../../../root/WindowStatic';

/**
 * Texts of the wide layout, whoever speaks: large and white on a dark band across the whole screen. Lengths are design
 * pixels, but counted from the edges of the screen.
 */

export const WIDE_FONT_SIZE = 80;
export const WIDE_BAND_OPACITY = 0.6;
/** Where the band ends, as a fraction of the screen. */
export const WIDE_BAND_END = 0.95;
/** Between the text and the sides of the screen. */
export const WIDE_MARGIN = 200;

export function wideScreenWidth(): number {
  return WindowStatic.SCREEN_WIDTH / WindowStatic.BASE_RATIO_SCALE;
}

export function wideTextWidth(): number {
  return wideScreenWidth() - 2 * WIDE_MARGIN;
}

/** Has the parts of a box count their places from the edges of the screen. */
export function standOnScreen(box: LDisplayObject): void {
  for (const part of box.childList) part.isUseInnerDiff = false;
}

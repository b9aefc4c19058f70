import type { LDisplayObject } from '../../../../root/LDisplayObject';
import { WindowStatic } from '../../../../root/WindowStatic';
import { BookUIStatic } from '../BookUIStatic';

/** Design pixels that entries stand left of the look's margin. */
export const MARGIN_CORRECTION = 14;

/**
 * A height as a fraction of the screen, without parts of a pixel: wherever the page has come from, its texts are drawn
 * alike.
 */
export function wholePixels(fraction: number): number {
  const { SCREEN_HEIGHT } = BookUIStatic;
  return Math.round(fraction * SCREEN_HEIGHT) / SCREEN_HEIGHT;
}

/** Puts a part to a place within its entry, in design pixels. */
export function place(part: LDisplayObject, x: number, y: number): void {
  const scale = WindowStatic.BASE_RATIO_SCALE;
  part.x = (x * scale) / BookUIStatic.SCREEN_WIDTH;
  part.y = wholePixels((y * scale) / BookUIStatic.SCREEN_HEIGHT);
}

/** Puts a part that is so many screen pixels wide into the middle of the page. */
export function centre(part: LDisplayObject, width: number): void {
  part.x = (BookUIStatic.SCREEN_WIDTH - width) / 2 / BookUIStatic.SCREEN_WIDTH;
}

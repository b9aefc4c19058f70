import type { LDisplayObject } from '../../../../root/LDisplayObject';
import { WindowStatic } from '../../../../root/WindowStatic';
import { BookUIStatic } from '../BookUIStatic';

/** Design pixels that entries stand left of the look's margin. */
export const MARGIN_CORRECTION = 14;

/** Puts a part to a place within its entry, in design pixels. */
export function place(part: LDisplayObject, x: number, y: number): void {
  const scale = WindowStatic.BASE_RATIO_SCALE;
  part.x = (x * scale) / BookUIStatic.SCREEN_WIDTH;
  part.y = (y * scale) / BookUIStatic.SCREEN_HEIGHT;
}

/** Puts a part that is so many screen pixels wide into the middle of the page. */
export function centre(part: LDisplayObject, width: number): void {
  part.x = (BookUIStatic.SCREEN_WIDTH - width) / 2 / BookUIStatic.SCREEN_WIDTH;
}

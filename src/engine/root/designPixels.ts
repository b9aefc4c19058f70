import { WindowStatic } from './WindowStatic';

/** A length in design pixels as a fraction of the screen's width, as the positions of nodes are given. */
export const across = (pixels: number): number =>
  (pixels * WindowStatic.BASE_RATIO_SCALE) / WindowStatic.SCREEN_WIDTH;

/** A length in design pixels as a fraction of the screen's height. */
export const down = (pixels: number): number =>
  (pixels * WindowStatic.BASE_RATIO_SCALE) / WindowStatic.SCREEN_HEIGHT;

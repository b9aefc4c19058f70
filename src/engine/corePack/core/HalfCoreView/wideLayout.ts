import { STATIC_RES } from '../../../resources/STATIC_RES';
import type { LDisplayObject } from '../../../root/LDisplayObject';
import type { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import type { SpeechTextLook } from './halfLook';

/**
 * Texts of the wide layout, whoever speaks: large and white on a dark band across the whole screen, a speaker's name
 * above it. Lengths are design pixels, but counted from the edges of the screen.
 */

export const WIDE_FONT_SIZE = 80;
export const WIDE_TEXT_COLOUR = [255, 255, 255, 255];
/** What stays unstretched of the pictures of band and plate, which are plain and small. */
export const WIDE_INSETS = [4, 4, 4, 4];
/** Frames in which the band takes the height of a new text. */
export const WIDE_GROW_FRAMES = 15;
/** From the upper edge of the name's plate to that of the band. */
export const NAME_ABOVE_BAND = 150;

export const WIDE_BAND_OPACITY = 0.6;
/** Where the band ends, as a fraction of the screen. */
export const WIDE_BAND_END = 0.95;
/** Between the text and the sides of the screen. */
const TEXT_MARGIN = 200;

export function wideScreenWidth(): number {
  return WindowStatic.SCREEN_WIDTH / WindowStatic.BASE_RATIO_SCALE;
}

export function wideTextWidth(): number {
  return wideScreenWidth() - 2 * TEXT_MARGIN;
}

/** The room for whole lines in a box that was made for a smaller text. */
export function wideTextHeight({ max_height, line_spacing }: SpeechTextLook): number {
  const line = (WIDE_FONT_SIZE * line_spacing) / 100;
  return Math.max(Math.floor(max_height / line), 1) * line;
}

export function showBand(picture: LSprite): void {
  picture.alpha = WIDE_BAND_OPACITY;
  picture.src = STATIC_RES.get('engine/img/hehe/cgTextBgV2.png');
}

export function showPlate(picture: LSprite): void {
  picture.alpha = WIDE_BAND_OPACITY;
  picture.src = STATIC_RES.get('engine/img/hehe/姓名框.png');
}

/** Places a band of this height, and the text so far below its upper edge. */
export function placeBand(band: LSprite, height: number, text: LDisplayObject, textTop: number): void {
  const top = (WIDE_BAND_END * WindowStatic.SCREEN_HEIGHT) / WindowStatic.BASE_RATIO_SCALE - height;
  band.innerY = top;
  text.innerX = TEXT_MARGIN;
  text.innerY = top + textTop;
}

/** Has the parts of a box count their places from the edges of the screen. */
export function standOnScreen(box: LDisplayObject): void {
  for (const part of box.childList) part.isUseInnerDiff = false;
}

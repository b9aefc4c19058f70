import type { AtlasRect } from '../../file/UIData';

/**
 * What choices read of their mode's interface description. Lengths and positions are design pixels of a 1080 by 1920
 * screen, colours red, green, blue from 0 to 255, and rectangles lie in the description's atlas picture.
 */

/** A picture of an option, placed from the option's upper left corner. */
export interface OptionPictureLook {
  x: number;
  y: number;
  src: AtlasRect;
}

/** A bar that grows with the share of readers, up to the width of the options' area. */
export interface ShareBarLook extends OptionPictureLook {
  /** The parts that keep their thickness: left, right, top, bottom. */
  size_grid_group: readonly number[];
}

/** One option, and the list that they stand in: "diff_text" of the description. */
export interface ChoiceLook {
  /**
   * Where options may stand: left edge, upper edge, width and greatest height. Few options stand at its bottom, and
   * more than fit are scrolled; what leaves the area above or below is cut off.
   */
  viewport: { x: number; min_y: number; w: number; max_h: number };
  /** From one option to the next. */
  space: number;
  /** How much higher than the options the scene is told that they stand, when it makes room for them. */
  padding_top: number;
  /** Path of the sound with which the options come in. */
  show_se?: string;

  /** The title is centred in x, y, width, height; a long one shrinks, and breaks there. */
  diff_text_area: readonly [x: number, y: number, w: number, h: number];
  font_size: number;
  font_color: readonly number[];

  /** Behind an option, and behind the one that was chosen. The height of the first is that of the option. */
  bg_src0: OptionPictureLook;
  bg_src1: OptionPictureLook;
  /** Marks what the reader has chosen, now or in an earlier reading. */
  fingerprint: OptionPictureLook;

  // The share of readers, which only the reading platform's own page shows: of other options, and of the chosen one
  progress0: ShareBarLook;
  progress1: ShareBarLook;
  proportion_src0: OptionPictureLook;
  proportion_src1: OptionPictureLook;
  /** The share as a number. */
  proportion: { x: number; y: number; font_size: number; font_color: readonly number[] };
}

/** The times of choices, in milliseconds: part of "animation" of the description. */
export interface ChoiceTimes {
  /** The first option takes it to come in, and all options to leave. */
  ExButtonMoveTime?: number;
  /** The arrow below more options than fit takes it to vanish, and again to come back. */
  ExButtonArrowTime?: number;
}

/**
 * What illustrations and narrations read of their mode's interface description: "cg" and "aside". Lengths are design
 * pixels of a 1080 by 1920 screen.
 */
export interface BandLook {
  /** Room above and below the text on its band. */
  area: { top: number };
  font_size: number;
  /** Red, green, blue from 0 to 255. */
  font_color: readonly number[];
  /** The text's room: it breaks at the width, and scrolls beyond the height. */
  max_width: number;
  max_height: number;
  /** Height of a line in percent of the text's size. */
  line_space: number;
  /**
   * Three lines on the screen, as fractions of its height: a band hangs from the top line, stands on the bottom line,
   * or has the middle line in its middle or at its upper edge.
   */
  pos_y: { top: number; middle: number; bottom: number };
}

/** The times of both: part of "animation" of the description. */
export interface BandTimes {
  /** Frames that a band takes to the height of the next text. */
  asideScaleFrame: number;
  cgScaleFrame: number;
  /** Milliseconds in which a narration leaves, and in fast-forward. */
  asideFadeOutTime: number;
  asideQuickFadeOutTime: number;
  /** Milliseconds in which an illustration leaves in fast-forward; otherwise its command says. */
  cgQuickFadeOutTime: number;
}

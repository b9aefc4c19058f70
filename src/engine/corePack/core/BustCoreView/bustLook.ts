import type { AtlasRect } from '../../file/UIData';
import type { ChoiceLook, ChoiceTimes } from '../ExButton/choiceLook';
import type { MainNameLook, SpeechBackLook, SpeechTextLook } from '../HalfCoreView/halfLook';
import type { BandLook, BandTimes } from '../ShowCG/bandLook';

/**
 * What the bust screen reads of its mode's interface description. Lengths and positions are design pixels of a 1080 by
 * 1920 screen, and rectangles lie in the description's atlas picture. Speakers stand on the left or on the right;
 * places are those of the left one, and portrait, frame and plate of the right one stand as far from the right edge.
 */

/** The bubble, at the same place for both speakers, and the text in it. */
export interface BubbleLook extends SpeechTextLook {
  /** The bubble isn't narrower, however short its text is. */
  min_width: number;
  /**
   * Its styles, by the number that a line gives. Where one has room or a place of its own, later lines keep them until
   * another style says otherwise: either all of them have these fields or none. The mask, which lies over the upper
   * edge of a text that has scrolled, stands 20 lower than its place says.
   */
  back_srcs: readonly SpeechBackLook[];
}

/** The speaker's picture and the frame that lies behind it. */
export interface PortraitLook {
  /** The frame for each group of moods: 0 even, 1 glad, 2 upset, 3 moved. */
  mood: readonly { src: AtlasRect }[];
  /** Where the frame stands: its outer edge, and the height of what `head_anchor_y` says: 0 its top, 1 its foot. */
  back_x: number;
  back_y: number;
  head_anchor_y: number;
  /** The picture's lower outer corner, and its scale. */
  head_x: number;
  head_y: number;
  head_zoom: number;
}

/** Milliseconds, if nothing else is said. */
export interface BustTimes {
  /** A speaker slides in, and out. */
  fadeInTime: number;
  fadeInQuickTime: number;
  fadeOutTime: number;
  fadeOutQuickTime: number;
  /** Frames in which the bubble takes the size of a new text. */
  talkBgGridAni: number;
  /** The background moves to the side of the next speaker. */
  bgFadeInTime: number;
  /** From the command of an illustration or a narration with a text until it comes: the speaker leaves meanwhile. */
  cgFadeInTime: number;
  cgQuickFadeInTime: number;
  asideFadeInTime: number;
  asideQuickFadeInTime: number;
}

export interface BustLook {
  /** Path of the atlas on the resource server; the loader adds it. */
  pic_src?: string;
  animation: BustTimes & BandTimes & ChoiceTimes;
  role: {
    main_role_box: PortraitLook;
    /**
     * A name stands in the middle of its plate when the upper and lower text insets are 0. Here `min_width` is that of the
     * whole plate, as with the bubble.
     */
    main_name: MainNameLook;
    main_talk: BubbleLook;
  };
  aside: BandLook;
  cg: BandLook;
  diff_text: ChoiceLook;
}

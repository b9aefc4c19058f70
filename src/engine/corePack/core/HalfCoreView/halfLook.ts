import type { AtlasRect } from '../../file/UIData';

/**
 * What half-body and phone screens read of their mode's interface description. Lengths and positions are design pixels
 * of a 1080 by 1920 screen, colours "#ff8000" or [red, green, blue, alpha] from 0 to 255, and rectangles lie in the
 * description's atlas picture.
 */

/** The parts of a stretched picture that keep their thickness: left, right, top, bottom. */
export type PictureInsets = readonly number[];

/** Room between the edges of a picture and the text on it: top, bottom, left, right. */
export type TextInsets = readonly number[];

export type LookColour = string | readonly number[];

/** One style of a speech box's back. What it leaves out, or gives as 0, is that of the box. */
export interface SpeechBackLook {
  src: AtlasRect;
  size_grid_group?: PictureInsets;
  talk_text_area?: TextInsets;
  x?: number;
  y?: number;
  font_color?: LookColour;
  max_width?: number;
  max_height?: number;
  /** Lies over the upper edge of a text that has scrolled; its place is counted from the back's corner. */
  talk_mask: AtlasRect;
  mask_size_grid_group: PictureInsets;
  mask_x: number;
  mask_y: number;
}

/** The text of a speech box, and the place of its back. */
export interface SpeechTextLook {
  /** The back's upper left corner. */
  x: number;
  y: number;
  size_grid_group: PictureInsets;
  talk_text_area: TextInsets;
  font_size: number;
  font_color: LookColour;
  /** Height of a line in percent of the text's size. */
  line_spacing: number;
  /** Distance of the characters: 100 is none, 110 a tenth of the text's size. */
  text_space: number;
  /** The text's room: it breaks at the width, and scrolls beyond the height, which should be that of whole lines. */
  max_width: number;
  max_height: number;
  /** Milliseconds from one character to the next. */
  speed: number;
}

/** A speech box: its back and the text on it. */
export interface SpeechLook extends SpeechTextLook {
  talk_back: { back_srcs: readonly SpeechBackLook[] };
}

/** The plate with the speaker's name. A name stands in its middle when the upper and lower text insets make 34. */
export interface NameLook {
  src: AtlasRect;
  /** Upper left corner; in the side box that of a speaker on the left. */
  x: number;
  y: number;
  size_grid_group: PictureInsets;
  talk_text_area: TextInsets;
  font_size: number;
  font_color: LookColour;
}

/** How wide names are drawn: short ones are centred on a plate for the least, long ones are drawn smaller. */
export interface NameLimits {
  min_width?: number;
  max_width?: number;
}

/** The main character's plate, whose limits hold for all names. */
export interface MainNameLook extends NameLook, NameLimits {}

/** The main character's portrait. */
export interface MainPortraitLook {
  /** What stands behind the head, for each group of moods: 0 to 3. */
  mood: readonly { src: AtlasRect }[];
  /** Upper left corner of the head, and its scale. */
  head_x: number;
  head_y: number;
  head_zoom: number;
  /** Upper left corner of what stands behind it. */
  back_x: number;
  back_y: number;
}

export interface SpeechBoxesLook {
  /** Path of the atlas on the resource server. */
  pic_src: string;
  animation: {
    /** Milliseconds in which the main character's box fades in, and in which its portrait grows meanwhile. */
    mainRoleFadeInTime: number;
    mainRoleFadeInScaleTime: number;
    /** Both of them in fast-forward. */
    mainRoleFadeInQuickTime: number;
    mainRoleFadeOutTime: number;
    /** Frames in which the side box takes the size of a new text. */
    supportMsgTextTime: number;
  };
  main_role: { main_talk: SpeechLook; main_name: MainNameLook; main_role_box: MainPortraitLook };
  other_role: { other_talk: SpeechLook; other_name: NameLook };
}

/** The figures of the side roles. */
export interface FiguresLook {
  animation?: {
    /** Milliseconds in which a figure changes its pose; it enters in three such steps. */
    supportRoleActTime?: number;
  };
}

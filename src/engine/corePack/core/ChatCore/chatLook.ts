import type { AtlasRect } from '../../file/UIData';
import type { ChoiceLook, ChoiceTimes } from '../ExButton/choiceLook';
import type { LookColour, PictureInsets, TextInsets } from '../HalfCoreView/halfLook';
import type { BandLook, BandTimes } from '../ShowCG/bandLook';

/**
 * What the chat reads of its mode's interface description. Lengths and positions are design pixels of a 1080 by 1920
 * screen, colours "#ff8000" or [red, green, blue, alpha] from 0 to 255, and rectangles lie in the description's atlas.
 */

/** One value for all chapters, or a list of them by the chapter's page style: 0, or 1 with a title bar that hides. */
export type ByPageStyle<T> = T | readonly T[];

/** A value for each side of the chat, each by page style. */
export interface BySide<T> {
  left: readonly T[];
  right: readonly T[];
}

/** The speaker's picture: a square, placed from the message's outer upper corner. */
export interface FaceLook {
  face_wh: number;
  x: number;
  y: number;
}

/** The speaker's name, placed from the message's outer upper corner. */
export interface MessageNameLook {
  font_size: number;
  font_color: LookColour;
  /** Edges the name. In the page's colour it's seen only where a scene lies behind the chat. */
  edge_color?: LookColour;
  x: number;
  y: ByPageStyle<number>;
  max_width: number;
  /** Screen pixels, whatever the screen's size. */
  max_height: number;
}

/** A speech bubble and its text. It grows with the text, and is placed from the message's outer upper corner. */
export interface BubbleLook {
  /** Of messages on the left, and of those on the right. Both are lists, or neither. */
  src: ByPageStyle<AtlasRect>;
  src_right: ByPageStyle<AtlasRect>;
  size_grid_group: ByPageStyle<PictureInsets>;
  /** Alike on both sides, or for each side. */
  talk_text_area: TextInsets | BySide<TextInsets>;
  x: ByPageStyle<number>;
  y: ByPageStyle<number>;
  /** The text breaks here. */
  max_width: ByPageStyle<number>;
  /** Where a bubble stops growing, in screen pixels. Its text goes on below it, so it's best left out. */
  max_height?: number;
  font_size: ByPageStyle<number>;
  /** A list of numbers serves both sides. */
  font_color: readonly number[] | BySide<LookColour>;
  /** Multiples of the font size, by page style. */
  line_height?: readonly number[];
}

/** A line between the messages that nobody says: centred on a picture that grows with it. */
export interface CentreLineLook {
  src: ByPageStyle<AtlasRect>;
  size_grid_group: ByPageStyle<PictureInsets>;
  talk_text_area: ByPageStyle<TextInsets>;
  max_width: number;
  /** Where the picture stops growing, in screen pixels. */
  max_height: number;
  font_size: ByPageStyle<number>;
  font_color: readonly number[] | readonly LookColour[];
  line_height?: readonly number[];
  /** How much lower the picture stands, in design pixels times the screen's height by its width. */
  y: ByPageStyle<number>;
}

/** Both steps in which a message comes in, in frames of a sixtieth second. */
export interface EntryTimes {
  time1: number;
  time2: number;
}

export interface ChatAnimation extends ChoiceTimes, BandTimes {
  /** Messages fade in; fade in from the side; fade in from below. The chapter says which. */
  mode1: EntryTimes;
  mode2: EntryTimes;
  mode3: EntryTimes;
  /** How fast the list scrolls to a new message: fractions of the screen's height a step, 0.02 when left out. */
  listSpeed?: number;
}

export interface ChatLook {
  /** Path of the atlas on the resource server; the loader adds it. */
  pic_src?: string;
  /** Fills the screen; its outermost four pixels keep their size. */
  back_src: AtlasRect;
  /** The title bar, as wide as the screen. Messages scroll away behind it, so it must be opaque. */
  title_src: AtlasRect;
  tittle_size_grid_group: PictureInsets;
  /** Height of the title bar, under which the messages begin. */
  area_y: number;
  /** Height of the messages' room; on taller screens it grows by what they have more. */
  area_height: number;
  title_size: number;
  title_color: LookColour;
  /** Room below a message, and beside a centre line. Give both the same: then a load shows the chat as it was read. */
  list_line_space: number;
  middle_up_space: ByPageStyle<number>;
  /** Greatest width of a picture that is sent. */
  mood_max_height: number;
  /** Paths of the sounds of a message that is sent, and of one that comes in. */
  se_send?: string;
  se_get?: string;
  left_right: { face: FaceLook; talk_name: MessageNameLook; talk_text: BubbleLook };
  middle: CentreLineLook;
  animation: ChatAnimation;
  diff_text: ChoiceLook;
  aside: BandLook;
  cg: BandLook;
}

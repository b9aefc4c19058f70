import type { AtlasRect } from '../../file/UIData';
import type { ChoiceLook, ChoiceTimes } from '../ExButton/choiceLook';
import type { LookColour, PictureInsets, TextInsets } from '../HalfCoreView/halfLook';

/**
 * What picture books read of their mode's interface description. Lengths and positions are design pixels of a 1080 by
 * 1920 screen, and those of an entry's parts count from its upper left corner. Rectangles lie in the description's
 * atlas picture. A book has no boxes: texts stand on the page.
 */
export interface BookLook {
  /** Path of the atlas on the resource server; the loader adds it. */
  pic_src?: string;
  /** The paper that everything is told on, if there is any. The scene shines through it faintly. */
  page?: LookColour;
  list: BookListLook;
  aside: BookNarrationLook;
  cg: BookIllustrationLook;
  role: { main_role_box: BookPortraitLook; main_name: BookNameLook; main_talk: BookLineLook };
  animation: BookTimes;
  /** The options stand in the middle of the page, one below the other; of `viewport` only `w` counts. */
  diff_text: ChoiceLook;
}

/** Where the entries stand. The list doesn't cut off what leaves it, so it usually ends with the screen. */
export interface BookListLook {
  y: number;
  height: number;
  /** Between two entries. */
  item_space: number;
  /** Lines and narrations stand this far to the right, less 14. */
  padding: number;
}

/** A narration: a text of its own. */
export interface BookNarrationLook {
  x: number;
  y: number;
  /** The text breaks here. */
  width: number;
  font_size: number;
  /** Chapters with a name box of their own choose it themselves. */
  label_color: LookColour;
}

/** An illustration in its frame, with its caption below, all centred. The caption has the size of the lines. */
export interface BookIllustrationLook {
  /** Scale of the picture, if there is room for it: 1 shows one that is 1080 pixels wide as wide as the page. */
  cg_zoom: number;
  /** The caption breaks here. */
  text_max_width: number;
  label_color: LookColour;
  /**
   * The frame behind the picture. It's larger by `border` on each side, if there is one; its own size is that of the
   * largest, which no picture leaves. The caption begins at its lower edge.
   */
  cgBg: { src: AtlasRect; size_grid_group: PictureInsets; border?: number; width: number; height: number };
}

/**
 * The speaker's portrait, level with the name's plate, in chapters that show faces; the others begin with the name in its
 * place.
 */
export interface BookPortraitLook {
  head_x: number;
  /** Scale of the picture; one that would cover the name is drawn smaller. */
  head_zoom: number;
}

/** The plate with the speaker's name, as large as the name makes it. */
export interface BookNameLook {
  /** The plate's upper left corner. */
  x: number;
  y: number;
  /** Path of the plate's picture on the resource server: chapters choose other plates. */
  pic_src: string;
  size_grid_group: PictureInsets;
  /** Room around the name on the plate. */
  talk_text_area: TextInsets;
  font_size: number;
  font_color: LookColour;
  /** The plate is never made for a narrower name; that one stands in its middle. */
  min_width: number;
  /** The name breaks here. */
  max_width: number;
}

/** A spoken line, beside the name; its upper edge is level with that of the name. */
export interface BookLineLook {
  x: number;
  max_width: number;
  font_size: number;
  font_color: LookColour;
}

/** Times in milliseconds. */
export interface BookTimes extends ChoiceTimes {
  /** How far below its place an entry comes in, as a fraction of the screen's height. */
  item_move_y: number;
  item_move_time: number;
  /** The way to the end of the page, after each entry and each choice. */
  list_roll_time: number;
  talk_fade_time: number;
  /** Also of illustrations. */
  aside_fade_time: number;
}

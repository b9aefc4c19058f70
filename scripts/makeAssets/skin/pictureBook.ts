import type { BookLook } from '../../../src/engine/corePack/core/PictureBookView/bookLook';
import { picture } from '../draw';
import { Atlas } from './Atlas';
import { optionsOn, optionTimes } from './options';
import { card, EDGE, INK, MARGIN, NIGHT, PAPER, READ_TO, SMALL_SIZE, TEXT_SIZE, WHITE } from './paper';

/*
 * The picture book: illustrations and texts on paper that lets the scene shine through. Lines are set as in a play, with
 * the speaker's face and name at the left.
 */

/** Lines stand this far from the edge of the screen. */
const EDGE_ROOM = 68;
const LIST_TOP = 130;
/** Faces of 240 pixels a side are shown at this size. */
const FACE = 96;
/** From face to name to line. */
const GAP = 22;
/** Four characters; longer names break. */
const NAME = { max: 4 * SMALL_SIZE + 8, side: 18 };
const NAME_X = FACE;
const LINE_X = NAME_X + NAME.max + 2 * NAME.side + GAP;

/** Illustrations are 1200 by 1800 pixels. */
const ILLUSTRATION = { w: 1200, h: 1800, zoom: 0.6 };
/** The paper around them, with its shadow. */
const BORDER = MARGIN + 16;

const atlas = new Atlas(1770, 340);

/** The description of the mode; the player adds the path of the picture. */
export const pictureBookLook: BookLook = {
  page: PAPER[0],
  list: { y: LIST_TOP, height: READ_TO - LIST_TOP, item_space: 44, padding: EDGE_ROOM + 14 },
  aside: {
    x: 0,
    y: 0,
    width: 1080 - 2 * EDGE_ROOM,
    font_size: TEXT_SIZE,
    label_color: INK,
  },
  cg: {
    cg_zoom: ILLUSTRATION.zoom,
    text_max_width: 1080 - 2 * EDGE_ROOM,
    label_color: INK,
    cgBg: {
      src: atlas.add(160, 160, (context, width, height) => card(context, width, height, PAPER, EDGE)),
      width: ILLUSTRATION.w * ILLUSTRATION.zoom + 2 * BORDER,
      height: ILLUSTRATION.h * ILLUSTRATION.zoom + 2 * BORDER,
      border: BORDER,
      size_grid_group: [60, 60, 60, 60],
    },
  },
  role: {
    main_role_box: { head_x: 0, head_zoom: FACE / 240 },
    main_name: {
      x: NAME_X,
      y: 0,
      pic_src: 'ui/name-plate.png',
      size_grid_group: [24, 24, 24, 24],
      talk_text_area: [6, 6, NAME.side, NAME.side],
      font_size: SMALL_SIZE,
      font_color: WHITE,
      min_width: 2 * SMALL_SIZE,
      max_width: NAME.max,
    },
    main_talk: {
      x: LINE_X,
      max_width: 1080 - 2 * EDGE_ROOM - LINE_X - GAP,
      font_size: TEXT_SIZE,
      font_color: INK,
    },
  },
  animation: {
    ...optionTimes,
    item_move_y: 0.03,
    item_move_time: 180,
    list_roll_time: 260,
    talk_fade_time: 200,
    aside_fade_time: 260,
  },
  diff_text: { ...optionsOn(atlas), space: 0 },
};
export const pictureBookAtlas = () => atlas.file;

/** Behind the names of speakers. */
export const namePlate = picture(
  64,
  64,
  (context, width, height) => {
    context.fillStyle = NIGHT;
    context.beginPath();
    context.roundRect(0, 0, width, height, 18);
    context.fill();
  },
  'png',
);

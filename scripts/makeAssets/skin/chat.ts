import type { ChatLook } from '../../../src/engine/corePack/core/ChatCore/chatLook';
import type { Paint } from '../draw';
import { Atlas } from './Atlas';
import { band, bandTimes } from './bands';
import { optionsOn, optionTimes } from './options';
import { INK, PALE_INK, READ_TO, SMALL_SIZE, TEXT_SIZE } from './paper';

/*
 * The chat: a quiet page of warm grey, white bubbles for the others, amber ones for the main character.
 */

const PAGE = '#efe8dc';
const BAR = '#faf5eb';
const LINE = '#d9ccb6';
const THEIRS = '#ffffff';
const OWN = '#ffdb97';
const NOTICE = '#e0d6c5';

/** Between two messages, whatever they are: so a load shows the chat as it was read. Half of it is above them. */
const SPACE = 40;
/** Sixteen by nine, in which notices count what is above them. */
const PAGE_RATIO = 1920 / 1080;
const BAR_HEIGHT = 150;
const FACE = { x: 28, side: 104 };
const BUBBLE = { x: FACE.x + FACE.side + 18, radius: 32 };
const PADDING = { high: 24, wide: 34 };
const ROOM = 1080 - 2 * (BUBBLE.x + PADDING.wide);

const atlas = new Atlas(1770, 320);

const plain =
  (colour: string): Paint =>
  (context, width, height) => {
    context.fillStyle = colour;
    context.fillRect(0, 0, width, height);
  };

/** Less round at the corner where its speaker's picture is. */
const bubble = (colour: string, corners: number[]) =>
  atlas.add(88, 88, (context, width, height) => {
    context.fillStyle = colour;
    context.beginPath();
    context.roundRect(0, 0, width, height, corners);
    context.fill();
  });

const { radius } = BUBBLE;
const CORNERS = [40, 40, 40, 40];

/** The description of the mode; the player adds the path of the picture. */
export const chatLook: ChatLook = {
  back_src: atlas.add(16, 16, plain(PAGE)),
  title_src: atlas.add(40, 40, (context, width, height) => {
    plain(BAR)(context, width, height);
    context.fillStyle = LINE;
    context.fillRect(0, height - 2, width, 2);
  }),
  tittle_size_grid_group: [4, 4, 4, 4],
  area_y: BAR_HEIGHT,
  area_height: READ_TO - BAR_HEIGHT,
  title_size: TEXT_SIZE,
  title_color: INK,
  list_line_space: SPACE / 2,
  middle_up_space: SPACE / 2,
  mood_max_height: 400,
  se_send: 'ui/sounds/message-sent.mp3',
  se_get: 'ui/sounds/message-received.mp3',
  left_right: {
    face: { face_wh: FACE.side, x: FACE.x, y: SPACE / 2 + 6 },
    talk_name: {
      font_size: SMALL_SIZE,
      font_color: PALE_INK,
      edge_color: PAGE,
      x: BUBBLE.x + 4,
      y: SPACE / 2,
      max_width: ROOM,
      max_height: 80,
    },
    talk_text: {
      src: bubble(THEIRS, [8, radius, radius, radius]),
      src_right: bubble(OWN, [radius, 8, radius, radius]),
      size_grid_group: CORNERS,
      talk_text_area: [PADDING.high, PADDING.high, PADDING.wide, PADDING.wide],
      x: BUBBLE.x,
      y: SPACE / 2 + 56,
      max_width: ROOM,
      font_size: TEXT_SIZE,
      font_color: [58, 47, 69, 255],
      line_height: [1.4, 1.4],
    },
  },
  middle: {
    src: atlas.add(88, 88, (context, width, height) => {
      context.fillStyle = NOTICE;
      context.beginPath();
      context.roundRect(0, 0, width, height, 28);
      context.fill();
    }),
    size_grid_group: [32, 32, 32, 32],
    talk_text_area: [14, 14, 32, 32],
    max_width: 800,
    max_height: 4000,
    font_size: SMALL_SIZE,
    font_color: [92, 80, 99, 255],
    line_height: [1.4, 1.4],
    y: SPACE / 2 / PAGE_RATIO,
  },
  animation: {
    ...bandTimes,
    ...optionTimes,
    mode1: { time1: 4, time2: 6 },
    mode2: { time1: 4, time2: 6 },
    mode3: { time1: 4, time2: 6 },
    // A usual message takes a quarter of a second.
    listSpeed: 0.006,
  },
  diff_text: optionsOn(atlas),
  aside: band,
  cg: band,
};
export const chatAtlas = () => atlas.file;

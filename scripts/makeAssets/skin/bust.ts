import type { BustLook } from '../../../src/engine/corePack/core/BustCoreView/bustLook';
import { Atlas } from './Atlas';
import { band, bandTimes } from './bands';
import { optionsOn, optionTimes } from './options';
import { INK, MOODS, NIGHT, plainCard, portraitFrame, SMALL_SIZE, WHITE } from './paper';
import { SPEECH_TEXT, SPEECH_TOP, speechBacksOn } from './speech';

/*
 * The bust screen: the speaker looks out of a frame that stands behind the speech, left or right.
 */

/** Heads of 456 by 660 pixels are drawn a little larger. */
const HEAD = { w: 456, zoom: 1.1 };
const FRAME = { x: 60, w: Math.round(HEAD.w * HEAD.zoom) + 32, h: 570 };
/** Speech hides the foot of both, which is round. */
const FOOT = SPEECH_TOP + 84;

/** Speech is as wide as the screen, with bare sides: so what lies on it is the same for both speakers. */
const SIDE = 40;

const atlas = new Atlas(2156, 900);

/** The description of the mode; the player adds the path of the picture. */
export const bustLook: BustLook = {
  animation: {
    ...bandTimes,
    ...optionTimes,
    fadeInTime: 180,
    fadeInQuickTime: 0,
    fadeOutTime: 160,
    fadeOutQuickTime: 0,
    talkBgGridAni: 6,
    bgFadeInTime: 500,
    cgFadeInTime: 160,
    cgQuickFadeInTime: 0,
    asideFadeInTime: 160,
    asideQuickFadeInTime: 0,
  },
  role: {
    main_role_box: {
      mood: MOODS.map(colours => ({
        src: atlas.add(FRAME.w, FRAME.h, (context, width, height) => {
          portraitFrame(context, width, height, colours);
        }),
      })),
      back_x: FRAME.x,
      back_y: FOOT,
      head_anchor_y: 1,
      head_x: FRAME.x + 16,
      head_y: FOOT - 20,
      head_zoom: HEAD.zoom,
    },
    main_name: {
      // A tab that looks out behind the speech.
      src: atlas.add(120, 98, (context, width, height) => {
        plainCard(context, width, height, NIGHT, 22);
      }),
      x: 84,
      y: SPEECH_TOP - 60,
      size_grid_group: [40, 40, 40, 40],
      talk_text_area: [0, 20, 38, 38],
      font_size: SMALL_SIZE,
      font_color: WHITE,
      min_width: 272,
      max_width: 760,
    },
    main_talk: {
      ...SPEECH_TEXT,
      x: 0,
      y: SPEECH_TOP,
      size_grid_group: [60 + SIDE, 60 + SIDE, 60, 60],
      talk_text_area: [62, 62, 50 + SIDE, 60 + SIDE],
      font_color: INK,
      min_width: 1080,
      max_width: 890,
      back_srcs: speechBacksOn(atlas, SIDE).map(back => ({
        ...back,
        mask_size_grid_group: [10, 10, 10, 10],
        mask_x: 36 + SIDE,
        mask_y: 34,
      })),
    },
  },
  diff_text: optionsOn(atlas),
  aside: band,
  cg: band,
};
export const bustAtlas = () => atlas.file;

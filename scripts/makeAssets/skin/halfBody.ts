import type { ChoiceLook, ChoiceTimes } from '../../../src/engine/corePack/core/ExButton/choiceLook';
import type {
  FiguresLook,
  NameLook,
  SpeechBackLook,
  SpeechBoxesLook,
  SpeechLook,
} from '../../../src/engine/corePack/core/HalfCoreView/halfLook';
import type { BandLook, BandTimes } from '../../../src/engine/corePack/core/ShowCG/bandLook';
import { type Context, upright } from '../draw';
import { Atlas } from './Atlas';

/*
 * The half-body scene: paper cards for speech near the bottom of the screen. They rise over the options, so that the
 * question can still be read while the reader chooses; narrations stand below.
 */

const INK = '#3a2f45';
const PAPER = ['#fffaf0', '#f8eedd'];
const EDGE = '#dcc39b';
const NIGHT = '#2c3a60';
const THOUGHT = ['rgba(44, 58, 96, 0.94)', 'rgba(34, 44, 78, 0.94)'];
const AMBER = '#e9a24a';

/** Room for the shadow around a card, in pixels of the atlas. */
const MARGIN = 14;

const atlas = new Atlas(1908, 562);

/** A card with a shadow and a fine line along its edge. */
function card(context: Context, width: number, height: number, colours: string[], edge: string, radius = 34) {
  const [w, h] = [width - 2 * MARGIN, height - 2 * MARGIN];
  context.shadowColor = 'rgba(18, 14, 34, 0.42)';
  context.shadowBlur = 12;
  context.shadowOffsetY = 4;
  context.fillStyle = upright(context, height, ...colours);
  context.beginPath();
  context.roundRect(MARGIN, MARGIN - 2, w, h, radius);
  context.fill();
  context.shadowColor = 'transparent';
  context.strokeStyle = edge;
  context.lineWidth = 3;
  context.beginPath();
  context.roundRect(MARGIN + 8, MARGIN + 6, w - 16, h - 16, radius - 8);
  context.stroke();
}

/** A smaller one without the line, close to what it lies on. */
function plainCard(context: Context, width: number, height: number, colour: string, radius: number) {
  context.shadowColor = 'rgba(18, 14, 34, 0.4)';
  context.shadowBlur = 8;
  context.shadowOffsetY = 3;
  context.fillStyle = colour;
  context.beginPath();
  context.roundRect(8, 6, width - 16, height - 18, radius);
  context.fill();
}

// Speech

/** Lines of 44 pixels stand 66 apart; four of them fit a box. */
const TEXT = { font_size: 44, line_spacing: 150, text_space: 100, max_height: 264, speed: 32 };
const BOX_TOP = 1430;
const CORNERS = [60, 60, 60, 60];

/** Softens where a scrolled text ends under the upper edge; the colour is that of the card at this height. */
const fade = (colour: string) =>
  atlas.add(60, 40, (context, width, height) => {
    const gradient = context.createLinearGradient(0, 0, 0, height);
    gradient.addColorStop(0, `${colour}00`);
    gradient.addColorStop(0.2, colour);
    gradient.addColorStop(0.4, colour);
    gradient.addColorStop(1, `${colour}00`);
    context.fillStyle = gradient as unknown as CanvasGradient;
    context.fillRect(0, 0, width, height);
  });

const speechBack = (colours: string[], edge: string, mask: string): SpeechBackLook => ({
  src: atlas.add(160, 160, (context, width, height) => card(context, width, height, colours, edge)),
  talk_mask: fade(mask),
  mask_size_grid_group: [10, 10, 10, 10],
  mask_x: 36,
  mask_y: 66,
});

const spoken = speechBack(PAPER, EDGE, '#fcf5e8');
/** For what a role only thinks. */
const thought = { ...speechBack(THOUGHT, '#6f82b5', '#2b395f'), font_color: '#ffffff' };

const box = (left: number, max_width: number): SpeechLook => ({
  ...TEXT,
  x: 40,
  y: BOX_TOP,
  size_grid_group: CORNERS,
  talk_text_area: [74, 62, left, 60],
  font_color: INK,
  max_width,
  talk_back: { back_srcs: [spoken, thought] },
});

const plate: Omit<NameLook, 'x'> = {
  src: atlas.add(120, 84, (context, width, height) => {
    plainCard(context, width, height, NIGHT, 22);
  }),
  y: BOX_TOP - 38,
  size_grid_group: [40, 40, 40, 40],
  talk_text_area: [20, 20, 38, 38],
  font_size: 38,
  font_color: '#ffffff',
};

/** Stands over the upper edge of the box. */
const FRAME = { x: 58, y: BOX_TOP - 84, w: 260, h: 284 };

/** Behind the main character's head, by the group of the mood: even, glad, upset, moved. */
const frames = [
  ['#8fa3cf', '#5c6ea3'],
  ['#f3c276', '#d98a46'],
  ['#d98c84', '#a5525c'],
  ['#8cc0b0', '#4c8579'],
].map(colours => ({
  src: atlas.add(FRAME.w, FRAME.h, (context, width, height) => {
    plainCard(context, width, height, '#fffaf0', 34);
    context.shadowColor = 'transparent';
    context.fillStyle = upright(context, height, ...colours);
    context.beginPath();
    context.roundRect(16, 14, width - 32, height - 34, 27);
    context.fill();
  }),
}));

const speech: Omit<SpeechBoxesLook, 'pic_src' | 'animation'> = {
  main_role: {
    main_talk: box(306, 620),
    main_name: { ...plate, x: 326, min_width: 120, max_width: 400 },
    main_role_box: {
      mood: frames,
      // Heads of 456 by 660 pixels look out of their frame; they are drawn at half their size.
      head_zoom: 0.5,
      head_x: FRAME.x + 16,
      head_y: FRAME.y + FRAME.h - 20 - 330,
      back_x: FRAME.x,
      back_y: FRAME.y,
    },
  },
  other_role: { other_talk: box(50, 890), other_name: { ...plate, x: 84 } },
};

// Choices

/** What the reader sees of one: on a phone it's 46 points high, and 10 from the next. */
const OPTION = { w: 832, h: 120, radius: 34 };
/** With the room for its shadow. */
const OPTION_HEIGHT = OPTION.h + 2 * MARGIN;

const option = (colours: string[], edge: string) => ({
  x: -MARGIN,
  y: 0,
  src: atlas.add(OPTION.w + 2 * MARGIN, OPTION_HEIGHT, (context, width, height) => {
    card(context, width, height, colours, edge, OPTION.radius);
  }),
});

/** Where something stands that is to lie in the middle of an option's height. */
const inOption = (height: number) => (OPTION_HEIGHT - height) / 2 - 2;

/** Its picture has no free edge: short bars squeeze their ends. */
const shareBar = (colour: string) => ({
  x: 0,
  y: inOption(OPTION.h),
  size_grid_group: [36, 36, 36, 36],
  src: atlas.add(100, OPTION.h, (context, width, height) => {
    context.fillStyle = colour;
    context.beginPath();
    context.roundRect(0, 0, width, height, OPTION.radius);
    context.fill();
  }),
});

const sharePlate = (colour: string) => ({
  x: 692,
  y: inOption(52),
  src: atlas.add(118, 52, (context, width, height) => {
    context.fillStyle = colour;
    context.beginPath();
    context.roundRect(0, 0, width, height, 26);
    context.fill();
  }),
});

const choices: ChoiceLook = {
  // Two lines of narration at the foot of the screen can still be read below the options.
  viewport: { x: 124, min_y: 524, w: OPTION.w, max_h: 1116 },
  space: 0,
  padding_top: 0,
  show_se: 'ui/sounds/options.mp3',
  diff_text_area: [0, -2, OPTION.w, OPTION_HEIGHT],
  font_size: 44,
  font_color: [58, 47, 69],
  bg_src0: option(PAPER, EDGE),
  bg_src1: option(['#ffe7b8', '#ffd48e'], AMBER),
  fingerprint: {
    x: 34,
    y: inOption(46),
    // A ticked leaf of paper.
    src: atlas.add(46, 46, context => {
      context.strokeStyle = AMBER;
      context.lineWidth = 7;
      context.lineCap = 'round';
      context.lineJoin = 'round';
      context.beginPath();
      context.moveTo(8, 25);
      context.lineTo(19, 36);
      context.lineTo(38, 11);
      context.stroke();
    }),
  },
  progress0: shareBar('rgba(143, 163, 207, 0.35)'),
  progress1: shareBar('rgba(233, 162, 74, 0.4)'),
  proportion_src0: sharePlate('#8fa3cf'),
  proportion_src1: sharePlate('#c97a2c'),
  proportion: { x: 714, y: inOption(40), font_size: 32, font_color: [255, 255, 255] },
};

// Narrations and illustrations

const band: BandLook = {
  area: { top: 36 },
  font_size: 44,
  font_color: [255, 250, 240],
  max_width: 960,
  max_height: 660,
  line_space: 150,
  pos_y: { top: 0.12, middle: 0.5, bottom: 0.965 },
};

const times: SpeechBoxesLook['animation'] & FiguresLook['animation'] & BandTimes & ChoiceTimes = {
  mainRoleFadeInTime: 180,
  mainRoleFadeInScaleTime: 180,
  mainRoleFadeInQuickTime: 0,
  mainRoleFadeOutTime: 140,
  supportMsgTextTime: 8,
  supportRoleActTime: 120,
  asideScaleFrame: 10,
  asideFadeOutTime: 160,
  asideQuickFadeOutTime: 0,
  cgScaleFrame: 10,
  cgQuickFadeOutTime: 0,
  ExButtonMoveTime: 260,
  ExButtonArrowTime: 500,
};

/** The description of the mode; the player adds the path of the picture. */
export const halfBodyLook = { animation: times, ...speech, diff_text: choices, aside: band, cg: band };
export const halfBodyAtlas = () => atlas.file;

import type { ChoiceLook } from '../../../src/engine/corePack/core/ExButton/choiceLook';
import type { Atlas } from './Atlas';
import { AMBER, card, EDGE, GLOW, MARGIN, PAPER, READ_TO, TEXT_SIZE } from './paper';

/** What the reader sees of an option: on a phone it's 46 points high, and 10 from the next. */
const OPTION = { w: 832, h: 120, radius: 34 };
/** With the room for its shadow. */
const OPTION_HEIGHT = OPTION.h + 2 * MARGIN;

/** Room for two lines that are a little smaller than one, beside the mark of an earlier choice. */
const TITLE = { h: 92, beside: 90 };

/** What is seen of an option for which there is no room: that there is one. */
const CUT_OFF = 50;

/** Where something stands that is to lie in the middle of an option's height. */
const inOption = (height: number) => (OPTION_HEIGHT - height) / 2 - 2;

/** The options' area by its lower edge and the number of options that it has room for. */
export function optionsAbove(bottom: number, count: number): ChoiceLook['viewport'] {
  const max_h = count * OPTION_HEIGHT + CUT_OFF;
  return { x: 124, min_y: bottom - max_h, w: OPTION.w, max_h };
}

/** Paper cards in a column, the same in all modes. */
export function optionsOn(atlas: Atlas): ChoiceLook {
  const option = (colours: string[], edge: string) => ({
    x: -MARGIN,
    y: 0,
    src: atlas.add(OPTION.w + 2 * MARGIN, OPTION_HEIGHT, (context, width, height) => {
      card(context, width, height, colours, edge, OPTION.radius);
    }),
  });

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

  return {
    viewport: optionsAbove(READ_TO + MARGIN, 7),
    space: 0,
    padding_top: 0,
    show_se: 'ui/sounds/options.mp3',
    diff_text_area: [TITLE.beside, inOption(TITLE.h), OPTION.w - 2 * TITLE.beside, TITLE.h],
    font_size: TEXT_SIZE,
    font_color: [58, 47, 69],
    bg_src0: option(PAPER, EDGE),
    bg_src1: option(GLOW, AMBER),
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
}

export const optionTimes = { ExButtonMoveTime: 260, ExButtonArrowTime: 500 };

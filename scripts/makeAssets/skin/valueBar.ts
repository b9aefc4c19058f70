/*
 * Builds the look of the value bar and its round gauge, whose digits and percent sign are drawn as
 * strokes instead of set in a font. An entry of DIGITS only lays a path; stroke opens that path,
 * calls the entry and inks the result, and digits repeats this along a row of equal cells. The
 * pieces enter the atlas while the look is built, so its file is read later, through a function.
 */
import type { BarLook } from '../../../src/engine/corePack/core/DataProgressView/barLook';
import { at, type Context, disc, TURN } from '../draw';
import { Atlas } from './Atlas';
import { AMBER, card, DUSK, DUSK_EDGE, SMALL_SIZE, WHITE } from './paper';

/*
 * The value bar: a night blue card below the upper edge, where it covers neither speech nor options. Its gauge is as large
 * as the menu button beside it.
 */

/** Within the card. */
const BAR = { top: 152, height: 40 };
/** From the bar to the line with its bounds and the names between them. */
const BELOW = 12;

/** The ring lies on the ground's upper part; the rest centres the texts in it. */
const GAUGE = { size: 112, below: 17 };
/**
 * A digit's 14 pixels plus 4 on either side. Strokes stick out by half their width of 4.5, so they
 * cover 1.75 to 20.25 of the 22 and don't touch the next cell.
 */
const DIGIT = { width: 22, height: 40 };

const atlas = new Atlas(360, 350);

/** Digits of round strokes, 14 wide and 26 high. */
const DIGITS: ((context: Context) => void)[] = [
  context => context.roundRect(0, 0, 14, 26, 7),
  context => lines(context, [2, 5], [8, 0], [8, 26]),
  context => {
    // Runs from the left over the top to a little below the right side; the next lineTo draws the
    // slope from there.
    context.arc(7, 7, 7, TURN / 2, TURN * 1.08);
    context.lineTo(0, 26);
    context.lineTo(14, 26);
  },
  context => {
    lines(context, [0, 0], [13, 0], [6, 10]);
    // Starts at 6, 18 - 8 = 10, just where the lines end, so the bowl joins without a gap.
    context.arc(6, 18, 8, -TURN / 4, TURN * 0.4);
  },
  context => lines(context, [9, 0], [0, 18], [14, 18], [11, 18], [11, 11], [11, 26]),
  context => {
    lines(context, [13, 0], [2, 0], [1, 11]);
    context.arc(6, 18, 8, -TURN * 0.33, TURN * 0.4);
  },
  context => {
    lines(context, [10, 0], [1, 15]);
    // Lifts the pen to the circle's starting point; without it, arc would draw a line across from
    // 1, 15.
    context.moveTo(14, 19);
    context.arc(7, 19, 7, 0, TURN);
  },
  context => lines(context, [0, 0], [14, 0], [5, 26]),
  context => {
    // The upper circle ends at 6 + 6 = 12 and the lower one begins at 19 - 7 = 12, so they touch.
    context.arc(7, 6, 6, 0, TURN);
    context.moveTo(14, 19);
    context.arc(7, 19, 7, 0, TURN);
  },
  context => {
    context.arc(7, 7, 7, 0, TURN);
    lines(context, [13, 11], [4, 26]);
  },
];

type Point = readonly [x: number, y: number];

/**
 * Starts a new stretch of the current path but doesn't open or ink one, so it has to run inside
 * stroke. The pen stays at the last point, from which a following arc goes on.
 */
function lines(context: Context, start: Point, ...others: Point[]): void {
  context.moveTo(...start);
  for (const point of others) context.lineTo(...point);
}

function stroke(context: Context, paint: (context: Context) => void): void {
  context.strokeStyle = WHITE;
  context.lineWidth = 4.5;
  context.lineCap = 'round';
  context.lineJoin = 'round';
  context.beginPath();
  paint(context);
  context.stroke();
}

function digits(context: Context): void {
  // The index is the digit itself, so the order of DIGITS must stay: 7 begins at 7 * 22 + 4 = 158,
  // in the cell from 154 to 176.
  for (const [digit, paint] of DIGITS.entries()) {
    at(context, digit * DIGIT.width + 4, 10, () => stroke(context, paint));
  }
}

function percent(context: Context): void {
  at(context, 2, 17, () => {
    stroke(context, pen => lines(pen, [11, 0], [1, 18]));
    context.fillStyle = WHITE;
    for (const [x, y] of [
      [1.5, 3],
      [10.5, 15],
    ]) {
      disc(context, x, y, 3.4);
      context.fill();
    }
  });
}

/** What the ring fills is darker than the rest. */
function gauge(context: Context, width: number): void {
  // Only the width counts: the round has its middle at 56 both ways, and the 17 pixels below it
  // stay empty.
  const middle = width / 2;
  context.fillStyle = 'rgba(28, 36, 64, 0.82)';
  disc(context, middle, middle, middle - 1);
  context.fill();
  context.strokeStyle = 'rgba(255, 255, 255, 0.22)';
  context.lineWidth = 8;
  // With its width of 8 the ring covers radii 46.4 to 54.4, just inside the ground's 55.
  disc(context, middle, middle, middle - 5.6);
  context.stroke();
}

/**
 * Shared by two kinds of marks; the shorter one overrides the height after the spread. The last
 * two digits of the colour make it 40% opaque.
 */
const mark = { width: 3, height: BAR.height, color: '#ffffff66' };

export const valueBarLook: BarLook = {
  y: 150,
  progressAni: { aniMoveY: -70, fadeInTime: 220 },
  progressBg: { size_grid: [60, 60, 60, 60], width: 1000, height: 292 },
  progressView: {
    src: atlas.add(160, 160, (context, width, height) => card(context, width, height, DUSK, DUSK_EDGE)),
    x: 150,
    y: BAR.top,
    maxWidth: 780,
    maxHeight: BAR.height,
    animation_speed: 2,
    progressItem: { y: 0, diff: 6, name: { text_color: WHITE, text_size: SMALL_SIZE, below: BELOW } },
    progressMarkItem: { ...mark, height: 12 },
    progressSectionItem: {
      item: mark,
      text: { textSize: SMALL_SIZE, textColor: '#a9b8dc', y: ((BAR.height + BELOW) * 9) / 16 },
    },
    startSectionItem: { width: 6, height: BAR.height + 12, color: AMBER, y: -6 },
    progressCurson: {
      y: BAR.top,
      label: { color: WHITE, text_size: SMALL_SIZE, y: -74 },
      curson_sprite: { text_size: 32, y: -40 },
      curson_character_y: -36,
    },
  },
  progressCustomUI: {
    textInfo: { textSize: SMALL_SIZE, textColor: WHITE, x: 90, y: 38 },
    IconInfo: { x: 90, y: BAR.top - 5 },
  },
  circleProgressView: {
    src: atlas.add(GAUGE.size, GAUGE.size + GAUGE.below, gauge),
    circleInfo: { padding: 0 },
    numberInfo: { src: atlas.add(10 * DIGIT.width, DIGIT.height, digits), scale: 1 },
    percent_src: atlas.add(DIGIT.width, DIGIT.height, percent),
  },
};
export const valueBarAtlas = () => atlas.file;

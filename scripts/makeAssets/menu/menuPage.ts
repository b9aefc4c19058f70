/*
 * Gives each name a size and a function that paints within that size, so loading the module only
 * builds a table and draws nothing. Line signs go through `icon`, which takes points measured from
 * the middle and can call a second function for discs and rings that lines can't give. The round
 * buttons call `round` first and lay their white shapes over it, so that order has to stay. Where
 * a sign has two states, a function takes the state and returns the paint for it. All of them draw
 * on the context they are handed and leave their colours set on it.
 */
import { type Context, disc, type Paint, TURN } from '../draw';
import { AMBER, DUSK_EDGE, NIGHT, WHITE } from '../skin/paper';
import { drawLines } from './common';
import type { Drawing } from './sheet';

const ICON = 96;
const SWITCH = [132, 72] as const;
const PLATFORM = 132;

/**
 * Taken from the fourth parameter of `drawLines`, so the points below are checked against what it
 * accepts.
 */
type Lines = Parameters<typeof drawLines>[3];

/** White lines, given from the picture's middle, and what else belongs to the sign. */
const icon = (lines: Lines, more?: (context: Context, middle: number) => void): Drawing => [
  ICON,
  ICON,
  (context, width, height) => {
    drawLines(context, width / 2, height / 2, lines);
    // One number serves for x and y because the icons are square: 48 for a side of 96.
    more?.(context, width / 2);
  },
];

/**
 * Sets no pen of its own: the ring gets the stroke colour and width that the context holds when
 * it's called.
 */
const circle = (context: Context, x: number, y: number, radius: number) => {
  disc(context, x, y, radius);
  context.stroke();
};

/** A track with a knob at one of its ends. */
const flip =
  (isOn: boolean): Paint =>
  (context, width, height) => {
    context.fillStyle = isOn ? AMBER : 'rgba(255, 255, 255, 0.24)';
    context.beginPath();
    // The radius is more than half of the inset height, 36 against 34; the canvas scales it down,
    // which leaves half circles at both ends.
    context.roundRect(2, 2, width - 4, height - 4, height / 2);
    context.fill();
    context.fillStyle = WHITE;
    // With 132 by 72 the knob has a radius of 26 and its middle at x = 96 when on, at 36 when off.
    disc(context, isOn ? width - height / 2 : height / 2, height / 2, height / 2 - 10);
    context.fill();
  };

const round = (context: Context, width: number, height: number, isOn: boolean) => {
  context.fillStyle = isOn ? AMBER : NIGHT;
  // A side of 132 gives a radius of 48; the rim adds 1.5, and the rest of the picture stays clear.
  disc(context, width / 2, height / 2, width / 2 - 18);
  context.fill();
  context.strokeStyle = isOn ? AMBER : DUSK_EDGE;
  context.lineWidth = 3;
  // Filling keeps the path, so the rim follows the same disc.
  context.stroke();
};

const heart =
  (isOn: boolean): Paint =>
  (context, width, height) => {
    round(context, width, height, isOn);
    const [x, y] = [width / 2, height / 2];
    context.fillStyle = WHITE;
    context.beginPath();
    // Starts at the lower tip, goes up the left side to the notch 14 above the middle, and comes
    // back down the right side with mirrored control points.
    context.moveTo(x, y + 24);
    context.bezierCurveTo(x - 46, y - 6, x - 22, y - 38, x, y - 14);
    context.bezierCurveTo(x + 22, y - 38, x + 46, y - 6, x, y + 24);
    context.fill();
  };

const star =
  (isOn: boolean): Paint =>
  (context, width, height) => {
    round(context, width, height, isOn);
    context.fillStyle = WHITE;
    context.beginPath();
    for (let point = 0; point < 10; point++) {
      // Even corners are tips and odd ones the notches between them: ten corners make five points.
      const reach = point % 2 === 0 ? 28 : 12;
      // A quarter turn back puts the first tip straight above the middle, at (66, 38) in a picture
      // of 132.
      const angle = (point / 10) * TURN - TURN / 4;
      context.lineTo(width / 2 + reach * Math.cos(angle), height / 2 + reach * Math.sin(angle));
    }
    context.fill();
  };

const share: Paint = (context, width, height) => {
  // This button has no second state, so it keeps the dark disc.
  round(context, width, height, false);
  drawLines(context, width / 2, height / 2, [
    [
      [0, 8],
      [0, -24],
    ],
    [
      [-12, -13],
      [0, -25],
      [12, -13],
    ],
    [
      [-20, 2],
      [-20, 22],
      [20, 22],
      [20, 2],
    ],
  ]);
};

const setting: Paint = (context, width, height) => {
  round(context, width, height, false);
  const [x, y] = [width / 2, height / 2];
  drawLines(context, x, y, [
    [
      [-23, -12],
      [23, -12],
    ],
    [
      [-23, 12],
      [23, 12],
    ],
  ]);
  // `round` has left the disc's colour as the fill; without this the knobs would take it.
  context.fillStyle = WHITE;
  // Each knob sits on one of the two lines, 12 above and 12 below the middle, and is painted after
  // them to cover the line.
  for (const [knobX, knobY] of [
    [-9, -12],
    [9, 12],
  ]) {
    disc(context, x + knobX, y + knobY, 9);
    context.fill();
  }
};

/** The signs of the menu's entries, its switches, and the round buttons of the reading platform. */
export const menuPageDrawings: Record<string, Drawing> = {
  'icon-save': icon([
    [
      [0, -30],
      [0, 10],
    ],
    [
      [-15, -4],
      [0, 11],
      [15, -4],
    ],
    [
      [-30, 14],
      [-30, 30],
      [30, 30],
      [30, 14],
    ],
  ]),
  'icon-read': icon([
    [
      [0, 12],
      [0, -28],
    ],
    [
      [-15, -14],
      [0, -29],
      [15, -14],
    ],
    [
      [-30, 14],
      [-30, 30],
      [30, 30],
      [30, 14],
    ],
  ]),
  'icon-story': icon([
    [
      [-28, -24],
      [28, -24],
    ],
    [
      [-28, 0],
      [28, 0],
    ],
    [
      [-28, 24],
      [6, 24],
    ],
  ]),
  'icon-choose': icon([
    [
      [0, 30],
      [0, 6],
      [-24, -14],
      [-24, -28],
    ],
    [
      [0, 6],
      [24, -14],
      [24, -28],
    ],
    [
      [-34, -19],
      [-24, -30],
      [-14, -19],
    ],
  ]),
  'icon-skip': icon([
    [
      [-28, -22],
      [-4, 0],
      [-28, 22],
    ],
    [
      [4, -22],
      [28, 0],
      [4, 22],
    ],
  ]),
  'icon-timeline': icon(
    [
      [
        [-34, 24],
        [34, 24],
      ],
      [
        [-10, -30],
        [26, -30],
        [26, 2],
        [-10, 2],
        [-10, -30],
      ],
    ],
    (context, middle) => {
      // The mark lies on the lower line, which is also 24 below the middle: at (56, 72) in a
      // picture of 96.
      context.fillStyle = WHITE;
      disc(context, middle + 8, middle + 24, 10);
      context.fill();
    },
  ),
  'icon-role': icon(
    [
      [
        [-26, 30],
        [-24, 16],
        [-12, 8],
        [12, 8],
        [24, 16],
        [26, 30],
      ],
    ],
    (context, middle) => circle(context, middle, middle - 14, 14),
  ),
  'icon-term': icon([
    [
      [-24, -30],
      [24, -30],
      [24, 30],
      [-24, 30],
      [-24, -30],
    ],
    [
      [-10, -12],
      [10, -12],
    ],
    [
      [-10, 6],
      [10, 6],
    ],
  ]),
  'switch-on': [...SWITCH, flip(true)],
  'switch-off': [...SWITCH, flip(false)],
  heart: [PLATFORM, PLATFORM, heart(false)],
  'heart-on': [PLATFORM, PLATFORM, heart(true)],
  star: [PLATFORM, PLATFORM, star(false)],
  'star-on': [PLATFORM, PLATFORM, star(true)],
  share: [PLATFORM, PLATFORM, share],
  setting: [PLATFORM, PLATFORM, setting],
};

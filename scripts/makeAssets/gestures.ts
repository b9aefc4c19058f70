/*
 * Paints animated hand gestures as sprite sheets, one PNG for each gesture. A Moment draws one
 * frame from the part of the time that has passed; sheet calls it for every frame and moves the
 * origin to that frame's corner. The moments share the hand, which is drawn once at load, and lay
 * it or the fingertips over a ring or trail. Ring and trail set the opacity back to 1 when they
 * are done, so a moment has to set its own after calling them.
 */
import { createCanvas } from '@napi-rs/canvas';
import { at, type Context, disc, picture, TURN } from './draw';
import { AMBER, NIGHT, WHITE } from './skin/paper';

/** Frames are squares of this size, eight in a row. */
const FRAME = 300;
const COLUMNS = 8;
const MIDDLE = FRAME / 2;

/** Draws a moment of the gesture; `part` runs from 0 to 1 and begins again. */
type Moment = (context: Context, part: number) => void;

/**
 * Eases in and out along half a cosine. Input outside 0 to 1 is clamped, so callers can pass a
 * time before the start or after the end: 0.25 gives about 0.15, 0.5 gives 0.5, and 2 gives 1.
 */
const soft = (part: number) => (1 - Math.cos(Math.min(Math.max(part, 0), 1) * Math.PI)) / 2;

/** Up and down again within the time. */
const swell = (part: number, from: number, to: number) =>
  part < from || part > to ? 0 : Math.sin(((part - from) / (to - from)) * Math.PI);

/** A hand whose forefinger points at the origin. */
const hand = (() => {
  const shape = createCanvas(FRAME, FRAME);
  const context = shape.getContext('2d');
  // Puts the fingertip at pixel 90, 40 of the canvas; pointAt takes off the same numbers, so the
  // two must change together.
  context.translate(90, 40);
  const parts: [x: number, y: number, width: number, height: number, radius: number][] = [
    [-15, -8, 31, 120, 15],
    [18, 42, 27, 70, 13],
    [46, 50, 25, 62, 12],
    [72, 60, 22, 54, 11],
    [-15, 74, 109, 76, 30],
  ];
  const draw = (paint: () => void) => {
    for (const box of parts) {
      context.beginPath();
      context.roundRect(...box);
      paint();
    }
    const thumb = () => {
      context.beginPath();
      context.roundRect(-14, -62, 27, 84, 13);
      paint();
    };
    at(context, -12, 118, thumb, -0.7);
  };
  context.strokeStyle = NIGHT;
  context.lineWidth = 10;
  context.lineJoin = 'round';
  // All outlines come before all fills. The fills then hide the lines inside the hand, and 5 of
  // the 10 pixels stay visible around it, as well as in the narrow gaps between the fingers.
  draw(() => context.stroke());
  context.fillStyle = WHITE;
  draw(() => context.fill());
  return shape;
})();

function pointAt(context: Context, x: number, y: number, scale = 1): void {
  // The fingertip is the origin, so tilting and shrinking leave it exactly on x, y.
  at(context, x, y, () => context.drawImage(hand, -90, -40), -0.25, scale * 0.9);
}

function ring(context: Context, x: number, y: number, radius: number, opacity: number, part = 1): void {
  context.globalAlpha = opacity;
  for (const [colour, width] of [
    [NIGHT, 12],
    [AMBER, 7],
  ] as const) {
    context.strokeStyle = colour;
    context.lineWidth = width;
    context.beginPath();
    context.arc(x, y, radius, -TURN / 4, -TURN / 4 + TURN * part);
    context.stroke();
  }
  context.globalAlpha = 1;
}

const tap: Moment = (context, part) => {
  // The wave starts at 0.3, when the press is deepest, and is gone at 0.9. At 0.6 it is halfway:
  // radius 48, opacity 0.5.
  const wave = (part - 0.3) / 0.6;
  if (wave > 0 && wave < 1) ring(context, 130, 100, 18 + wave * 60, 1 - wave);
  pointAt(context, 130, 100, 1 - 0.12 * swell(part, 0.1, 0.5));
};

const hold: Moment = (context, part) => {
  // Fills between 0.15 and 0.8, stays full until 0.9 and then fades. The finger is down slightly
  // longer, from 0.12 to 0.88.
  const filled = Math.min(Math.max((part - 0.15) / 0.65, 0), 1);
  if (filled > 0) ring(context, 130, 100, 56, part > 0.9 ? (1 - part) * 10 : 1, filled);
  pointAt(context, 130, 100, part > 0.12 && part < 0.88 ? 0.88 : 1);
};

/** A trail behind the finger, from where it came down. */
function trail(context: Context, points: [x: number, y: number][], opacity: number): void {
  context.globalAlpha = opacity;
  context.lineCap = 'round';
  context.lineJoin = 'round';
  for (const [colour, width] of [
    [NIGHT, 24],
    [AMBER, 16],
  ] as const) {
    context.strokeStyle = colour;
    context.lineWidth = width;
    context.beginPath();
    for (const point of points) context.lineTo(...point);
    context.stroke();
  }
  context.globalAlpha = 1;
}

const swipe =
  (x: number, y: number): Moment =>
  (context, part) => {
    const way = soft((part - 0.15) / 0.55);
    // The way is centred on 115, 90: a swipe to the left with x = -110 runs from 170 to 60.
    const place = (moved: number): [number, number] => [115 + x * (moved - 0.5), 90 + y * (moved - 0.5)];
    const opacity = part > 0.8 ? (1 - part) * 5 : 1;
    if (way > 0) trail(context, [place(0), place(way)], opacity);
    // The hand fades in during the first twelfth and goes out together with its trail.
    context.globalAlpha = Math.min(opacity, part * 12);
    pointAt(context, ...place(way));
    context.globalAlpha = 1;
  };

const smear: Moment = (context, part) => {
  const place = (moved: number): [number, number] => [
    112 + 62 * Math.sin(moved * TURN * 1.5),
    70 + 75 * moved,
  ];
  const way = soft((part - 0.05) / 0.8);
  const opacity = part > 0.85 ? (1 - part) * 6 : 1;
  trail(
    context,
    Array.from({ length: 40 }, (_, i) => place((way * i) / 39)),
    opacity,
  );
  context.globalAlpha = opacity;
  pointAt(context, ...place(way));
  context.globalAlpha = 1;
};

/** Two fingertips on a slanted line. */
const pinch =
  (from: number, to: number): Moment =>
  (context, part) => {
    // Pixels from the middle to each fingertip, as 0.75 and 0.66 make a direction of length one,
    // near enough.
    const distance = from + (to - from) * soft((part - 0.15) / 0.55);
    const opacity = part > 0.8 ? (1 - part) * 5 : Math.min(part * 12, 1);
    for (const side of [-1, 1]) {
      const place = (length: number): [number, number] => [
        MIDDLE + side * length * 0.75,
        MIDDLE - side * length * 0.66,
      ];
      trail(context, [place(from), place(distance)], opacity * 0.8);
      context.globalAlpha = opacity;
      context.lineWidth = 8;
      context.strokeStyle = NIGHT;
      context.fillStyle = WHITE;
      disc(context, ...place(distance), 30);
      context.stroke();
      context.fill();
      context.globalAlpha = 1;
    }
  };

function sheet(rows: number, frames: number, draw: Moment): Buffer {
  return picture(FRAME * COLUMNS, FRAME * rows, context => {
    for (let frame = 0; frame < frames; frame++) {
      const paint = () => {
        // Keeps a hand that reaches over the edge out of the neighbouring frames.
        context.beginPath();
        context.rect(0, 0, FRAME, FRAME);
        context.clip();
        // The part never gets to 1, because that moment would equal the first one and make the
        // loop stumble.
        draw(context, frame / frames);
      };
      // Frame 10, for example, goes to column 2 of row 1, at 600, 300.
      at(context, (frame % COLUMNS) * FRAME, Math.floor(frame / COLUMNS) * FRAME, paint);
    }
  });
}

const LENGTH = 110;

/** What the reader is to do, by their files. */
export const gestures = {
  'gesture/tap.png': sheet(6, 46, tap),
  'gesture/long-press.png': sheet(8, 60, hold),
  'gesture/swipe-left.png': sheet(7, 49, swipe(-LENGTH, 0)),
  'gesture/swipe-right.png': sheet(7, 49, swipe(LENGTH, 0)),
  'gesture/swipe-up.png': sheet(7, 49, swipe(0, -LENGTH)),
  'gesture/swipe-down.png': sheet(7, 49, swipe(0, LENGTH)),
  'gesture/pinch-in.png': sheet(6, 46, pinch(125, 35)),
  'gesture/pinch-out.png': sheet(6, 46, pinch(35, 125)),
  'gesture/smear.png': sheet(7, 46, smear),
};

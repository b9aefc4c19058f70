/*
 * Paints tap animations as sheets of still frames. An effect is a function that draws one moment
 * around the origin; small builders make rings, glows and flying pieces, and others are written
 * out by hand. A table picks the effect by number, and the sheet function calls it once for each
 * cell with a growing time. Nothing is remembered between frames: random numbers start again from
 * a fixed seed, so a piece finds its own way again in the next frame.
 */
import { at, type Context, chance, disc, glow, picture, TURN } from './draw';
import { feather, heart, leaf, petal, type Shape, sparkle, star } from './shapes';

/** A moment of an effect, around the origin of a cell of 400 pixels; `time` runs from 0 to 1. */
type Effect = (context: Context, time: number) => void;

/**
 * Effects start from the middle, so they have 200 pixels each way before the cell cuts them off.
 */
const CELL = 400;

interface Burst {
  shape: Shape;
  colours: readonly string[];
  count: number;
  /** Largest size and farthest way, in pixels. */
  size: number;
  reach: number;
  /** How far pieces turn on their way. */
  spin?: number;
  /** How far they have fallen at the end, in pixels. */
  fall?: number;
}

/**
 * Quick at first, then slowing: at half time 0.875 of the way is done.
 */
const easeOut = (time: number) => 1 - (1 - time) ** 3;
/**
 * Fully opaque for the first half, then evenly down to nothing; 0.5 at time 0.75.
 */
const fade = (time: number) => Math.min(1, (1 - time) * 2);

/** Pieces that fly apart, each on its own way, shrink and fade. */
const burst =
  ({ shape, colours, count, size, reach, spin = 0, fall = 0 }: Burst): Effect =>
  (context, time) => {
    // The seed must not depend on time, or pieces would jump between frames. Bursts of equal count
    // and reach scatter alike: the three glitters all get 16 * 31 + 165 = 661.
    const random = chance(count * 31 + reach);
    for (let i = 0; i < count; i++) {
      // Each piece starts within the first 70 percent of its own sector, so none of the directions
      // stays bare. With 9 pieces a sector has 40 degrees, and piece 1 flies between 40 and 68.
      const angle = ((i + random() * 0.7) / count) * TURN;
      const way = easeOut(time) * reach * (0.45 + random() * 0.55);
      // Grows to its size in the first sixth of the time, while a slow shrinking to half runs
      // throughout.
      const large = size * (0.5 + random() * 0.5) * Math.min(1, time * 6) * (1 - time * 0.5);
      // Any angle to begin with, then up to half of `spin` in radians either way.
      const turn = (random() - 0.5) * TURN + (random() - 0.5) * spin * time;
      context.globalAlpha = fade(time);
      context.fillStyle = colours[i % colours.length];
      const y = Math.sin(angle) * way + fall * time * time;
      at(context, Math.cos(angle) * way, y, () => shape(context), turn, large);
    }
  };

/** A ring that widens and thins out. */
const ring =
  (colour: string, reach: number, width: number, delay = 0): Effect =>
  (context, time) => {
    // The ring's own time runs from 0 at the delay to 1 at the end: with delay 0.2, time 0.6 gives
    // 0.5.
    const own = (time - delay) / (1 - delay);
    if (own <= 0) return;
    context.globalAlpha = fade(own) * 0.9;
    context.strokeStyle = colour;
    context.lineWidth = width * (1 - own) + 1;
    disc(context, 0, 0, reach * easeOut(own));
    context.stroke();
  };

const shine =
  (reach: number, ...colours: string[]): Effect =>
  (context, time) => {
    context.globalAlpha = (1 - time) ** 1.5;
    glow(context, 0, 0, reach * (0.4 + 0.6 * easeOut(time)), ...colours);
  };

const together =
  (...effects: Effect[]): Effect =>
  (context, time) => {
    // Effects change opacity, shadow and even rotation without putting them back, so each is
    // wrapped; otherwise the next layer would inherit that.
    for (const effect of effects) {
      context.save();
      effect(context, time);
      context.restore();
    }
  };

const flames: Effect = (context, time) => {
  const random = chance(4);
  // Overlapping flames add up their light, so the crowded middle glows brightest.
  context.globalCompositeOperation = 'lighter';
  for (let i = 0; i < 26; i++) {
    const start = random() * 0.35;
    const own = (time - start) / (1 - start);
    const x = (random() - 0.5) * 110;
    const height = 110 + random() * 60;
    const radius = 22 + random() * 30;
    // Skips only after all four random numbers are drawn. Leaving earlier would shift the sequence
    // for the flames that follow, and they would jump whenever another one starts.
    if (own <= 0) continue;
    context.globalAlpha = fade(own) * 0.75;
    // Rises from 50 below the middle to between 60 and 120 above it, drawing inwards and shrinking
    // on the way.
    const y = 50 - own * height;
    glow(context, x * (1 - own * 0.7), y, radius * (1.1 - own * 0.8), '#fff3b0', '#ff8a1f', '#d4270000');
  }
};

const lightning: Effect = (context, time) => {
  context.globalAlpha = time < 0.5 ? 1 : fade(time);
  context.lineJoin = 'round';
  context.shadowColor = '#6db7ff';
  context.shadowBlur = 22;
  // A new set of bolts every few frames.
  const random = chance(50 + Math.floor(time * 5));
  for (let bolt = 0; bolt < 5; bolt++) {
    const angle = ((bolt + random()) / 5) * TURN;
    context.strokeStyle = bolt % 2 ? '#ffffff' : '#d3ecff';
    context.lineWidth = 7 * (1 - time * 0.6);
    context.beginPath();
    context.moveTo(0, 0);
    for (let step = 1; step <= 5; step++) {
      // Each of the five points strays by up to 0.375 radians from the bolt's direction, which
      // makes the zigzag.
      const bend = angle + (random() - 0.5) * 0.75;
      // Bolts begin at 30 percent of their length and reach all 165 pixels at time 0.175.
      const way = (step / 5) * 165 * Math.min(1, time * 4 + 0.3);
      context.lineTo(Math.cos(bend) * way, Math.sin(bend) * way);
    }
    context.stroke();
  }
};

const taiji: Effect = (context, time) => {
  const radius = 95 * Math.min(1, easeOut(time) * 1.25);
  context.globalAlpha = fade(time);
  context.rotate(time * TURN * 0.9);
  context.shadowColor = '#ffffff';
  context.shadowBlur = 18;
  const half = (colour: string, from: number) => {
    context.fillStyle = colour;
    context.beginPath();
    context.arc(0, 0, radius, from, from + TURN / 2);
    context.fill();
    // Only the first fill casts a glow; left on, it would also surround the other half and the
    // discs.
    context.shadowBlur = 0;
  };
  half('#1d1d26', TURN / 4);
  half('#ffffff', -TURN / 4);
  // A disc of half the radius at the top and one at the bottom bend the straight border into an S.
  // They must come after both halves, and each eye after its disc.
  for (const [colour, eye, y] of [
    ['#ffffff', '#1d1d26', -1],
    ['#1d1d26', '#ffffff', 1],
  ] as const) {
    context.fillStyle = colour;
    disc(context, 0, (y * radius) / 2, radius / 2);
    context.fill();
    context.fillStyle = eye;
    disc(context, 0, (y * radius) / 2, radius / 7);
    context.fill();
  }
};

const gauge: Effect = (context, time) => {
  context.globalAlpha = fade(time);
  context.strokeStyle = '#4fe3ff';
  context.shadowColor = '#18a8ff';
  context.shadowBlur = 12;
  // Radius, line width, number of arcs, and turns during the effect; a negative speed runs the
  // other way.
  for (const [radius, width, arcs, speed] of [
    [60, 9, 3, 1],
    [95, 3, 5, -0.7],
    [130, 6, 2, 0.5],
  ]) {
    context.lineWidth = width;
    for (let i = 0; i < arcs; i++) {
      const from = (i / arcs + time * speed) * TURN;
      context.beginPath();
      // An arc fills 62 percent of its share: with three arcs about 74 degrees, then a gap of 46.
      context.arc(0, 0, radius * (0.3 + 0.7 * easeOut(time)), from, from + (0.62 / arcs) * TURN);
      context.stroke();
    }
  }
  context.lineWidth = 5;
  context.beginPath();
  // On an empty path the first `lineTo` only sets the starting point, so no `moveTo` is needed.
  for (let i = 0; i < 6; i++) context.lineTo(Math.cos((i / 6) * TURN) * 30, Math.sin((i / 6) * TURN) * 30);
  context.closePath();
  context.stroke();
};

const ink: Effect = (context, time) => {
  const random = chance(12);
  context.fillStyle = '#15151c';
  context.globalAlpha = fade(time) * 0.85;
  for (let i = 0; i < 34; i++) {
    const angle = random() * TURN;
    // Squaring crowds the blots towards the middle, where they are also largest: up to 48 pixels
    // at the centre, 4 at the rim.
    const near = random() ** 2;
    const way = near * 150 * easeOut(time);
    const radius = (44 * (1 - near) + 4) * (0.5 + random() * 0.5) * Math.min(1, 0.4 + time * 2);
    disc(context, Math.cos(angle) * way, Math.sin(angle) * way, radius);
    context.fill();
  }
};

/**
 * The first colour must be written as six hex digits, because two more for opacity are appended.
 */
const glitter = (...colours: string[]): Effect =>
  together(
    shine(110, `${colours[0]}cc`, `${colours[0]}00`),
    burst({ shape: sparkle, colours: [...colours, '#ffffff'], count: 16, size: 36, reach: 165, spin: 2 }),
  );

/** The looks of a tap by their numbers. */
const effects: Record<number, Effect> = {
  1: together(
    ring('#ff9dc2', 120, 10),
    burst({
      shape: heart,
      colours: ['#ff5b93', '#ff8fb6', '#ffc2d8'],
      count: 11,
      size: 34,
      reach: 150,
      spin: 1,
    }),
  ),
  2: together(shine(80, '#ffffffaa', '#ffffff00'), ring('#ffffff', 90, 12), ring('#ffffff', 130, 7, 0.2)),
  3: together(
    shine(160, '#2a123fee', '#4b2470aa', '#4b247000'),
    ring('#b58cff', 140, 6, 0.1),
    burst({ shape: star(3, 0.35), colours: ['#8e5bd9', '#e1d0ff'], count: 9, size: 20, reach: 150, spin: 5 }),
  ),
  4: flames,
  5: together(shine(120, '#ffffff', '#8ac8ff99', '#8ac8ff00'), lightning),
  6: together(ring('#ffffff', 150, 8, 0.15), taiji),
  7: burst({
    shape: leaf,
    colours: ['#5fae4b', '#8bcf5c', '#3c8a45'],
    count: 9,
    size: 42,
    reach: 130,
    spin: 4,
    fall: 40,
  }),
  8: gauge,
  9: together(
    shine(180, '#fffbe6', '#ffd97a88', '#ffd97a00'),
    ring('#fff1c4', 160, 16),
    ring('#ffffff', 110, 5, 0.25),
  ),
  10: burst({
    shape: feather,
    colours: ['#ffffff', '#e6edff', '#d5dcf5'],
    count: 8,
    size: 46,
    reach: 120,
    spin: 3,
    fall: 60,
  }),
  11: burst({
    shape: petal,
    colours: ['#ffb3c9', '#ff8fae', '#ffd9e4'],
    count: 13,
    size: 28,
    reach: 145,
    spin: 6,
    fall: 50,
  }),
  12: ink,
  13: glitter('#5db9ff', '#bfe4ff'),
  14: glitter('#ff7fc0', '#ffd0e8'),
  15: glitter('#5fe0a0', '#c6ffe0'),
  16: together(
    ring('#ffe28a', 110, 8),
    burst({
      shape: star(5, 0.45),
      colours: ['#ffd23f', '#ffe98f', '#fff6d0'],
      count: 12,
      size: 30,
      reach: 155,
      spin: 4,
    }),
  ),
};

export interface Sheet {
  item_num: number;
  item_column: number;
  item_space: number;
}

/** All moments of a tap's look, row by row. */
export function tapEffect(type: number, { item_num, item_column, item_space }: Sheet): Buffer {
  const step = CELL + item_space;
  const rows = Math.ceil(item_num / item_column);
  // No gap follows the last column or row. Twelve frames in 5 columns with a space of 4 give 3
  // rows and 2016 by 1208 pixels.
  return picture(item_column * step - item_space, rows * step - item_space, context => {
    for (let i = 0; i < item_num; i++) {
      const left = (i % item_column) * step;
      const top = Math.floor(i / item_column) * step;
      context.save();
      context.beginPath();
      context.rect(left, top, CELL, CELL);
      // Keeps far pieces and glows out of the neighbouring cells; restoring lifts the clip and the
      // shift again.
      context.clip();
      context.translate(left + CELL / 2, top + CELL / 2);
      // Time stays between 0 and 1 without touching either, where much would be invisible: 9
      // frames run from 0.1 to 0.9. A number that is not in the table throws here.
      effects[type](context, (i + 1) / (item_num + 1));
      context.restore();
    }
  });
}

/*
 * Paints the street for one Hour, which says whose lamps burn, whether the sky is clear and
 * whether somebody waits. above() paints what lies over GROUND on a sheet of just that height.
 * street() uses this sheet twice, upright and, through ground(), as a reflection, then blurs the
 * result and lays discs of light over it. The seeds for houses, stars, wares and stones don't come
 * from the hour.
 */
import type { Canvas } from '@napi-rs/canvas';
import { type Context, chance } from '../draw';
import { box, ellipse, fading, fill, HEIGHT, line, sheer, sheet, shine, WIDTH, within, write } from './paint';
import { CREAM, DARK_RED, DUSK, GLOW, INK, LAMP, MIST, NIGHT, PLUM, RED, TEAL } from './palette';

/*
 * The market, as it's seen from behind the counter. It tells the hour: one neighbour after the other puts out his lamp.
 */

interface Stall {
  x: number;
  width: number;
  sign: string;
  colour: string;
  light: string;
}

/**
 * Neighbours stand from left to right with gaps of 22 to 24 pixels. satisfies checks the entries
 * but keeps their keys, from which Neighbour is made; annotated as a plain Record, any string
 * would pass as a name in lit.
 */
const STALLS = {
  fruit: { x: 20, width: 250, sign: '切块西瓜', colour: PLUM, light: GLOW },
  soup: { x: 292, width: 206, sign: '花姐糖水', colour: TEAL, light: '#ffd9b8' },
  squid: { x: 520, width: 226, sign: '老K烤鱿鱼', colour: RED, light: LAMP },
  umbrellas: { x: 770, width: 200, sign: '修伞', colour: '#3f5fa8', light: '#cfe0ff' },
  toys: { x: 994, width: 262, sign: '套圈十块', colour: DARK_RED, light: LAMP },
} satisfies Record<string, Stall>;

type Neighbour = keyof typeof STALLS;

export interface Hour {
  /** Whose lamps still burn. */
  lit: readonly Neighbour[];
  /**
   * Adds stars and a moon, and brightens the streaks on the wet ground.
   */
  isClear?: boolean;
  /** Somebody sits under an awning that leaks. */
  waits?: boolean;
}

/** Where the street begins. */
const GROUND = 432;

function houses(context: Context): void {
  const random = chance(21);
  // The far row comes first, with roofs between 128 and 208; the near one starts 46 lower and
  // covers part of it.
  for (const [depth, colour] of [DUSK, '#221d45'].entries()) {
    let x = -40;
    while (x < WIDTH) {
      const width = 70 + random() * 90;
      const top = 128 + depth * 46 + random() * 80;
      box(context, x, top, width, GROUND - top, colour);
      if (random() < 0.5) box(context, x + width * 0.4, top - 26, 22, 30, colour);
      // Windows start only above 432 - 190 = 242, as the stalls hide what is lower. A house whose
      // roof is at 226 or below gets none.
      for (let y = top + 16; y < GROUND - 190; y += 30) {
        for (let pane = x + 14; pane < x + width - 18; pane += 27) {
          // About one window in five is lit; the others leave the wall as it is.
          if (random() > 0.2) continue;
          box(context, pane, y, 13, 17, sheer(random() < 0.7 ? LAMP : MIST, 0.28 + random() * 0.5), 2);
        }
      }
      x += width + 6;
    }
  }
}

function stall(context: Context, { x, width, sign, colour, light }: Stall, isLit: boolean): void {
  const top = 218;
  const middle = x + width / 2;
  context.save();
  if (isLit) {
    box(
      context,
      x + 12,
      top + 40,
      width - 24,
      GROUND - top - 40,
      fading(context, top, GROUND, light, '#b5603f'),
    );
    shelves(context, x, width, top);
  } else {
    box(context, x + 12, top + 40, width - 24, GROUND - top - 40, '#1d1838');
    for (let fold = x + 26; fold < x + width - 20; fold += 24)
      line(context, `M${fold} ${top + 50}q6 60 0 150`, '#2a2350', 5);
  }
  // The awning
  const stripes = Math.round(width / 26);
  const step = width / stripes;
  for (let at = 0; at < stripes; at++) {
    const left = x + at * step;
    const cloth = at % 2 ? CREAM : colour;
    // The upper edge sits 8 pixels further right than the lower, so the awning seems to lean.
    const outline = `M${left + 8} ${top}h${step - 1}L${left + step} ${top + 48}q${-step / 2} 20 ${-step} 0z`;
    fill(context, outline, cloth);
    // The same outline once more as a veil of night, thin over a lit stall and heavy over a closed
    // one.
    fill(context, outline, sheer(NIGHT, isLit ? 0.16 : 0.74));
  }
  box(context, middle - 74, top - 40, 148, 38, isLit ? INK : '#1b1636', 6);
  write(context, sign, middle, top - 21, 24, isLit ? light : '#4b4370', { spacing: 2 });
  if (isLit) {
    for (const side of [0.25, 0.75]) ellipse(context, x + width * side, top + 74, 9, 10, '#fffaf0');
    shine(context, middle, top + 80, width * 0.95, light, 0.75);
  }
  context.restore();
}

/** What they sell is too far away to be more than colours. */
function shelves(context: Context, x: number, width: number, top: number): void {
  // Seeded by the stall's place, so neighbours differ in their wares, while the hour has no say in
  // them.
  const random = chance(x + 5);
  for (const y of [top + 128, top + 166]) {
    for (let at = x + 30; at < x + width - 34; at += 24) {
      const colour = [RED, TEAL, CREAM, LAMP, PLUM][Math.floor(random() * 5)];
      box(context, at, y - 20 - random() * 10, 18, 30, sheer(colour, 0.85), 5);
    }
    box(context, x + 18, y + 8, width - 36, 7, '#7a3f37');
  }
  // Comes last to hide the lower plank, which lies at 218 + 166 + 8 = 392, behind a counter that
  // starts at 386.
  box(context, x + 6, GROUND - 46, width - 12, 46, '#6b3438', 5);
}

function somebody(context: Context): void {
  context.save();
  // Stands in front of the squid stall, so the two have to move together. The shapes reach a
  // little below GROUND, where the sheet of above() cuts them off.
  context.translate(604, GROUND + 4);
  context.scale(1.3, 1.3);
  fill(context, 'M44 6V-92Q44-120 60-122Q62-152 76-152Q90-152 92-122Q108-118 108-92V6z', '#0f0c24');
  fill(context, 'M-34 6Q-40-60-16-70Q-30-112 4-116Q36-112 22-70Q46-60 42 6z', '#1c5a5c');
  ellipse(context, 4, -94, 21, 23, '#2b2048');
  line(context, 'M-30 0Q-34-58-14-68M-14-104Q0-118 20-106', sheer(MIST, 0.75), 4);
  line(context, 'M46-92Q46-118 60-120', sheer(MIST, 0.5), 4);
  context.restore();
}

function sky(context: Context, isClear: boolean): void {
  box(
    context,
    0,
    0,
    WIDTH,
    GROUND,
    fading(context, 0, GROUND, '#0d0c26', isClear ? '#2b3a78' : '#37305f', '#6b4a6e'),
  );
  if (!isClear) return;
  const random = chance(4);
  for (let at = 0; at < 70; at++) {
    const size = random() * 1.9 + 0.6;
    ellipse(context, random() * WIDTH, random() * 240, size, size, sheer('#ffffff', 0.4 + random() * 0.6));
  }
  ellipse(context, 872, 122, 27, 27, GLOW);
  ellipse(context, 868, 119, 24, 24, '#fff6df');
  shine(context, 872, 122, 240, GLOW, 0.6);
}

const above = ({ lit, isClear = false, waits = false }: Hour): Canvas =>
  sheet(WIDTH, GROUND, context => {
    sky(context, isClear);
    houses(context);
    // Here only membership in lit counts, not its order. The cast is needed because
    // Object.entries() gives its keys as plain strings.
    for (const [name, each] of Object.entries(STALLS)) stall(context, each, lit.includes(name as Neighbour));
    // A string of bulbs over the street
    line(context, 'M-10 110Q320 190 640 128T1290 100', '#15102c', 3);
    for (let at = 0; at <= 22; at++) {
      const way = at / 22;
      const x = way * WIDTH;
      // Follows the wire above only roughly, by a sine and a slight rise; whoever bends the wire
      // has to adapt this too.
      const y = 131 + Math.sin(way * Math.PI * 2) * 24 - way * 12;
      // With two or more neighbours lit, all 23 bulbs burn; with one, every third, which makes 8;
      // with none, the string is dark.
      const isLit = lit.length > 1 || (lit.length > 0 && at % 3 === 0);
      ellipse(context, x, y, 5, 6, isLit ? '#fff3d0' : '#2c2650');
      if (isLit) shine(context, x, y, 44, LAMP, 0.55);
    }
    if (waits) somebody(context);
  });

/** Wet stones give everything back, longer and softer. */
function ground(context: Context, picture: Canvas, isClear: boolean): void {
  within(context, `M0 ${GROUND}H${WIDTH}V${HEIGHT}H0z`, () => {
    box(context, 0, GROUND, WIDTH, HEIGHT - GROUND, '#1a1736');
    context.save();
    context.translate(0, GROUND);
    // Flips the picture at GROUND and stretches it: what stands 100 above the line appears 125
    // below it.
    context.scale(1, -1.25);
    context.filter = 'blur(7px)';
    context.globalAlpha = 0.62;
    context.drawImage(picture, 0, -GROUND);
    context.restore();
    context.save();
    context.filter = 'none';
    const random = chance(9);
    for (let at = 0; at < 70; at++) {
      const depth = random();
      // Squaring crowds the streaks near GROUND, where the street is far away: a depth of 0.5 lies
      // only a quarter of the way down. Nearer ones are also wider and thicker.
      const y = GROUND + 8 + depth * depth * (HEIGHT - GROUND);
      const width = 40 + depth * 190;
      ellipse(
        context,
        random() * WIDTH,
        y,
        width,
        1.4 + depth * 3.4,
        sheer(isClear ? MIST : '#100e28', 0.16),
      );
    }
    context.restore();
    box(
      context,
      0,
      GROUND,
      WIDTH,
      HEIGHT - GROUND,
      fading(context, GROUND, HEIGHT, `${NIGHT}10`, `${NIGHT}b0`),
    );
  });
}

/** A little out of focus: whoever stands at the counter is nearer. */
export function street(hour: Hour): Canvas {
  const picture = above(hour);
  const sharp = sheet(WIDTH, HEIGHT, context => {
    context.drawImage(picture, 0, 0);
    ground(context, picture, hour.isClear ?? false);
  });
  // A filter works on each drawing call, so the finished picture is drawn once more to blur it as
  // a whole. It is switched off again for the discs, which are soft enough by their faint colour.
  return sheet(WIDTH, HEIGHT, context => {
    context.filter = 'blur(1.1px)';
    context.drawImage(sharp, 0, 0);
    context.filter = 'none';
    const random = chance(33);
    // One run of random numbers serves all names, so the order in lit decides where the discs lie:
    // soup gets the first five at 23:20, but the second five at 23:05.
    for (const name of hour.lit) {
      const { x, width, light } = STALLS[name];
      for (let at = 0; at < 5; at++) {
        const size = 9 + random() * 20;
        const place = [x + random() * width, 150 + random() * 250] as const;
        ellipse(context, ...place, size, size, sheer(light, 0.07 + random() * 0.1));
      }
    }
  });
}

export const hours: Record<string, Hour> = {
  'street-2305': { lit: ['squid', 'soup', 'fruit', 'umbrellas', 'toys'] },
  'street-2320': { lit: ['soup', 'umbrellas', 'toys'] },
  'street-2335': { lit: ['soup', 'umbrellas'] },
  'street-2350': { lit: [], waits: true },
  'street-0000': { lit: [] },
  'street-clear': { lit: ['soup', 'umbrellas'], isClear: true },
};

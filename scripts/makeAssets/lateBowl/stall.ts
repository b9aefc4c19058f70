/*
 * Paints the near layer of the scene as separate pictures: the fixed stall, a bowl for each
 * content, and the steam, rain and lamplight that move. Every exported function opens a sheet of
 * its own and paints from back to front, so whatever is drawn later covers what came before. The
 * helpers share the context that stall() hands them and place themselves by COUNTER, BULB and
 * WIDTH.
 */
import type { Canvas } from '@napi-rs/canvas';
import { type Context, chance } from '../draw';
import { box, ellipse, fading, fill, HEIGHT, line, sheer, sheet, shine, WIDTH, write } from './paint';
import { CREAM, DARK_RED, DARK_WOOD, GLOW, INK, LAMP, MIST, NIGHT, RED, WOOD } from './palette';

/*
 * What stands between the street and whoever cooks: the awning, the lamp, the counter and what lies on it.
 */

/** The edge of the counter that guests lean on. */
export const COUNTER = 452;
/** The only lamp that burns until the end. */
const BULB = { x: 372, y: 140 };

/**
 * Sixteen stripes share WIDTH evenly, and each ends in a scallop. The curve's control point lies
 * 34 below the hem, so the cloth sinks half as far: 58 + 17 = 75.
 */
function awning(context: Context): void {
  const stripes = 16;
  const step = WIDTH / stripes;
  for (let at = 0; at < stripes; at++) {
    const x = at * step;
    const cloth = at % 2 ? '#f3dcbf' : RED;
    fill(context, `M${x} -2H${x + step}V58q${-step / 2} 34 ${-step} 0z`, cloth);
    fill(context, `M${x} 44H${x + step}V58q${-step / 2} 34 ${-step} 0z`, sheer(INK, 0.22));
  }
  // The last two digits are the alpha of a hex colour, about 0.78 at the top and 0.13 at the
  // bottom, so NIGHT has to be a colour of six digits.
  box(context, 0, 0, WIDTH, 92, fading(context, 0, 92, `${NIGHT}c8`, `${NIGHT}20`));
  // Water that runs off
  for (const x of [80, 322, 560, 800, 1120]) {
    // Starts at 76, just beneath the lowest point of a scallop, and ends at 89, where the drop
    // takes over.
    line(context, `M${x} 76v13`, sheer(MIST, 0.7), 4);
    ellipse(context, x, 96, 4, 6, sheer('#dfeaff', 0.9));
  }
}

function bulb(context: Context): void {
  const { x, y } = BULB;
  // The cord runs two pixels into the shade, which is drawn next and hides its end.
  line(context, `M${x} 0V${y - 34}`, INK, 5);
  fill(
    context,
    `M${x - 36} ${y - 4}Q${x - 34} ${y - 34} ${x} ${y - 36}Q${x + 34} ${y - 34} ${x + 36} ${y - 4}z`,
    DARK_RED,
  );
  ellipse(context, x, y, 19, 20, '#fffaf0');
  shine(context, x, y + 2, 440, LAMP, 0.6);
}

function pot(context: Context): void {
  context.save();
  // The pot is drawn around its own middle; without the restore() below, the bowls would be
  // shifted too.
  context.translate(150, COUNTER + 6);
  ellipse(context, 0, 66, 150, 34, sheer(INK, 0.5));
  fill(context, 'M-138-52H138L128 44Q126 76 0 78Q-126 76-128 44z', '#4d5878');
  fill(context, 'M-138-52H-60Q-64 40-50 77Q-126 72-128 44z', '#6d7aa0');
  fill(context, 'M62-52H96Q96 40 78 75L56 77Q66 30 62-52z', '#8e9cc4');
  // Only the horizontal numbers are multiplied by side, which mirrors one handle into the other.
  for (const side of [-1, 1])
    line(
      context,
      `M${side * 140}-22q${side * 30} 2 ${side * 26} 30q${side * -4} 14 ${side * -28} 12`,
      '#39425f',
      12,
    );
  ellipse(context, 0, -52, 142, 30, '#95a3c9');
  ellipse(context, 0, -50, 128, 24, '#c8793f');
  ellipse(context, -14, -54, 96, 15, '#e39a52');
  for (const [x, y] of [
    [-66, -50],
    [20, -44],
    [70, -54],
    [-20, -58],
  ])
    ellipse(context, x, y, 9, 4, sheer('#ffe3a8', 0.8));
  line(context, 'M66-58L120-150', '#7b86a8', 9);
  line(context, 'M108-130L126-162', WOOD, 13);
  context.restore();
}

function bowls(context: Context): void {
  for (let at = 0; at < 4; at++) {
    // From the bottom up, so that each bowl covers part of the one beneath. With COUNTER at 452, y
    // goes 492, 473, 454, 435, and the top rim lies at 435 - 26 = 409. That is the COUNTER - 43 of
    // the ellipse after the loop, which has to move if the number or spacing of bowls changes.
    const y = COUNTER + 40 - at * 19;
    fill(
      context,
      `M1012 ${y - 26}H1140Q1136 ${y + 14} 1104 ${y + 16}H1048Q1016 ${y + 14} 1012 ${y - 26}z`,
      at % 2 ? '#e9d8c4' : CREAM,
    );
    line(context, `M1020 ${y - 14}H1132`, RED, 4);
  }
  ellipse(context, 1076, COUNTER - 43, 64, 11, '#c9b09c');
  // Chopsticks
  for (const [x, lean] of [
    [1192, -14],
    [1204, -4],
    [1214, 6],
    [1224, 18],
  ])
    line(context, `M${x} ${COUNTER - 20}l${lean}-74`, '#d9a066', 7);
  // Drawn after the chopsticks, because it hides their lowest 24 pixels.
  box(
    context,
    1178,
    COUNTER - 44,
    60,
    84,
    fading(context, COUNTER - 44, COUNTER + 40, '#b5533f', DARK_RED),
    9,
  );
  write(context, '面', 1208, COUNTER - 4, 32, CREAM);
}

function board(context: Context): void {
  box(
    context,
    0,
    COUNTER,
    WIDTH,
    HEIGHT - COUNTER,
    fading(context, COUNTER, HEIGHT, '#b87447', DARK_WOOD, '#2a1a30'),
  );
  const random = chance(6);
  for (let at = 0; at < 26; at++) {
    const y = COUNTER + 22 + random() * 200;
    const x = random() * WIDTH;
    line(
      context,
      `M${x} ${y}q${60 + random() * 80} ${random() * 8 - 4} ${140 + random() * 180} 0`,
      sheer(DARK_WOOD, 0.4),
      3,
    );
  }
  box(context, 0, COUNTER - 6, WIDTH, 15, '#dc9a5f');
  box(context, 0, COUNTER + 9, WIDTH, 6, sheer(INK, 0.35));
  context.save();
  context.globalCompositeOperation = 'screen';
  context.scale(1, 0.42);
  // The scale flattens the glow into an oval, but squeezes positions as well. Hence the division:
  // 492 / 0.42 is about 1171, which lands on 492 again.
  shine(context, 520, (COUNTER + 40) / 0.42, 620, LAMP, 0.5);
  context.restore();
}

/** All that stays where it is while guests come and go. */
export const stall = (): Canvas =>
  sheet(WIDTH, HEIGHT, context => {
    for (const x of [0, WIDTH - 26]) {
      box(context, x, 0, 26, COUNTER, fading(context, 0, COUNTER, '#2b1b30', '#6b3f38'));
    }
    // The price list
    context.save();
    // Below the neighbour's name, and clear of the player's buttons
    context.translate(1184, 304);
    // Turns and shrinks the list around the point set by translate(), not around the corner of the
    // sheet.
    context.rotate(0.03);
    context.scale(0.88, 0.88);
    box(context, -64, -92, 128, 176, '#f6dfb8', 5);
    write(context, '清汤 8', 0, -60, 24, INK);
    write(context, '加蛋 2', 0, -24, 24, INK);
    write(context, '加汤', 0, 12, 24, INK);
    write(context, '不要钱', 0, 48, 26, RED);
    context.restore();
    // The board comes before pot and bowls, as both reach below COUNTER and would vanish behind
    // it. The awning then covers the tops of the posts, and the bulb hangs in front of the cloth.
    board(context);
    pot(context);
    bowls(context);
    awning(context);
    bulb(context);
  });

/** A bowl as it's put down in front of a guest, and as he leaves it. */
export const bowl = (content: 'noodles' | 'soup' | 'egg' | 'greens' | 'garlic' | 'nothing'): Canvas =>
  sheet(260, 150, context => {
    ellipse(context, 130, 130, 92, 15, sheer(INK, 0.4));
    fill(context, 'M14 48H246Q236 122 176 130H84Q24 122 14 48z', CREAM);
    fill(context, 'M14 48H70Q72 110 104 130H84Q24 122 14 48z', sheer('#b98c84', 0.45));
    line(context, 'M26 70Q130 92 234 70', RED, 6);
    // The rim reaches from 130 - 116 = 14 to 246, exactly the upper corners of the body above.
    ellipse(context, 130, 48, 116, 26, '#ead6bf');
    if (content === 'noodles') {
      ellipse(context, 130, 48, 104, 21, '#cf813f');
      for (let at = 0; at < 7; at++) {
        const y = 40 + at * 3;
        // Strands get shorter towards the front to stay within the oval of the broth: the first
        // runs from 56 to 198, the last from 86 to 192.
        line(context, `M${56 + at * 5} ${y}q40-14 74 0t${68 - at * 6}-2`, at % 2 ? '#ffe2a6' : '#f5cd85', 6);
      }
      // A full bowl is done here, without the emptied inside and the two strokes across the rim.
      return;
    }
    if (content === 'soup') {
      ellipse(context, 130, 48, 104, 21, '#cf813f');
      for (const [x, y] of [
        [72, 46],
        [120, 56],
        [150, 40],
        [186, 50],
      ])
        ellipse(context, x, y, 9, 4, sheer('#ffe3a8', 0.8));
    } else {
      // One looks down to the bottom, where a last drop is left
      ellipse(context, 130, 49, 106, 22, '#a98f80');
      ellipse(context, 130, 54, 92, 17, '#dcc6b0');
      ellipse(context, 130, 58, 58, 9, '#efdfca');
      ellipse(context, 142, 60, 20, 4, '#d69a5c');
    }
    line(context, 'M212 40L252 8M220 44L258 16', '#d9a066', 6);
    if (content === 'egg') {
      ellipse(context, 64, 44, 40, 13, '#fff8ea');
      ellipse(context, 62, 40, 17, 8, '#ffab38');
    }
    if (content === 'greens') {
      for (let at = 0; at < 6; at++)
        line(context, `M${34 + at * 8} ${46 - (at % 3) * 5}q12-8 24 2`, at % 2 ? '#7d8f3c' : '#55702f', 6);
    }
    if (content === 'garlic') {
      for (const [x, y] of [
        [50, 46],
        [72, 40],
        [84, 50],
      ])
        ellipse(context, x, y, 13, 8, '#e8b877');
    }
  });

// What moves

/** Steam, as one of the shapes that it takes on its way. */
export const steam = (seed: number): Canvas =>
  sheet(220, 260, context => {
    // The seed also shifts the sine below, so another seed bends the whole column and doesn't just
    // jitter it.
    const random = chance(seed);
    context.filter = 'blur(11px)';
    // From the bottom up the puffs widen from 17 to 41 and fade from 0.34 to 0.1.
    for (let at = 0; at < 7; at++) {
      const y = 230 - at * 32;
      const x = 110 + Math.sin(at * 0.9 + seed) * 26 + random() * 10;
      ellipse(context, x, y, 17 + at * 4, 24, sheer('#fff4e4', 0.34 - at * 0.04));
    }
    context.filter = 'none';
  });

/** How far the wind carries a drop on its way down the screen. */
const DRIFT = 86;

/** Rain that falls past the awning; sheets of it follow each other without a gap. */
export const rain = (seed: number, count: number, length: number, opacity: number): Canvas =>
  sheet(WIDTH + 2 * DRIFT, HEIGHT, context => {
    const random = chance(seed);
    for (let at = 0; at < count; at++) {
      const x = random() * (WIDTH + 2 * DRIFT);
      const y = random() * HEIGHT;
      const own = length * (0.6 + random() * 0.8);
      const width = 1 + random() * 1.5;
      const strength = opacity * (0.4 + random() * 0.6);
      // Each drop is drawn twice, the second time one HEIGHT higher and DRIFT further right. A
      // drop at x 300 that is cut off by the lower edge goes on at x 386 at the upper one, so a
      // sheet set one HEIGHT lower and DRIFT further left fits on. The slant of 0.12 belongs to
      // DRIFT: 86 / 0.12 is about 717 down.
      for (const up of [0, HEIGHT]) {
        line(
          context,
          `M${x + (up && DRIFT)} ${y - up}l${-own * 0.12} ${own}`,
          sheer('#c9d8ff', strength),
          width,
        );
      }
    }
  });

/** The lamp isn't as calm as it looks. */
export const flicker = (): Canvas =>
  sheet(900, 560, context => {
    // With its middle at 450, 120 and a radius of 440 the light has faded out before the left and
    // right edges and right at the bottom; only the upper edge cuts it.
    const gradient = context.createRadialGradient(450, 120, 0, 450, 120, 440);
    gradient.addColorStop(0, sheer(GLOW, 0.4));
    gradient.addColorStop(0.3, sheer(LAMP, 0.13));
    gradient.addColorStop(1, sheer(LAMP, 0));
    context.fillStyle = gradient;
    context.fillRect(0, 0, 900, 560);
  });

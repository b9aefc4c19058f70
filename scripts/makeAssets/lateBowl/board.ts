/*
 * Paints the table on which a bowl is put together, the toppings that can go on it, and the small
 * dishes they are taken from. The board holds a bowl with noodles only; each topping is a separate
 * sheet of the bowl's size, meant to be laid at TOPPING. One table, TOPPINGS, feeds both the
 * sheets and the dishes, so a topping looks the same in either place. Painters work straight on
 * the context they are given, and later strokes cover earlier ones.
 */
import type { Canvas } from '@napi-rs/canvas';
import { type Context, chance } from '../draw';
import {
  box,
  ellipse,
  fading,
  fill,
  HEIGHT,
  line,
  SERIF,
  sheer,
  sheet,
  shine,
  WIDTH,
  within,
  write,
} from './paint';
import { CREAM, DARK_RED, DARK_WOOD, GLOW, INK, LAMP, RED } from './palette';

/*
 * Where a bowl is made: everything is seen from above.
 */

/** The middle of the bowl, and its size. */
const BOWL = { x: 640, y: 366, size: 460 };
/**
 * The upper left corner for a topping's sheet: 640 - 230 is 410, and 366 - 230 is 136. The middle
 * of the sheet, 230 and 230, then lies on the middle of the bowl.
 */
export const TOPPING = { x: BOWL.x - BOWL.size / 2, y: BOWL.y - BOWL.size / 2 };

export const board = (): Canvas =>
  sheet(WIDTH, HEIGHT, context => {
    // The ground has to come first, since it covers the whole sheet.
    box(context, 0, 0, WIDTH, HEIGHT, fading(context, 0, HEIGHT, '#a9683f', '#74423a', '#40273a'));
    // All planks share this one source, so another line of grain in one plank changes the numbers
    // that the later planks get.
    const random = chance(14);
    for (let y = 0; y < HEIGHT; y += 144) {
      line(context, `M0 ${y}H${WIDTH}`, sheer(INK, 0.4), 5);
      for (let at = 0; at < 7; at++) {
        const x = random() * WIDTH;
        line(
          context,
          `M${x} ${y + 20 + random() * 100}q90 ${random() * 14 - 7} 220 0`,
          sheer(DARK_WOOD, 0.45),
          4,
        );
      }
    }
    // The light falls on the bare wood; paper, notebook and bowl are painted afterwards and keep
    // their own colours.
    shine(context, 560, 250, 760, LAMP, 0.65);
    paper(context);
    notebook(context);
    emptyBowl(context);
  });

/** What was ordered. */
function paper(context: Context): void {
  // From here on the corner of the paper is the origin, and the slight turn holds for everything
  // on it until the context is restored.
  context.save();
  context.translate(34, 34);
  context.rotate(-0.015);
  box(context, 8, 10, 340, 236, sheer(INK, 0.4), 4);
  box(context, 0, 0, 340, 236, '#3a2440', 8);
  box(context, 0, 0, 340, 56, RED, 8);
  // Squares off the lower corners of the red head: it ends at 40 + 16, just where the rounded box
  // of 56 ends.
  box(context, 0, 40, 340, 16, RED);
  write(context, '点单', 170, 28, 28, CREAM, { spacing: 10 });
  for (const x of [40, 300]) ellipse(context, x, 28, 7, 7, DARK_RED);
  context.restore();
}

/** What grandmother has to say about it. */
function notebook(context: Context): void {
  context.save();
  context.translate(34, 312);
  context.rotate(0.012);
  box(context, 8, 12, 346, 372, sheer(INK, 0.45), 8);
  box(context, 0, 0, 346, 372, '#24405a', 10);
  box(context, 12, 10, 322, 352, '#2d2444', 5);
  // Six ruled lines, from 102 to 332; the heading has the room above them.
  for (let y = 102; y < 350; y += 46) line(context, `M34 ${y}H316`, sheer('#8fa3d6', 0.22), 2);
  write(context, '阿婆的本子', 173, 44, 27, GLOW, { spacing: 4 });
  // The holes sit at 12, on the left edge of the page, half on the paper and half on the cover.
  for (let y = 40; y < 360; y += 40) ellipse(context, 12, y, 6, 6, '#0f1830');
  context.restore();
}

/**
 * Painted from the outside inwards: shadow, rim, red ring, broth. The widest radius is 230, half
 * of the size in BOWL, so a change to one needs a change to the other.
 */
function emptyBowl(context: Context): void {
  const { x, y } = BOWL;
  ellipse(context, x + 10, y + 16, 236, 232, sheer(INK, 0.45));
  ellipse(context, x, y, 230, 226, CREAM);
  ellipse(context, x, y, 216, 212, '#e7d2ba');
  context.strokeStyle = RED;
  context.lineWidth = 6;
  context.beginPath();
  context.ellipse(x, y, 222, 218, 0, 0, Math.PI * 2);
  context.stroke();
  ellipse(context, x, y, 202, 198, '#b9692f');
  ellipse(context, x, y, 196, 192, '#d68a42');
  context.save();
  // Noodles and drops of fat are clipped to the broth, so none of them can run over the rim. The
  // limit holds until the restore at the end.
  context.beginPath();
  context.ellipse(x, y, 192, 188, 0, 0, Math.PI * 2);
  context.clip();
  // Noodles, folded once
  for (let at = 0; at < 15; at++) {
    // Fifteen strands, 14 apart, from 104 above the middle to 92 below. They get shorter away from
    // the eighth, to follow the round bowl: that one runs from -142 to 146, the first only from
    // -79 to 111.
    const way = y - 104 + at * 14;
    const lean = Math.sin(at * 0.8) * 18;
    const colour = at % 3 === 0 ? '#ffe7b4' : at % 3 === 1 ? '#f8d595' : '#eec27b';
    line(
      context,
      `M${x - 142 + Math.abs(at - 7) * 9} ${way}q70 ${-26 + lean} 142 0t${146 - Math.abs(at - 7) * 14} ${lean * 0.4}`,
      colour,
      12,
    );
  }
  const random = chance(2);
  for (let at = 0; at < 34; at++) {
    const turn = random() * 6.28;
    // The drops keep to the outer broth, between 146 and 182 from the middle, where they leave the
    // noodles mostly free.
    const far = 146 + random() * 36;
    const size = 4 + random() * 8;
    ellipse(
      context,
      x + Math.cos(turn) * far,
      y + Math.sin(turn) * far,
      size,
      size * 0.9,
      sheer('#ffd88a', 0.6),
    );
  }
  context.restore();
}

// What comes on top; each picture has the size of the bowl

type Topping = (context: Context) => void;

/**
 * Spread in a ring around the middle of the sheet. At most 170 away and 13 large, the pieces stay
 * inside the broth's radius of 192 by 188.
 */
const scallion: Topping = context => {
  const random = chance(8);
  for (let at = 0; at < 40; at++) {
    const turn = random() * 6.28;
    const far = 40 + random() * 130;
    ring(
      context,
      230 + Math.cos(turn) * far,
      230 + Math.sin(turn) * far,
      7 + random() * 6,
      at % 3 ? '#6fbf5f' : '#a8dc82',
    );
  }
};

/**
 * Only the outline is drawn, so whatever lies below shows through the hole. Colour and line width
 * stay set on the context afterwards.
 */
function ring(context: Context, x: number, y: number, size: number, colour: string): void {
  context.beginPath();
  context.ellipse(x, y, size, size * 0.82, 0.3, 0, Math.PI * 2);
  context.strokeStyle = colour;
  context.lineWidth = 5;
  context.stroke();
}

const egg: Topping = context => {
  // The shadow is the white's own outline, begun 6 further right and 10 lower. All steps after the
  // first point are relative, so a change of shape has to be made in both paths.
  fill(
    context,
    'M206 160q34-42 82-24 52-14 66 32 34 42-8 74-14 44-66 36-50 16-72-24-44-36-2-94z',
    sheer(INK, 0.25),
  );
  fill(context, 'M200 150q34-42 82-24 52-14 66 32 34 42-8 74-14 44-66 36-50 16-72-24-44-36-2-94z', '#fff8ea');
  line(context, 'M198 158q-24 44 8 82 16 30 54 26', '#e4b884', 6);
  ellipse(context, 276, 196, 38, 35, '#f59a33');
  ellipse(context, 274, 192, 34, 30, '#ffb23e');
  ellipse(context, 262, 182, 11, 7, '#ffe0a0');
};

const chili: Topping = context => {
  fill(context, 'M120 120q60-50 118-12 24 44-26 66-10 40-62 28-58-12-30-82z', sheer('#d2321f', 0.75));
  const random = chance(11);
  for (let at = 0; at < 36; at++) {
    const x = 130 + random() * 100;
    const y = 104 + random() * 92;
    line(context, `M${x} ${y}l${6 + random() * 8} ${random() * 10 - 5}`, at % 3 ? '#8f1d1a' : '#ff7a4a', 5);
  }
  // Drops of oil go far beyond the heap, over most of the bowl.
  for (let at = 0; at < 14; at++)
    ellipse(
      context,
      100 + random() * 250,
      90 + random() * 260,
      5 + random() * 8,
      5 + random() * 6,
      sheer('#e0452a', 0.6),
    );
};

const vinegar: Topping = context => {
  for (const [x, y, size] of [
    [128, 282, 34],
    [178, 326, 26],
    [100, 230, 20],
    [224, 346, 18],
    [150, 236, 13],
  ]) {
    ellipse(context, x, y, size, size * 0.8, sheer('#4b1d1a', 0.5));
    // The gleam moves with the size of the drop: for 34 it lies about 10 up and to the left.
    ellipse(context, x - size * 0.3, y - size * 0.3, size * 0.28, size * 0.16, sheer('#ffd9a8', 0.8));
  }
};

const greens: Topping = context => {
  const random = chance(17);
  for (let at = 0; at < 44; at++) {
    const x = 250 + random() * 96;
    const y = 276 + random() * 76;
    const colour = ['#5d7a32', '#86a042', '#a9b95a', '#47602c'][at % 4];
    line(
      context,
      `M${x} ${y}q${14 - random() * 28} ${10 - random() * 20} ${26 - random() * 52} ${random() * 16 - 8}`,
      colour,
      9,
    );
  }
};

const garlic: Topping = context => {
  for (const [x, y, turn] of [
    [120, 190, 0.3],
    [152, 222, 1.4],
    [106, 236, 2.4],
  ]) {
    // Each clove is drawn around its own middle; without the restore, the next one would start
    // from the turned and shifted context of the last.
    context.save();
    context.translate(x, y);
    context.rotate(turn);
    fill(context, 'M-24 0Q-18-20 6-17Q28-12 28 2Q20 18-2 16Q-22 14-24 0z', '#c98a4b');
    line(context, 'M-14-6Q4-14 20-4', '#f2c98a', 4);
    context.restore();
  }
};

/**
 * An entry here is enough for a sheet and two dishes. The key becomes part of the file names, and
 * the label is also what MIDDLES is looked up by, so changing a label means changing it there too.
 */
const TOPPINGS: Record<string, { label: string; colour: string; paint: Topping }> = {
  scallion: { label: '葱花', colour: '#5c8f4c', paint: scallion },
  egg: { label: '荷包蛋', colour: '#f0b052', paint: egg },
  chili: { label: '辣子', colour: '#b93a2c', paint: chili },
  vinegar: { label: '醋', colour: '#5b2a2c', paint: vinegar },
  greens: { label: '酸菜', colour: '#7b8d3c', paint: greens },
  garlic: { label: '糖蒜', colour: '#b9793f', paint: garlic },
};

/**
 * The entry for nothing is a tiny sheet on which nothing is painted, so a choice without a topping
 * has a picture as well.
 */
export const toppings = (): Record<string, Canvas> => ({
  ...Object.fromEntries(
    Object.entries(TOPPINGS).map(([name, { paint }]) => [`on-${name}`, sheet(BOWL.size, BOWL.size, paint)]),
  ),
  'on-nothing': sheet(2, 2, () => {}),
});

/** The dishes along the edge; one that is used has a bright rim. */
const dish = (label: string, colour: string, paint: Topping, isUsed: boolean): Canvas =>
  sheet(164, 164, context => {
    ellipse(context, 86, 78, 70, 68, sheer(INK, 0.45));
    ellipse(context, 82, 70, 70, 67, isUsed ? LAMP : CREAM);
    ellipse(context, 82, 70, 61, 58, isUsed ? '#fff0c8' : '#ddc6ae');
    // An oval of 54 by 51 around the middle of the dish. The label below is placed in plain
    // coordinates again, so it relies on within undoing the shift and scale made inside.
    within(context, 'M28 70A54 51 0 1 0 136 70A54 51 0 1 0 28 70z', () => {
      box(context, 0, 0, 164, 164, sheer(colour, 0.45));
      context.translate(82, 70);
      context.scale(0.52, 0.52);
      // Without an entry the middle of the sheet is taken, as for the scallions. The egg lies
      // around 276 and 196, and the two shifts bring that point to 82 and 70, the middle of the
      // dish. MIDDLES is declared further down, which works because dish runs only once dishes is
      // called.
      const [x, y] = MIDDLES[label] ?? [230, 230];
      context.translate(-x, -y);
      paint(context);
    });
    box(context, 26, 116, 112, 42, isUsed ? RED : INK, 21);
    write(context, label, 82, 137, 25, CREAM, { font: SERIF });
  });

/** Where each lies in the bowl. */
const MIDDLES: Record<string, [number, number]> = {
  荷包蛋: [276, 196],
  辣子: [180, 150],
  醋: [150, 280],
  酸菜: [290, 312],
  糖蒜: [128, 216],
};

/**
 * Each topping gives a pair, such as dish-egg and dish-egg-used, which differ in the rim and in
 * the ground of the label.
 */
export const dishes = (): Record<string, Canvas> =>
  Object.fromEntries(
    Object.entries(TOPPINGS).flatMap(([name, { label, colour, paint }]) => [
      [`dish-${name}`, dish(label, colour, paint, false)],
      [`dish-${name}-used`, dish(label, colour, paint, true)],
    ]),
  );

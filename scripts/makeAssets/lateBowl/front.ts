/*
 * Paints the noodle stall and, through view, the whole street scene around it. stallFront works
 * from back to front in coordinates of its own: wall, lamp, counter, stools, bowl, awning, light,
 * and then the guests with their backs to us. What is seen depends on an Evening, whose switches
 * are passed on to the painters mostly as a simple lit or unlit. The view puts the stall on a
 * sheet of its own, since it is needed twice, once upside down as a reflection. Heights count
 * downwards from the stall's origin, and the constants for seats, counter and floor tie the
 * painters together.
 */
import type { Canvas } from '@napi-rs/canvas';
import { type Context, chance } from '../draw';
import { box, ellipse, fading, fill, HEIGHT, line, sheer, sheet, shine, WIDTH, write } from './paint';
import { CREAM, DARK_RED, DARK_WOOD, GLOW, INK, LAMP, MIST, NIGHT, PLUM, RED, TEAL, WOOD } from './palette';

/*
 * Grandmother's stall from the guests' side, about 900 wide and 640 high, with the innermost seat on the right.
 */

export type Guest = 'girl' | 'child' | 'granny' | 'ahe';

/**
 * Every part may be left out: an empty object gives a stall by lamplight with nobody there and the
 * innermost seat already raised. Whether the bowl is eaten matters only if there is one.
 */
export interface Evening {
  /** Who sits on the innermost seat, seen from behind. */
  seated?: Guest;
  /** And beside it. */
  beside?: Guest;
  /** A bowl stands there. */
  hasBowl?: boolean;
  /** Nothing is left in it. */
  isEaten?: boolean;
  /** What was left on the seat. */
  hasMint?: boolean;
  /**
   * The lamp is the default. Morning takes the dull colours, leaves out lamp and shine, and in a
   * view also means that it doesn't rain.
   */
  light?: 'lamp' | 'morning';
  /** Nobody has lifted the innermost seat yet. */
  isLongAgo?: boolean;
}

const SEAT = 690;
/** How high the seats are; blocks of another wood lift the innermost one. */
const USUAL = 500;
/**
 * Higher up means a smaller number: this seat is 28 above the others.
 */
const RAISED = 472;
/**
 * The lamp, and the middle of the light that falls from it, share this position.
 */
const LAMP_X = 606;
const COUNTER = 372;
const FLOOR = 606;

function inside(context: Context, isLit: boolean): void {
  const wall = isLit ? ['#f3b063', '#c76c43', '#8c4439'] : ['#6d6f96', '#55507a', '#3f3960'];
  box(context, 74, 120, 752, COUNTER - 100, fading(context, 120, COUNTER, ...wall));
  for (const y of [236, 300]) {
    box(context, 96, y, 440, 9, isLit ? '#8a4a36' : '#39345a');
    // Each shelf starts from its own height, so the two don't carry the same row of things.
    const random = chance(y);
    for (let x = 112; x < 500; x += 46) {
      const colour = [CREAM, RED, TEAL, CREAM, PLUM][Math.floor(random() * 5)];
      // Drawn for bowls as well, though only cups use it. Taking it away for bowls would shift the
      // random numbers of everything further along the shelf.
      const high = 24 + random() * 18;
      if (random() < 0.5)
        fill(context, `M${x} ${y - 22}h36q-2 20-12 22h-12q-10-2-12-22z`, sheer(colour, isLit ? 1 : 0.4));
      else box(context, x + 3, y - high, 28, high, sheer(colour, isLit ? 0.9 : 0.35), 5);
    }
  }
  const paper = isLit ? '#fbe3b8' : '#8582a8';
  for (const [x, text] of [
    [650, '清汤'],
    [696, '加蛋'],
    [742, '酸菜'],
    [788, '加汤'],
  ] as const) {
    box(context, x, 168, 38, 92, paper, 3);
    // The text is split into single characters and written downwards, 37 apart: the first at 194,
    // the second at 231. Adding 19 centres them on a strip of 38.
    for (const [at, letter] of [...text].entries()) write(context, letter, x + 19, 194 + at * 37, 25, INK);
  }
}

function lamp(context: Context): void {
  line(context, `M${LAMP_X} 90V166`, INK, 4);
  fill(
    context,
    `M${LAMP_X - 34} 192Q${LAMP_X - 30} 164 ${LAMP_X} 162Q${LAMP_X + 30} 164 ${LAMP_X + 34} 192z`,
    DARK_RED,
  );
  ellipse(context, LAMP_X, 196, 16, 15, '#fffaf0');
}

function front(context: Context, isLit: boolean): void {
  const boards = isLit ? ['#b06a42', '#6d3a38', '#3a2238'] : ['#5f587e', '#443d63', '#2d284a'];
  box(context, 60, COUNTER + 10, 780, FLOOR - COUNTER - 8, fading(context, COUNTER, FLOOR, ...boards));
  for (let x = 100; x < 840; x += 56)
    line(context, `M${x} ${COUNTER + 24}V${FLOOR - 16}`, sheer(INK, 0.28), 4);
  box(context, 44, COUNTER - 8, 812, 26, isLit ? '#e0a062' : '#8780a8', 5);
  box(context, 44, COUNTER + 12, 812, 6, sheer(INK, 0.3));
  for (const x of [54, 826]) box(context, x, 96, 20, FLOOR - 96, isLit ? DARK_WOOD : '#3a3458');
}

/**
 * Fifteen stripes of 60, each wider below than above. An odd number makes both outer stripes red,
 * since the even ones are.
 */
function roof(context: Context, isLit: boolean): void {
  const stripes = 15;
  const step = 900 / stripes;
  for (let at = 0; at < stripes; at++) {
    const x = at * step;
    // Pulls the upper edge towards the middle at 450: the first stripe begins at 45 above and at 0
    // below.
    const top = 450 + (x - 450) * 0.9;
    const outline = `M${top} 44h${step * 0.9}L${x + step} 124v10q${-step / 2} 30 ${-step} 0v-10z`;
    fill(context, outline, at % 2 ? '#f7e2c6' : RED);
    // The same outline once more in a thin night colour, deeper when the lamp is out, dims red and
    // cream alike.
    fill(context, outline, sheer(NIGHT, isLit ? 0.12 : 0.38));
  }
  box(context, 0, 122, 900, 6, sheer(INK, 0.16));
  // Her sign
  box(context, 330, -14, 240, 74, INK, 10);
  box(context, 338, -6, 224, 58, isLit ? '#ffe9c4' : '#a5a0c0', 6);
  write(context, '阿婆面', 450, 24, 44, DARK_RED, { spacing: 8 });
}

function stool(context: Context, x: number, top: number, isLit: boolean): void {
  const [seat, legs, block] = isLit ? [WOOD, DARK_WOOD, '#e3b878'] : ['#5c5478', '#3a3458', '#a79cb8'];
  // A raised stool keeps its length and is lifted as a whole. For a top of 472 the feet end at
  // 578, and blocks of 30 fill the space down to the floor; at the usual 500 they reach 606, and
  // there are no blocks.
  const foot = FLOOR - (USUAL - top);
  for (const side of [-1, 1]) {
    line(context, `M${x + side * 24} ${top + 8}L${x + side * 34} ${foot}`, legs, 10);
    if (top < USUAL) box(context, x + side * 35 - 11, foot, 22, USUAL - top + 2, block, 2);
  }
  line(context, `M${x - 27} ${top + 50}H${x + 27}`, legs, 7);
  ellipse(context, x, top + 4, 46, 12, legs);
  ellipse(context, x, top - 2, 46, 12, seat);
  if (isLit) ellipse(context, x, top - 4, 36, 7, '#c98a58');
}

function bowl(context: Context, x: number, isEaten = false): void {
  // The upper edge of the counter's board, on which the bowl stands.
  const y = COUNTER - 8;
  fill(
    context,
    `M${x - 40} ${y - 30}H${x + 40}Q${x + 36} ${y - 2} ${x + 18} ${y}H${x - 18}Q${x - 36} ${y - 2} ${x - 40} ${y - 30}z`,
    CREAM,
  );
  line(context, `M${x - 36} ${y - 20}Q${x} ${y - 12} ${x + 36} ${y - 20}`, RED, 3.5);
  ellipse(context, x, y - 31, 40, 7, isEaten ? '#d9c3ad' : '#d98c48');
  if (isEaten) {
    // Chopsticks lie across it
    for (const lean of [0, 6])
      line(context, `M${x - 50} ${y - 34 - lean}L${x + 44} ${y - 40 + lean}`, '#d9a066', 3.5);
    // An empty bowl gives no steam.
    return;
  }
  context.save();
  // The blur would stay on for everything painted later if the context weren't restored after the
  // steam.
  context.filter = 'blur(5px)';
  // Five puffs, each 20 higher, a little wider and fainter than the last: the opacity falls from
  // 0.5 to 0.18.
  for (let at = 0; at < 5; at++)
    ellipse(
      context,
      x + Math.sin(at * 1.1) * 9,
      y - 52 - at * 20,
      9 + at * 2,
      14,
      sheer('#fff4e4', 0.5 - at * 0.08),
    );
  context.restore();
}

// Backs, by the seat that carries them

const BACKS: Record<Guest, (context: Context) => void> = {
  // For every guest the origin is the middle of the seat: the body rises into negative heights and
  // hangs over the seat by 8.
  girl: context => {
    fill(context, 'M-76 8Q-92-126-44-160L0-176 44-160Q92-126 76 8z', TEAL);
    fill(context, 'M-56-150Q0-96 56-150L64-128Q40-84 0-82Q-40-84-64-128z', '#257470');
    ellipse(context, 0, -206, 46, 52, '#2b2038');
    fill(context, 'M-45-214Q-58-120-40-92H40Q58-120 45-214z', '#2b2038');
    line(context, 'M-30-232Q-16-250 8-250M-20-190V-104M8-186V-100', '#57486a', 5);
  },
  child: context => {
    fill(context, 'M-44 8Q-54-70-28-96L0-106 28-96Q54-70 44 8z', '#f0c04e');
    box(context, -30, -84, 60, 66, RED, 14);
    box(context, -22, -52, 44, 26, DARK_RED, 8);
    ellipse(context, 0, -134, 38, 38, '#4a2a2e');
    for (const side of [-1, 1]) {
      ellipse(context, side * 44, -130, 15, 18, '#4a2a2e');
      ellipse(context, side * 34, -134, 6, 8, LAMP);
    }
    line(context, 'M-22-156Q-8-166 8-164', '#7d4a48', 5);
  },
  granny: context => {
    fill(context, 'M-72 8Q-84-104-44-134L0-148 44-134Q84-104 72 8z', PLUM);
    for (const [x, y] of [
      [-34, -92],
      [30, -70],
      [-18, -30],
      [44, -24],
      [-50, -40],
    ]) {
      // Five petals, a fifth of a full circle apart.
      for (let turn = 0; turn < 5; turn++)
        ellipse(context, x + Math.cos(turn * 1.257) * 6, y + Math.sin(turn * 1.257) * 6, 4, 4, '#94648e');
      ellipse(context, x, y, 3.5, 3.5, LAMP);
    }
    box(context, -14, -158, 28, 24, '#d9a27c', 8);
    ellipse(context, 0, -184, 42, 42, '#e9e4ea');
    ellipse(context, 0, -220, 23, 19, '#f5f1f5');
    line(context, 'M-30-214L32-224', TEAL, 5);
    line(context, 'M-28-196Q0-170 28-196', '#c4bac8', 4);
  },
  ahe: context => {
    fill(context, 'M-72 8Q-86-116-44-148L0-162 44-148Q86-116 72 8z', CREAM);
    // The outer stripes start lower, to follow the shoulders: -140 in the middle, about -126 at
    // 48.
    for (const x of [-48, -24, 0, 24, 48]) line(context, `M${x} ${-140 + Math.abs(x) * 0.3}V4`, '#ecbfa8', 5);
    line(context, 'M-34-150L26-50M34-150L-26-50', RED, 11);
    fill(context, 'M-66-50H66L72 8H-72z', RED);
    fill(context, 'M0-54Q-40-84-40-56Q-40-34 0-50Q40-34 40-56Q40-84 0-54z', DARK_RED);
    ellipse(context, 0, -194, 48, 50, '#4a2a2e');
    fill(context, 'M-48-200Q-58-146-46-134H46Q58-146 48-200z', '#4a2a2e');
    line(context, 'M-30-222Q-12-238 12-236', '#7d4a48', 5);
  },
};

/** Their lamp makes a bright edge around them. */
function back(context: Context, who: Guest, x: number, seat: number): void {
  // The guest is painted alone first, as the edge needs the bare outline. The seat lies at 120 and
  // 280 in this sheet, which leaves 280 above it for the head and 20 below.
  const painted = sheet(240, 300, own => {
    own.translate(120, 280);
    BACKS[who](own);
  });
  // Fills the outline with the glow, then takes away the same outline moved down by 5. What
  // remains is a thin rim along the upper sides, as if the light came from above; the blur softens
  // its inner border.
  const edge = sheet(240, 300, own => {
    own.drawImage(painted, 0, 0);
    own.globalCompositeOperation = 'source-in';
    own.fillStyle = GLOW;
    own.fillRect(0, 0, 240, 300);
    own.globalCompositeOperation = 'destination-out';
    own.filter = 'blur(1.5px)';
    own.drawImage(painted, 0, 5);
  });
  const shaded = sheet(240, 300, own => {
    own.drawImage(painted, 0, 0);
    // From now on paint lands only where the guest already is, so the shade leaves the empty part
    // of the sheet clear.
    own.globalCompositeOperation = 'source-atop';
    // The two digits added to the colour are its opacity, about 19 percent above and 56 below.
    // This needs NIGHT to be a colour of six hexadecimal digits.
    own.fillStyle = fading(own, 20, 290, `${NIGHT}30`, `${NIGHT}90`);
    own.fillRect(0, 0, 240, 300);
    // After the shade, or the rim would be darkened with the rest.
    own.drawImage(edge, 0, 0);
  });
  context.drawImage(shaded, x - 120, seat - 280);
}

/**
 * A guest who isn't listed gets no boots.
 */
const FEET: Partial<Record<Guest, string>> = { child: RED };

/** The whole stall, around its own origin. */
export function stallFront(context: Context, evening: Evening): void {
  const { seated, beside, hasBowl, isEaten, hasMint, light = 'lamp', isLongAgo } = evening;
  const seat = isLongAgo ? USUAL : RAISED;
  const isLit = light === 'lamp';
  inside(context, isLit);
  if (isLit) lamp(context);
  front(context, isLit);
  for (const x of [210, 370, 530]) stool(context, x, USUAL, isLit);
  stool(context, SEAT, seat, isLit);
  // A guest's back would hide a bowl right in front, so it moves 98 to the left, from 690 to 592,
  // whenever the seat is taken.
  if (hasBowl) bowl(context, seated ? SEAT - 98 : SEAT, isEaten);
  roof(context, isLit);
  if (isLit) {
    // The light is laid over the stall before the guests come, so it doesn't wash out their dark
    // backs.
    shine(context, LAMP_X, 200, 430, LAMP, 0.85);
    shine(context, 260, 230, 380, LAMP, 0.45);
  }
  if (beside) back(context, beside, 506, USUAL);
  // The case stands on the floor and goes in before the girl, so her back covers it where the two
  // meet.
  if (seated === 'girl') celloCase(context, 830, FLOOR);
  if (seated) back(context, seated, SEAT, seat);
  const boots = seated && FEET[seated];
  // Boots are measured from the seat and not from the floor, so they go up and down with it.
  if (boots) for (const side of [-1, 1]) box(context, SEAT + side * 17 - 10, seat + 30, 20, 36, boots, 7);
  // The height is that of the raised seat, and 2 less is where the stool paints its upper face.
  if (hasMint) mint(context, SEAT, RAISED - 2, 0.62);
}

/**
 * The position is the middle of its foot. The bright line follows only the left side, which is the
 * one towards the lamp.
 */
function celloCase(context: Context, x: number, y: number): void {
  fill(
    context,
    `M${x - 52} ${y}Q${x - 70} ${y - 120} ${x - 40} ${y - 150}Q${x - 56} ${y - 210} ${x - 14} ${y - 224}V${y - 290}Q${x} ${y - 306} ${x + 14} ${y - 290}V${y - 224}Q${x + 56} ${y - 210} ${x + 40} ${y - 150}Q${x + 70} ${y - 120} ${x + 52} ${y}z`,
    '#2c2036',
  );
  line(
    context,
    `M${x - 50} ${y - 20}Q${x - 60} ${y - 116} ${x - 32} ${y - 150}Q${x - 46} ${y - 204} ${x - 8} ${y - 216}V${y - 286}`,
    sheer(GLOW, 0.5),
    4,
  );
}

/** A plant that isn't afraid of rain. */
export function mint(context: Context, x: number, y: number, size: number): void {
  // Position and size refer to the foot of the pot: the plant grows upwards from there, and the
  // pot's bottom stays put at any size.
  context.save();
  context.translate(x, y);
  context.scale(size, size);
  fill(context, 'M-38-62H38L28 0H-28z', '#c8653f');
  box(context, -44, -72, 88, 18, '#dd7c50', 5);
  for (const [lean, high] of [
    [-40, -150],
    [-14, -180],
    [18, -172],
    [44, -142],
  ]) {
    line(context, `M0-70Q${lean * 0.4} ${high * 0.7} ${lean} ${high}`, '#3d7a4e', 5);
    for (const part of [0.55, 0.75, 1]) {
      // Points on the straight way from the soil at -70 to the tip of the stem. For a lean of -40
      // and a height of -150, the part 0.55 gives -22 and -114, and 1 gives the tip itself. A pair
      // of leaves grows from each.
      const at = [lean * part, -70 + (high + 70) * part] as const;
      for (const side of [-1, 1]) {
        context.save();
        context.translate(...at);
        context.rotate(side * 0.7);
        ellipse(context, side * 15, 0, 16, 9, side < 0 ? '#5fae68' : '#7cc47c');
        context.restore();
      }
    }
  }
  context.restore();
}

// Pictures with it

interface Frame {
  /**
   * Where the stall's own origin lies in the picture, and not its middle.
   */
  x: number;
  y: number;
  scale: number;
  rain?: boolean;
}

/** The stall in its street, from somewhere. */
export function view(evening: Evening, { x, y, scale, rain = true }: Frame): Canvas {
  const isMorning = evening.light === 'morning';
  const scene = (context: Context) => {
    context.translate(x, y);
    context.scale(scale, scale);
    stallFront(context, evening);
  };
  // The floor of the stall in the picture's coordinates; sky, houses, ground and reflection all go
  // by it.
  const floor = y + FLOOR * scale;
  const sky = isMorning ? ['#8a7fae', '#e8a88f', '#f6d3a0'] : ['#0d0c26', '#241f4c', '#4b3560'];
  return sheet(WIDTH, HEIGHT, context => {
    box(context, 0, 0, WIDTH, HEIGHT, fading(context, 0, floor, ...sky));
    row(context, floor, isMorning);
    // The sheet is empty around the stall, so the street stays visible when it is laid over.
    const stall = sheet(WIDTH, HEIGHT, scene);
    // The wet ground
    box(context, 0, floor - 6, WIDTH, HEIGHT, isMorning ? '#6f6390' : '#171434');
    context.save();
    context.beginPath();
    context.rect(0, floor - 6, WIDTH, HEIGHT);
    // Keeps the reflection on the ground; upside down, the picture could otherwise reach up over
    // the houses.
    context.clip();
    context.translate(0, floor * 2 - 10);
    context.scale(1, -1);
    context.filter = 'blur(6px)';
    context.globalAlpha = 0.55;
    context.drawImage(stall, 0, 0);
    context.restore();
    // After ground and reflection, because the stall's foot reaches a little below the line where
    // the ground begins.
    context.drawImage(stall, 0, 0);
    if (!isMorning) {
      // A veil of night, stronger at the bottom than at the top. It comes before the rain, so the
      // streaks stay bright.
      box(context, 0, 0, WIDTH, HEIGHT, fading(context, 0, HEIGHT, `${NIGHT}30`, `${NIGHT}00`, `${NIGHT}80`));
    }
    if (rain && !isMorning) {
      const random = chance(12);
      for (let at = 0; at < 210; at++) {
        const long = 24 + random() * 50;
        line(
          context,
          `M${random() * WIDTH} ${random() * HEIGHT}l${-long * 0.12} ${long}`,
          sheer('#cfdcff', 0.1 + random() * 0.28),
          1 + random(),
        );
      }
    }
  });
}

/** Houses far behind. */
function row(context: Context, floor: number, isMorning: boolean): void {
  const random = chance(3);
  context.save();
  // Only the houses are blurred, which sets them behind the stall; the restore at the end takes it
  // off again.
  context.filter = 'blur(2px)';
  // Begins outside the picture and goes on until the right edge is passed, so the row has no bare
  // ends.
  let x = -30;
  while (x < WIDTH) {
    const width = 90 + random() * 110;
    // The roofs lie between 16 and 50 percent of the way down to the floor, so a smaller number is
    // a taller house.
    const top = floor * (0.16 + random() * 0.34);
    box(context, x, top, width, floor - top, isMorning ? '#9a83a8' : '#1c1840');
    for (let y = top + 24; y < floor - 80; y += 42) {
      for (let pane = x + 16; pane < x + width - 20; pane += 36) {
        // About one pane in six is lit; the others aren't painted at all and show the wall.
        if (random() > 0.16) continue;
        box(context, pane, y, 17, 23, sheer(isMorning ? CREAM : random() < 0.75 ? LAMP : MIST, 0.5), 2);
      }
    }
    x += width + 8;
  }
  context.restore();
}

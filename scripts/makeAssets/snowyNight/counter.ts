/*
 * Draws the counter, the things on it and the window as separate SVG texts, and hands them over in
 * one record whose keys become file names in make.ts. Each picture is composed from small shape
 * helpers and wrapped by drawing with its size and title. Parts are painted in the order they are
 * passed, so the background comes first and what lies in front comes last. A fill such as
 * url(#wall) finds its gradient in the defs of its own picture, so the same id may serve in
 * several pictures.
 */
import { defs, disc, drawing, ellipse, glow, group, line, path, rect, scatter, upright } from '../svg';
import { PICTURE_HEIGHT as HEIGHT, PICTURE_WIDTH as WIDTH } from '../workSizes';
import { DARK_WOOD, GOLD, GREEN, PAPER, RED, WOOD } from './palette';

/*
 * What the reader has in his hands: the letters at the counter, and the window. All but the places is as large as it's
 * shown, on a screen of 1100 by 2200.
 */

/** Behind the counter: the wall with the lamp, the table top, and its front. */
function counter(): string {
  // Each joint between planks is a subpath of its own, and joined they make one path with one
  // stroke. They run the full 740 of the wall; the last 50 vanish under the table top, which
  // begins at 690.
  const planks = [150, 300, 450, 600, 750, 900, 1050].map(x => `M${x} 0v740`).join('');
  // The bands meet exactly: the table top ends at 690 + 400 = 1090, its edge at 1116, and there
  // the front begins. Move one and its neighbours have to follow. The panels start at 60, 350, 640
  // and 930, with 60 between them.
  return drawing(
    WIDTH,
    HEIGHT,
    'The counter in the evening',
    defs(
      upright('wall', '#2c1f2d', '#70473d'),
      upright('table', '#b98560', '#9a6548'),
      upright('front', '#6d4233', '#33202a'),
      glow('lamp', '#ffe3a3', 0.75),
    ),
    rect(0, 0, WIDTH, 740, 'url(#wall)'),
    line(planks, '#221722', 4, 'opacity=".5"'),
    rect(0, 690, WIDTH, 400, 'url(#table)'),
    line(
      'M0 770Q600 750 1200 780M0 880Q500 900 1200 870M0 990Q700 970 1200 1000',
      '#7c4c39',
      4,
      'opacity=".5"',
    ),
    disc(600, 800, 620, 'url(#lamp)'),
    rect(0, 1090, WIDTH, 26, '#c9946c'),
    rect(0, 1116, WIDTH, 690, 'url(#front)'),
    ...[0, 1, 2, 3].map(
      at =>
        `<rect x="${60 + at * 290}" y="1170" width="230" height="520" rx="8" fill="none" stroke="#4d3128" stroke-width="8"/>`,
    ),
  );
}

/**
 * Both feet of a letter end at 300. For [52, 150] the outline climbs to 150, goes over to 78 and
 * 142, and comes down by 158, the 8 of the slanted top included.
 */
const standing = ([x, height]: readonly [number, number]) =>
  path(`M${x} 300V${300 - height}l26-8v${height + 8}z`, '#e9d9b6', 'opacity=".9"');

/**
 * The rows are inferred as number[], so the cast tells standing that they are pairs. The shelf
 * begins at 300, where the letters end.
 */
const hole = () =>
  drawing(
    310,
    410,
    'A pigeonhole',
    rect(0, 0, 310, 410, DARK_WOOD, 18),
    rect(8, 6, 294, 396, WOOD, 14),
    rect(26, 26, 258, 276, '#21151c', 8),
    ...[
      [52, 150],
      [86, 186],
      [120, 128],
      [216, 170],
    ].map(place => standing(place as [number, number])),
    rect(26, 300, 258, 8, DARK_WOOD),
    rect(52, 322, 206, 66, GOLD, 10),
    ...[66, 244].map(x => disc(x, 355, 5, '#8a5c38')),
  );

/** An envelope without a word or a stamp on it. */
const envelope = () =>
  drawing(
    800,
    500,
    'A letter',
    defs(upright('paper', '#fff9ea', '#eeddb8')),
    rect(10, 16, 790, 484, '#2b1a1c66', 16),
    rect(0, 0, 790, 484, 'url(#paper)', 14),
    line('M4 10 395 250 786 10', '#e3cfa3', 4),
  );

/** A stamp with its mark. */
const postage = () =>
  drawing(
    200,
    140,
    'A stamp',
    rect(87, 1, 112, 138, GREEN, 4),
    path('m109 51 34 26 34-26v52h-68z', PAPER),
    line('M3 63q30-20 60 0t60 0M3 93q30-20 60 0t60 0', '#8c2b25', 6, 'opacity=".7"'),
  );

/**
 * The tail starts at 520, inside the bubble that ends at 524, so no seam shows between the two.
 * Its tip at 560 sets the width of the drawing.
 */
const speech = () =>
  drawing(
    560,
    240,
    'What the clock says',
    path('M520 100l40 22-40 28z', PAPER),
    rect(0, 0, 524, 240, PAPER, 40),
  );

// The window

const print = (x: number, y: number, turn: number, size: number) =>
  group(
    `translate(${x} ${y}) rotate(${turn}) scale(${size})`,
    ellipse(0, 8, 13, 11, '#6d7db4'),
    ...[-15, -5, 6, 16].map((toe, at) => ellipse(toe, at === 0 || at === 3 ? -6 : -14, 5, 7, '#6d7db4')),
  );

/** Somebody has walked round the house, and stood still below the window. */
function outside(): string {
  // There are 17 prints but the divisor is 16, so way runs from exactly 0, far off, to exactly 1,
  // close by. Change one number and the other must change too.
  const trail = Array.from({ length: 17 }, (_, at) => {
    const way = at / 16;
    // The trail leads 300 to the left while the sine swings it by up to 70. Half-way that gives
    // 800 - 150 + 42 = 692.
    const x = 800 - way * 300 + Math.sin(way * 5) * 70;
    // Odd prints go 16 to the right and even ones 16 to the left, like two feet. The power of 1.4
    // lengthens the steps towards the viewer: the first half of the way descends about 148 of the
    // 390, the second about 242, while the prints grow from 0.4 to 1.3.
    return print(x + (at % 2 ? 16 : -16), 890 + way ** 1.4 * 390, -50 + way * 70, 0.4 + way * 0.9);
  });
  // Larger flakes are also more solid, so they seem nearer: a size of 0.6 gives a radius of 6 and
  // an opacity of 0.6.
  const flakes = scatter(8, 60, WIDTH, 1400, (x, y, size) =>
    disc(x, y, Math.round(3 + size * 5), '#fff', `opacity="${(0.3 + size * 0.5).toFixed(1)}"`),
  );
  // The lowest branches end 70 above the origin, so a spruce of size 1 at y 900 reaches from 660
  // to 830.
  const spruce = (x: number, y: number, size: number) =>
    group(
      `translate(${x} ${y}) scale(${size})`,
      path('M0-240 46-150H24L74-70H-74L-24-150H-46z', '#1c2850'),
      path('M0-240 22-196Q0-184-22-196z', '#eef3ff'),
    );
  // The prints have to come after the snow, which would cover them.
  return drawing(
    WIDTH,
    HEIGHT,
    'Outside the window, and who has been there',
    defs(upright('night', '#0b1130', '#24356b', '#5d6fa8'), upright('snow', '#cfdaf6', '#8494c4')),
    rect(0, 0, WIDTH, HEIGHT, 'url(#night)'),
    path('M0 830 210 640l130 90 190-170 180 150 150-100 340 240v200H0z', '#3b4c84'),
    ...[
      [250, 900, 1],
      [370, 880, 0.8],
      [960, 890, 1.15],
      [1090, 880, 0.9],
      [840, 870, 0.75],
    ].map(([x, y, size]) => spruce(x, y, size)),
    path('M0 880Q400 820 700 870T1200 850v950H0z', 'url(#snow)'),
    ...trail,
    ...flakes,
  );
}

/** The frame lies over the frost. */
const sash = () =>
  drawing(
    1900,
    2850,
    'The window frame',
    path('M0 0h1900v2850H0zM470 560v1500h960V560z', '#4a3038', 'fill-rule="evenodd"'),
    line(
      [130, 310, 1590, 1770].map(x => `M${x} 0v2850`).join('') +
        [490, 670, 850, 1050, 1230, 1410].map(x => `M${x} 0v520M${x} 2150v700`).join(''),
      '#38232c',
      6,
    ),
    path('M440 530h1020v1560H440zM480 570v1480h940V570z', DARK_WOOD, 'fill-rule="evenodd"'),
    line('M950 570v1480M480 1064h940M480 1557h940', DARK_WOOD, 30),
    rect(390, 2080, 1120, 60, WOOD, 10),
    group(
      'translate(560 1990)',
      rect(-50, 0, 100, 96, RED, 14),
      path('M-30 0q-10-60 30-90 40 30 30 90z', GREEN),
    ),
  );

/** Ice flowers on a pane. */
function frost(): string {
  // The twigs shorten towards the tip, from 56 by 44 in the first row to 20 by 20 in the fifth.
  // The minus signs are part of the template, so these numbers must stay positive: an eighth row
  // would give 56 - 63 = -7, and "--7" is no valid path.
  const fern = (x: number, y: number, turn: number, size: number) =>
    group(
      `translate(${x} ${y}) rotate(${turn}) scale(${size})`,
      line(
        `M0 0V-190${[30, 62, 94, 126, 156]
          .map(
            (at, row) => `M0-${at}l${56 - row * 9}-${44 - row * 6}M0-${at}l-${56 - row * 9}-${44 - row * 6}`,
          )
          .join('')}`,
        '#fff',
        7,
        'opacity=".75"',
      ),
    );
  // The size is that of one pane in sash, from the frame to the middle of the bars: 950 - 480 =
  // 470 and 1064 - 570 = 494. The opacity is put in by replacing the first "/>", which works as
  // long as rect returns a self-closing element. The ferns grow from the edges, and what reaches
  // past them is cut off.
  return drawing(
    470,
    494,
    'Frost',
    defs(upright('ice', '#e6effd', '#c3d4f2')),
    rect(0, 0, 470, 494, 'url(#ice)').replace('/>', ' opacity=".95"/>'),
    fern(60, 494, 14, 1.5),
    fern(250, 500, -8, 1.2),
    fern(430, 494, -24, 1.5),
    fern(0, 130, 62, 1),
    fern(470, 90, -70, 1),
  );
}

/** The pictures of counter and window by their files. */
export const counterAndWindow = (): Record<string, string> => ({
  counter: counter(),
  hole: hole(),
  envelope: envelope(),
  postage: postage(),
  speech: speech(),
  outside: outside(),
  sash: sash(),
  frost: frost(),
});

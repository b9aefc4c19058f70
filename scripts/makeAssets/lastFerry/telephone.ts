/*
 * Builds the pictures of a telephone as SVG text: icons, panels, things for sale and a house with
 * windows to light. Four builders each give a record from picture name to drawing, and telephone
 * spreads them into one, so a name used twice would keep only the later picture. Within a builder,
 * small helpers set the size and the common ground, and the caller adds the shapes on top in
 * painting order. No state is shared, and no picture is built before telephone is called.
 */
import { defs, disc, drawing, ellipse, glow, group, line, path, rect, upright } from '../svg';
import { PICTURE_HEIGHT, PICTURE_WIDTH } from '../workSizes';
import { crocodileHead } from './crayon';
import { CORAL, CREAM, DARK_TEAL, DUSK, INK, LAMP, MIDNIGHT, NIGHT, PALE, TEAL } from './palette';
import { river } from './places';

/*
 * What is on her telephone. Everything is as large as it's shown, on a screen of 1100 by 2200; only the wallpaper grows.
 */

/** An icon's side and corner. */
const ICON = 176;
/**
 * A quarter of the side. It rounds only the clip path; the ground itself is a plain square that
 * gets cut.
 */
const CORNER = 44;

/**
 * Everything from the ground upwards is cut by the round clip path, so shapes may run past the
 * edge, as the yellow band of the notes and the hills that start at -10 do. The ids are the same
 * for all icons, which works as long as each icon stays a document of its own.
 */
const icon = (title: string, ground: readonly string[], ...parts: string[]) =>
  drawing(
    ICON,
    ICON,
    title,
    defs(
      upright('ground', ...ground),
      `<clipPath id="round">${rect(0, 0, ICON, ICON, '#000', CORNER)}</clipPath>`,
    ),
    '<g clip-path="url(#round)">',
    rect(0, 0, ICON, ICON, 'url(#ground)'),
    ...parts,
    '</g>',
  );

/**
 * Nine squares in three rows, counted from the top left; those listed in lit get the lamp's
 * colour. With a side of 28 and a gap of 8, number 5 lies in column 2 and row 1, at 72 and 36. The
 * whole is then 100 wide, and the icon's shift of 38 centres it in 176.
 */
const windows = (lit: readonly number[], side: number, gap: number, colour: string) =>
  Array.from({ length: 9 }, (_, at) =>
    rect(
      (at % 3) * (side + gap),
      Math.floor(at / 3) * (side + gap),
      side,
      side,
      lit.includes(at) ? LAMP : colour,
      6,
    ),
  ).join('');

/**
 * Shapes are placed in the icon's own 176 by 176, so 88 is the middle: the three dots of the chat
 * stand at 62, 88 and 114. The crocodile is the exception and is shrunk by 176 / 240, which is
 * 0.733.
 */
const icons = (): Record<string, string> => ({
  'icon-chat': icon(
    'Messages',
    ['#3fae9f', DARK_TEAL],
    path(
      'M88 40c34 0 58 20 58 46s-24 46-58 46c-8 0-16-1-23-3l-27 13 8-25c-10-8-16-19-16-31 0-26 24-46 58-46z',
      CREAM,
    ),
    ...[62, 88, 114].map(x => disc(x, 86, 7, TEAL)),
  ),
  'icon-call': icon(
    'Telephone',
    ['#84c872', '#3f8f57'],
    path('M58 42l18 4 8 28-14 12q10 22 30 32l13-13 27 9 3 19q-4 14-20 13-70-8-82-84-1-17 17-20z', CREAM),
  ),
  'icon-shop': icon(
    'A shop',
    ['#ff9a7c', '#e0573b'],
    path('M44 78h88l-8 66H52z', CREAM),
    line('M66 88q0-46 22-46t22 46', CREAM, 9),
    path('M62 104q26 24 52 0', 'none', `stroke="${CORAL}" stroke-width="9" stroke-linecap="round"`),
  ),
  'icon-lights': icon(
    'Lights in a house',
    ['#2c4380', MIDNIGHT],
    group('translate(38 38)', windows([1, 5, 6], 28, 8, '#415a95')),
  ),
  'icon-book': icon(
    'The book, by Doudou',
    ['#fffdf6', '#f3ead2'],
    group(`scale(${(ICON / 240).toFixed(3)})`, crocodileHead()),
  ),
  'icon-post': icon(
    'The other bank',
    ['#7fb0d8', DUSK],
    disc(124, 54, 15, LAMP),
    path('M-10 96l34-22 28 14 30-30 30 26 30-10 44 30v30H-10z', NIGHT),
    line('M18 122q17-12 35 0t35 0 35 0 35 0M36 146q17-12 35 0t35 0 35 0', PALE, 8),
  ),
  'icon-notes': icon(
    'Notes',
    ['#fffdf6', CREAM],
    rect(0, 0, ICON, 46, LAMP),
    line('M34 78h108M34 106h108M34 134h62', '#b9ad96', 8),
  ),
  'icon-weather': icon(
    'A clear night',
    ['#35508f', MIDNIGHT],
    disc(88, 88, 46, '#fff3d6'),
    ellipse(74, 76, 10, 7, '#f0dcae'),
    ellipse(104, 102, 13, 9, '#f0dcae'),
    ...[
      [30, 40],
      [146, 132],
      [38, 138],
      [140, 36],
    ].map(([x, y]) => disc(x, y, 4, '#fff')),
  ),
});

/**
 * The opacity sits on a group around the rectangle. A corner of half the height makes the ends
 * fully round: 52 for a height of 104 gives a pill, and 30 for 60 by 60 gives a circle.
 */
const panel = (title: string, width: number, height: number, corner: number, colour: string, opacity = 1) =>
  drawing(width, height, title, `<g opacity="${opacity}">${rect(0, 0, width, height, colour, corner)}</g>`);

/**
 * The wallpaper is scaled first and shifted afterwards, so a point at x lands on 1.12 x - 140:
 * what was at 125 falls on the left edge, and everything before it is cut off. Heights grow from
 * the top edge without a shift.
 */
const screen = (): Record<string, string> => ({
  wallpaper: drawing(
    PICTURE_WIDTH,
    PICTURE_HEIGHT,
    'The river, taken from the window in March; a lamp is in the picture',
    // The moon and the lamp beside the clock and above the icons
    group('translate(-140 0) scale(1.12)', ...river(800, true, 21)),
  ),
  card: panel('A notice', 1000, 208, 48, '#fbf8f1', 0.95),
  dock: panel('The shelf of the icons', 1030, 290, 70, '#c9d7f2', 0.22),
  toast: panel('A short notice', 940, 104, 52, '#0c1230', 0.86),
  note: panel('A note', 1000, 200, 36, '#fffaf0'),
  badge: panel('Something has come', 60, 60, 30, '#e8402f'),
});

// The shop of a neighbour who organises everything

const goods = (title: string, ...parts: string[]) =>
  drawing(220, 220, title, disc(110, 110, 108, '#ffe6cf'), ...parts);

/**
 * The loose cracker gets its turn by replacing the first "/>" in the finished text of the
 * rectangle. This rests on how rect ends its tag; with another ending the replacement would find
 * nothing, and the cracker would stand straight without an error. The turn is around its own
 * middle, 112 + 26 and 34 + 26, hence 138 and 60.
 */
const shop = (): Record<string, string> => ({
  shelf: panel('A card of the shop', 1000, 300, 46, '#fffdf8'),
  price: panel('A button with a price', 210, 104, 52, CORAL),
  back: drawing(
    120,
    120,
    'Back',
    disc(60, 60, 54, '#262140', 'opacity=".16"'),
    line('M68 38 46 60l22 22', '#fff', 11),
  ),
  spray: goods(
    'A spray against crocodiles',
    rect(78, 74, 64, 116, TEAL, 14),
    rect(92, 46, 36, 34, PALE, 8),
    line('M74 52h-14M72 40l-12-8M72 64l-12 8', DUSK, 7),
    disc(110, 132, 25, CREAM),
    path('M94 138q6-18 24-12l10 4q2 12-12 13h-16z', '#5fa35e'),
    line('M92 114 128 150', CORAL, 8),
  ),
  crackers: goods(
    'Soda crackers',
    rect(58, 66, 104, 116, '#d8483f', 14),
    rect(58, 66, 104, 34, CREAM, 14),
    rect(76, 112, 68, 56, '#f0c56a', 8),
    ...[92, 110, 128].flatMap(x => [128, 152].map(y => disc(x, y, 4, '#b9853a'))),
    rect(112, 34, 52, 52, '#f0c56a', 8).replace('/>', ' transform="rotate(14 138 60)"/>'),
  ),
  earplugs: goods(
    'A pair of earplugs',
    ...[76, 142].map(x =>
      group(
        `translate(${x} 110) rotate(${x < 100 ? -16 : 16})`,
        path('M-18-30q18-26 36 0l10 56q-28 18-56 0z', '#ffb347'),
        ellipse(0, 30, 28, 12, '#e08f2a'),
      ),
    ),
    line('M72 148q38 50 74 0', DUSK, 6),
  ),
  seeds: goods(
    'Sunflower seeds',
    path('M62 84h96l12 98H50z', LAMP),
    path('M62 84l12-22h72l12 22z', '#e8a93a'),
    disc(110, 134, 30, '#8a5a3c'),
    ...[0, 60, 120, 180, 240, 300].map(turn =>
      group(`translate(110 134) rotate(${turn})`, ellipse(0, -34, 9, 14, '#fff3dc')),
    ),
    ...[
      [48, 194],
      [176, 190],
      [92, 202],
    ].map(([x, y]) => ellipse(x, y, 6, 11, INK, `transform="rotate(30 ${x} ${y})"`)),
  ),
});

// The game: a house that doesn't want to sleep

const WINDOW = { w: 230, h: 250 };

/**
 * One lit window, in the same size and with the same inset of 12 as the dark ones in the house, so
 * it covers a dark pane exactly when laid at the same place. The border outside the pane is left
 * unpainted. Parts are clipped to the pane, and the bar comes last so that it runs in front of
 * whoever stands there.
 */
const lit = (title: string, ...parts: string[]) =>
  drawing(
    WINDOW.w,
    WINDOW.h,
    title,
    defs(
      upright('light', '#ffe9a8', LAMP),
      `<clipPath id="pane">${rect(12, 12, WINDOW.w - 24, WINDOW.h - 24, '#000', 12)}</clipPath>`,
    ),
    rect(12, 12, WINDOW.w - 24, WINDOW.h - 24, 'url(#light)', 12),
    '<g clip-path="url(#pane)">',
    ...parts,
    '</g>',
    line(`M${WINDOW.w / 2} 14v${WINDOW.h - 28}`, '#3b4a7c', 9),
  );

/**
 * Both the reader's outline and the half transparent shapes at the side of a window use it.
 */
const SHADE = '#c98a3a';

/**
 * The dark windows start at 75 and 190 and repeat every 260 across and 310 down, so the last one
 * begins at 595 and 810. Whoever lays a lit window over the house has to use these same steps. The
 * lines of the floors at 480 and 800 fall into the gaps between rows, which end at 440 and 750.
 */
const game = (): Record<string, string> => ({
  house: drawing(
    900,
    1130,
    'A house, and all are in bed',
    path('M20 150 70 60h760l50 90z', '#a5524a'),
    rect(150, 0, 70, 110, '#7d3b3b', 6),
    rect(40, 150, 820, 980, '#4a5a8c'),
    line('M40 480h820M40 800h820', '#3b4a7c', 10),
    ...[0, 1, 2].flatMap(row =>
      [0, 1, 2].map(at =>
        group(
          `translate(${75 + at * 260} ${190 + row * 310})`,
          rect(0, 0, WINDOW.w, WINDOW.h, '#8fa0cc', 18),
          rect(12, 12, WINDOW.w - 24, WINDOW.h - 24, '#1a2450', 12),
          line(`M${WINDOW.w / 2} 14v${WINDOW.h - 28}`, '#3b4a7c', 9),
        ),
      ),
    ),
  ),
  'lit-plant': lit(
    'Somebody who waters plants',
    path('M38 190h56l-8 52H46z', CORAL),
    line('M66 190q-4-50-26-74M66 190q0-60 10-90M66 190q10-40 34-52', '#5f8f4e', 11),
    path('M176 12q-30 110-6 230h60V12z', SHADE, 'opacity=".5"'),
  ),
  'lit-cat': lit(
    'A cat who sees everything',
    path('M130 240q-6-70 30-86l-4-34 22 16h14l22-16-4 36q26 26 18 84z', INK),
    ...[170, 192].map(x => disc(x, 156, 5, LAMP)),
    line('M132 232q-40 6-34-36', INK, 12),
  ),
  'lit-reader': lit(
    'Somebody with a telephone',
    disc(72, 120, 32, SHADE),
    path('M16 250q0-92 56-92t56 92z', SHADE),
    rect(108, 150, 26, 44, '#fff', 6),
    path('M230 12v120q-40-60-30-120z', SHADE, 'opacity=".5"'),
  ),
  'far-lamp': drawing(
    300,
    300,
    'One more, on the other bank',
    defs(glow('lamplight', LAMP, 0.9)),
    disc(150, 150, 150, 'url(#lamplight)'),
    disc(150, 150, 13, '#fff6d8'),
  ),
});

/** The telephone's pictures by their files. */
export const telephone = (): Record<string, string> => ({
  ...icons(),
  ...screen(),
  ...shop(),
  ...game(),
});

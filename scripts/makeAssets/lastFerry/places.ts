/*
 * Composes the scenes of the story as SVG text, mostly in one common picture size. Views over the
 * river start with the same stack of sky, far bank and water, and then lay a wall, a floor or a
 * railing over it, so that only the wanted part remains visible. Gradients are found by id, so a
 * piece that glows needs a picture that defines its gradient. The sent sentence embeds a finished
 * portrait by exchanging its opening svg tag for one with a position and a crop of its own.
 */
import { chance } from '../draw';
import { defs, disc, drawing, ellipse, glow, group, line, path, rect, scatter, upright } from '../svg';
import { PICTURE_HEIGHT as HEIGHT, PICTURE_WIDTH as WIDTH } from '../workSizes';
import { CORAL, CREAM, DARK_TEAL, DUSK, INK, LAMP, MIDNIGHT, NIGHT, PALE, TEAL } from './palette';
import { yiwei, yiweiMoods } from './people';

const place = (title: string, ...parts: string[]) => drawing(WIDTH, HEIGHT, title, ...parts);

/**
 * The y is the baseline, and x is where the words begin unless the extra attributes set another
 * anchor. Words go into the markup unescaped, so an ampersand or an angle bracket has to arrive as
 * an entity.
 */
const text = (x: number, y: number, size: number, colour: string, words: string, more = '') =>
  `<text x="${x}" y="${y}" font-size="${size}" fill="${colour}" font-family="sans-serif" ${more}>${words}</text>`;

// The river, and who lives on its other side

const SKY = defs(
  upright('sky', MIDNIGHT, NIGHT, DUSK),
  upright('water', '#33507f', MIDNIGHT),
  upright('streak', `${LAMP}cc`, `${LAMP}00`),
  glow('moonlight', '#fff1cf', 0.5),
  glow('lamplight', LAMP, 0.9),
);

/** Houses on the other bank, with their foot at the water. */
function bank(water: number, seed: number): string[] {
  // Widths, heights, windows and gaps all draw on this one sequence, so an additional call
  // anywhere in the loops changes the houses that follow.
  const random = chance(seed);
  // Outlines are gathered as path data and joined at the end, which gives one element for the
  // houses and one for the windows instead of hundreds.
  const houses: string[] = [];
  const windows: string[] = [];
  // There is no step in the loop head because x moves on by the width of the house just built.
  // Starting at -20 lets the left edge cut into the first house, and the last one may run past the
  // right edge.
  for (let x = -20; x < WIDTH; ) {
    const width = 62 + Math.round(random() * 76);
    // With 0.5 from the generator for both, a house is 100 wide and 185 high.
    const height = 90 + Math.round(random() * 190);
    houses.push(`M${x} ${water}v-${height}h${width}v${height}z`);
    // Rows begin 18 below the roof and stop more than 24 above the water, so a window 11 high
    // never touches it. For water at 830 and a height of 185 that gives six rows, from 663 to 793.
    for (let row = water - height + 18; row < water - 24; row += 26) {
      // A house 100 wide has four columns, at 12, 34, 56 and 78 from its left side. The limit of
      // 14 leaves a strip of wall to the right of the last window, which is 9 wide.
      for (let column = x + 12; column < x + width - 14; column += 22) {
        if (random() < 0.42) windows.push(`M${column} ${row}h9v11h-9z`);
      }
    }
    // The gap may round to 0, and then two houses stand wall to wall.
    x += width + Math.round(random() * 10);
  }
  // The windows come second, or the houses would cover them.
  return [path(houses.join(''), '#1a2650'), path(windows.join(''), '#c9b98f', 'opacity=".7"')];
}

/** Her lamp: larger than all the others to whoever waits for it, with its light in the water. */
function lampAt(x: number, water: number): string {
  // With water at 830 the lamp hangs at 734, and its glow of radius 120 reaches just past the
  // waterline. The reflection starts 8 below the water and widens from 32 to 52 on its way down.
  // Both fills rely on gradients from SKY.
  const y = water - 96;
  return [
    disc(x, y, 120, 'url(#lamplight)'),
    disc(x, y, 13, '#fff6d8'),
    path(`M${x - 16} ${water + 8}h32l10 260h-52z`, 'url(#streak)'),
  ].join('');
}

/** Everything up to the near bank. */
export function river(water: number, isLampOn: boolean, seed: number): string[] {
  // The callback returns bare path data, so the strokes can be joined into one line element. They
  // start at least 26 below the waterline if y isn't negative, and a size of 0.5 makes one 75
  // long.
  const ripples = scatter(
    seed,
    46,
    WIDTH,
    560,
    (x, y, size) => `M${x} ${water + 26 + y}h${Math.round(30 + size * 90)}`,
  );
  // The seed is shifted by 1 here and by 2 for the houses, so that the three patterns don't share
  // their numbers. The field for the stars ends 330 above the water, so water has to be greater
  // than 330; the bedroom's 560 leaves 230. A size of 0.4 gives a radius of 3 and an opacity of
  // 0.5.
  const stars = scatter(seed + 1, 60, WIDTH, water - 330, (x, y, size) =>
    disc(x, y, Math.round(2 + size * 2), '#fff', `opacity="${(0.3 + size * 0.5).toFixed(1)}"`),
  );
  // The gradients travel with the list, so scenes built on it can use them too. The houses stand
  // in front of the bridge, and the water follows both and fills the picture to its bottom, which
  // the caller then covers with the near side. The lamp comes last so that its streak lies over
  // the ripples.
  return [
    SKY,
    rect(0, 0, WIDTH, HEIGHT, 'url(#sky)'),
    ...stars,
    disc(880, 230, 260, 'url(#moonlight)'),
    // As large as a washbasin
    disc(880, 230, 92, '#fff3d6'),
    ellipse(850, 206, 20, 14, '#f0dcae'),
    ellipse(912, 256, 26, 18, '#f0dcae'),
    // The bridge that has taken everybody over
    path(`M-20 ${water - 40}h340v12H-20z`, '#2c4373'),
    line(
      `M110 ${water - 34}v-210M110 ${water - 240}L-40 ${water - 44}M110 ${water - 240}L300 ${water - 44}M110 ${water - 180}L10 ${water - 44}M110 ${water - 180}L216 ${water - 44}`,
      '#41598c',
      6,
    ),
    ...bank(water, seed + 2),
    rect(0, water, WIDTH, HEIGHT - water, 'url(#water)'),
    line(ripples.join(''), '#6d8cc0', 4, 'opacity=".45"'),
    isLampOn ? lampAt(740, water) : '',
  ];
}

/** Neighbours at the wall, seen from behind. */
const neighbours = [
  [150, 1.05, '#7b4a5e'],
  [300, 0.94, '#3f6a7a'],
  [430, 1.12, '#5a5482'],
  [790, 0.9, '#8a5a4c'],
  [910, 1.08, '#3d5a6a'],
  [1060, 0.98, '#6a4a72'],
] as const;

/**
 * Both versions use the same water level and seed, so they differ only in the lamp and the title
 * and can replace each other without anything else jumping. The neighbours are drawn before the
 * wall, whose top at 1280 hides the lower ends of their bodies.
 */
export const roof = (isLampOn: boolean) =>
  place(
    isLampOn ? 'The roof, and one lamp among thousands' : 'The roof, and the lamp is out',
    ...river(830, isLampOn, 21),
    ...neighbours.map(([x, size, colour]) =>
      group(
        `translate(${x} 1310) scale(${size})`,
        path('M-84 60q0-150 84-156 84 6 84 156z', colour),
        disc(0, -140, 52, '#241d38'),
      ),
    ),
    // The wall, and what dries there
    rect(0, 1290, WIDTH, 90, '#3a4468'),
    rect(0, 1280, WIDTH, 22, '#56628c'),
    rect(0, 1380, WIDTH, 420, '#262d4e'),
    line('M0 1500h1200M0 1640h1200M220 1380l-90 420M600 1380v420M980 1380l90 420', '#323b62', 6),
    line('M60 1290V930M1140 1290V900', '#56628c', 14),
    line('M60 960Q600 1060 1140 930', '#8792b8', 5),
  );

/**
 * Water and seed match those of the balcony, so both show the same far bank. The rope runs between
 * the middles of the two posts, 470 + 27 and 1010 + 27, and hangs 80 below its ends, at 1300,
 * because the curve goes half-way to its control point at 1380.
 */
export const pier = (isLampOn: boolean) =>
  place(
    isLampOn
      ? 'The old landing stage, and one lamp on the other side'
      : 'The old landing stage, and the lamp is out',
    ...river(900, isLampOn, 55),
    // The ticket office, closed
    path('M-20 760h330l40 60H-20z', '#b5523d'),
    rect(-20, 820, 320, 500, '#3f557f'),
    rect(60, 900, 170, 150, '#1b2547', 8),
    rect(96, 930, 100, 84, CREAM, 4),
    line('M112 954h68M112 974h68M112 994h40', INK, 6),
    rect(40, 1050, 210, 18, '#5b73a3', 4),
    // Planks, posts and a rope that nobody has thrown
    path('M-20 1310h1240v500H-20z', '#5a4a55'),
    line('M0 1380h1200M0 1470h1200M0 1580h1200M0 1700h1200', '#44363f', 9),
    ...[470, 1010].map(x => rect(x, 1180, 54, 190, '#35293a', 20)),
    line('M497 1220Q740 1380 1037 1220', '#c9ab7d', 13),
    line('M474 1212h46M474 1232h46M1014 1212h46', '#c9ab7d', 12),
  );

// Her side. In a post the middle third of a picture is seen.

const chair = group(
  'translate(330 1130)',
  line('M-96 70V-200M96 70V-200M-96-60h192', '#8a5a3c', 18),
  path('M-108-190q108-40 216 0l16 150q-124 34-248 0z', '#2f4f94'),
  line('M0-206v172M-108-180l-40 120M108-180l40 120', '#24407c', 12),
  rect(34, -140, 46, 26, LAMP, 5),
);

/**
 * The origin lies at the lower rim of the shade, and the caller moves it into place. The glow
 * needs a gradient called "lamplight" in the same picture: the balcony gets it with the river, the
 * close view of the lamp defines its own.
 */
const lampShade = (scale: number) =>
  group(
    `scale(${scale})`,
    disc(0, 20, 250, 'url(#lamplight)'),
    line('M0-160v90', INK, 9),
    path('M-78 0q10-76 78-80 68 4 78 80z', TEAL),
    ellipse(0, 4, 46, 22, '#fff6d8'),
  );

/**
 * The far lamp is off, and the lit one hangs on this side instead. The dark area above reaches
 * down to 660 and hides the moon. The sixteen bars stand 80 apart, from 0 to 1200, and the floor
 * drawn at the end covers their lower ends.
 */
export const balcony = () =>
  place(
    'A balcony over the river; the chair is taken by a jacket',
    ...river(900, false, 55),
    rect(0, 0, WIDTH, 660, '#141a33'),
    rect(0, 640, WIDTH, 26, '#2c365c'),
    group('translate(860 790)', lampShade(0.8)),
    line('M0 1010h1200', '#5b6a94', 18),
    line(Array.from({ length: 16 }, (_, at) => `M${at * 80} 1010v300`).join(''), '#41507a', 9),
    chair,
    rect(0, 1200, WIDTH, 600, '#1b2444'),
  );

/**
 * The pot follows the stalks and hides where they begin. Its foot lies 90 below the origin, at
 * 1170, exactly on the sill of the picture that uses it, so the two have to move together.
 */
const scallions = group(
  'translate(790 1080)',
  line('M-40-40q-30-90-60-130M-20-40q-6-110-20-170M10-40q10-100 30-150M34-40q30-70 70-110', '#6fae5c', 15),
  path('M-90-50h180l-24 140H-66z', CORAL),
  rect(-100, -64, 200, 30, '#c9553c', 8),
);

export const lamp = () =>
  place(
    'The lamp, and the spring onions beside it',
    defs(upright('wall', '#232c55', '#3b4a7c'), glow('lamplight', LAMP, 0.9)),
    rect(0, 0, WIDTH, HEIGHT, 'url(#wall)'),
    group('translate(470 860)', lampShade(1.55)),
    scallions,
    rect(0, 1170, WIDTH, 40, '#56628c'),
    rect(0, 1210, WIDTH, 590, '#1b2444'),
  );

// The house

export const bedroom = () =>
  place(
    'A room after midnight; only the fridge is awake',
    ...river(560, true, 21),
    path('M0 0h1200v1800H0zM170 130v640h860V130z', '#1b2145', 'fill-rule="evenodd"'),
    line('M170 130h860v640H170zM600 130v640', '#39436f', 18),
    path('M120 90h150q-10 380 20 740H120zM1080 90H930q10 380-20 740h170z', '#31407a'),
    rect(0, 1240, WIDTH, 560, '#151a38'),
    // The desk, with the seventh version on the screen
    rect(-20, 1180, 760, 40, '#4d3a4a'),
    rect(170, 960, 330, 214, '#0f1430', 14),
    rect(186, 976, 298, 180, '#9fc0e8', 6),
    line('M214 1016h180M214 1050h120', '#5a79ab', 10),
    rect(900, 850, 250, 560, '#dfe6f2', 24),
    line('M900 1030h250M932 900v80M932 1070v120', '#a9b4cc', 10),
    rect(1040, 880, 76, 70, LAMP, 4),
  );

/**
 * The red square is turned by 45 degrees in a group of its own, while the character is written
 * outside that group and so stays upright. Its baseline lies 42 below the centre of the square,
 * which brings the tall glyph to the middle. The door ends at 1390, where the floor begins.
 */
export const landing = () =>
  place(
    'The sixth floor',
    defs(upright('wall', '#f3ead4', '#d9cba8'), glow('bulb', '#fff1b8', 0.9)),
    rect(0, 0, WIDTH, HEIGHT, 'url(#wall)'),
    // Half-way up, all staircases are green
    rect(0, 930, WIDTH, 870, '#6fa58a'),
    rect(0, 918, WIDTH, 16, '#4f8069'),
    disc(600, 150, 360, 'url(#bulb)'),
    line('M600 0v90', INK, 7),
    disc(600, 118, 34, '#fff8dc'),
    rect(330, 330, 540, 1060, '#7d3b3b', 12),
    rect(366, 366, 468, 1024, '#a5524a', 8),
    rect(412, 420, 376, 400, '#924640', 8),
    rect(412, 870, 376, 430, '#924640', 8),
    disc(796, 850, 24, LAMP),
    group(
      'translate(600 620) rotate(45)',
      rect(-96, -96, 192, 192, '#d8362e', 4),
      rect(-82, -82, 164, 164, 'none', 2),
    ),
    text(600, 662, 118, LAMP, '福', 'text-anchor="middle" font-weight="bold"'),
    rect(540, 250, 120, 62, '#31598f', 8),
    text(600, 297, 46, '#fff', '602', 'text-anchor="middle" font-weight="bold"'),
    // An umbrella, an anchor on the mat
    line('M236 1390l40-330M276 1060q4-30 30-22', '#31407a', 16),
    path('M222 1390l34-270 38 6z', '#3f62ad'),
    rect(0, 1390, WIDTH, 410, '#8d8a86'),
    path('M350 1440h500l60 130H290z', '#5a4a44'),
    line('M600 1458v84M574 1478h52M552 1514q10 32 48 32t48-32', CREAM, 9),
  );

/**
 * The inner disc has the colour of the cabin wall and only looks like a hole, so a new wall colour
 * has to be changed here as well. The four bands are one shape turned in quarter steps, and they
 * run from the outer edge at 112 to the inner one at 58.
 */
const ring = group(
  'translate(1010 360)',
  disc(0, 0, 112, CREAM),
  disc(0, 0, 58, '#7892b4'),
  ...[0, 90, 180, 270].map(turn => path('M-26-112h52l-10 54h-32z', CORAL, `transform="rotate(${turn})"`)),
);

/**
 * The wall is one path with two outlines, and the even-odd rule leaves the inner one open as a
 * window from 150 to 850 across and 210 to 970 down. The river shows through it, and so does the
 * lamp, whose x of 740 lies inside the opening.
 */
export const cabin = () =>
  place(
    'A living room like a cabin, with its chair to the river',
    ...river(700, true, 21),
    path('M0 0h1200v1800H0zM150 210v760h700V210z', '#7892b4', 'fill-rule="evenodd"'),
    line('M150 210h700v760H150zM500 210v760', CREAM, 26),
    rect(110, 970, 780, 46, CREAM, 8),
    ring,
    rect(930, 560, 170, 210, CREAM, 6),
    rect(930, 560, 170, 48, CORAL, 6),
    text(1015, 716, 104, INK, '23', 'text-anchor="middle" font-weight="bold"'),
    rect(0, 1330, WIDTH, 470, '#8a5f48'),
    line('M0 1440h1200M0 1560h1200M0 1690h1200', '#74503c', 8),
    // It doesn't stand at the wall
    path('M470 1050q150-40 300 0l30 290H440z', TEAL),
    path('M410 1290h420v120H410z', DARK_TEAL),
    line('M440 1400v110M800 1400v110', '#4d3a34', 26),
  );

/**
 * The horn is built from back to front: pipe, bell and its rim, then the sock that stuffs it, then
 * the towels and the cord that ties them. The bell reaches down 190 from the group's 940, to the
 * top of the sill at 1130.
 */
export const foghorn = () =>
  place(
    'The foghorn on the windowsill, in two towels and a sock',
    ...river(660, true, 21),
    line('M330 0v1130', CREAM, 30),
    rect(0, 1130, WIDTH, 70, CREAM),
    rect(0, 1200, WIDTH, 600, '#7892b4'),
    group(
      'translate(560 940)',
      ellipse(40, 186, 420, 26, '#c9b894'),
      path('M-390-26h230v52h-230z', '#c9963c'),
      path('M-430-44h50v88h-50z', '#e0b04e'),
      path('M-200-40Q60-60 260-180V190Q60 70-200 46z', '#e0b04e'),
      ellipse(262, 4, 66, 186, '#b98530'),
      // The sock
      path('M214-90q90-30 140 30 10 60 70 90 60 50 10 100-60 30-130-30-50 20-100-20z', CORAL),
      path('M412 34q50 40 24 92-30 14-62-8 20-50 38-84z', CREAM),
      line('M244-84q50 60 34 146M292-92q50 70 30 160', CREAM, 12),
      // Two towels, tied
      path('M-120-92q70-30 150-6l10 220q-80 26-164 0z', PALE),
      path('M20-120q70-30 130-20l10 290q-70 26-146 0z', CREAM),
      line('M-96-60v150M-60-66v166M52-90v210M88-96v222', '#8fb0cf', 10),
      line('M-130-6q90 24 300-8', INK, 12),
      path('M20 0l-56-44 14 60zM20 0l50-50 0 62z', INK),
    ),
    // Crackers
    group(
      'translate(230 1106)',
      rect(-90, -110, 180, 200, '#d8483f', 14),
      rect(-90, -110, 180, 44, CREAM, 14),
      rect(-56, -36, 112, 92, '#f0c56a', 10),
      ...[-28, 0, 28].flatMap(x => [-12, 12, 36].map(y => disc(x, y - 2, 5, '#b9853a'))),
    ),
  );

// What is sent round

const sentence = (scale: number) =>
  group(
    `scale(${scale})`,
    rect(-280, -150, 560, 300, '#fffdf6', 24),
    rect(-240, -96, 376, 192, '#ffdb97', 28),
    text(-210, -20, 56, INK, '楼上那只鳄鱼'),
    text(-210, 58, 56, INK, '又开始嚎了'),
    rect(156, -96, 88, 88, TEAL, 18),
    disc(200, -52, 24, '#3b2a3f'),
    path('M164-8q36-52 72 0z', CREAM),
    ellipse(-52, 0, 212, 122, 'none', `stroke="${CORAL}" stroke-width="11" transform="rotate(-3)"`),
  );

/**
 * The sentence is drawn around its own centre and its paper measures 560 by 300, so moving it by
 * half of each makes it fill this canvas exactly.
 */
export const screenshot = () =>
  drawing(560, 300, 'The sentence, with a ring around it', group('translate(280 150)', sentence(1)));

/** The same sentence where she has sent it: as wide as the chat, in its colours. */
export const sent = () =>
  drawing(
    1080,
    190,
    'The sentence, sent',
    rect(376, 62, 554, 110, '#ffdb97', 32),
    path('M890 62h40v40z', '#ffdb97'),
    text(410, 133, 44, '#3a2f45', '楼上那只鳄鱼又开始嚎了'),
    text(926, 42, 34, '#675b6e', '一苇', 'text-anchor="end"'),
    defs('<clipPath id="face"><rect x="948" y="12" width="104" height="104" rx="18"/></clipPath>'),
    '<g clip-path="url(#face)">',
    rect(948, 12, 104, 104, TEAL),
    yiwei(yiweiMoods.yiwei).replace(
      /<svg [^>]*>/,
      '<svg x="948" y="12" width="104" height="104" viewBox="48 130 360 360">',
    ),
    '</g>',
  );

/**
 * Scaled by 1.8, the paper becomes 1008 by 540 and spans 96 to 1104 across and 630 to 1170 down.
 */
export const sharedScreenshot = () =>
  place(
    'The sentence, on its way through the town',
    rect(0, 0, WIDTH, HEIGHT, '#efe8dc'),
    group('translate(600 900)', sentence(1.8)),
  );

/** A photograph that was taken on the run. */
export const greenThing = () =>
  drawing(
    640,
    480,
    'Something green on the stairs',
    defs(upright('dark', '#20261f', '#0f120f'), glow('flash', '#e9f5d0', 0.5)),
    rect(0, 0, 640, 480, 'url(#dark)'),
    ...[0, 1, 2, 3, 4].map(step =>
      path(`M${step * 70} ${420 - step * 74}h640v26H${step * 70 - 16}z`, '#39402f'),
    ),
    group(
      'translate(330 250) rotate(-13)',
      ...[26, 14, 0].map((blur, at) =>
        rect(-190 - blur, -44 - blur / 2, 380 + blur * 2, 88 + blur, '#63b35f', 44).replace(
          '/>',
          ` opacity="${0.25 + at * 0.3}"/>`,
        ),
      ),
      line('M150-6q-24-24-34 4t24 24 34-22', '#3c7a43', 8, 'opacity=".8"'),
      line('M-120 46v-90M60 46v-90', '#d8e7b0', 9, 'opacity=".6"'),
    ),
    disc(330, 240, 300, 'url(#flash)'),
  );

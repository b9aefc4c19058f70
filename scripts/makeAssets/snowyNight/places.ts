/*
 * Makes the places of the snowy night as SVG texts. The night sky, the dawn and the spring night
 * are the existing hut.svg changed by text replacement, so they depend on how that file is worded.
 * The other places are composed from shapes, painted in the order given. Pieces that recur, such
 * as the letter, the morel and the paw pad, are drawn around an origin of their own and put in
 * place by the transform of a group. The functions only return text, which make.ts writes.
 */
import { readFileSync } from 'node:fs';
import { defs, disc, drawing, ellipse, glow, group, line, path, rect, scatter, upright } from '../svg';
import { PICTURE_HEIGHT as HEIGHT, PICTURE_WIDTH as WIDTH } from '../workSizes';
import { DARK_FUR, FUR, SOCKS } from './fox';
import { DARK_WOOD, GOLD, GREEN, INK, PAPER, RED, WOOD } from './palette';

/**
 * Size sets both radius and opacity, so large flakes are the more solid ones: 0.4 gives a radius
 * of 6 and an opacity of 0.68. The parameters are in the order in which scatter passes them, so
 * friends can hand this function over directly.
 */
const flake = (x: number, y: number, size: number) =>
  disc(x, y, Math.round(4 + size * 5), '#fff', `opacity="${(0.5 + size * 0.45).toFixed(2)}"`);

/**
 * The path is resolved from this module, not from the folder where the command is run. The file is
 * read at each call, and a missing one throws.
 */
const hut = () => readFileSync(new URL('../../../works/snowyNight/hut.svg', import.meta.url), 'utf8');

/**
 * How much higher the sky over the hut reaches for a look down from the stars. The camera begins half-way up: from
 * there the moon stays below the title.
 */
const SKY = 1600;

/** The hut with all the sky over it. */
export function sky(): string {
  // Taking SKY from y moves the stars above the hut, whose own picture begins at 0: a y of 0
  // becomes -1600, and 1660 becomes 60, just below the old upper edge.
  const stars = scatter(9, 90, WIDTH, SKY + 60, (x, y, size) =>
    disc(x, y - SKY, 1.5 + size * 3, '#fff', `opacity="${(0.4 + size * 0.6).toFixed(2)}"`),
  );
  // The viewBox begins at -1600, so the hut keeps its coordinates and the new sky gets the
  // negative ones. A replacement that finds nothing leaves the text as it was, without an error,
  // so the size, the title and the sky's rectangle must stay in hut.svg as they are written here.
  // The new parts take the place of that rectangle, and so whatever follows it in the file is
  // painted over them. The upper sky is 2 taller than needed, to hide the seam. The veil's last
  // two digits are its opacity, which fades at both edges.
  return hut()
    .replace(
      /width="1200" height="1800" viewBox="[^"]*"/,
      `width="${WIDTH}" height="${HEIGHT + SKY}" viewBox="0 -${SKY} ${WIDTH} ${HEIGHT + SKY}"`,
    )
    .replace(/<title>.*<\/title>/, '<title>The night sky over the post office</title>')
    .replace(
      '<rect width="1200" height="1800" fill="url(#sky)"/>',
      [
        defs(upright('high', '#060a1e', '#0b1130'), upright('veil', '#7fd8c400', '#7fd8c455', '#7fd8c400')),
        `<rect y="-${SKY}" width="${WIDTH}" height="${SKY + 2}" fill="url(#high)"/>`,
        `<rect width="${WIDTH}" height="${HEIGHT}" fill="url(#sky)"/>`,
        // Northern lights
        path('M-40-560Q260-860 560-560T1240-660V-300Q900-180 620-300T-40-240z', 'url(#veil)'),
        path('M-40-300Q360-520 700-260T1240-360V-60Q900 40 640-80T-40 0z', 'url(#veil)', 'opacity=".6"'),
        ...stars,
      ].join('\n  '),
    );
}

/** Colours of the night, and what the first light makes of them. */
const DAWN: Record<string, string> = {
  '#0b1130': '#5a6ba8',
  '#24356b': '#d99a9c',
  '#5d6fa8': '#fbd9a8',
  '#dfe7fb': '#fff1e2',
  '#8494c4': '#b9aed2',
  '#3b4c84': '#8d83b4',
  '#6d7db4': '#c9b3cc',
  '#1c2850': '#41507c',
  '#8190bf': '#9d92bd',
};

/** The same for a night without snow. */
const SPRING_NIGHT: Record<string, string> = {
  '#5d6fa8': '#7d86b8',
  '#dfe7fb': '#6d9a6c',
  '#8494c4': '#2b4d46',
  '#c9d5f5': '#e8edfb',
  '#6d7db4': '#4c6f74',
  '#1c2850': '#1d4040',
  '#eef3ff': '#7c4c39',
  '#8190bf': '#3f6a55',
};

/**
 * One pass over the text, so a new colour is never looked up again, even if it were a key itself.
 * Colours that aren't in the table stay: #0b1130 turns to #5a6ba8 at dawn but remains in April.
 * Only small letters and six digits match; a short #fff is left alone.
 */
const recoloured = (drawn: string, colours: Record<string, string>) =>
  drawn.replace(/#[0-9a-f]{6}/g, colour => colours[colour] ?? colour);

/**
 * The table turns the white #eef3ff into the brown of wood and the snow's #dfe7fb into green, so
 * the shapes of the winter picture serve for spring unchanged.
 */
export const springNight = () =>
  recoloured(hut(), SPRING_NIGHT).replace(
    /<title>.*<\/title>/,
    '<title>The post office on a night in April</title>',
  );

/** The hut when it has stopped snowing. */
export function dawn(): string {
  // The removals below work on the recoloured text. They still match, because the circle is found
  // by its numbers and the group by the short #fff, which recoloured doesn't touch. They also rely
  // on the line breaks and indents of hut.svg: the circle on one line, and the group as an opening
  // tag, one line of stars and a closing tag. If the file is formatted anew, moon and stars stay
  // in the sky.
  const bright = recoloured(hut(), DAWN);
  // The moon has gone down, and the stars are out.
  return bright
    .replace(/<title>.*<\/title>/, '<title>The post office at dawn</title>')
    .replace(/ {2}<circle cx="900" cy="290" r="260".*\n/, '')
    .replace(/<g fill="#fff">\n.*\n {2}<\/g>/, '');
}

/**
 * Drawn around an origin 70 below its lowest branches, so that door can place it twice in
 * different sizes. At y 1080 and full size its tip is at 840; at 1070 and three quarters it is at
 * 890.
 */
const nightSpruce = path('M0-240 46-150H24L74-70H-74L-24-150H-46z', '#1c2850');

/** The inside of the door: closed, or open on the night. */
export function door(isOpen: boolean): string {
  const planks = [150, 300, 450, 600, 750, 900, 1050].map(x => `M${x} 0v1300`).join('');
  // The offsets put the field of 340 by 640 inside the opening: x from 430 to 770, y from 500 to
  // 1140. That leaves 20 to either side for the radius of a flake.
  const flakes = scatter(4, 30, 340, 640, (x, y, size) => flake(430 + x, 500 + y, size));
  // Fills the same rectangle as the closed leaf, 38 inside the frame at the top and the sides. The
  // flakes come last, in front of the trees.
  const night = [
    rect(410, 470, 380, 790, 'url(#night)'),
    path('M410 1090q120-50 220-20t160-10v200H410z', '#cfdaf6'),
    group('translate(490 1080)', nightSpruce),
    group('translate(716 1070) scale(.75)', nightSpruce),
    ...flakes,
  ];
  // The little window repeats the night in small: sky first, then snow, then the crossbars over
  // both. It uses the same gradient as the open door, which is therefore defined in either case.
  const leaf = [
    rect(410, 470, 380, 790, '#8c4b3b'),
    line('M505 470v790M600 470v790M695 470v790', '#6e382d', 6),
    rect(500, 560, 200, 190, DARK_WOOD, 12),
    rect(516, 576, 168, 158, 'url(#night)', 6),
    path('M516 700q80-34 168-6v40H516z', '#cfdaf6'),
    line('M600 576v158M516 655h168', DARK_WOOD, 10),
    rect(430, 940, 340, 26, '#6e382d'),
    disc(752, 880, 17, GOLD),
  ];
  // Seen from the side, with the handle towards us
  const openLeaf = [
    path('M790 470 930 400V1340L790 1260z', '#8c4b3b'),
    path('M820 560l80-30v190l-80 20z', DARK_WOOD),
    disc(906, 900, 15, GOLD),
  ];
  // What depends on the door is put in at two places. The leaf or the night comes before the
  // floor, which covers the lower end of the frame from 1260 on. The mat, or the light and the
  // opened leaf, must come after it, because they reach down over the floor and would be hidden.
  // The glow of the lamp is last and so warms everything within 400 of it, the door included.
  return drawing(
    WIDTH,
    HEIGHT,
    isOpen ? 'The door, open on the snowy night' : 'The door from inside',
    defs(
      upright('wall', '#3b2b3a', '#7a4f42'),
      upright('floor', '#6a4134', INK),
      upright('night', '#101a42', '#5267a3'),
      glow('lamp', '#ffe3a3', 0.65),
    ),
    rect(0, 0, WIDTH, 1300, 'url(#wall)'),
    `<path d="${planks}" stroke="#2c1c26" stroke-width="4" opacity=".45"/>`,
    rect(372, 432, 456, 840, DARK_WOOD, 8),
    ...(isOpen ? night : leaf),
    rect(0, 1260, WIDTH, 540, 'url(#floor)'),
    '<path d="M0 1350h1200M0 1460h1200M0 1590h1200" stroke="#27171f" stroke-width="5" opacity=".6"/>',
    ...(isOpen
      ? [path('M410 1260h380l110 190q-300 70-600 0z', '#e8eefc', 'opacity=".9"'), ...openLeaf]
      : [path('M380 1300h440l40 110H340z', '#9c3f3a'), line('M392 1318h416M356 1392h488', GOLD, 6)]),
    // The bell over the door
    line('M600 432v-60', '#2c1c26', 8),
    path('M556 372q4-84 44-84t44 84q10 14 16 26H540q6-12 16-26z', GOLD),
    disc(600, 404, 13, '#a9714f'),
    // Grandfather's coat and hat on their hooks
    rect(60, 560, 250, 30, WOOD, 8),
    line('M110 590v24M200 590v24M270 590v24', GOLD, 10),
    path('M110 614q70-30 100 26l40 470q-90 40-200 0l30-440q4-40 30-56z', '#54617e'),
    line('M150 650v440', '#3d4862', 6),
    path('M214 610q56-50 112 0l16 20H198z', '#4a3338'),
    // Notices on the right
    group(
      'translate(970 620)',
      rect(0, 0, 170, 240, PAPER, 6),
      disc(85, 20, 10, RED),
      line('M28 66h114M28 100h114M28 134h76', '#b79d72', 8),
      path('m28 176 28 20 28-20v38H28z', GREEN),
    ),
    line('M600 0v150', '#2c1c26', 6),
    path('m540 205 36-58h48l36 58z', GREEN),
    disc(600, 212, 24, '#ffe3a3'),
    disc(600, 220, 400, 'url(#lamp)'),
  );
}

/**
 * An outline in pen strokes, unlike the filled trees elsewhere. The scale applies to the stroke as
 * well: at 1.5 a width of 7 becomes 10.5.
 */
const spruce = (x: number, y: number, scale: number) =>
  group(
    `translate(${x} ${y}) scale(${scale})`,
    line('M0-92 -30-44H-14L-42 4H42L14-44H30Z', '#3a4a6e', 7),
    line('M0 4v20', '#3a4a6e', 7),
  );

/** Whoever can't read finds three spruces on it, and a ring around the third. */
const front = rect(-410, -280, 820, 560, 'url(#paper)', 12);
/**
 * Coordinates count from the middle of the letter, whose front runs from -410 to 410 and from -280
 * to 280. The third spruce is a little larger, and the ring spans about 68 to 300 across and -14
 * to 250 down, which leaves room around the tree. Both the sealed and the open letter use these
 * parts, so a change shows on either.
 */
const address = [
  // Stamp with its mark
  rect(252, -250, 124, 150, GREEN, 4),
  path('m276-196 38 28 38-28v54h-76z', PAPER),
  line('M180-170q30-20 60 0t60 0M180-140q30-20 60 0t60 0', '#8c2b25', 6, 'opacity=".7"'),
  spruce(-262, 166, 1.5),
  spruce(-128, 170, 1.5),
  spruce(190, 164, 1.65),
  line('M186-14q120 6 114 136t-124 128-108-136 130-128', RED, 9),
];
/**
 * The seal comes last, as it has to cover the tip of the flap at 0, 40. The front is filled with
 * url(#paper), so a picture that shows the letter must define a gradient of that name, as
 * pushedLetter and table do.
 */
const envelope = [
  front,
  line('M-410-270 0 40 410-270', '#d9c193', 5),
  ...address,
  disc(0, 34, 44, RED),
  disc(0, 34, 30, '#c9584b'),
];

/** Its flap is up, with half of the seal, and a sheet looks out. */
const openEnvelope = [
  path('M-410-268 0-560 410-268z', '#e2cd9f'),
  path('M-44-530a44 44 0 0 1 88 0l-22 14-16-12-18 16z', RED),
  rect(-352, -470, 704, 420, '#fffdf4', 6),
  line(
    'M-290-400q40-18 80 0t80 0 80 0 80 0 80 0M-290-340q36-18 72 0t72 0 72 0 72 0',
    '#5b4a5e',
    7,
    'opacity=".75"',
  ),
  front,
  ...address,
];

/** The letter below the paw that pushes it over the table. The foreleg is long enough for any screen. */
export const pushedLetter = () =>
  drawing(
    820,
    2000,
    'A paw on the letter',
    defs(upright('paper', '#fff9ea', '#eeddb8')),
    group(
      'translate(410 1660) rotate(-4) scale(.88)',
      rect(-404, -262, 820, 560, '#2b1a1c66', 14),
      ...envelope,
    ),
    path('M190 0h440L540 1290H300z', FUR),
    path('M530 0h100L540 1290h-54z', DARK_FUR),
    path('M296 1180q30 40 62 6 30 40 62 0 30 40 62 0 30 34 62-6l22 190q10 110-146 110t-146-110z', SOCKS),
    line('M366 1462v-64M420 1472v-64M474 1462v-64', INK, 8),
  );

/** The counter from above, and the letter on it: sealed, open, or not there. */
export function table(lying: 'sealed' | 'open' | 'nothing'): string {
  // An absent letter spreads an empty list, so that nothing is added. The letter follows the glow
  // of the lamp and isn't tinted by it. Its shadow is the same size as the front but shifted by 6
  // and 18, and must come first. In the open letter the sheet reaches from -470 to -50 and the
  // front is painted over it from -280 on, so only the upper 190 look out.
  return drawing(
    WIDTH,
    HEIGHT,
    'The table under the lamp',
    defs(
      upright('wood', '#8a5a42', '#4d3128'),
      glow('lamp', '#ffe3a3', 0.8),
      upright('paper', '#fff9ea', '#eeddb8'),
    ),
    rect(0, 0, WIDTH, HEIGHT, 'url(#wood)'),
    line(
      'M0 260Q600 220 1200 280M0 620Q500 660 1200 600M0 1130Q700 1090 1200 1150M0 1500Q500 1540 1200 1480',
      '#3f2620',
      6,
      'opacity=".5"',
    ),
    disc(600, 760, 820, 'url(#lamp)'),
    ...(lying === 'nothing'
      ? []
      : [
          group(
            'translate(600 800) rotate(-6) scale(.88)',
            rect(-404, -262, 820, 560, '#2b1a1c66', 14),
            ...(lying === 'open' ? openEnvelope : envelope),
          ),
        ]),
    // What else lies about
    group(
      'translate(320 1400) rotate(20)',
      rect(-26, -190, 52, 260, INK, 14),
      path('M-20 70h40L0 140z', GOLD),
    ),
    ellipse(860, 1440, 120, 40, '#2b1a1c', 'opacity=".35"'),
    rect(784, 1240, 150, 190, RED, 20),
    rect(830, 1130, 58, 120, DARK_WOOD, 22),
  );
}

/** Two friends under the third spruce, seen from behind. */
export function friends(): string {
  const flakes = scatter(2, 80, WIDTH, 1560, flake);
  // Painted from far to near: sky, sun, hills, snow, tree, friends, and the flakes over them. The
  // four tiers of the spruce stand at 330, 520, 710 and 900 with scales of 0.72, 1.02, 1.32 and
  // 1.62, so each one is wider than the tier above and overlaps it; two greens in turn keep them
  // apart. The friends share a group, so they can be moved or resized together with their bread
  // and shadows.
  return drawing(
    WIDTH,
    HEIGHT,
    'An old man and a fox under a spruce',
    defs(
      upright('dusk', '#39407a', '#b57f96', '#f7c992'),
      upright('snow', '#f4e6ea', '#a9a6d0'),
      glow('sun', '#ffe0a6', 0.9),
    ),
    rect(0, 0, WIDTH, HEIGHT, 'url(#dusk)'),
    disc(600, 1010, 420, 'url(#sun)'),
    path('M0 1060 210 860l120 90 190-240 190 230 130-120 160 150 200-130v400H0z', '#7d6c9f'),
    path('M0 1170Q320 1040 660 1130T1200 1080v400H0z', '#b9a3c2'),
    path('M0 1260Q420 1160 720 1210T1200 1190v610H0z', 'url(#snow)'),
    // The spruce bends over them
    rect(363, 900, 74, 380, '#4a3338'),
    ...[0, 1, 2, 3].map(row =>
      group(
        `translate(400 ${330 + row * 190}) scale(${0.72 + row * 0.3})`,
        path('M0-260 120-60H70L210 110Q0 50-210 110L-70-60H-120z', row % 2 ? '#23514c' : '#1d4540'),
        path('M0-260 52-172Q0-150-52-172z', '#eef3ff'),
      ),
    ),
    `<g transform="translate(13 30) scale(.9)">`,
    // He
    ellipse(590, 1500, 190, 34, '#8f8cc0', 'opacity=".7"'),
    path('M590 1120q120 10 140 190l20 190H430l20-190q20-180 140-190z', '#54617e'),
    line('M590 1170v320', '#3d4862', 7),
    path('M516 1120q74 50 148 0l10 46q-84 50-168 0z', RED),
    [514, 666].map(x => ellipse(x, 1056, 14, 20, '#e8b998')).join(''),
    disc(590, 1050, 78, '#e9e6ea'),
    path('M480 1030q110-50 220 0l-10 22q-100-34-200 0z', '#3d2b30'),
    path('M518 1020q0-90 72-90t72 90q-72-26-144 0z', '#4a3338'),
    // And he
    ellipse(850, 1512, 140, 28, '#8f8cc0', 'opacity=".7"'),
    path('M930 1500q150 0 150-130-20-90-80-70 20 110-90 130z', '#cf6a2b'),
    path('M1080 1370q-20-90-80-70 6 34-6 62 44 24 86 8z', '#fff3e2'),
    path('M850 1230q80 10 92 150l8 120H750l8-120q12-140 92-150z', '#e17a35'),
    path('m784 1130 8-110 64 64zM916 1130l-8-110-64 64z', '#cf6a2b'),
    path('M850 1070q86 0 92 84-20 76-92 84-72-8-92-84 6-84 92-84z', '#e88540'),
    // Bread between them
    path('M716 1488q4-46 54-46t54 46z', '#d99a52'),
    line('M746 1462l10 16M770 1458l10 16', '#fff3e2', 6),
    '</g>',
    ...flakes,
  );
}

/**
 * The origin lies just below the cap, so turn tilts the mushroom about the place where cap and
 * stalk meet.
 */
const morel = (x: number, y: number, turn: number, scale: number) => {
  // Each row is the middle of a pit and its half width. The height is 1.35 times that, so 20 for a
  // width of 15.
  const pits = [
    [0, -196, 15],
    [-34, -150, 16],
    [30, -152, 17],
    [-48, -94, 17],
    [0, -104, 18],
    [48, -96, 16],
    [-28, -50, 15],
    [28, -50, 15],
  ].map(([px, py, size]) => ellipse(px, py, size, size * 1.35, '#6b4630'));
  // The stalk begins at -30 while the cap reaches down to about -3, so the cap has to follow it to
  // hide the joint. The pits lie on the cap and come last.
  return group(
    `translate(${x} ${y}) rotate(${turn}) scale(${scale})`,
    path('M-38-30h76q-8 70 8 128-46 22-92 0 16-58 8-128z', '#f3e3c3'),
    line('M-10 6q-4 44-8 76M16 2q0 36 4 64', '#d9c193', 6),
    path(
      'M0-244q64 30 82 126 8 80-40 106-42 18-84 0-48-26-40-106 18-96 82-126z',
      '#b07d4f',
      'stroke="#8a5c38" stroke-width="6"',
    ),
    ...pits,
  );
};

/** A print without its toes. */
const pawPad = (colour: string) =>
  path('M0-10q56 0 70 52 8 48-36 46-18-10-34-10t-34 10q-44 2-36-46 14-52 70-52z', colour);

/** What came in April without a stamp: mushrooms in bark, on the doorstep. */
export function parcel(): string {
  // Crumbs fall into a field from 365 to 835 and from 920 to 1120, inside the bark, so the front
  // fold painted later hides the lower ones.
  const crumbs = scatter(6, 26, 470, 200, (x, y, size) =>
    disc(365 + x, 920 + y, Math.round(5 + size * 9), '#4a3028'),
  );
  // The parcel is a sandwich: the back of the bark, the morels, the crumbs, then the front fold,
  // which covers the feet of the mushrooms. Of the morels the two lower ones come last, to stand
  // before the others. The toes of the paw lie on an arch: those further than 50 from the middle
  // at -28, the inner two at -76. The petals are one ellipse turned in steps of 72 degrees around
  // the middle of the flower, five to the full circle, and the yellow disc covers where they meet.
  return drawing(
    WIDTH,
    HEIGHT,
    'Morels in a parcel of bark',
    defs(upright('step', '#d9b88c', '#a37c56'), glow('sun', '#fff7d8', 0.8)),
    rect(0, 0, WIDTH, HEIGHT, 'url(#step)'),
    line('M0 330h1200M0 690h1200M0 1050h1200M0 1410h1200', '#8a6546', 7, 'opacity=".55"'),
    disc(420, 520, 760, 'url(#sun)'),
    ellipse(610, 1130, 390, 70, '#4d3128', 'opacity=".35"'),
    // The bark, folded open
    path('M260 800 600 700 940 800 900 1080 600 1150 300 1080z', '#5f3d31'),
    morel(440, 960, -16, 1.05),
    morel(765, 960, 15, 1.05),
    morel(600, 960, 2, 1.3),
    morel(510, 1020, -7, 0.9),
    morel(700, 1025, 9, 0.86),
    ...crumbs,
    path('M236 830 320 990 600 1060 880 990 964 830 936 1110 600 1200 264 1110z', '#8f6743'),
    line('M300 1030q150 70 300 84t300-84M286 1084q160 62 314 74t314-74', '#6f4c33', 7),
    line('M236 830 320 990 600 1060 880 990 964 830', '#b98d5e', 12),
    // Whose it is
    group(
      'translate(600 1128) scale(.42)',
      pawPad('#33202a'),
      ...[-82, -34, 34, 82].map(x => ellipse(x, Math.abs(x) > 50 ? -28 : -76, 24, 34, '#33202a')),
    ),
    // Needles, and a flower that came along
    line('M250 1330l90-40M286 1300l10 44M310 1286l14 42M860 1360l-96-30M826 1336l-20 40', '#3f6e55', 9),
    ...[0, 72, 144, 216, 288].map(turn =>
      group(`translate(900 1250) rotate(${turn})`, ellipse(0, -26, 17, 24, '#fff')),
    ),
    disc(900, 1250, 14, '#f5c242'),
  );
}

/** The page of the book in which receivers sign. */
export function ledger(): string {
  // Nine ruled lines from 560 to 1360, as subpaths of one path.
  const rows = Array.from({ length: 9 }, (_, row) => `M210 ${560 + row * 100}h780`).join('');
  // The strokes start 15 above the first four rules, at 545, 645, 745 and 845. Each row has one
  // scrawl on either side of the red line at 560, and the rows below stay free for the paw and the
  // postmark.
  const names = [0, 1, 2, 3].map(row => {
    const y = 545 + row * 100;
    return line(
      `M250 ${y}q20-44 40 0t40-6 36 2 40-14 44 10M600 ${y}q24-30 48-4t50-10 44 8`,
      '#5a4a5e',
      7,
      'opacity=".75"',
    );
  });
  // Each toe is drawn at 0, 0 and turned before it is moved, so it tilts about its own middle and
  // the toes spread like a fan. The whole print is then tilted by -8 degrees.
  const paw = group(
    'translate(640 1000) rotate(-8)',
    pawPad(RED),
    ...[
      [-82, -28, -24],
      [-34, -76, -8],
      [34, -76, 8],
      [82, -28, 24],
    ].map(([x, y, turn]) => group(`translate(${x} ${y}) rotate(${turn})`, ellipse(0, 0, 24, 34, RED))),
  );
  // The scale keeps the point 600, 870 in place, so the cover, drawn from 100 to 1100, ends up
  // between 200 and 1000. Coordinates inside the group are those before scaling. The table and the
  // lamp stay outside it and fill the picture, and the closing tag at the end belongs to the
  // opening one given as text.
  return drawing(
    WIDTH,
    HEIGHT,
    'A paw print in the book of receivers',
    defs(
      upright('wood', '#8a5a42', '#4d3128'),
      glow('lamp', '#ffe3a3', 0.75),
      upright('paper', '#fffaf0', '#efdfbe'),
    ),
    rect(0, 0, WIDTH, HEIGHT, 'url(#wood)'),
    disc(600, 800, 860, 'url(#lamp)'),
    // The whole book, on slim screens too
    '<g transform="translate(600 870) scale(.8) translate(-600 -870)">',
    rect(120, 330, 980, 1140, '#2b1a1c66', 20),
    rect(100, 300, 1000, 1140, GREEN, 20),
    rect(130, 320, 940, 1090, 'url(#paper)', 10),
    line('M210 440h300M690 440h300', '#b79d72', 12),
    line(rows, '#d9c193', 4),
    line('M560 400v960', '#d9a0a0', 4),
    ...names,
    paw,
    group(
      'translate(300 1000) rotate(-14)',
      line('M-90-44h180v88h-180z', '#4b6ba8', 8, 'opacity=".7"'),
      line('M-60-12h120M-60 14h80', '#4b6ba8', 8, 'opacity=".7"'),
    ),
    '</g>',
  );
}

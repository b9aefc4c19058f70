/*
 * Draws the characters as SVG text, in two formats: portraits cut to a fixed outline, and standing
 * figures shrunk around their eyes. A figure that changes its expression takes a mood, which holds
 * a title and the markup of the features, and sets those features into a head that stays the same.
 * Small helpers mirror eyes, brows and cheeks around x 0, so features only fit inside a group
 * whose origin lies between the eyes. Depth follows the order of the parts, later ones on top.
 */
import { defs, disc, drawing, ellipse, group, line, path, rect } from '../svg';
import { FIGURE_HEIGHT, FIGURE_WIDTH, PORTRAIT_HEIGHT, PORTRAIT_OUTLINE, PORTRAIT_WIDTH } from '../workSizes';
import { BLUSH, CORAL, CREAM, DARK_TEAL, INK, LAMP, NIGHT, PALE, TEAL } from './palette';

/** On the stage two of them have room beside each other, and something is to be seen between them. */
const SLIM = 0.84;
/**
 * Shrinks the figure around the point 405, eyes, which therefore stays where it is. The height
 * given here has to match the one the head group is moved to. With eyes at 720, a hem corner at
 * 777, 2060 ends up at about 717, 1846.
 */
const standing = (title: string, eyes: number, ...parts: string[]) =>
  drawing(
    FIGURE_WIDTH,
    FIGURE_HEIGHT,
    title,
    group(`translate(405 ${eyes}) scale(${SLIM}) translate(-405 ${-eyes})`, ...parts),
  );

/*
 * People of the last ferry. Faces are drawn around the middle between the eyes: small eyes, large noses, and brows that
 * do most of the talking.
 */

interface Mood {
  title: string;
  /**
   * Markup in head coordinates, with 0, 0 between the eyes and y growing downwards. The pieces are
   * drawn in this order, so one that should cover another comes after it.
   */
  face: string[];
}

/**
 * The callback gets x with its sign already applied, and the bare side for mirroring other
 * distances. The result is a list, which is why callers spread it.
 */
const both = (x: number, draw: (x: number, side: number) => string) => [draw(-x, -1), draw(x, 1)];
/**
 * The look is added after mirroring, so both eyes move the same way instead of apart. With x 58,
 * size 0.9 and a look of 14 to the side, the centres lie at -44 and 72.
 */
const eyes = (x: number, size = 1, lookX = 0, lookY = 0) =>
  both(x, at => ellipse(at + lookX, lookY, 10 * size, 13 * size, INK));
/**
 * A negative depth arches the lid upwards, as in a smile. The curve gets half-way to its control
 * point, so -22 lifts the middle by 11, from y 4 to y -7.
 */
const shut = (x: number, depth: number) => both(x, at => line(`M${at - 17} 4q17 ${depth} 34 0`, INK, 8));
const cheeks = (x: number, y: number) => both(x, at => ellipse(at, y, 24, 14, BLUSH, 'opacity=".55"'));

/** Cuts what is drawn to the box of the main character. */
const portrait = (title: string, ...parts: string[]) =>
  drawing(
    PORTRAIT_WIDTH,
    PORTRAIT_HEIGHT,
    title,
    defs(`<clipPath id="frame"><path d="${PORTRAIT_OUTLINE}"/></clipPath>`),
    '<g clip-path="url(#frame)">',
    ...parts,
    '</g>',
  );

// Yiwei: awake, uncombed, behind large glasses

const HAIR = '#3b2a3f';
/**
 * Doudou is drawn with this colour and with HAIR as well, so a change here shows on both.
 */
const SKIN = '#f6cfae';
/**
 * Both numbers are added to y, so a negative one raises that end while the middle keeps its
 * control point. With -14 and 8 the inner end rises to -76 and the outer one sinks to -54, which
 * gives a worried slant. The position comes from the side alone.
 */
const brows = (inner: number, outer: number) =>
  both(58, (_x, side) =>
    line(`M${side * 86} ${-62 + outer}Q${side * 60} -74 ${side * 36} ${-62 + inner}`, HAIR, 8),
  );
const lips = (d: string) => line(d, '#a64b48', 8);

/**
 * The keys become file names, and the plain "yiwei" entry is also looked up by the picture of the
 * sent sentence.
 */
export const yiweiMoods: Record<string, Mood> = {
  yiwei: {
    title: 'Yiwei, with her hair as it is',
    face: [...eyes(58), ...brows(0, 0), lips('M-18 98q18 10 36 0')],
  },
  'yiwei-smiling': {
    title: 'Yiwei, smiling',
    face: [
      ...shut(58, -22),
      ...brows(-6, 0),
      ...cheeks(96, 58),
      path('M-30 88q30 10 60 0-4 36-30 36t-30-36z', '#a64b48'),
    ],
  },
  'yiwei-awkward': {
    title: 'Yiwei, who would like to sink into the ground',
    face: [
      ...eyes(58, 0.9, 14, 2),
      ...brows(-14, 8),
      ...cheeks(96, 58),
      lips('M-30 100q10-12 20 0t20 0 20 0'),
      path('M124-50q16 26 0 38-16-12 0-38z', '#a8d4ee'),
    ],
  },
  'yiwei-moved': {
    title: 'Yiwei, close to tears',
    face: [
      ...eyes(58, 1.15, 0, 3),
      ...brows(-16, 6),
      lips('M-18 104q18-12 36 0'),
      path('M82 26q14 24 0 34-14-10 0-34z', '#a8d4ee'),
    ],
  },
};

/**
 * The large mass of hair comes first and the fringe only after the skin, so the face sits between
 * them. The glasses follow the mood's features and use the same distance of 58 as the eyes; their
 * lenses are nearly transparent, so the eyes stay visible. A mood that moves the eyes far would
 * push them out of the rings.
 */
export const yiwei = ({ title, face }: Mood) =>
  portrait(
    title,
    // Her hair does what it likes, and holds a pencil
    path('M90 330q-50-210 130-226 190-8 158 226l20 150q-160 60-340 0z', HAIR),
    group('rotate(24 300 96)', rect(210, 86, 190, 15, LAMP, 4), path('M210 86v15l-26-7z', CREAM)),
    path('M232 122q-74-16-58-70 26-42 72-24 60-16 70 30 8 62-84 64z', HAIR),
    line('M176 44q-26-22-44-2M300 40q30-26 40 4M118 190q-34-6-42 22M352 196q30 2 34 26', HAIR, 11),
    // A hood, for nights at the desk
    path('M-10 700q0-176 238-194t238 194z', TEAL),
    path('M112 548q116-92 232 0-20 66-116 72-96-6-116-72z', DARK_TEAL),
    path('M186 430h84v92q-42 44-84 0z', '#e9b996'),
    line('M180 590v76M276 590v76', CREAM, 8),
    group(
      'translate(228 316)',
      path('M0-170q134 0 134 156 0 112-70 158-64 40-128 0-70-46-70-158 0-156 134-156z', SKIN),
      path(
        'M-138 6q-22-170 138-184 166 12 138 184-14-66-40-96-30 26-76 18-18-14-22-34-30 62-92 62-34 14-46 50z',
        HAIR,
      ),
      ...face,
      ...both(
        58,
        x =>
          `<circle cx="${x}" cy="2" r="44" fill="#ffffff" fill-opacity=".16" stroke="${INK}" stroke-width="7"/>`,
      ),
      line('M-14-4q14-12 28 0M-102-6l-28-8M102-6l28-8', INK, 7),
      line('M-4 44q12 14-4 18', '#d99c7c', 7),
    ),
  );

// Liang: captain of a ferry that doesn't go any more

const WEATHERED = '#dba177';
const WHITE_HAIR = '#f1efea';
const KNIT = '#2b4478';
/**
 * Unlike the thinner brows above, the middle moves too, by half the sum of both ends, so the whole
 * brow shifts. With -16 and 6 the inner end lies at -60, the outer one at -40 and the control
 * point at -67.
 */
const bushy = (inner: number, outer: number) =>
  both(70, (_x, side) =>
    line(
      `M${side * 108} ${-46 + outer}Q${side * 72} ${-62 + (inner + outer) / 2} ${side * 38} ${-44 + inner}`,
      WHITE_HAIR,
      20,
    ),
  );
/**
 * It comes last in each of his moods, so that it covers the upper corners of the open mouth when
 * he smiles.
 */
const moustache = path(
  'M0 92q-26-20-58-8-26 10-46 40 48 18 104-6 56 24 104 6-20-30-46-40-32-12-58 8z',
  WHITE_HAIR,
);

export const liangMoods: Record<string, Mood> = {
  liang: { title: 'Captain Liang', face: [...eyes(70), ...bushy(0, 0), moustache] },
  'liang-smiling': {
    title: 'Captain Liang, smiling',
    face: [
      ...shut(70, -22),
      ...bushy(-6, 2),
      ...cheeks(118, 56),
      path('M-34 116q34 14 68 0-6 32-34 32t-34-32z', '#8e3f3a'),
      moustache,
    ],
  },
  'liang-quiet': {
    title: "Captain Liang, who doesn't want to be a burden",
    face: [...eyes(70, 0.9, -8, 8), ...bushy(-12, 10), moustache],
  },
  'liang-moved': {
    title: 'Captain Liang, looking across the river',
    face: [
      ...eyes(70, 1.15, 6, -4),
      ...bushy(-16, 6),
      ...both(70, x => line(`M${x - 16} 22q16 10 32 0`, '#a8d4ee', 7)),
      moustache,
    ],
  },
};

/**
 * The 720 appears twice on purpose: as the fixed point of the shrinking and as the origin of the
 * head. Ears go under the skin and the hair at the sides over it. The nose follows the mood's
 * features and overlaps the top of the moustache, and the cap comes last to hide the crown of the
 * head.
 */
export const liang = ({ title, face }: Mood) =>
  standing(
    title,
    720,
    // A knitted sweater
    path('M405 930q290 10 316 250l56 880H33l56-880q26-240 316-250z', KNIT),
    line('M190 1120l-36 940M620 1120l36 940', '#1f3360', 9),
    ...[1180, 1290, 1400, 1510, 1620].map(y =>
      line(`M220 ${y}q185 44 370 0`, '#38548e', 9, 'stroke-dasharray="2 26"'),
    ),
    path('M300 926q105 70 210 0l14 74q-119 76-238 0z', '#38548e'),
    path('M335 850h140v110q-70 56-140 0z', '#c98c63'),
    // The towel that the horn is wrapped in at night
    path('M548 968q70 10 92 50l-12 330q-52 22-104 0l-14-356z', CREAM),
    line('M530 1260q50 16 100 0M530 1290q50 16 100 0', CORAL, 12),
    group(
      'translate(405 720)',
      ...both(166, x => ellipse(x, 24, 28, 42, '#c98c63')),
      path('M0-190q166 0 166 176 0 132-86 190-80 44-160 0-86-58-86-190 0-176 166-176z', WEATHERED),
      ...both(150, (x, side) => path(`M${x}-60q${side * 26} 60 0 116l${side * -24}-30V-70z`, WHITE_HAIR)),
      ...face,
      path('M0-4q30 44 38 70-10 28-38 28t-38-28q8-26 38-70z', '#c98c63'),
      // His cap
      path('M-204-172q-24-132 204-146 228 14 204 146-204-64-408 0z', '#ffffff'),
      path('M-186-178q186-58 372 0l4 66q-190-54-380 0z', INK),
      path('M-176-118q176-52 352 0-30 44-176 38-146 6-176-38z', '#171331'),
      disc(0, -176, 38, LAMP),
      line('M0-198v44M-14-186h28M-22-168q4 20 22 20t22-20', INK, 7),
    ),
  );

// Doudou: seven years and three months, writer and painter

export const doudouMoods: Record<string, Mood> = {
  doudou: {
    title: 'Doudou with her book',
    face: [...eyes(62, 1.25), line('M-14 74q14 8 28 0', '#a64b48', 8)],
  },
  'doudou-happy': {
    title: 'Doudou, pleased',
    face: [
      ...shut(62, -24),
      path('M-32 62q32 12 64 0-4 40-32 40t-32-40z', '#a64b48'),
      rect(-9, 64, 18, 14, '#fff', 3),
    ],
  },
};

/**
 * Her eyes lie at 930, lower on the same canvas than the captain's 720, which makes her the
 * shorter one. The bunches are drawn before the head so that it covers their inner edges. The
 * cheeks belong to the figure here, so a mood needn't bring them. Arms and hands follow the book:
 * the hands at 178 to either side meet its edges at 176 and seem to hold it.
 */
export const doudou = ({ title, face }: Mood) =>
  standing(
    title,
    930,
    path('M405 1080q190 6 214 190l84 780H107l84-780q24-184 214-190z', LAMP),
    line('M405 1120v930', '#d9a237', 8),
    ...[1230, 1360, 1490].map(y => disc(432, y, 11, '#d9a237')),
    path('M300 1080q105 72 210 0l20 50q-125 80-250 0z', '#f2bb45'),
    group(
      'translate(405 930)',
      ...both(178, (x, side) =>
        group(
          `translate(${x} 6) rotate(${side * -18})`,
          ellipse(side * 26, 40, 44, 76, HAIR),
          rect(side * 4 - 16, -34, 32, 22, CORAL, 8),
        ),
      ),
      path('M0-160q150 0 150 154 0 118-82 156-68 28-136 0-82-38-82-156 0-154 150-154z', SKIN),
      path('M-158 0q-14-166 158-176 172 10 158 176-10-60-44-88-114 22-228 0-34 28-44 88z', HAIR),
      ...cheeks(104, 48),
      ...face,
      line('M-4 30q8 10 10 0', '#d99c7c', 7),
    ),
    // Her book
    group(
      'translate(405 1440) rotate(-5)',
      rect(-176, -130, 352, 270, CORAL, 14),
      rect(-176, -130, 36, 270, '#c9553c', 14),
      path('M-70 40q-10-90 50-96l130 10q26 20 0 40l-70 4q0 70-46 74-50 0-64-32z', '#58a55c'),
      path('M-44-56q26-44 70-8z', '#ffffff'),
      disc(14, -30, 7, INK),
    ),
    ...[-1, 1].flatMap(side => [
      line(`M${405 + side * 120} 1230q${side * 6} 130 ${side * 40} 200`, '#d9a237', 8),
      ellipse(405 + side * 178, 1480, 36, 44, SKIN),
    ]),
  );

// Qiu: sold tickets for thirty-one years

export const qiu = () =>
  portrait(
    'Qiu in the jacket of the ferry line',
    path('M-10 700q0-186 238-204t238 204z', NIGHT),
    path('M150 520l78 130 78-130-30-30H180z', PALE),
    path('M132 512l60 150M324 512l-60 150', NIGHT, `stroke="${INK}" stroke-width="9"`),
    rect(318, 590, 84, 46, LAMP, 8),
    line('M334 606h52M334 620h36', INK, 5),
    path('M180 430h96v90q-48 46-96 0z', '#e3b08c'),
    group(
      'translate(228 318)',
      path('M-150 60q-60-80-20-160 20-92 170-100 150 8 170 100 40 80-20 160z', WHITE_HAIR),
      path('M0-150q132 0 132 146 0 120-74 160-58 30-116 0-74-40-74-160 0-146 132-146z', '#f0c6a0'),
      path(
        'M-140-10q-20-150 140-164 160 14 140 164-16-50-46-72-42 30-98 6-50 30-90 2-30 20-46 64z',
        WHITE_HAIR,
      ),
      ...[-120, -64, 0, 64, 120].map((x, at) => disc(x, at % 2 ? -160 : -146, 42, WHITE_HAIR)),
      ...eyes(58, 0.95),
      ...both(58, x => line(`M${x - 20} -16q20 -14 40 0`, '#d39a78', 6)),
      ...both(58, (_x, side) => line(`M${side * 88}-40q${side * -24}-18 ${side * -48} 0`, '#cfc8c4', 8)),
      ...cheeks(92, 54),
      line('M-92 22q-14 8-22 20M92 22q14 8 22 20', '#d39a78', 5),
      line('M-4 34q14 16-4 22', '#d39a78', 7),
      line('M-34 88q34 26 68 0', '#a64b48', 9),
      ...both(132, x => disc(x, 62, 10, TEAL)),
    ),
  );

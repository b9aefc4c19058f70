/*
 * Composes portraits of one girl as SVG text. Each mood holds only a title and the shapes of its
 * face, while the drawing function adds hair, clothes and cap, which are the same for them all.
 * Face shapes are written around an origin between the eyes and land in place through the group's
 * translation.
 */
import { defs, disc, drawing, ellipse, group, line, path } from '../svg';
import { PORTRAIT_HEIGHT, PORTRAIT_OUTLINE, PORTRAIT_WIDTH } from '../workSizes';
import { BLUSH, DARK_GREEN, GOLD, GREEN, INK, PAPER, RED } from './palette';

const SKIN = '#f8d3b4';
const HAIR = '#2e2230';

interface Mood {
  title: string;
  /**
   * SVG elements in painting order, in coordinates of the face's group rather than of the whole
   * drawing.
   */
  face: string[];
}

/**
 * Looking aside moves pupil and highlight together. The highlight sits 5 to the right in both
 * eyes, not mirrored, as if from one light.
 */
const eyes = (size = 1, lookX = 0, lookY = 0) =>
  [-62, 62].flatMap(x => [
    ellipse(x + lookX, lookY, 14 * size, 19 * size, INK),
    disc(x + 5 + lookX, -7 * size + lookY, 5.5 * size, '#fff'),
  ]);
/**
 * A quadratic curve reaches half of its control point: depth -26 lifts the middle 13 above the
 * ends, so the lids arch upwards.
 */
const closed = (depth: number, y = 6) => [-62, 62].map(x => line(`M${x - 20} ${y}q20 ${depth} 40 0`, INK, 9));
/**
 * Positive values lower an end of the brow. With 7 and -3 the inner ends lie at -37 and the outer
 * ones at -47, which frowns. The right brow needs the space before 42, or the two numbers would
 * run together.
 */
const brows = (inner: number, outer: number) => [
  line(`M-86 ${-44 + outer}Q-62 ${-52 + (inner + outer) / 2}-42 ${-44 + inner}`, HAIR, 7),
  line(`M86 ${-44 + outer}Q62 ${-52 + (inner + outer) / 2} 42 ${-44 + inner}`, HAIR, 7),
];
const mouth = (d: string) => line(d, '#a8483f', 8);

export const xiaomanMoods: Record<string, Mood> = {
  xiaoman: {
    title: "Xiaoman in her grandfather's cap",
    face: [...eyes(), ...brows(0, 2), mouth('M-24 84q24 16 48 0')],
  },
  'xiaoman-smiling': {
    title: 'Xiaoman, smiling',
    face: [...closed(-26), ...brows(-6, 0), path('M-34 74q34 14 68 0-6 42-34 42t-34-42z', '#a8483f')],
  },
  'xiaoman-cross': {
    title: 'Xiaoman, with her lips pressed together',
    face: [...eyes(0.95, 6), ...brows(7, -3), mouth('M-24 90q24-12 48 0')],
  },
  'xiaoman-moved': {
    title: 'Xiaoman, close to tears',
    face: [
      ...eyes(1.14, 0, 2),
      ...brows(-14, 6),
      mouth('M-20 92q20-12 40 0'),
      path('M86 26q16 24 0 34-16-10 0-34z', '#9ccbe8'),
    ],
  },
  'xiaoman-surprised': {
    title: 'Xiaoman, surprised',
    face: [...eyes(1.25), ...brows(-14, -10), ellipse(0, 92, 14, 18, '#a8483f')],
  },
};

/**
 * Later parts cover earlier ones: back hair first, the mood's face over skin and fringe, the cap
 * last. The clipping group is opened and closed by separate strings, so both have to stay.
 */
export function xiaoman({ title, face }: Mood): string {
  return drawing(
    PORTRAIT_WIDTH,
    PORTRAIT_HEIGHT,
    title,
    defs(`<clipPath id="frame"><path d="${PORTRAIT_OUTLINE}"/></clipPath>`),
    `<g clip-path="url(#frame)">`,
    path('M76 250q-30 190 0 350h304q30-160 0-350z', HAIR),
    path('M-10 700q0-182 238-196t238 196z', GREEN),
    path('m150 512 78 108 78-108-22-26H172z', PAPER),
    path('m228 622-34-34 34-40 34 40z', RED),
    path('M182 430h92v86q-46 44-92 0z', '#eec0a0'),
    group(
      'translate(228 320)',
      path('M0-190q150 0 150 176 0 122-78 168-72 38-144 0-78-46-78-168 0-176 150-176z', SKIN),
      path('M-154-6q-8-160 154-176 162 16 154 176-10-64-50-104-74 30-166 8-60 22-92 96z', HAIR),
      ...[-98, 98].map(x => ellipse(x, 50, 25, 14, BLUSH, 'opacity=".6"')),
      ...face,
      path('M-174-104q4-172 174-172t174 172q-174-58-348 0z', GREEN),
      path('M-180-112q180-72 360 0l14 36q-194-74-388 0z', DARK_GREEN),
      path('m-30-214 30 22 30-22v42h-60z', GOLD),
    ),
    '</g>',
  );
}

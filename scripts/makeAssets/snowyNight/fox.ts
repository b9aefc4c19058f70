/*
 * Draws the fox in several moods on one unchanging body. foxMoods holds the ready-made strokes of
 * each face and the angle of the ears, and fox puts them on the head that it draws over the body.
 * Everything of the face is placed around the middle between the eyes, so one transform moves and
 * scales it as a whole. Some fur colours are exported because the places show his paw too.
 */
import { disc, drawing, ellipse, group, line, path } from '../svg';
import { FIGURE_HEIGHT, FIGURE_WIDTH } from '../workSizes';
import { BLUSH, GOLD, INK, RED } from './palette';

export const FUR = '#e17a35';
const LIGHT_FUR = '#e88540';
export const DARK_FUR = '#cf6a2b';
const CREAM = '#fff3e2';
export const SOCKS = '#5a3030';

/** He stands on the left, where figures are mirrored: this keeps his ears on the screens of slim phones. */
const INWARDS = 'translate(-36 0)';
/** Slimmer than he is drawn, to leave the others some room. */
const SLIM = 'translate(405 0) scale(.93 1) translate(-405 0)';
/** Where the middle of the eyes lies; everything of the face is drawn around it. */
const FACE = 'translate(405 716) scale(1.03)';

interface Mood {
  title: string;
  face: string[];
  /** Degrees by which the ears hang. */
  ears?: number;
}

/**
 * Returns a flat list of eye, glint, eye, glint. The glint moves along with the look, and its
 * radius grows with the eye.
 */
const openEyes = (size = 1, lookX = 0, lookY = 0) =>
  [-82, 82].flatMap(x => [
    ellipse(x + lookX, lookY, 17 * size, 22 * size, INK),
    disc(x + 6 + lookX, -8 * size + lookY, 6 * size, '#fff'),
  ]);

/**
 * The curve reaches half of depth, and the sign decides the mood: -32 bends it up by 16 to smiling
 * eyes, 20 bends it down by 10 to sleepy ones.
 */
const arcs = (depth: number, y = 8) => [-82, 82].map(x => line(`M${x - 24} ${y}q24 ${depth} 48 0`, INK, 10));
/**
 * Smaller numbers lie higher. For the sad fox the inner ends are at -44 - 12 = -56 and the outer
 * ones at -36, so the brows rise towards the middle.
 */
const brows = (inner: number, outer: number, y = -44) => [
  line(`M-112 ${y + outer}L-60 ${y + inner}`, SOCKS, 9),
  line(`M112 ${y + outer}L60 ${y + inner}`, SOCKS, 9),
];
const cheeks = [-130, 130].map(x => ellipse(x, 54, 26, 15, BLUSH, 'opacity=".75"'));
const smile = line('M0 140q-6 26-36 20M0 140q6 26 36 20', INK, 7);

export const foxMoods: Record<string, Mood> = {
  fox: { title: 'The fox', face: [...openEyes(), smile] },
  'fox-happy': { title: 'The fox, pleased', face: [...arcs(-32), ...cheeks, smile] },
  'fox-sad': {
    title: 'The fox, with hanging ears',
    ears: 30,
    face: [...openEyes(0.92, 0, 8), ...brows(-12, 8), line('M-22 164q22-16 44 0', INK, 7)],
  },
  'fox-surprised': {
    title: 'The fox, surprised',
    ears: -5,
    face: [...openEyes(1.3), ...brows(-16, -10), ellipse(0, 164, 15, 19, SOCKS)],
  },
  'fox-sleepy': { title: 'The fox, nearly asleep', ears: 16, face: [...arcs(20, 2), ...cheeks, smile] },
};

/**
 * Transforms apply from right to left: the ear is mirrored, then turned, then moved to its side.
 * Multiplying hang by side turns both outwards, so 30 lets them droop and -5 tips them inwards.
 */
const ear = (side: 1 | -1, hang: number) =>
  group(
    `translate(${side * 130} -110) rotate(${side * hang}) scale(${side} 1)`,
    path('M-72 26Q-6-96 66-138 92-20 66 84z', DARK_FUR),
    path('M-24 26Q10-54 52-92 66-12 48 56z', SOCKS),
  );

export function fox({ title, face, ears = 0 }: Mood): string {
  // The two opening tags need their closing ones further down. The slimming group closes before
  // the head, which therefore keeps its width, while the inward shift holds both. Slimming leaves
  // x 405 in place: the tail's 750 becomes 405 + 0.93 * 345, about 726.
  return drawing(
    FIGURE_WIDTH,
    FIGURE_HEIGHT,
    title,
    `<g transform="${INWARDS}">`,
    `<g transform="${SLIM}">`,
    // The tail, around the right side
    path('M560 1800q170-70 190-300 14-210-116-420-26 150-40 330-20 200-90 390z', DARK_FUR),
    path('M634 1080q130 210 116 420-4 44-14 80-50-50-128-30 10-220 26-470z', CREAM),
    // Body with chest and forelegs
    path('M318 880q-112 90-138 330-22 250-26 590h510q-4-340-26-590-26-240-138-330z', FUR),
    path('M300 940q0 250 112 520 106-270 98-520z', CREAM),
    line('M404 1470v330', DARK_FUR, 10),
    path('M172 1650q60-40 118 0l14 150H160zM520 1650q58-40 118 0l12 150H508z', SOCKS),
    // Scarf
    path('M262 902q140 96 284 0l16 66q-154 100-316 0z', RED),
    line('M276 934q128 78 258 0', '#c9584b', 8),
    path('m486 958 72 178-68 26-50-180z', RED),
    path('m550 1118 8 18-68 26-6-18z', GOLD),
    '</g>',
    // Head
    group(
      FACE,
      ear(-1, ears),
      ear(1, ears),
      path(
        'M0-150q152 0 194 132 16 62-40 102-70 52-154 122-84-70-154-122-56-40-40-102 42-132 194-132z',
        LIGHT_FUR,
      ),
      path(
        'M-186 14q112-12 152 60l34 32 34-32q40-72 152-60-4 46-42 72-68 50-144 120-76-70-144-120-38-26-42-72z',
        CREAM,
      ),
      path('M0-150q40 0 70 10-44 30-70 96-26-66-70-96 30-10 70-10z', DARK_FUR, 'opacity=".45"'),
      ...face,
      ellipse(0, 118, 28, 21, INK),
      ellipse(-8, 111, 8, 5, '#fff', 'opacity=".55"'),
    ),
    '</g>',
  );
}

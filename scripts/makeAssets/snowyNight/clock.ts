/*
 * Draws a grandfather clock with a face as an SVG, one body for several moods. The function clock
 * takes one mood, turns its numbers and path data into brows, eyes, hands and mouth, and passes
 * these with the case to drawing as strings. The face is laid out around 0, 0 and moved as one
 * group to the dial's middle at 405, 812.
 */
import { defs, disc, drawing, ellipse, group, line, path, rect, upright } from '../svg';
import { FIGURE_HEIGHT, FIGURE_WIDTH } from '../workSizes';
import { BLUSH, DARK_WOOD, GOLD, INK, PAPER, RED, WOOD } from './palette';

/** His hands are his moustache: the hour says how he feels. */
interface Mood {
  title: string;
  /** Degrees from level to each hand's tip, upwards. */
  hands: number;
  /**
   * Added to a height of -72, where positive means down. Indignant, with 12 and -16, has inner
   * ends at -60 and outer ones at -88: a frown.
   */
  brows: [inner: number, outer: number];
  eyes: 'open' | 'wide' | 'closed';
  /**
   * Path data around the dial's middle; an empty string gives a round, open mouth instead.
   */
  mouth: string;
}

export const clockMoods: Record<string, Mood> = {
  clock: { title: 'The grandfather clock', hands: -28, brows: [-4, 0], eyes: 'open', mouth: 'M-24 88h48' },
  'clock-proud': {
    title: 'The clock, flattered',
    hands: 28,
    brows: [-14, -8],
    eyes: 'closed',
    mouth: 'M-26 82q26 22 52 0',
  },
  'clock-cross': {
    title: 'The clock, indignant',
    hands: -46,
    brows: [12, -16],
    eyes: 'open',
    mouth: 'M-24 92q24-18 48 0',
  },
  'clock-startled': { title: 'The clock, startled', hands: 4, brows: [-26, -18], eyes: 'wide', mouth: '' },
};

const eye = (x: number, eyes: Mood['eyes']) => {
  // The minus of -30 also parts the two coordinates, as in M32-30, so a positive height would need
  // a separator here.
  if (eyes === 'closed') return line(`M${x - 18}-30q18-20 36 0`, INK, 9);
  const size = eyes === 'wide' ? 1.5 : 1;
  return ellipse(x, -32, 12 * size, 15 * size, INK) + disc(x + 4, -38, 4 * size, '#fff');
};

/**
 * The rotation is applied first, then the mirroring, then the move. So one angle lifts both tips
 * alike; it's negated because SVG turns clockwise.
 */
const hand = (side: 1 | -1, angle: number) =>
  group(
    `translate(0 24) scale(${side} 1) rotate(${-angle})`,
    path('M0-9Q50-22 92-4 108 4 116 0 104 22 84 18 44 16 0 9z', INK),
  );

export function clock({ title, hands, brows, eyes, mouth }: Mood): string {
  const [inner, outer] = brows;
  // Ticks start 146 above the middle and run inwards, then turn around 0, 0. Hours 0, 3, 6 and 9
  // get the long, thick ones; hour 3 turns by 90 degrees to the right.
  const ticks = Array.from({ length: 12 }, (_, hour) => {
    const length = hour % 3 ? 14 : 28;
    return `<path d="M0-146v${length}" stroke="#8a5a3f" stroke-width="${hour % 3 ? 6 : 11}" stroke-linecap="round" transform="rotate(${hour * 30})"/>`;
  });
  // Later parts cover earlier ones, so the dial follows the case and the red pin follows the
  // hands. The bare g tag that lifts everything by 40 needs its closing tag as the last part.
  return drawing(
    FIGURE_WIDTH,
    FIGURE_HEIGHT,
    title,
    defs(upright('case', '#6b4232', '#4d3128')),
    // So high that options leave his face free
    '<g transform="translate(0 -40)">',
    rect(205, 640, 400, 1200, 'url(#case)'),
    rect(205, 640, 26, 1200, WOOD),
    rect(579, 640, 26, 1200, DARK_WOOD),
    path('M190 620q215-268 430 0z', WOOD),
    path('M236 606q169-190 338 0z', '#8d5a43'),
    rect(168, 606, 474, 64, WOOD, 10),
    rect(168, 606, 474, 16, '#9a674d', 8),
    disc(405, 466, 28, GOLD),
    disc(397, 458, 8, PAPER),
    disc(405, 812, 192, GOLD),
    disc(405, 812, 168, PAPER),
    group(
      'translate(405 812)',
      ...ticks,
      eye(-50, eyes),
      eye(50, eyes),
      line(`M-78 ${-72 + outer}L-32 ${-72 + inner}M78 ${-72 + outer}L32 ${-72 + inner}`, INK, 9),
      eyes === 'closed' ? [-92, 92].map(x => ellipse(x, 0, 20, 12, BLUSH, 'opacity=".7"')).join('') : '',
      hand(1, hands),
      hand(-1, hands),
      disc(0, 24, 14, RED),
      mouth ? line(mouth, INK, 8) : ellipse(0, 92, 13, 16, INK),
    ),
    // Bow tie and pendulum
    path('m405 1056-76-34v76l76-28 76 28v-76z', RED),
    disc(405, 1060, 15, '#8c2b25'),
    rect(275, 1140, 260, 600, '#2b1a1c', 16),
    `<rect x="290" y="1155" width="230" height="570" rx="10" fill="none" stroke="${GOLD}" stroke-width="7"/>`,
    rect(400, 1155, 10, 330, GOLD),
    disc(405, 1500, 62, GOLD),
    disc(388, 1484, 17, PAPER),
    '</g>',
  );
}

/*
 * Draws the owl in three moods that differ in lids, brows and blush. The numbers of a mood go to
 * eye, which works out the shape of each lid, and to the lines of the brows. Body, feathers, bag
 * and cap stay the same. The head is drawn around its own origin, after the body and the bag so
 * that it lies over them.
 */
import { disc, drawing, ellipse, group, line, path } from '../svg';
import { FIGURE_HEIGHT, FIGURE_WIDTH } from '../workSizes';
import { BLUSH, DARK_GREEN, GOLD, GREEN, INK, PAPER, RED } from './palette';

const FEATHERS = '#6f7896';
const LIGHT = '#d9dcea';
const DARK = '#535b78';
const AMBER = '#f0b64a';

interface Mood {
  title: string;
  /** How much of the eyes the lids cover, from 0 to 1; closed eyes smile. */
  lids: number;
  /**
   * Both numbers are added to a resting height, and smaller ones lie higher. With [10, -16] the
   * inner ends come to -60 and the outer ones to -102, a stern slope towards the beak.
   */
  brows: [inner: number, outer: number];
}

export const owlMoods: Record<string, Mood> = {
  owl: { title: 'The owl of the night mail', lids: 0.33, brows: [10, -16] },
  'owl-amazed': { title: 'The owl, amazed', lids: 0, brows: [-14, -22] },
  'owl-moved': { title: 'The owl, moved', lids: 1, brows: [-12, 2] },
};

/** He is a large owl, but no larger than a fox. */
const SIZE = 0.84;

/** Radius of what the lids cover. */
const RING = 66;

function eye(x: number, lids: number): string {
  const ring = disc(x, 0, 84, LIGHT) + disc(x, 0, RING, '#f4f1ea');
  // Fully closed eyes leave early: the arc replaces iris, pupil and lid.
  if (lids === 1) return `${ring}${line(`M${x - 36} 8q36-44 72 0`, INK, 12)}`;
  // Wide open eyes get larger pupils too, which makes the amazement.
  const size = lids === 0 ? 34 : 29;
  // Turns the covered share into the height of the lid's edge, from -66 at the top to 66 at the
  // bottom. For 0.33 that is 66 * -0.34, about -22.
  const edge = RING * (2 * lids - 1);
  // Half the width of the ring at that height, by Pythagoras: for -22.44 it is about 62, so the
  // lid's corners lie exactly on the circle.
  const half = Math.sqrt(RING ** 2 - edge ** 2);
  const lid = lids ? path(`M${x - half} ${edge}A${RING} ${RING} 0 0 1 ${x + half} ${edge}z`, DARK) : '';
  return ring + disc(x, 0, 54, AMBER) + disc(x, 2, size, INK) + disc(x + 12, -8, 10, '#fff') + lid;
}

/**
 * The same for each mood, so it is built once when the module loads.
 */
const chestFeathers = Array.from({ length: 6 }, (_, row) =>
  Array.from({ length: row % 2 ? 4 : 5 }, (_, at) => {
    // Rows of five and of four are both centred on 405. Even rows start at 257 and odd ones at
    // 294, half a step of 74 further in, so the feathers lie like tiles.
    const x = 405 + (at - (row % 2 ? 1.5 : 2)) * 74;
    return line(`M${x - 20} ${1050 + row * 92}q20 26 40 0`, '#a9afc6', 9);
  }).join(''),
).join('');

export function owl({ title, lids, brows }: Mood): string {
  const [inner, outer] = brows;
  // The scaling leaves the point 405, 760 where it is and pulls the lower edge up. That is why the
  // body is drawn down to 2090: it ends at 760 + 0.84 * 1330, about 1877, still below the
  // picture's 1800.
  return drawing(
    FIGURE_WIDTH,
    FIGURE_HEIGHT,
    title,
    `<g transform="translate(405 760) scale(${SIZE}) translate(-405 -760)">`,
    // Body and wings
    path('M405 560q250 0 284 330 34 380 40 1200H81q6-820 40-1200 34-330 284-330z', FEATHERS),
    path('M405 930q180 0 214 260 20 260 14 900H177q-6-640 14-900 34-260 214-260z', LIGHT),
    chestFeathers,
    path('M126 900q-84 300-70 1200h100q-30-820 60-1140z', DARK),
    path('M684 900q84 300 70 1200H654q30-820-60-1140z', DARK),
    // Mailbag
    path('M196 900 620 1420l-34 30L160 936z', '#8a5a3f'),
    path('M470 1390h250v250q-125 50-250 0z', '#a9714f'),
    path('M462 1380h266v110q-133 70-266 0z', '#8a5a3f'),
    disc(595, 1520, 17, GOLD),
    group(
      'translate(405 760)',
      path('M-236-60q-36-110-10-190 90 34 130 90zM236-60q36-110 10-190-90 34-130 90z', DARK),
      path('M0-210q262 0 262 250 0 190-262 200-262-10-262-200 0-250 262-250z', FEATHERS),
      eye(-100, lids),
      eye(100, lids),
      line(`M-178 ${-86 + outer}L-44 ${-70 + inner}M178 ${-86 + outer}L44 ${-70 + inner}`, '#3d4460', 20),
      path('M-26 44q26-26 52 0-4 56-26 74-22-18-26-74z', AMBER),
      line('M0 62v34', '#c98a2a', 6),
      lids === 1 ? [-170, 170].map(x => ellipse(x, 88, 28, 16, BLUSH, 'opacity=".6"')).join('') : '',
      // Cap with the post horn's red band
      path('M-190-150q16-150 190-150t190 150q-190-62-380 0z', GREEN),
      path('M-200-146q200-78 400 0l16 36q-216-80-432 0z', DARK_GREEN),
      line('M-184-166q184-66 368 0', RED, 12),
      path('m-32-262 32 24 32-24v46h-64z', PAPER),
    ),
    '</g>',
  );
}

/*
 * Builds small square pictures as SVG text and hands them back in one record, keyed by picture
 * name. A shared frame supplies the ground and the clipping, and what a picture shows is passed to
 * it as ready-made markup. Later shapes cover earlier ones, so the order of the arguments is the
 * order of depth. Nothing is written to disk here; the keys are what the caller turns into file
 * names.
 */
import { defs, disc, drawing, ellipse, group, line, path, rect, upright } from '../svg';
import { crocodileHead } from './crayon';
import { CORAL, CREAM, DUSK, INK, LAMP, MIDNIGHT, NIGHT, PALE, TEAL } from './palette';

/*
 * What people have put beside their names: hardly anybody takes a face.
 */

const SIDE = 240;

/**
 * A single colour fills the square flatly, while a list of colours becomes a gradient with the id
 * "ground", which the background rectangle then refers to. The parts stand between the opening and
 * closing g tags, so whatever runs past the edge, such as hills that start at x -10, is cut off by
 * the clip path. The black in the clip path is never seen, because clipping uses only the shape.
 */
const face = (title: string, ground: string | string[], ...parts: string[]) =>
  drawing(
    SIDE,
    SIDE,
    title,
    defs(
      `<clipPath id="round">${rect(0, 0, SIDE, SIDE, '#000', 40)}</clipPath>`,
      Array.isArray(ground) ? upright('ground', ...ground) : '',
    ),
    '<g clip-path="url(#round)">',
    rect(0, 0, SIDE, SIDE, Array.isArray(ground) ? 'url(#ground)' : ground),
    ...parts,
    '</g>',
  );

/**
 * The petal grows upwards from its own origin, and the transform first turns it about that foot
 * and then moves the foot to 120, 176. A curve gets only half-way to its control point, so a petal
 * is 0.42 of its length wide: with length 128 it is about 54 wide and its tip reaches y 48.
 */
const petal = (turn: number, length: number, colour: string) =>
  path(
    `M0 0Q${-length * 0.42} ${-length * 0.5} 0 ${-length}Q${length * 0.42} ${-length * 0.5} 0 0z`,
    colour,
    `transform="translate(120 176) rotate(${turn})"`,
  );

/**
 * The origin is the middle of the deck line: the hull hangs below it and the cabin and funnel
 * stand above, so x and y say where the deck goes. At y 134 and scale 0.92 the hull ends near y
 * 171, and the water drawn afterwards from about y 164 hides its bottom.
 */
const ferry = (x: number, y: number, scale: number) =>
  group(
    `translate(${x} ${y}) scale(${scale})`,
    path('M-84 0H84L64 40H-62z', CORAL),
    rect(-56, -34, 108, 36, CREAM, 4),
    ...[-40, -12, 16].map(at => rect(at, -24, 16, 14, NIGHT, 3)),
    rect(14, -66, 34, 34, CREAM, 4),
    rect(22, -92, 16, 30, INK, 2),
  );

/**
 * Each call builds the markup afresh. Mirrored features come from a side of -1 or 1: the dog's
 * left brow starts at 120 - 52 = 68 and runs 28 to the right, the right one starts at 172 and runs
 * 28 to the left. A new entry needs a key that no other picture uses, as the key decides the file
 * name.
 */
export const faces = (): Record<string, string> => ({
  'face-sun': face(
    'A lotus, as on calendars',
    ['#8fd3c8', '#2f8f83'],
    ellipse(120, 186, 104, 20, '#1f6660'),
    ...[-78, 78, -52, 52].map(turn => petal(turn, 92, '#f2a0b5')),
    ...[-26, 26].map(turn => petal(turn, 116, '#f7bccb')),
    petal(0, 128, '#fbdbe3'),
    disc(120, 168, 13, LAMP),
  ),
  'face-gao': face(
    'Mountains, taken on an excursion',
    ['#f7d9a8', '#e9a77c'],
    disc(172, 74, 24, '#fff3dc'),
    path('M-10 190 78 66l52 70 30-36 90 90v60H-10z', '#7385a8'),
    path('M78 66l26 36-18-4-12 14-18-12z', '#ffffff'),
    path('M-10 200q60-40 130-14t130-10v70H-10z', '#3d5a50'),
  ),
  'face-kai': face(
    'An upper arm',
    '#23263a',
    path(
      'M40 250q-14-90 44-112l24-62q-2-32 30-36l30 4q20 12 8 34l-28 8-6 36q56 0 66 44 8 60-46 84z',
      '#d99668',
    ),
    line('M104 140q34-16 56 4M150 44q-4 16 6 26', '#b87447', 7),
    line('M196 60l16-14M204 88h22', LAMP, 9),
  ),
  'face-chen': face(
    'The house, which smiles',
    '#5b8fd6',
    path('M120 42 210 116v14H30v-14z', CREAM),
    rect(50, 122, 140, 84, CREAM),
    ...[86, 154].map(x => rect(x - 13, 136, 26, 26, '#5b8fd6', 5)),
    line('M92 178q28 20 56 0', '#5b8fd6', 9),
  ),
  'face-mother': face(
    'A drawing of a mother',
    '#fffdf6',
    line('M120 96q44-2 42 40t-42 38q-44 2-42-40t42-38M120 174v60M120 196l-48-22M120 196l50-26', '#e2574c', 9),
    ...[102, 138].map(x => disc(x, 128, 6, INK)),
    line('M100 148q20 18 42-2', INK, 7),
    line('M80 104q-26 40-8 80M160 102q28 40 10 80M84 92q36-30 72 0', '#6b4630', 9),
    disc(202, 40, 22, LAMP),
    line('M202 76v16M170 46l-16 4M176 66l-12 12', LAMP, 7),
  ),
  'face-liang': face(
    'The ferry',
    ['#bfe0ea', '#7fb4cc'],
    disc(190, 52, 20, '#fff3dc'),
    ferry(116, 134, 0.92),
    path('M-10 164q32-16 64 0t64 0 64 0 74 0v90H-10z', DUSK),
    line('M20 202q20-12 40 0t40 0M130 216q20-12 40 0t40 0', PALE, 7),
  ),
  'face-chai': face(
    'A dog who has seen everything',
    '#f2c879',
    path('M48 40l54 40H64zM192 40l-54 40h38z', '#c9803f'),
    path('M120 58q76 0 78 82 0 70-78 74-78-4-78-74 2-82 78-82z', '#dd9450'),
    path('M120 128q50-14 64 22-6 56-64 60-58-4-64-60 14-36 64-22z', CREAM),
    ...[-1, 1].flatMap(side => [
      line(`M${120 + side * 52} 122h${side * -28}`, INK, 9),
      ellipse(120 + side * 40, 98, 11, 7, CREAM),
    ]),
    ellipse(120, 148, 14, 10, INK),
    line('M120 158v14M98 176q22 8 44 0', INK, 6),
  ),
  'face-he': face(
    'Young rice',
    ['#f3f6dc', '#cfe3a4'],
    line('M120 250Q116 150 132 60M120 210Q84 180 70 128M122 190q34-16 50-60', '#5b8f3c', 9),
    ...[0, 1, 2, 3].flatMap(at => [
      ellipse(
        118 + at * 3,
        124 - at * 22,
        9,
        15,
        '#e0b548',
        `transform="rotate(-34 ${118 + at * 3} ${124 - at * 22})"`,
      ),
      ellipse(
        140 + at * 3,
        116 - at * 22,
        9,
        15,
        '#eec75d',
        `transform="rotate(34 ${140 + at * 3} ${116 - at * 22})"`,
      ),
    ]),
  ),
  'face-patient': face(
    'An ear',
    '#b8cbe8',
    path('M112 44q70-2 74 66-4 40-36 58-14 44-50 36-22-8-18-40-30-112 30-120z', '#f0b994'),
    line('M96 104q6-40 40-36 30 8 18 44-8 22-30 24M112 120q20 4 12 26', '#c98660', 9),
  ),
  'face-angler': face(
    'The largest one so far',
    ['#5d86b0', '#2c4c78'],
    path('M40 120q60-66 130-8l44-34q-8 42 0 84l-44-34q-70 58-130-8z', PALE),
    disc(76, 112, 8, INK),
    line('M112 92q14 28 0 56M30 20q70 4 14 90', '#8fb0cf', 6),
  ),
  'face-curious': face('A sum', '#f6efe2', line('M52 120h56M80 92v56M136 108h60M136 134h60', CORAL, 14)),
  'face-cousin': face(
    'Tea with pearls',
    '#f5c3c9',
    line('M138 20l-14 70', TEAL, 12),
    path('M72 76h100l-14 144H86z', '#e7b98a'),
    rect(62, 66, 120, 18, CREAM, 9),
    ...[
      [100, 196],
      [124, 202],
      [144, 190],
      [112, 176],
      [136, 172],
    ].map(([x, y]) => disc(x, y, 11, INK)),
  ),
  'face-stranger': face(
    'The moon, early in bed',
    [MIDNIGHT, NIGHT],
    path('M150 50q-92 6-92 78 6 66 92 68-44-26-44-72 2-50 44-74z', LAMP),
    line('M168 84h26l-26 30h26M190 132h16l-16 20h16', PALE, 7),
  ),
  'face-crocodile': face('The crocodile, by Doudou', '#fffdf6', crocodileHead()),
});

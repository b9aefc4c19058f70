/*
 * Draws the pages of a picture book, and the paper beneath them, as SVG text in a child's crayon
 * style. Outlines are lists of points: scribble fills them with rows, stroke draws their edge, and
 * the figures join such pieces into one string around an origin of their own. The pages then place
 * the figures with at or group, later parts covering earlier ones. All shaking comes from one
 * random sequence, so the order of calls is part of the result: a new stroke changes the look of
 * whatever is drawn after it.
 */
import { chance } from '../draw';
import { drawing, group, rect } from '../svg';
import { PICTURE_HEIGHT, PICTURE_WIDTH } from '../workSizes';

/*
 * A child's crayons. Lines are drawn twice and never meet, colours are scribbled in rows and don't stop at the edge.
 */

type Point = readonly [x: number, y: number];

const random = chance(7);
/**
 * A whole number between -amount and amount: a random value of 0.9 with an amount of 5 gives 4.
 */
const shaken = (amount: number) => Math.round((random() - 0.5) * 2 * amount);

const GREEN = '#4f9d55';
const DARK = '#3a3550';
const RED = '#e2574c';
const BLUE = '#4b7fc4';
const YELLOW = '#f5b82e';
const BROWN = '#8a5a3c';
const GREY = '#8d93a6';
const PINK = '#f0a6a0';
const PAPER = '#fffdf6';
const CARD = '#ffd27a';
const PALE_CARD = '#c98a2e';

/** A soft line through points, as a hand would draw it that is still learning. */
function stroke(points: readonly Point[], colour: string, width = 13, isClosed = false): string {
  // Each call shakes the points anew, so the stronger and the fainter line run beside each other
  // instead of on top of each other. There has to be at least one point, since the path starts
  // from the first.
  const once = (opacity: number) => {
    const hand = points.map(([x, y]) => [x + shaken(5), y + shaken(5)] as const);
    // The end goes near the shaken start and not onto it, by up to 9 either way, so closed shapes
    // keep a small gap or overlap.
    if (isClosed) hand.push([hand[0][0] + shaken(9), hand[0][1] + shaken(9)]);
    const [first, ...rest] = hand;
    let d = `M${first.join(' ')}`;
    rest.forEach(([x, y], at) => {
      const next = rest[at + 1];
      // A point in between only pulls the curve, which ends halfway to the next one, so the pieces
      // join without a kink. Unshaken, the points 0,0 and 100,0 and 100,100 give M0 0, Q100 0 100
      // 50, L100 100. Corners therefore come out round, and just the first and last points are
      // really touched.
      d += next
        ? `Q${x} ${y} ${Math.round((x + next[0]) / 2)} ${Math.round((y + next[1]) / 2)}`
        : `L${x} ${y}`;
    });
    return `<path d="${d}" stroke="${colour}" stroke-width="${width}" opacity="${opacity}"/>`;
  };
  return once(0.85) + once(0.5);
}

/** Where a row meets the outline, from left to right. */
function crossings(outline: readonly Point[], row: number): number[] {
  return outline
    .flatMap(([x, y], at) => {
      const [toX, toY] = outline[(at + 1) % outline.length];
      // An edge counts if exactly one of its ends lies at or above the row. A corner on the row is
      // thus not counted twice where the outline passes through, and a level edge never counts,
      // which also rules out a division by zero. The edge from 0,0 to 100,200 meets row 50 at x =
      // 25.
      return y <= row !== toY <= row ? [x + ((row - y) / (toY - y)) * (toX - x)] : [];
    })
    .sort((one, other) => one - other);
}

/** Colours an area in, row after row. */
function scribble(outline: readonly Point[], colour: string, width = 17): string {
  // Rows start 6 below the top and lie 0.78 of the width apart, about 13 for a width of 17, so
  // neighbouring rows overlap a little. An outline less than 6 high gets no rows at all.
  const rows = outline.map(([, y]) => y);
  const lines: string[] = [];
  let isLeft = true;
  let line = '';
  for (let row = Math.min(...rows) + 6; row < Math.max(...rows); row += width * 0.78) {
    const ends = crossings(outline, row);
    // A closed outline is crossed an even number of times, so the sorted ends form pairs, and each
    // pair is a stretch inside the area.
    if (ends.length !== 2) {
      // More than one stretch: the crayon is lifted.
      if (line) lines.push(line);
      line = '';
      for (let at = 0; at + 1 < ends.length; at += 2) {
        lines.push(
          `M${Math.round(ends[at])} ${Math.round(row)}L${Math.round(ends[at + 1])} ${Math.round(row + shaken(5))}`,
        );
      }
      continue;
    }
    // Every other row runs backwards, so the crayon goes down the area in one zigzag. In a box 100
    // wide from 0,0 the first two rows are, unshaken, M0 6L100 6 and L100 19L0 19.
    const [from, to] = isLeft ? ends : [ends[1], ends[0]];
    line += `${line ? 'L' : 'M'}${Math.round(from) + shaken(7)} ${Math.round(row)}L${Math.round(to) + shaken(7)} ${Math.round(row) + shaken(5)}`;
    isLeft = !isLeft;
  }
  if (line) lines.push(line);
  // One path for all rows: its opacity applies to the stroke as a whole, so the overlaps between
  // rows don't turn darker, as they would with a path for each row.
  return `<path d="${lines.join('')}" stroke="${colour}" stroke-width="${width}" opacity=".72"/>`;
}

/**
 * The edge is drawn after the colour so that it stays visible on top. Without a width the scribble
 * falls back to its own 17.
 */
const filled = (outline: readonly Point[], colour: string, edge = DARK, width?: number) =>
  scribble(outline, colour, width) + stroke(outline, edge, 11, true);

/**
 * Points on an ellipse, from the right and then downwards. The first isn't repeated at the end, as
 * crossings and a closed stroke both go back to it themselves.
 */
const round = (x: number, y: number, rx: number, ry = rx, count = 14): Point[] =>
  Array.from({ length: count }, (_, at) => {
    const angle = (at / count) * Math.PI * 2;
    return [Math.round(x + Math.cos(angle) * rx), Math.round(y + Math.sin(angle) * ry)];
  });

/**
 * The points halfway along the sides keep it a box. As stroke bends from midpoint to midpoint, a
 * side of 100 is now rounded only over its last quarter; with bare corners the bend would take up
 * half of each side or more.
 */
const box = (x: number, y: number, w: number, h: number): Point[] => [
  [x, y],
  [x + w / 2, y],
  [x + w, y],
  [x + w, y + h / 2],
  [x + w, y + h],
  [x + w / 2, y + h],
  [x, y + h],
  [x, y + h / 2],
];

/**
 * Names its own fill and stroke because the group around all crayon work has no fill and passes
 * that on. It's also the one mark that isn't shaken.
 */
const dot = (x: number, y: number, size = 9) =>
  `<circle cx="${x}" cy="${y}" r="${size}" fill="${DARK}" stroke="none"/>`;

/** All that is drawn with crayons. */
const crayons = (...parts: string[]) =>
  `<g fill="none" stroke-linecap="round" stroke-linejoin="round">${parts.join('')}</g>`;

/**
 * The parts are painted in the order they're given, so what stands in front has to come last.
 */
const page = (title: string, ...parts: string[]) =>
  drawing(
    PICTURE_WIDTH,
    PICTURE_HEIGHT,
    title,
    rect(0, 0, PICTURE_WIDTH, PICTURE_HEIGHT, PAPER),
    crayons(...parts),
  );

// Who is in the book

interface Crocodile {
  /** With his mouth open he says what he has to say. */
  calls?: boolean;
  /**
   * Adds a slanted brow over the eye and a blue tear below it.
   */
  isSad?: boolean;
  scarf?: boolean;
}

/** His head looks to the right; the middle of the neck is at 0, 0. */
function head({ calls, isSad, scarf }: Crocodile = {}): string {
  // The lower edge of this jaw, around y -42, is where the teeth hang, whichever lower jaw goes
  // with it.
  const upper: Point[] = [
    [-90, -20],
    [-96, -110],
    [-40, -160],
    [40, -150],
    [80, -96],
    [180, -92],
    [290, -100],
    [310, -70],
    [290, -44],
    [100, -40],
  ];
  // Open, the jaw drops to y 108 at its tip and leaves a gap below the teeth; shut, it lies right
  // under the upper one.
  const lower: Point[] = calls
    ? [
        [-70, 0],
        [60, 4],
        [180, 50],
        [270, 76],
        [262, 108],
        [160, 100],
        [40, 70],
        [-60, 60],
      ]
    : [
        [-70, -30],
        [100, -34],
        [290, -36],
        [280, 0],
        [120, 14],
        [-60, 20],
      ];
  // Drawn even for a head whose scarf then leaves them out, so they use up their share of the
  // random sequence either way.
  const teeth = (calls ? [120, 170, 220, 270] : [130, 180, 230]).map(x =>
    stroke(
      [
        [x - 14, -42],
        [x, -14],
        [x + 14, -42],
      ],
      DARK,
      7,
    ),
  );
  // The lower jaw comes first so that the upper one covers the place where they meet. The scarf is
  // last, because it has to go around both jaws.
  return [
    filled(lower, GREEN),
    filled(upper, GREEN),
    ...(scarf ? [] : teeth),
    dot(20, -104, 12),
    isSad
      ? stroke(
          [
            [-10, -136],
            [50, -124],
          ],
          DARK,
          9,
        )
      : '',
    isSad
      ? stroke(
          [
            [24, -80],
            [20, -50],
          ],
          BLUE,
          10,
        )
      : '',
    dot(286, -80, 6),
    // His cap, with its anchor
    filled(
      [
        [-92, -150],
        [-70, -220],
        [0, -240],
        [66, -214],
        [78, -150],
        [0, -160],
      ],
      '#e9edf5',
      DARK,
    ),
    stroke(
      [
        [-100, -148],
        [0, -158],
        [96, -146],
      ],
      DARK,
      18,
    ),
    stroke(
      [
        [-4, -214],
        [-4, -172],
      ],
      BLUE,
      8,
    ),
    stroke(
      [
        [-26, -190],
        [-4, -170],
        [18, -190],
      ],
      BLUE,
      8,
    ),
    ...(scarf
      ? [
          ...[130, 172, 214].map(x =>
            stroke(
              [
                [x, -112],
                [x + 12, -50],
                [x, 14],
              ],
              RED,
              30,
            ),
          ),
          filled(
            [
              [200, -130],
              [150, -190],
              [170, -220],
              [214, -140],
            ],
            RED,
            RED,
          ),
          filled(
            [
              [214, -130],
              [270, -196],
              [290, -160],
              [222, -124],
            ],
            RED,
            RED,
          ),
        ]
      : []),
  ].join('');
}

/** He stands on 0, 0. */
const crocodile = (mood: Crocodile = {}) =>
  [
    filled(
      [
        [-110, -90],
        [-220, -40],
        [-330, -60],
        [-300, 0],
        [-160, 10],
        [-70, -20],
      ],
      GREEN,
    ),
    filled(
      [
        [-90, -420],
        [-130, -220],
        [-120, -40],
        [0, -10],
        [110, -40],
        [120, -220],
        [80, -420],
      ],
      GREEN,
    ),
    scribble(round(20, -190, 62, 130), '#cfe3a4'),
    filled(round(-60, -4, 56, 24), GREEN),
    filled(round(70, -4, 56, 24), GREEN),
    stroke(
      [
        [100, -330],
        [170, -270],
        [210, -290],
      ],
      GREEN,
      34,
    ),
    group('translate(0 -410)', head(mood)),
  ].join('');

/** His picture beside his name. */
export const crocodileHead = () => crayons(group('translate(84 176) scale(.52)', head()));

/**
 * She stands on 0, 0 like the crocodile, with everything above it at negative y; her hair reaches
 * up to about -612. The strands start inside the head and fan out, and the remainders of their
 * index give them uneven heights. Calling swaps the smile for an open red mouth.
 */
const girl = (calls = false) =>
  [
    stroke(
      [
        [-40, 0],
        [-36, -90],
      ],
      DARK,
      14,
    ),
    stroke(
      [
        [40, 0],
        [36, -90],
      ],
      DARK,
      14,
    ),
    filled(
      [
        [-60, -320],
        [-110, -80],
        [110, -80],
        [60, -320],
      ],
      '#2f8f83',
    ),
    stroke(
      [
        [-70, -270],
        [-150, -200],
      ],
      PINK,
      20,
    ),
    stroke(
      [
        [70, -270],
        [150, -210],
      ],
      PINK,
      20,
    ),
    filled(round(0, -410, 104), '#f6cfae'),
    // Her hair, as it is
    ...[-120, -90, -54, -16, 22, 60, 94, 122].map((x, at) =>
      stroke(
        [
          [x * 0.7, -480],
          [x * 1.1, -560 - (at % 3) * 26],
          [x * 1.6 + 20, -520 + (at % 2) * 60],
        ],
        '#3b2a3f',
        15,
      ),
    ),
    stroke(round(-42, -414, 32), DARK, 8, true),
    stroke(round(42, -414, 32), DARK, 8, true),
    dot(-42, -412),
    dot(42, -412),
    calls
      ? filled(round(0, -352, 20, 26), RED)
      : stroke(
          [
            [-24, -352],
            [0, -344],
            [26, -354],
          ],
          RED,
          9,
        ),
  ].join('');

/** A lamp with a face: awake, asleep, or with red eyes. */
function lamp(state: 'awake' | 'asleep' | 'tired'): string {
  // A tired lamp is still on: it keeps its yellow face and its rays, and just the eyes and mouth
  // differ from an awake one.
  const isOn = state !== 'asleep';
  const rays = isOn
    ? Array.from({ length: 11 }, (_, at) => {
        // Eleven rays with even angles between them. They start 150 from the middle, which leaves
        // 38 free around the face with its radius of 112.
        const angle = (at / 11) * Math.PI * 2;
        const [x, y] = [Math.cos(angle), Math.sin(angle)];
        return stroke(
          [
            [x * 150, y * 150],
            [x * 180, y * 180],
            [x * 220, y * 220],
          ],
          YELLOW,
          14,
        );
      })
    : [];
  // The middle of the face is at 0, 0 and the post hangs down to 260, so a lamp is placed by its
  // face and not by its foot.
  return [
    stroke(
      [
        [0, 110],
        [0, 260],
      ],
      BROWN,
      20,
    ),
    ...rays,
    filled(round(0, 0, 112), isOn ? '#ffd95e' : '#b9bfcf'),
    ...[-40, 40].map(x => {
      // The middle point lies lower than the ends, which makes a closed lid.
      if (state === 'asleep')
        return stroke(
          [
            [x - 22, -6],
            [x, 8],
            [x + 22, -6],
          ],
          DARK,
          9,
        );
      // The red circle comes before the dot, and the dot is smaller, 7 instead of 11, so that the
      // red shows around it.
      return (
        (state === 'tired' ? stroke(round(x, -8, 24), RED, 9, true) : '') +
        dot(x, -8, state === 'tired' ? 7 : 11)
      );
    }),
    state === 'tired'
      ? stroke(
          [
            [-30, 54],
            [0, 38],
            [30, 54],
          ],
          DARK,
          9,
        )
      : stroke(
          [
            [-28, 40],
            [0, 54],
            [28, 40],
          ],
          DARK,
          9,
        ),
  ].join('');
}

/**
 * Every second point lies 26 lower, and stroke rounds this zigzag into waves from x -30 to 1230.
 * Nothing is filled between the rows, 62 apart, so what was drawn before still shows there; a boat
 * has to come first to look half sunk.
 */
const waves = (top: number, rows = 7) =>
  Array.from({ length: rows }, (_, row) =>
    stroke(
      Array.from({ length: 15 }, (_x, at): Point => [at * 90 - 30, top + row * 62 + (at % 2 ? 26 : 0)]),
      BLUE,
      22,
    ),
  ).join('');

const moon = (x: number, y: number) => filled(round(x, y, 76), '#ffe9a8', YELLOW);
const stars = (...places: Point[]) =>
  places
    .map(
      ([x, y]) =>
        stroke(
          [
            [x - 20, y],
            [x + 20, y],
          ],
          YELLOW,
          10,
        ) +
        stroke(
          [
            [x, y - 20],
            [x, y + 20],
          ],
          YELLOW,
          10,
        ),
    )
    .join('');

/** The sound he makes: it gets larger on its way. */
const call = (x: number, y: number) =>
  [0, 1, 2, 3]
    .map(at =>
      stroke(
        [
          [x + at * 56, y - 24 - at * 22],
          [x + 26 + at * 62, y],
          [x + at * 56, y + 24 + at * 22],
        ],
        RED,
        11,
      ),
    )
    .join('');

/**
 * The top left corner is at x, y, and each floor adds 170 to the height. Four floors make 720, so
 * a house at y 880 ends at 1600. Windows are counted in twos from the top: number 3 is on the
 * right of the second row, number 6 on the left of the fourth, and these two are dark.
 */
const house = (x: number, y: number, floors: number) =>
  [
    filled(box(x, y, 420, floors * 170 + 40), '#e8c49a', BROWN, 26),
    ...Array.from({ length: floors * 2 }, (_, at) =>
      filled(
        box(x + 56 + (at % 2) * 190, y + 50 + Math.floor(at / 2) * 170, 110, 90),
        at === 3 || at === 6 ? '#8fa3cf' : '#ffe08a',
        BROWN,
      ),
    ),
  ].join('');

/**
 * SVG applies the list from the right, so the content is turned and scaled about its own origin
 * before it's moved. Line widths are scaled too, which makes a crocodile at 1.35 look drawn with a
 * thicker crayon. Many callbacks in here use the same name for an index and can't reach this
 * function.
 */
const at = (x: number, y: number, scale: number, content: string, turn = 0) =>
  group(`translate(${x} ${y}) scale(${scale})${turn ? ` rotate(${turn})` : ''}`, content);

/**
 * Its middle is at 0, 0, so it turns on the spot.
 */
const phone = (x: number, y: number, turn: number) =>
  group(
    `translate(${x} ${y}) rotate(${turn})`,
    filled(box(-60, -100, 120, 200), '#cfd6e6'),
    stroke(
      [
        [0, -60],
        [0, 20],
      ],
      RED,
      16,
    ),
    dot(0, 56, 10),
  );

/**
 * Drawn once at load, before any page, so it takes its numbers from the random sequence ahead of
 * them. The packet stands on 0, 0.
 */
const crackers =
  filled(box(-80, -110, 160, 110), '#f0c56a', BROWN) + [-44, 0, 44].map(x => dot(x, -56, 8)).join('');

/** Hardly to be seen: texts stand on them. */
const doodles = {
  // Doodles are functions of a place, so each copy on the paper is shaken differently.
  star: (x: number, y: number) =>
    stroke(
      [
        [x - 34, y],
        [x + 34, y],
      ],
      PALE_CARD,
      12,
    ) +
    stroke(
      [
        [x, y - 34],
        [x, y + 34],
      ],
      PALE_CARD,
      12,
    ),
  wave: (x: number, y: number) =>
    stroke(
      [
        [x - 80, y],
        [x - 50, y - 22],
        [x - 20, y + 12],
        [x + 10, y - 22],
        [x + 40, y + 12],
        [x + 76, y - 14],
      ],
      PALE_CARD,
      12,
    ),
  // The curve of the arms passes halfway between its two lowest points, at x, y + 44, which is
  // just where the shaft ends.
  anchor: (x: number, y: number) =>
    stroke(
      [
        [x, y - 44],
        [x, y + 44],
      ],
      PALE_CARD,
      12,
    ) +
    stroke(
      [
        [x - 24, y - 20],
        [x + 24, y - 20],
      ],
      PALE_CARD,
      12,
    ) +
    stroke(
      [
        [x - 40, y + 12],
        [x - 20, y + 44],
        [x + 20, y + 44],
        [x + 40, y + 12],
      ],
      PALE_CARD,
      12,
    ),
};

/** The pages of Doudou's book by their files. */
export const bookPages = (): Record<string, string> => ({
  'book-cover': page(
    'The crocodile on top of the house',
    moon(960, 260),
    stars([150, 220], [360, 130], [700, 210], [1060, 520], [120, 560]),
    house(330, 880, 4),
    at(560, 880, 1, crocodile()),
    stroke(
      [
        [20, 1640],
        [300, 1620],
        [700, 1650],
        [1180, 1630],
      ],
      GREEN,
      26,
    ),
  ),
  'book-lamp': page(
    'He calls, and over the river a lamp goes to sleep',
    stars([200, 180], [560, 120], [840, 300]),
    at(250, 900, 0.86, crocodile({ calls: true })),
    call(590, 500),
    stroke(
      [
        [-10, 920],
        [200, 930],
        [520, 920],
      ],
      BROWN,
      24,
    ),
    waves(1000, 6),
    at(930, 1480, 0.95, lamp('asleep')),
    ...[0, 1, 2].map(step =>
      at(
        1050 + step * 40,
        1360 - step * 90,
        0.5 + step * 0.2,
        stroke(
          [
            [-30, -30],
            [30, -30],
            [-30, 30],
            [30, 30],
          ],
          GREY,
          13,
        ),
      ),
    ),
  ),
  'book-phones': page(
    'Telephones are angry, and the crocodile reads it',
    phone(230, 300, -16),
    phone(560, 220, 8),
    phone(900, 330, 18),
    phone(180, 680, 10),
    phone(1010, 720, -12),
    at(560, 1480, 1.15, crocodile({ isSad: true })),
    group('translate(860 1130) rotate(14)', filled(box(-44, -74, 88, 148), '#cfd6e6')),
  ),
  'book-scarf': page(
    'He has tied up his mouth, and the lamp stays awake',
    at(880, 330, 1, lamp('tired')),
    waves(640, 4),
    at(430, 1620, 1.35, crocodile({ scarf: true, isSad: true })),
  ),
  'book-sea': page(
    'Alone on the sea',
    filled(round(200, 260, 80), '#ffe9a8', YELLOW),
    at(560, 1000, 0.95, crocodile({ calls: true, isSad: true })),
    filled(
      [
        [240, 940],
        [500, 960],
        [900, 930],
        [800, 1100],
        [560, 1130],
        [330, 1100],
      ],
      '#d08a58',
      BROWN,
    ),
    at(330, 930, 0.9, crackers),
    waves(1090, 11),
  ),
  'book-doors': page(
    'He knocks, and somebody opens who has just got up',
    filled(box(560, 560, 520, 980), '#c88f5c', BROWN, 28),
    filled(box(630, 640, 380, 900), '#ffe9b8', BROWN, 26),
    at(820, 1540, 1.2, girl()),
    at(260, 1560, 1.15, crocodile()),
    stroke(
      [
        [10, 1590],
        [400, 1600],
        [1190, 1580],
      ],
      BROWN,
      22,
    ),
  ),
  'book-together': page(
    'They call together',
    moon(210, 240),
    stars([520, 180], [780, 120], [90, 520]),
    at(450, 1180, 0.95, crocodile({ calls: true })),
    at(170, 1200, 0.9, girl(true)),
    call(810, 770),
    stroke(
      [
        [-10, 1200],
        [400, 1215],
        [780, 1195],
      ],
      BROWN,
      26,
    ),
    waves(1290, 4),
    at(960, 1560, 0.8, lamp('asleep')),
  ),
  // What the pages lie on; the story is written on it
  paper: drawing(
    PICTURE_WIDTH,
    PICTURE_HEIGHT,
    'Drawing paper',
    rect(0, 0, PICTURE_WIDTH, PICTURE_HEIGHT, CARD),
    crayons(
      ...Array.from({ length: 18 }, (_, place) => {
        // Three columns and six rows, 450 and 310 apart. Place 7 is column 1 of row 2, so it lies
        // around 600, 730. Shaking by up to 90 and 80 leaves neighbours at least 270 and 150
        // apart, enough for the doodles not to run into each other.
        const [x, y] = [150 + (place % 3) * 450 + shaken(90), 110 + Math.floor(place / 3) * 310 + shaken(80)];
        // Adding the row shifts the order by one each time: star, wave, anchor, then wave, anchor,
        // star. No doodle stands right below its like.
        return [doodles.star, doodles.wave, doodles.anchor][(place + Math.floor(place / 3)) % 3](x, y);
      }),
    ),
  ),
});

/*
 * Paints the buttons, chat pieces, rings and tabs that lie over a story, and gathers them as PNG
 * buffers by file path. Painters such as round, sound, ring and tab take their variant first and
 * return a Paint, which png then runs on a canvas of the wanted size. Signs and icons are drawn
 * around the origin, so their caller has to move the context first. All of it is painted while the
 * module loads, so constant helpers must stand above the constants that call them.
 */
import { at, type Context, disc, glow, type Paint, TURN, upright } from '../draw';
import { AMBER, PALE_INK, WHITE } from '../skin/paper';
import { flower, png, strokes } from './parts';

/** A disc that lets a little of the scene through, with a sign that is drawn for 72 pixels. */
const round =
  (isPressed: boolean, sign: (context: Context) => void): Paint =>
  (context, width) => {
    const paint = () => {
      context.fillStyle = isPressed ? AMBER : 'rgba(28, 36, 64, 0.78)';
      disc(context, 0, 0, 33);
      // The disc stays the current path after the fill, so the stroke below rims the same circle.
      // The rim ends at 33 + 1 = 34 of the 36 units between middle and edge.
      context.fill();
      context.strokeStyle = 'rgba(255, 255, 255, 0.6)';
      context.lineWidth = 2;
      context.stroke();
      sign(context);
    };
    // Brings the 72-unit drawing to the real size: at 52 pixels the scale is about 0.72 and the
    // radius 33 becomes 24, at 116 it is about 1.61 and becomes 53.
    at(context, width / 2, width / 2, paint, 0, width / 72);
  };

const lines = (context: Context) =>
  strokes(
    context,
    0,
    0,
    5,
    WHITE,
    ...([-11, 0, 11] as const).map(y => [[-14, y] as const, [14, y] as const]),
  );

const sign = (context: Context) => flower(context, 0, 1, 20);

/** A door, and the way out of it. */
const wayOut = (context: Context) =>
  strokes(
    context,
    -2,
    0,
    4.5,
    WHITE,
    [
      [2, -14],
      [-13, -14],
      [-13, 14],
      [2, 14],
    ],
    [
      [-3, 0],
      [18, 0],
    ],
    [
      [11, -7],
      [18, 0],
      [11, 7],
    ],
  );

/** Pixels; the smaller ones are for a mouse. */
const SMALL = 52;
const LARGE = 72;

const menuButton = (size: number, isPressed: boolean) => png(size, size, round(isPressed, lines));
const platformButton = (size: number, isPressed: boolean) => png(size, size, round(isPressed, sign));

const flake: Paint = (context, width) => {
  glow(
    context,
    width / 2,
    width / 2,
    width / 2,
    'rgba(255,255,255,1)',
    'rgba(255,255,255,.8)',
    'rgba(255,255,255,0)',
  );
};

/** A sound that leaves somebody's mouth; seen on bubbles of every colour. */
const sound =
  (side: 1 | -1): Paint =>
  (context, width) => {
    // The wider white pass has to come first, as the ink covers its middle. Lines of 7 under lines
    // of 4 leave a white rim of 1.5 on either side, and the dot gets the same from extra / 2.
    for (const [colour, extra] of [
      ['rgba(255, 255, 255, 0.85)', 3],
      [PALE_INK, 0],
    ] as const) {
      context.strokeStyle = colour;
      context.fillStyle = colour;
      context.lineWidth = 4 + extra;
      context.lineCap = 'round';
      const paint = () => {
        disc(context, -12, 0, 3.5 + extra / 2);
        context.fill();
        for (const radius of [12, 22]) {
          context.beginPath();
          context.arc(-12, 0, radius, -TURN / 9, TURN / 9);
          context.stroke();
        }
      };
      context.save();
      context.translate(width / 2, width / 2);
      // A side of -1 mirrors the drawing about the middle, so one set of coordinates serves both
      // directions. The restore below keeps the second pass from being moved and mirrored again.
      context.scale(side, 1);
      paint();
      context.restore();
    }
  };

/** Lies behind the head of whoever writes. */
const headGround: Paint = (context, width, height) => {
  context.fillStyle = upright(context, height, '#dfe4f1', '#bcc5dd');
  context.beginPath();
  context.roundRect(0, 0, width, height, width * 0.14);
  context.fill();
};

/**
 * Steps run from 0 to 8, and step + 1 ninths are filled: the first picture already shows a ninth,
 * the last one the whole circle.
 */
const RING_STEPS = 9;
/** Where the finger is in the picture. */
const FINGER = { x: 99.5, y: 115 };

/** Goes around the finger; the arrows above it say what for. */
const ring =
  (step: number): Paint =>
  context => {
    // With half of its 13 pixels of line the ring reaches from y 46.5 to 183.5, so it clears the
    // label, which ends at 38, and stays inside the height of 190.
    const radius = 62;
    const { x, y } = FINGER;
    context.lineCap = 'round';
    const circle = (colour: string, width: number, part: number) => {
      context.strokeStyle = colour;
      context.lineWidth = width;
      context.beginPath();
      // Angles start at the right, so a quarter turn back makes the arc begin at the top; from
      // there it grows clockwise.
      context.arc(x, y, radius, -TURN / 4, -TURN / 4 + part * TURN);
      context.stroke();
    };
    circle('rgba(20, 27, 56, 0.55)', 13, 1);
    circle(AMBER, 7, (step + 1) / RING_STEPS);
    context.fillStyle = 'rgba(20, 27, 56, 0.78)';
    context.beginPath();
    context.roundRect(x - 32, 4, 64, 34, 17);
    context.fill();
    const arrow = (left: number) =>
      [
        [left, -8],
        [left + 8, 0],
        [left, 8],
      ] as const;
    // The label is 34 high from y 4, so 21 is its middle. The arrows span -11 to -3 and 3 to 11,
    // which keeps the pair centred.
    strokes(context, x, 21, 4.5, WHITE, arrow(-11), arrow(3));
  };

const rings = Object.fromEntries(
  Array.from({ length: RING_STEPS }, (_, step) => [`speedfast/fast${step}.png`, png(199, 190, ring(step))]),
);

const TAB = { width: 60, height: 62 };

/** Hangs at the right edge of the save screen. */
const tab =
  (isChosen: boolean, icon: (context: Context, colour: string) => void): Paint =>
  (context, width, height) => {
    context.fillStyle = isChosen ? upright(context, height, '#dc9440', '#bd6f29') : 'rgba(44, 58, 96, 0.94)';
    context.beginPath();
    // Corners go clockwise from the top left: only the left ones are round, and the right side
    // stays flush with the screen's edge.
    context.roundRect(0, 0, width, height, [14, 0, 0, 14]);
    context.fill();
    const colour = isChosen ? WHITE : '#c5cfea';
    at(context, width / 2 + 1, height / 2, () => icon(context, colour));
  };

/** What lies on the device. */
export function device(context: Context, colour: string): void {
  context.strokeStyle = colour;
  context.lineWidth = 3.5;
  context.beginPath();
  context.roundRect(-11, -18, 22, 36, 4.5);
  context.stroke();
  strokes(context, 0, 11.5, 3, colour, [
    [-2.5, 0],
    [2.5, 0],
  ]);
}

/** What every device of the reader finds. */
export function cloud(context: Context, colour: string): void {
  context.strokeStyle = colour;
  context.lineWidth = 3.5;
  context.lineJoin = 'round';
  context.beginPath();
  // This is where the first arc starts, at 3.5 + 8.5 = 12 below the middle. The arcs run
  // clockwise, and the canvas joins each one to the next with a straight line.
  context.moveTo(-12, 12);
  context.arc(-12, 3.5, 8.5, TURN / 4, TURN * 0.72);
  context.arc(-1, -4, 11, TURN * 0.53, TURN * 0.94);
  // The end angle is smaller than the start, so the arc runs on past a full turn and covers 0.53
  // of one. It ends at 11, 12, from where closing the path draws the flat bottom.
  context.arc(11, 4, 8, TURN * 0.72, TURN * 0.25);
  context.closePath();
  context.stroke();
}

/** What lies over the story, and over the screen of its saves. */
export const stagePictures = {
  'sysmenu/game_menu2_web.png': menuButton(SMALL, false),
  'sysmenu/game_menu2_web_pitch.png': menuButton(SMALL, true),
  'sysmenu/game_menu2.png': menuButton(LARGE, false),
  'sysmenu/game_menu2_pitch.png': menuButton(LARGE, true),
  'sysmenu/game_menu3_web.png': platformButton(SMALL, false),
  'sysmenu/game_menu3_web_pitch.png': platformButton(SMALL, true),
  'sysmenu/game_menu3.png': platformButton(LARGE, false),
  'sysmenu/game_menu3_pitch.png': platformButton(LARGE, true),
  // It's shown at less than half its size.
  'common/exit.png': png(116, 116, round(false, wayOut)),
  'weather/snow.png': png(22, 22, flake),
  'chat/left-20.png': png(40, 40, sound(1)),
  'chat/right-20.png': png(40, 40, sound(-1)),
  'chat/headBaseMap.png': png(120, 120, headGround),
  ...rings,
  'cloud/lChange_web.png': png(TAB.width, TAB.height, tab(false, device)),
  'cloud/lChange1_web.png': png(TAB.width, TAB.height, tab(true, device)),
  'cloud/cChange_web.png': png(TAB.width, TAB.height, tab(false, cloud)),
  'cloud/cChange1_web.png': png(TAB.width, TAB.height, tab(true, cloud)),
};

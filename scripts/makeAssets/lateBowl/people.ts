/*
 * Paints each person as a function from a mood to a canvas, and cuts out the parts of a face that
 * move. A painter works from back to front around the bridge of the nose; the figure is then lit
 * and, at the counter, made smaller. The mood tables pair picture names with moods, and alive runs
 * such a table through its painter. The cut-outs are measured in the finished picture, so they
 * depend on the nose, the scale and any shift a painter makes.
 */
import type { Canvas } from '@napi-rs/canvas';
import type { Context } from '../draw';
import { face, type Mood } from './faces';
import { behind, box, ellipse, fading, fill, type Light, line, lit, sheer, sheet, within } from './paint';
import { CREAM, GLOW, INK, LAMP, MIST, NIGHT, PLUM, RED, SKIN, TEAL } from './palette';

/*
 * Who comes to the counter in the last hour. They stand behind it: everything below the waist is hidden.
 */

const WIDTH = 620;
/**
 * Bodies are painted down to 420 below the nose. With the nose at 248 and a shrug of -26 that is
 * 642, just past this edge, so no hem shows.
 */
const HEIGHT = 640;
/** The bridge of everybody's nose. */
const NOSE = { x: 310, y: 248 };
/** How far shoulders are up to the chin. */
const SHRUG = -26;

/**
 * catchEdges erases the figure shifted by the opposite of x and y. So 6 and 5 leave light on the
 * right and lower edges, while the -7 and -3 of behind leave it on the left and upper ones.
 */
const lamp: Light = { colour: GLOW, x: 6, y: 5, strength: 0.5 };

/** Warm above, where the lamp hangs, and dark towards the counter. */
const evening = (context: Context) => {
  // The four colours sit at heights 60, 253, 447 and 640, so the lamp's has faded out at the nose.
  // lit paints this with source-atop, which tints the figure and keeps the canvas around it
  // transparent.
  context.fillStyle = fading(context, 60, HEIGHT, `${LAMP}30`, `${LAMP}00`, `${NIGHT}30`, `${NIGHT}a0`);
  context.fillRect(0, 0, WIDTH, HEIGHT);
};

/** How large they are at the counter. */
const SIZE = 0.7;

const atCounter = (whole: Canvas): Canvas =>
  sheet(Math.round(WIDTH * SIZE), Math.round(HEIGHT * SIZE), context => {
    context.imageSmoothingQuality = 'high';
    context.scale(SIZE, SIZE);
    context.drawImage(whole, 0, 0);
  });

/**
 * Painters count from the nose: their 0, 0 is the point 310, 248. evening gets another context
 * from lit, without this shift, and can fill from the real corner.
 */
const figure = (paint: (context: Context) => void): Canvas =>
  lit(
    sheet(WIDTH, HEIGHT, context => {
      context.translate(NOSE.x, NOSE.y);
      paint(context);
    }),
    [behind, lamp],
    evening,
  );

/**
 * Whatever is painted in here lies 26 pixels higher than its numbers say. The shift ends with the
 * call, so the head stays at the nose.
 */
function body(context: Context, paint: () => void): void {
  context.save();
  context.translate(0, SHRUG);
  paint();
  context.restore();
}

/** The head without hair; `jaw` is how wide it is below. */
function head(context: Context, skin: string, shadow: string, jaw = 74, chin = 124): void {
  fill(context, 'M-42 70H42V152Q0 196-42 152z', shadow);
  for (const side of [-1, 1]) {
    ellipse(context, side * 98, 22, 17, 27, skin);
    ellipse(context, side * 100, 24, 8, 15, shadow);
  }
  // The minus signs are part of the text, so jaw and chin must be positive; a negative jaw would
  // give two signs in a row. The face ends exactly at chin, while jaw is a control point that only
  // pulls the cheeks outwards.
  fill(
    context,
    `M0-112C70-112 100-66 98 0C96 60 ${jaw} 92 44 112Q20 ${chin} 0 ${chin}Q-20 ${chin}-44 112C-${jaw} 92-96 60-98 0C-100-66-70-112 0-112z`,
    skin,
  );
}

// The taxi driver

export const driverMoods: Record<string, Mood> = {
  driver: { eyes: 'tired', brows: 'calm', mouth: 'flat', blush: 0.2 },
  'driver-smiling': { eyes: 'happy', brows: 'raised', mouth: 'smile' },
  'driver-moved': { eyes: 'down', brows: 'worried', mouth: 'bitten', tears: true, blush: 0.6 },
  'driver-startled': { eyes: 'wide', brows: 'raised', mouth: 'round' },
};

const WEATHERED = '#dca377';
const WEATHERED_SHADOW = '#b57652';

export const driver = (mood: Mood) =>
  atCounter(
    figure(context => {
      // A vest with too many pockets over a polo shirt
      body(context, () => {
        fill(context, 'M-250 420Q-252 214-150 184L-44 148H44L150 184Q252 214 250 420z', '#e8c987');
        fill(
          context,
          'M-214 420Q-216 226-128 176L-62 158-26 420zM214 420Q216 226 128 176L62 158 26 420z',
          '#3d4a6b',
        );
        fill(context, 'M-44 146L0 214 44 146 62 172 10 250H-10L-62 172z', '#f3dca6');
        for (const side of [-1, 1]) {
          box(context, side * 116 - 44, 300, 88, 80, '#33405e', 8);
          line(context, `M${side * 116 - 44} 322h88`, '#2a3550', 5);
        }
        box(context, -142, 284, 12, 40, RED, 4);
      });
      head(context, WEATHERED, WEATHERED_SHADOW, 86, 122);
      // He hasn't shaved since
      fill(
        context,
        'M-97 18C-95 62-86 92-44 111Q-20 122 0 122Q20 122 44 111C86 92 95 62 97 18C84 34 74 48 52 50Q0 36-52 50C-74 48-84 34-97 18z',
        sheer('#6b5048', 0.34),
      );
      // Nearly opaque skin thins the stubble around the mouth. It has to come before face, or it
      // would cover the mouth.
      ellipse(context, 0, 74, 30, 12, sheer(WEATHERED, 0.85));
      face(context, mood, { shadow: WEATHERED_SHADOW, browWidth: 11, size: 0.92, brow: '#3a2e38' });
      // Grey above the ears
      fill(
        context,
        'M-104 14Q-118-124 0-130Q118-124 104 14L90-6Q94-44 78-60Q66-92 34-80Q2-66-26-84Q-62-98-78-60Q-94-44-90-6z',
        '#3b3040',
      );
      line(context, 'M-60-96Q-40-114-10-112M8-116Q44-110 62-92', '#574a5c', 6);
      // These strips share the corners 104, 14 and 90, -6 with the dark hair beneath, so the two
      // outlines have to change together.
      fill(
        context,
        'M-104 14Q-108-22-100-50L-86-46Q-92-20-90-6zM104 14Q108-22 100-50L86-46Q92-20 90-6z',
        '#8d8490',
      );
      // A towel, for the rain
      body(context, () => {
        // This has a body call of its own because it moves with the shoulders but must be painted
        // after the head, or the neck would cover it.
        fill(
          context,
          'M-88 142Q-60 196 0 206Q60 196 88 142L104 166Q96 224 60 236L74 372H22L30 246Q0 250-30 244Q-96 230-104 166z',
          CREAM,
        );
        line(context, 'M30 344h40M29 358h42', RED, 5);
        line(context, 'M-74 182Q-40 226 0 228Q40 226 62 208', '#e4cdb0', 5);
      });
    }),
  );

// The girl with the cello case

export const girlMoods: Record<string, Mood> = {
  girl: { eyes: 'away', brows: 'worried', mouth: 'flat', blush: 0.35 },
  'girl-hurt': { eyes: 'down', brows: 'worried', mouth: 'bitten', blush: 0.6 },
  'girl-laughing': { eyes: 'happy', brows: 'raised', mouth: 'grin', blush: 0.5 },
  'girl-warm': { eyes: 'open', brows: 'raised', mouth: 'smile', blush: 0.5 },
};

const WET_HAIR = '#2b2038';

/**
 * Her hair is in two pieces: one painted before the raincoat and head, so that it hangs behind
 * them, and one after the face, so that it falls over the forehead.
 */
export const girl = (mood: Mood) =>
  atCounter(
    figure(context => {
      // The case on her back looks over her shoulder
      fill(
        context,
        'M96 420L70 120Q64 20 116-22Q104-150 160-156Q216-150 206-22Q262 26 246 130L268 420z',
        '#3a2a3c',
      );
      line(context, 'M112 330L92 128Q88 44 136 4Q124-126 160-130', '#5c4456', 7);
      box(context, 196, 180, 30, 18, LAMP, 4);
      fill(context, 'M-100-10Q-132 130-112 260H112Q132 130 100-10z', WET_HAIR);
      // Her raincoat
      body(context, () => {
        fill(context, 'M-222 420Q-230 236-132 196L-48 160H48L132 196Q230 236 222 420z', TEAL);
        fill(context, 'M-92 172Q0 262 92 172L120 192Q96 282 0 288Q-96 282-120 192z', '#257470');
        line(context, 'M0 288V420', '#1f625f', 6);
        for (const y of [318, 372]) ellipse(context, 14, y, 8, 8, CREAM);
        line(context, 'M-128 200L120 420', '#5c4456', 20);
      });
      head(context, '#fbd6b6', '#e0a884', 66, 126);
      face(context, mood, {
        shadow: '#dda183',
        lashes: true,
        size: 1.08,
        apart: 45,
        browWidth: 7,
        brow: WET_HAIR,
      });
      fill(
        context,
        'M-108 120Q-134-124 0-134Q134-124 108 120L92 90Q100 10 74-44Q60-62 40-60L34-30 18-62Q-20-70-34-58L-42-24-56-54Q-96-20-90 92z',
        WET_HAIR,
      );
      line(context, 'M-62-92Q-20-116 34-108', '#574a68', 8);
      line(context, 'M-100 116q-6 30 4 58M100 112q8 34-2 66', WET_HAIR, 12);
      for (const [x, y] of [
        [-98, 190],
        [100, 192],
        [44, -10],
      ])
        ellipse(context, x, y, 5, 8, '#cfe2ff');
    }),
  );

// The inspector

export const inspectorMoods: Record<string, Mood> = {
  inspector: { eyes: 'open', brows: 'stern', mouth: 'flat', blush: 0.15 },
  'inspector-awkward': { eyes: 'away', brows: 'worried', mouth: 'wry', blush: 0.75 },
  'inspector-smiling': { eyes: 'happy', brows: 'calm', mouth: 'smile' },
  'inspector-moved': { eyes: 'down', brows: 'worried', mouth: 'smile', blush: 0.55 },
};

const UNIFORM = '#33466f';

export const inspector = (mood: Mood) =>
  atCounter(
    figure(context => {
      body(context, () => {
        fill(context, 'M-244 420Q-246 224-146 186L-46 152H46L146 186Q246 224 244 420z', UNIFORM);
        fill(context, 'M-46 150L0 196 46 150 66 172 22 232 0 204-22 232-66 172z', '#4a6092');
        fill(context, 'M-11 206H11L20 330 0 356-20 330z', NIGHT);
        // Multiplying each x by side mirrors one drawing onto both shoulders. The slant of the
        // stripes is multiplied too, or both sides would lean the same way.
        for (const side of [-1, 1]) {
          fill(context, `M${side * 78} 172L${side * 158} 196 ${side * 152} 218 ${side * 70} 194z`, NIGHT);
          line(context, `M${side * 128} 196l${side * -3} 10M${side * 114} 192l${side * -3} 10`, LAMP, 5);
        }
        box(context, 62, 280, 76, 26, CREAM, 4);
        line(context, 'M74 293h50', INK, 5);
        // His clipboard, held as a shield
        context.save();
        context.translate(-122, 330);
        context.rotate(-0.14);
        box(context, -72, -92, 144, 200, '#8a5638', 10);
        box(context, -60, -74, 120, 180, CREAM, 4);
        box(context, -26, -104, 52, 28, MIST, 6);
        for (const y of [-46, -22, 2, 26]) line(context, `M-44 ${y}h${y % 4 ? 74 : 88}`, '#c9b79c', 5);
        ellipse(context, 64, 36, 26, 20, SKIN);
        ellipse(context, 66, 62, 24, 18, SKIN);
        context.restore();
      });
      head(context, SKIN, '#d79a74', 78, 124);
      face(context, mood, { shadow: '#d1916b', browWidth: 9 });
      fill(context, 'M-102 18Q-112-70-80-90H80Q112-70 102 18L90 2Q94-40 78-62H-78Q-94-40-90 2z', '#2a2233');
      // The cap
      fill(context, 'M-112-66Q-140-150-60-166Q0-190 60-166Q140-150 112-66Q0-106-112-66z', UNIFORM);
      // The band covers the crown's lower edge and the peak below covers the band's, so this order
      // has to stay.
      fill(context, 'M-112-66Q0-112 112-66L108-38Q0-82-108-38z', NIGHT);
      fill(context, 'M-104-42Q0-84 104-42Q70-12 0-16Q-70-12-104-42z', '#1d1a38');
      fill(context, 'M0-142L20-130V-108Q14-92 0-86Q-14-92-20-108V-130z', LAMP);
      ellipse(context, 0, -114, 8, 8, RED);
    }),
  );

// Grandmother

export const grannyMoods: Record<string, Mood> = {
  granny: { eyes: 'away', brows: 'stern', mouth: 'flat', blush: 0.3 },
  'granny-laughing': { eyes: 'happy', brows: 'raised', mouth: 'smile', blush: 0.5 },
  'granny-moved': { eyes: 'open', brows: 'worried', mouth: 'bitten', tears: true, blush: 0.5 },
};

const WHITE_HAIR = '#e9e4ea';

export const granny = (mood: Mood) =>
  atCounter(
    figure(context => {
      // The scale comes after the shift and so leaves the moved nose in place. Its height at the
      // counter becomes (248 + 56) * 0.7 = 212.8, which is what SHORTER holds; change them
      // together.
      context.translate(0, 56);
      context.scale(0.94, 0.94);
      ellipse(context, 0, -142, 52, 44, WHITE_HAIR);
      line(context, 'M-62-138L66-152', TEAL, 9);
      body(context, () => {
        fill(context, 'M-206 420Q-214 232-128 190L-44 152H44L128 190Q214 232 206 420z', PLUM);
        fill(context, 'M-40 152L0 220 40 152 58 168 30 420H-30L-58 168z', '#f0dccb');
        fill(context, 'M-58 166L-26 420H-60L-92 182zM58 166L26 420H60L92 182z', '#6f4570');
        for (const y of [262, 318, 374]) ellipse(context, 46, y, 9, 9, LAMP);
        for (const [x, y] of [
          [-130, 270],
          [-150, 350],
          [132, 268],
          [150, 346],
          [-110, 400],
          [112, 402],
        ]) {
          // Five petals, since 1.257 radians is a fifth of a turn. At a distance of 11 with a
          // radius of 7 neighbours overlap, and the dot painted afterwards covers the gap in the
          // middle.
          for (let turn = 0; turn < 5; turn++)
            ellipse(
              context,
              x + Math.cos(turn * 1.257) * 11,
              y + Math.sin(turn * 1.257) * 11,
              7,
              7,
              '#8b5c86',
            );
          ellipse(context, x, y, 6, 6, LAMP);
        }
      });
      head(context, '#f0bf98', '#cf9270', 88, 118);
      line(context, 'M-80 34q-12 8-16 20M80 34q12 8 16 20M-82 24q-14 0-20 6M82 24q14 0 20 6', '#cf9270', 4);
      line(context, 'M-44 52q-12 14-10 30M44 52q12 14 10 30M-28-66q28-8 56 0M-22-80q22-6 44 0', '#d9a07c', 4);
      face(context, mood, { shadow: '#cb8c69', size: 0.9, brow: '#b7adb8', browWidth: 8 });
      fill(
        context,
        'M-106 16Q-120-128 0-132Q120-128 106 16L92-4Q88-66 14-92Q0-84-14-92Q-88-66-92-4z',
        WHITE_HAIR,
      );
      line(context, 'M-72-70Q-46-106 0-112M72-70Q46-106 0-112', '#c8bfcc', 5);
      // Glasses on her nose, for the telephone
      for (const side of [-1, 1]) {
        // The glass goes over the finished eyes and whitens them by about 11 percent. The rims
        // reach inwards to 46 - 37 = 9, which is where the bridge below starts and ends.
        context.beginPath();
        context.ellipse(side * 46, 10, 37, 31, 0, 0, Math.PI * 2);
        context.strokeStyle = '#8a5638';
        context.lineWidth = 5;
        context.stroke();
        context.fillStyle = '#ffffff1c';
        context.fill();
      }
      line(context, 'M-9 6q9-6 18 0', '#8a5638', 5);
      ellipse(context, -100, 54, 7, 9, TEAL);
      ellipse(context, 100, 54, 7, 9, TEAL);
    }),
  );

// Ahe herself, beside what she says

export const aheMoods: Record<string, Mood> = {
  ahe: { eyes: 'open', brows: 'calm', mouth: 'flat', blush: 0.4 },
  'ahe-smiling': { eyes: 'happy', brows: 'raised', mouth: 'smile', blush: 0.5 },
  'ahe-cross': { eyes: 'away', brows: 'stern', mouth: 'wry', blush: 0.4 },
  'ahe-worried': { eyes: 'open', brows: 'worried', mouth: 'bitten', blush: 0.4 },
  'ahe-startled': { eyes: 'wide', brows: 'raised', mouth: 'round', blush: 0.5 },
  'ahe-moved': { eyes: 'down', brows: 'worried', mouth: 'smile', tears: true, blush: 0.7 },
};

const HAIR = '#4a2a2e';

export const ahe = (mood: Mood): Canvas => {
  const whole = figure(context => {
    fill(context, 'M-112 10Q-138 120-96 150H96Q138 120 112 10z', '#3a2026');
    body(context, () => {
      fill(context, 'M-206 420Q-212 232-124 190L-44 156H44L124 190Q212 232 206 420z', CREAM);
      // Eleven stripes, from -190 to 190. They would run past the sloping shoulders, so each is
      // clipped to the outline that was filled above; the two strings have to stay equal.
      for (let x = -190; x < 200; x += 38) {
        within(context, 'M-206 420Q-212 232-124 190L-44 156H44L124 190Q212 232 206 420z', () =>
          line(context, `M${x} 150V420`, '#e9b9a2', 9),
        );
      }
      // An apron that's made for a larger person
      fill(context, 'M-92 248H92L132 420H-132z', RED);
      line(context, 'M-86 250L-64 166M86 250L64 166', RED, 20);
      box(context, -44, 300, 88, 70, '#b23c34', 8);
      line(context, 'M-30 296V276M-18 296V270', WOODEN, 6);
    });
    head(context, '#fbd0ab', '#dfa07a', 70, 124);
    face(context, mood, { shadow: '#dc9b78', lashes: true, size: 1.1, apart: 46, brow: HAIR });
    fill(
      context,
      'M-116 108Q-150-132 0-136Q150-132 116 108Q100 118 86 104Q108 20 70-34Q40-40 6-78Q-10-40-72-30Q-104 20-86 104Q-100 118-116 108z',
      HAIR,
    );
    line(context, 'M-70-84Q-40-112 8-112', '#7d4a48', 9);
    // The clip keeps it out of the soup
    context.save();
    context.translate(78, -46);
    context.rotate(0.9);
    box(context, -24, -8, 48, 16, LAMP, 8);
    box(context, -24, 10, 48, 10, GLOW, 5);
    context.restore();
  });
  // The crop is 464 * 268 / 252, about 493, high, so nothing is stretched, and its middle is 78 +
  // 232 = 310, the nose. She doesn't pass through atCounter: her nose ends up near 126, 89, and
  // neither STANDS nor SHORTER fits her.
  const size = { width: 252, height: 268 };
  return sheet(size.width, size.height, context => {
    context.drawImage(whole, 78, 84, 464, 464 * (size.height / size.width), 0, 0, size.width, size.height);
  });
};

/**
 * ahe uses this above its declaration. That works because it is read only when ahe runs; a call
 * while the module is still loading, before this line, would throw.
 */
const WOODEN = '#e8b87c';

// What moves in a face: the eyes that blink, and the mouth that speaks

/** Around the bridge of the nose, as large as at the counter. */
const EYES = { x: -64, y: -38, width: 128, height: 72 };
/**
 * Pixels of the finished picture, not the painters' units: 28 here is 40 in the figure before it
 * is made smaller. What lies outside is lost in cut.
 */
const MOUTH = { x: -40, y: 28, width: 80, height: 60 };
/**
 * The nose at the counter: 310 * 0.7 = 217 and 248 * 0.7 = 173.6, rounded. A change to NOSE or
 * SIZE has to be repeated here.
 */
const STANDS = { x: 217, y: 174 };
/**
 * For Grandmother, who is painted lower. alive picks it by comparing the painter itself with
 * granny, so a function wrapped around granny would get STANDS.
 */
const SHORTER = { x: 217, y: 213 };

/**
 * With these eyes the blink is the mood's own picture, so nothing changes when it is laid over.
 */
const CLOSED: readonly Mood['eyes'][] = ['happy', 'down'];

/**
 * Shifts the picture until the part's corner is at 0, 0; the small sheet drops the rest. STANDS
 * with EYES gives the area from 153, 136 to 281, 208, and the piece fits only when laid back
 * there.
 */
const cut = (picture: Canvas, { x, y }: typeof STANDS, part: typeof EYES): Canvas =>
  sheet(part.width, part.height, context => context.drawImage(picture, -x - part.x, -y - part.y));

/** Somebody in all moods, each with closed eyes and an open mouth to lay over it. */
export function alive(
  moods: Record<string, Mood>,
  paint: (mood: Mood) => Canvas,
  nose = paint === granny ? SHORTER : STANDS,
): Record<string, Canvas> {
  // Each mood gives three pictures, such as driver, driver-eyes and driver-mouth. The parts are
  // cut from whole, lit paintings, so hair, glasses and light in them match the picture below.
  const parts = Object.entries(moods).flatMap(([name, mood]): [string, Canvas][] => {
    const blinking = paint(CLOSED.includes(mood.eyes) ? mood : { ...mood, eyes: 'down' });
    return [
      [name, paint(mood)],
      [`${name}-eyes`, cut(blinking, nose, EYES)],
      [`${name}-mouth`, cut(paint({ ...mood, mouth: 'speaking' }), nose, MOUTH)],
    ];
  });
  // Of two equal names the later picture wins silently, so no mood may be named like another one's
  // eyes or mouth.
  return Object.fromEntries(parts);
}

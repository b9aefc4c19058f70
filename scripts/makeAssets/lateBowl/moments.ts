import type { Canvas } from '@napi-rs/canvas';
import { type Context, chance } from '../draw';
import { mint, view } from './front';
import { box, ellipse, fading, fill, HEIGHT, line, sheer, sheet, shine, WIDTH, within } from './paint';
import {
  CREAM,
  DARK_RED,
  DARK_WOOD,
  GLOW,
  INK,
  LAMP,
  MIST,
  NIGHT,
  PLUM,
  RED,
  SKIN,
  TEAL,
  WOOD,
} from './palette';

/*
 * What readers keep in the album.
 */

/** The stage lets it rain. */
const SEATS = { x: -372, y: -172, scale: 1.35, rain: false };

const vignette = (context: Context) => {
  const gradient = context.createRadialGradient(640, 330, 260, 640, 360, 860);
  gradient.addColorStop(0, sheer(NIGHT, 0));
  gradient.addColorStop(1, sheer(NIGHT, 0.8));
  context.fillStyle = gradient;
  context.fillRect(0, 0, WIDTH, HEIGHT);
};

/** The cello has been sold; nobody wanted its case. */
const openCase = (): Canvas =>
  sheet(WIDTH, HEIGHT, context => {
    box(context, 0, 0, WIDTH, HEIGHT, fading(context, 0, HEIGHT, '#54384c', '#33223c'));
    for (let y = 60; y < HEIGHT; y += 120) line(context, `M0 ${y}H${WIDTH}`, sheer(INK, 0.35), 5);
    context.save();
    context.translate(660, 320);
    context.rotate(1.36);
    const outline =
      'M-178 330Q-250 190-176 60Q-138 10-150-40Q-190-170-74-214Q-50-226-50-290V-520Q-46-556 0-556Q46-556 50-520V-290Q50-226 74-214Q190-170 150-40Q138 10 176 60Q250 190 178 330Q0 396-178 330z';
    context.save();
    context.translate(-26, -14);
    context.globalAlpha = 0.45;
    fill(context, outline, INK);
    context.restore();
    context.save();
    context.scale(1.1, 1.06);
    fill(context, outline, '#281a30');
    context.restore();
    fill(context, outline, DARK_RED);
    within(context, outline, () => {
      for (let at = -560; at < 420; at += 44)
        line(context, `M-260 ${at}q260 30 520 0`, sheer('#5e1d2a', 0.6), 6);
      // A quilt that has been on a dormitory bed
      fill(context, 'M-190 40Q-40 6 190 52L206 350H-210z', '#f0d9b4');
      for (let x = -180; x < 200; x += 74) {
        for (let y = 70; y < 340; y += 70) {
          box(context, x, y, 58, 54, (x + y) % 4 ? '#e58d6a' : TEAL, 8);
          ellipse(context, x + 29, y + 27, 11, 11, CREAM);
        }
      }
      line(context, 'M-190 40Q-40 6 190 52', CREAM, 14);
      // Slippers
      for (const side of [0, 1]) {
        context.save();
        context.translate(-70 + side * 74, -70);
        context.rotate(0.14 - side * 0.3);
        ellipse(context, 0, 0, 30, 62, '#c9ceea');
        fill(context, 'M-31-6Q-30-62 0-62Q30-62 31-6Q0-20-31-6z', '#7f8cc4');
        ellipse(context, -10, -42, 5, 7, INK);
        ellipse(context, 10, -42, 5, 7, INK);
        context.restore();
      }
      // The bow has stayed
      line(context, 'M0-530V-150', '#d9a066', 8);
      line(context, 'M11-524V-156', CREAM, 3);
      box(context, -8, -160, 24, 26, INK, 4);
    });
    context.restore();
    mint(context, 392, 372, 1.15);
    shine(context, 560, 60, 760, LAMP, 0.6);
    vignette(context);
  });

/** An inspector at the sink. */
const dishes = (): Canvas =>
  sheet(WIDTH, HEIGHT, context => {
    box(context, 0, 0, WIDTH, HEIGHT, fading(context, 0, HEIGHT, '#c98050', '#7b4240', '#33223c'));
    for (let x = 0; x < WIDTH; x += 92) {
      for (let y = 0; y < 400; y += 92)
        box(context, x + 3, y + 3, 86, 86, sheer('#ffdca8', 0.1 + ((x + y) % 3) * 0.03), 6);
    }
    line(context, 'M150 0V120M1130 0V90', INK, 6);
    // Tap, and what it's for
    line(context, 'M860 236V176Q860 140 822 140Q790 140 790 176V204', '#a9b6da', 20);
    line(context, 'M790 214V392', sheer('#dff0ff', 0.8), 11);
    box(context, 0, 404, WIDTH, 330, fading(context, 404, HEIGHT, '#8d9cc4', '#4a5684', NIGHT));
    box(context, 0, 396, WIDTH, 18, '#c3cdea');
    for (const [x, count] of [
      [250, 6],
      [384, 4],
      [1010, 7],
    ] as const) {
      for (let at = 0; at < count; at++) {
        const y = 396 - at * 26;
        fill(
          context,
          `M${x - 66} ${y - 36}H${x + 66}Q${x + 60} ${y + 2} ${x + 30} ${y}H${x - 30}Q${x - 60} ${y + 2} ${x - 66} ${y - 36}z`,
          at % 2 ? '#ecdcc9' : CREAM,
        );
        line(context, `M${x - 58} ${y - 22}H${x + 58}`, RED, 4);
      }
    }
    // The cap has a place of its own
    box(context, 1110, 250, 92, 150, TEAL, 16);
    box(context, 1118, 232, 76, 26, CREAM, 6);
    fill(
      context,
      'M1072 234Q1060 172 1106 164Q1156 146 1206 164Q1252 172 1240 234Q1156 208 1072 234z',
      '#33466f',
    );
    fill(context, 'M1072 234Q1156 206 1240 234L1234 252Q1156 228 1078 252z', NIGHT);
    fill(context, 'M1156 176l14 8v14q-4 12-14 16-10-4-14-16v-14z', LAMP);
    // Sleeves up to the elbow
    for (const side of [-1, 1]) {
      line(context, `M${640 + side * 226} 520Q${640 + side * 250} 440 ${640 + side * 168} 392`, SKIN, 44);
      line(
        context,
        `M${640 + side * 170} 440Q${640 + side * 250} 500 ${640 + side * 232} 560`,
        '#4a6297',
        72,
      );
      line(context, `M${640 + side * 212} 470L${640 + side * 262} 486`, '#6d86bd', 26);
    }
    const random = chance(5);
    for (let at = 0; at < 90; at++) {
      const size = 6 + random() * 19;
      const x = 640 + (at % 2 ? 1 : -1) * (96 + random() * 120);
      ellipse(context, x, 392 + random() * 26, size, size, sheer('#ffffff', 0.5 + random() * 0.4));
    }
    const back = 'M420 730Q416 440 506 376L596 330H684L774 376Q864 440 860 730z';
    fill(context, back, '#3f5587');
    within(context, back, () => {
      line(context, 'M640 350V730M470 470Q640 520 810 470', sheer(NIGHT, 0.35), 6);
      box(context, 380, 560, 520, 190, fading(context, 560, 730, `${NIGHT}00`, `${NIGHT}90`));
    });
    box(context, 602, 282, 76, 70, '#e0a47c', 20);
    ellipse(context, 640, 218, 92, 104, '#2a2233');
    fill(context, 'M552 232Q556 300 600 322H680Q724 300 728 232z', '#2a2233');
    for (const side of [-1, 1]) ellipse(context, 640 + side * 93, 236, 13, 23, SKIN);
    line(context, 'M580 152Q610 126 650 124', '#56496a', 8);
    shine(context, 420, 40, 720, GLOW, 0.5);
    vignette(context);
  });

/** Four blocks, and somebody's first evening. */
const blocks = (): Canvas =>
  sheet(WIDTH, HEIGHT, context => {
    box(context, 0, 0, WIDTH, HEIGHT, fading(context, 0, HEIGHT, '#a8613f', '#5e3338', '#2a1b34'));
    for (let x = 30; x < WIDTH; x += 150) line(context, `M${x} 0V470`, sheer(INK, 0.25), 6);
    box(context, 0, 470, WIDTH, 250, fading(context, 470, HEIGHT, '#4f3350', '#251a3a'));
    for (const y of [540, 620]) line(context, `M0 ${y}H${WIDTH}`, sheer(INK, 0.35), 5);
    ellipse(context, 640, 584, 330, 40, sheer(INK, 0.4));
    for (const [from, to] of [
      [570, 500],
      [710, 780],
    ]) {
      line(context, `M${from} 140L${to} 500`, DARK_WOOD, 34);
      line(context, `M${from - 7} 140L${to - 7} 500`, WOOD, 10);
      box(context, to - 42, 500, 84, 84, '#e9c184', 6);
      line(context, `M${to - 30} 522q30 8 60 0M${to - 30} 552q30-8 60 0`, '#c9965c', 5);
      ellipse(context, to, 512, 6, 6, '#8d9cc4');
    }
    line(context, 'M540 330H740', DARK_WOOD, 22);
    ellipse(context, 640, 124, 190, 46, DARK_WOOD);
    ellipse(context, 640, 108, 190, 46, WOOD);
    fill(context, 'M520 60Q640 90 760 60L780 118Q640 146 500 118z', '#f0c04e');
    // Rain boots that don't reach the ground
    for (const side of [-1, 1]) {
      const x = 640 + side * 52;
      line(context, `M${x} 110Q${x + side * 6} 180 ${x} 236`, SKIN, 38);
      fill(context, `M${x - 34} 226H${x + 34}L${x + 32} 318Q${x + 60} 322 ${x + 62} 352H${x - 36}z`, RED);
      box(context, x - 38, 218, 76, 20, DARK_RED, 8);
      box(context, x - 38, 346, 102, 14, DARK_RED, 6);
      line(context, `M${x - 20} 252V318`, '#f08a78', 7);
    }
    // A hammer, and nails that were left over
    context.save();
    context.translate(1000, 590);
    context.rotate(-0.34);
    line(context, 'M-130 0H70', WOOD, 22);
    box(context, 62, -44, 48, 88, '#8d9cc4', 8);
    box(context, 62, -44, 16, 88, MIST, 6);
    context.restore();
    for (const [x, y, lean] of [
      [300, 610, 30],
      [340, 640, -18],
      [262, 650, 10],
    ])
      line(context, `M${x} ${y}l34 ${lean}`, MIST, 6);
    shine(context, 460, 0, 820, LAMP, 0.75);
    box(context, 0, 0, WIDTH, HEIGHT, sheer(PLUM, 0.12));
    vignette(context);
  });

/** The album, by the names of its files. */
export const moments = (): Record<string, Canvas> => ({
  'last-seat': view({ hasBowl: true }, SEATS),
  'open-case': openCase(),
  dishes: dishes(),
  'somebody-came': view({ hasBowl: true, seated: 'girl' }, SEATS),
  'two-at-last': view({ hasBowl: true, seated: 'girl', beside: 'ahe' }, SEATS),
  'own-taste': view({ hasBowl: true, seated: 'ahe' }, SEATS),
  mint: view({ hasMint: true, light: 'morning' }, SEATS),
  'passing-by': view({ hasBowl: true, isEaten: true, seated: 'granny' }, SEATS),
  'first-bowl': view({ hasBowl: true, seated: 'child', isLongAgo: true }, SEATS),
  'first-night': view({ isLongAgo: true }, SEATS),
  blocks: blocks(),
});

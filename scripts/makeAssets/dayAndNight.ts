/*
 * Paints a sun, a moon, clouds and a starry backdrop. All but the backdrop are squares of one size
 * with their subject in the upper half, so they share a middle to turn about. Each day cloud has a
 * night cloud of the same place and width, which differs in its colours alone.
 */
import { at, type Context, chance, cloud, disc, glow, picture, TURN, upright } from './draw';

const SIZE = 1080;
const MIDDLE = SIZE / 2;
/** The sky turns about the middle of its pictures, so all stands above it: half a turn takes it below. */
const HIGH = 340;

const square = (paint: (context: Context) => void) => picture(SIZE, SIZE, paint);

const cloudAt = (x: number, y: number, width: number, light: string, dark: string) =>
  square(context => {
    at(context, x, y, () => {
      // cloud() stands on y = 0 and its highest ball reaches 0.43 of the width up, so the gradient
      // spans nearly the whole cloud: 235 pixels for a width of 560.
      const gradient = context.createLinearGradient(0, -width * 0.42, 0, 0);
      gradient.addColorStop(0, light);
      gradient.addColorStop(1, dark);
      context.fillStyle = gradient;
      cloud(context, width);
    });
  });

export const sun = square(context => {
  glow(context, MIDDLE, HIGH, 270, '#ffe9a0cc', '#ffd26a55', '#ffd26a00');
  context.fillStyle = '#ffcf4d';
  at(context, MIDDLE, HIGH, () => {
    for (let i = 0; i < 12; i++) {
      // The turns add up within at(), which undoes them at the end. A ray begins 174 from the
      // middle, 24 outside the disc of 150.
      context.rotate(TURN / 12);
      context.beginPath();
      context.roundRect(-13, -236, 26, 62, 13);
      context.fill();
    }
  });
  context.fillStyle = '#ffd95e';
  disc(context, MIDDLE, HIGH, 150);
  context.fill();
  context.fillStyle = '#ffe68c';
  disc(context, MIDDLE - 18, HIGH - 20, 112);
  context.fill();
});

export const moon = square(context => {
  glow(context, MIDDLE, HIGH, 270, '#dfe6ffbb', '#aebcff44', '#aebcff00');
  context.fillStyle = '#f6efcf';
  disc(context, MIDDLE, HIGH, 150);
  context.fill();
  context.fillStyle = '#e2d8b0';
  // Offsets from the moon's middle. Each spot stays inside the disc of 150: the last one reaches
  // 92 + 18 = 110.
  for (const [x, y, radius] of [
    [-55, -40, 30],
    [40, 20, 42],
    [-30, 70, 22],
    [62, -68, 18],
  ]) {
    disc(context, MIDDLE + x, HIGH + y, radius);
    context.fill();
  }
});

export const dayCloud1 = cloudAt(575, 440, 560, '#e8f3fd', '#9cc4e6');
export const dayCloud2 = cloudAt(390, 495, 470, '#ffffff', '#6ea6d6');
export const dayCloud3 = cloudAt(680, 505, 410, '#f2f9ff', '#5c97cb');
export const nightCloud1 = cloudAt(575, 440, 560, '#5f6a9e', '#343c66');
export const nightCloud2 = cloudAt(390, 495, 470, '#7480b8', '#2b3259');
export const nightCloud3 = cloudAt(680, 505, 410, '#66719f', '#262c50');

/** Lies half transparent over the scene while the light changes. */
export const backdrop = picture(1200, 1800, (context, width, height) => {
  context.fillStyle = upright(context, height, '#0d1330', '#2c3768', '#5a4f7d');
  context.fillRect(0, 0, width, height);
  // Each star draws its opacity, x, y and radius in this order; one draw more or less would change
  // all the stars after it.
  const random = chance(9);
  context.fillStyle = '#ffffff';
  for (let i = 0; i < 90; i++) {
    context.globalAlpha = 0.25 + random() * 0.6;
    disc(context, random() * width, random() * height * 0.75, 1 + random() * 2.5);
    context.fill();
  }
});

import { chance, picture } from './draw';

/** Ragged at both ends; between them it covers a screen, behind which one background takes the place of another. */
const ENDS = 270;
const COLOURS = ['#ffffff', '#f1f5fb', '#dfe8f4', '#c8d5e8', '#aebfd8'];

/** Lines of rushing air, which sweep over the screen. */
export const speedLines = picture(1620, 1920, (context, width, height) => {
  const random = chance(5);
  for (let y = 0; y < height; ) {
    const thickness = Math.min(4 + Math.round(random() ** 2 * 34), height - y);
    const middle = y + thickness / 2;
    const [left, right] = [random() * ENDS, width - random() * ENDS];
    const [begin, end] = [left + (ENDS - left) * random(), right - (right + ENDS - width) * random()];
    context.fillStyle = COLOURS[Math.floor(random() * COLOURS.length)];
    context.beginPath();
    context.moveTo(left, middle);
    context.lineTo(begin, y);
    context.lineTo(end, y);
    context.lineTo(right, middle);
    context.lineTo(end, y + thickness);
    context.lineTo(begin, y + thickness);
    context.fill();
    y += thickness;
  }
});

/*
 * Paints both pictures as PNG while the module loads, so importing it already does the work.
 */
import { at, disc, picture } from './draw';

/** The shape of the ring that fills up before fast-forward. */
export const ringMask = picture(
  240,
  240,
  (context, width) => {
    context.lineWidth = 18;
    // The ring is 18 wide around a radius of 108: it covers 99 to 117 of the 120 available.
    disc(context, width / 2, width / 2, width / 2 - 12);
    context.stroke();
  },
  'png',
);

const ARROW = 26;

/** Two arrows that hurry on. */
export const hurry = picture(
  260,
  120,
  (context, width) => {
    context.fillStyle = 'rgba(13, 18, 38, 0.72)';
    context.beginPath();
    context.roundRect(width / 2 - 68, 4, 136, 84, 42);
    context.fill();
    context.fillStyle = '#ffffff';
    // The arrows span -28 to -2 and 4 to 30 from the middle, 6 apart.
    for (const x of [-ARROW - 2, 4]) {
      at(context, width / 2 + x, 46, () => {
        context.beginPath();
        context.moveTo(0, -ARROW + 4);
        context.lineTo(ARROW, 0);
        context.lineTo(0, ARROW - 4);
        context.fill();
      });
    }
  },
  'png',
);

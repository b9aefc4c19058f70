/*
 * Offers two square drawings by name, each painted only when its function is called with a
 * context. Both start with a filled disc and set every colour and pen they use before drawing.
 */
import { disc, TURN, upright } from '../draw';
import { DUSK, DUSK_EDGE, GLOW, INK } from '../skin/paper';
import { TOUCH } from './common';
import type { Drawing } from './sheet';

const HEAD = 96;

/** The backlog: what stands for a speaker's head, and the button that lets his voice be heard again. */
export const storyDrawings: Record<string, Drawing> = {
  head: [
    HEAD,
    HEAD,
    (context, width, height) => {
      context.fillStyle = upright(context, height, ...DUSK);
      // The radius is 46 of 48, so the rim, which reaches 1.5 further, isn't cut off.
      disc(context, width / 2, height / 2, width / 2 - 2);
      context.fill();
      context.strokeStyle = DUSK_EDGE;
      context.lineWidth = 3;
      context.stroke();
    },
  ],
  voice: [
    TOUCH,
    TOUCH,
    (context, width, height) => {
      const [x, y] = [width / 2, height / 2];
      context.fillStyle = upright(context, height, ...GLOW);
      disc(context, x, y, 42);
      context.fill();
      context.fillStyle = INK;
      context.strokeStyle = INK;
      context.lineWidth = 5;
      context.lineCap = 'round';
      context.lineJoin = 'round';
      context.beginPath();
      for (const [dx, dy] of [
        [-22, -8],
        [-13, -8],
        [-1, -18],
        [-1, 18],
        [-13, 8],
        [-22, 8],
      ]) {
        context.lineTo(x + dx, y + dy);
      }
      // Joins the last corner to the first; the stroke would otherwise leave the left edge open.
      context.closePath();
      context.fill();
      context.stroke();
      for (const radius of [11, 22]) {
        // A new path for each arc, or a line would join the two.
        context.beginPath();
        context.arc(x + 2, y, radius, -TURN / 8, TURN / 8);
        context.stroke();
      }
    },
  ],
};

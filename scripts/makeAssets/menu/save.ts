import { disc, upright } from '../draw';
import { DUSK, DUSK_EDGE, GLOW } from '../skin/paper';
import type { Drawing } from './sheet';

/** The lists of saves: what stands for a missing picture, and the ground of the mark of the automatic save. */
export const saveDrawings: Record<string, Drawing> = {
  'no-picture': [
    162,
    288,
    (context, width, height) => {
      context.fillStyle = upright(context, height, ...DUSK);
      context.fillRect(0, 0, width, height);
      context.fillStyle = GLOW[1];
      disc(context, 112, 66, 20);
      context.fill();
      context.fillStyle = DUSK_EDGE;
      context.beginPath();
      context.moveTo(0, 214);
      context.bezierCurveTo(50, 160, 90, 236, width, 182);
      context.lineTo(width, height);
      context.lineTo(0, height);
      context.fill();
    },
  ],
  'picture-mark': [
    162,
    60,
    (context, width, height) => {
      context.fillStyle = 'rgba(35, 45, 80, 0.82)';
      context.fillRect(0, 0, width, height);
    },
  ],
};

import { at, picture, TURN } from './draw';

const SPOKES = 12;

/** The wheel that turns while something is fetched; each spoke is fainter than the one before. */
export const wheel = picture(
  72,
  72,
  (context, width) => {
    context.strokeStyle = '#6b6478';
    context.lineWidth = 6;
    context.lineCap = 'round';
    for (let spoke = 0; spoke < SPOKES; spoke++) {
      context.globalAlpha = (spoke + 1) / SPOKES;
      const draw = () => {
        context.beginPath();
        context.moveTo(0, -18);
        context.lineTo(0, -31);
        context.stroke();
      };
      at(context, width / 2, width / 2, draw, (spoke * TURN) / SPOKES);
    }
  },
  'png',
);

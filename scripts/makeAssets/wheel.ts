import { at, picture, TURN } from './draw';

const SPOKES = 12;

/** The wheel that turns while something is fetched; each spoke is fainter than the one before. */
export const wheelOf = (size: number, colour: string): Buffer =>
  picture(
    size,
    size,
    context => {
      context.strokeStyle = colour;
      context.lineWidth = size / 12;
      context.lineCap = 'round';
      for (let spoke = 0; spoke < SPOKES; spoke++) {
        context.globalAlpha = (spoke + 1) / SPOKES;
        const draw = () => {
          context.beginPath();
          context.moveTo(0, -size / 4);
          context.lineTo(0, -(size * 31) / 72);
          context.stroke();
        };
        at(context, size / 2, size / 2, draw, (spoke * TURN) / SPOKES);
      }
    },
    'png',
  );

export const wheel = wheelOf(72, '#6b6478');

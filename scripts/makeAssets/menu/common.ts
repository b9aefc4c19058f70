import { type Context, disc, type Paint, pill } from '../draw';
import { card, DUSK, DUSK_EDGE, EDGE, PAPER, WHITE } from '../skin/paper';
import type { Drawing } from './sheet';

/** As high as a finger needs, in design pixels. */
export const TOUCH = 132;

type Line = readonly (readonly [x: number, y: number])[];

/** A round button with a sign of white lines, given from its middle. */
export const roundButton =
  (...lines: Line[]): Paint =>
  (context, width, height) => {
    context.fillStyle = 'rgba(44, 58, 96, 0.92)';
    disc(context, width / 2, height / 2, width / 2 - 18);
    context.fill();
    context.strokeStyle = DUSK_EDGE;
    context.lineWidth = 3;
    context.stroke();
    drawLines(context, width / 2, height / 2, lines);
  };

export function drawLines(context: Context, x: number, y: number, lines: readonly Line[]): void {
  context.strokeStyle = WHITE;
  context.lineWidth = 8;
  context.lineCap = 'round';
  context.lineJoin = 'round';
  for (const line of lines) {
    context.beginPath();
    for (const point of line) context.lineTo(x + point[0], y + point[1]);
    context.stroke();
  }
}

/** What the pages share. Cards and pills are stretched: 60 pixels at every edge keep their size, for pills 66. */
export const commonDrawings: Record<string, Drawing> = {
  veil: [
    12,
    12,
    (context, width, height) => {
      context.fillStyle = 'rgba(10, 12, 24, 0.9)';
      context.fillRect(0, 0, width, height);
    },
  ],
  back: [
    TOUCH,
    TOUCH,
    roundButton([
      [10, -22],
      [-12, 0],
      [10, 22],
    ]),
  ],
  next: [
    TOUCH,
    TOUCH,
    roundButton([
      [-10, -22],
      [12, 0],
      [-10, 22],
    ]),
  ],
  close: [
    TOUCH,
    TOUCH,
    roundButton(
      [
        [-18, -18],
        [18, 18],
      ],
      [
        [18, -18],
        [-18, 18],
      ],
    ),
  ],
  card: [140, 140, (context, width, height) => card(context, width, height, PAPER, EDGE)],
  'night-card': [140, 140, (context, width, height) => card(context, width, height, DUSK, DUSK_EDGE)],
  button: [160, TOUCH, pill('#d98f3b', '#bb6d28')],
  'night-button': [160, TOUCH, pill('#3a4a78', '#2c3a60')],
};

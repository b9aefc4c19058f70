import { createCanvas } from '@napi-rs/canvas';
import { at, type Context, disc, type Paint, picture, TURN } from '../draw';
import { GLOW } from '../skin/paper';

/*
 * What the pictures of the player of binary story files share. It's seen beside works of every kind: quiet grounds in
 * night blue or paper, and amber for what the reader does.
 */

export const FONT = '"Noto Sans CJK SC", "PingFang SC", "Microsoft YaHei", sans-serif';

export const png = (width: number, height: number, paint: Paint): Buffer =>
  picture(width, height, paint, 'png');

/** For what fills the whole screen. */
export function jpeg(width: number, height: number, paint: Paint): Buffer {
  const canvas = createCanvas(width, height);
  paint(canvas.getContext('2d'), width, height);
  return canvas.toBuffer('image/jpeg', 88);
}

/** A line of text around a point. */
export function write(
  context: Context,
  text: string,
  x: number,
  y: number,
  size: number,
  colour: string,
  weight = 400,
): void {
  context.font = `${weight} ${size}px ${FONT}`;
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.fillStyle = colour;
  context.fillText(text, x, y);
}

/** The platform's sign, which is also what readers pay with. */
export function flower(context: Context, x: number, y: number, radius: number, colour = '#f08a8f'): void {
  at(context, x, y, () => {
    context.fillStyle = colour;
    for (let petal = 0; petal < 5; petal++) {
      const draw = () => {
        disc(context, 0, -radius * 0.55, radius * 0.42);
        context.fill();
      };
      at(context, 0, 0, draw, (petal * TURN) / 5);
    }
    context.fillStyle = GLOW[1];
    disc(context, 0, 0, radius * 0.29);
    context.fill();
  });
}

type Line = readonly (readonly [x: number, y: number])[];

/** Round-ended lines around a point. */
export function strokes(
  context: Context,
  x: number,
  y: number,
  width: number,
  colour: string,
  ...lines: Line[]
): void {
  context.strokeStyle = colour;
  context.lineWidth = width;
  context.lineCap = 'round';
  context.lineJoin = 'round';
  for (const line of lines) {
    context.beginPath();
    for (const point of line) context.lineTo(x + point[0], y + point[1]);
    context.stroke();
  }
}

export const crossOf = (reach: number): Line[] => [
  [
    [-reach, -reach],
    [reach, reach],
  ],
  [
    [reach, -reach],
    [-reach, reach],
  ],
];

import { createCanvas, type SKRSContext2D } from '@napi-rs/canvas';

export type Context = SKRSContext2D;
export type Paint = (context: Context, width: number, height: number) => void;

export const TURN = Math.PI * 2;

/** Steps of opacity that the eye doesn't tell apart in soft edges; without them the files were twice as large. */
const OPACITY_STEP = 15;

/** Paints a picture and answers the file. Soft colours are smallest as WebP, flat shapes look best as PNG. */
export function picture(width: number, height: number, paint: Paint, type: 'png' | 'webp' = 'webp'): Buffer {
  const canvas = createCanvas(width, height);
  const context = canvas.getContext('2d');
  paint(context, width, height);
  if (type === 'png') return canvas.toBuffer('image/png');
  const pixels = context.getImageData(0, 0, width, height);
  for (let at = 3; at < pixels.data.length; at += 4) {
    pixels.data[at] = Math.round(pixels.data[at] / OPACITY_STEP) * OPACITY_STEP;
  }
  context.putImageData(pixels, 0, 0);
  return canvas.toBuffer('image/webp', 75);
}

/** Chance that falls the same way in every run, so that unchanged pictures give unchanged files. */
export function chance(seed: number): () => number {
  let state = seed;
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 2 ** 32;
  };
}

/** Paints something at a place of its own, leaving the context as it was. */
export function at(context: Context, x: number, y: number, paint: () => void, turn = 0, scale = 1): void {
  context.save();
  context.translate(x, y);
  context.rotate(turn);
  context.scale(scale, scale);
  paint();
  context.restore();
}

export function upright(context: Context, height: number, ...colours: string[]): CanvasGradient {
  const gradient = context.createLinearGradient(0, 0, 0, height);
  for (const [i, colour] of colours.entries()) gradient.addColorStop(i / (colours.length - 1), colour);
  return gradient as unknown as CanvasGradient;
}

/** A round glow that fades to nothing at its edge. */
export function glow(context: Context, x: number, y: number, radius: number, ...colours: string[]): void {
  const gradient = context.createRadialGradient(x, y, 0, x, y, radius);
  for (const [i, colour] of colours.entries()) gradient.addColorStop(i / (colours.length - 1), colour);
  context.fillStyle = gradient;
  context.fillRect(x - radius, y - radius, radius * 2, radius * 2);
}

export function disc(context: Context, x: number, y: number, radius: number): void {
  context.beginPath();
  context.arc(x, y, radius, 0, TURN);
}

/** A cloud of overlapping balls on a flat foot, `width` wide and standing on y = 0. */
export function cloud(context: Context, width: number): void {
  context.beginPath();
  for (const [x, y, radius] of [
    [-0.36, -0.1, 0.1],
    [-0.2, -0.17, 0.15],
    [0.02, -0.23, 0.2],
    [0.22, -0.15, 0.14],
    [0.37, -0.09, 0.09],
  ]) {
    context.moveTo((x + radius) * width, y * width);
    context.arc(x * width, y * width, radius * width, 0, TURN);
  }
  context.roundRect(-0.46 * width, -0.18 * width, 0.92 * width, 0.18 * width, 0.09 * width);
  context.fill();
}

/** A range of hills, in shares of the picture's height: where it lies, and how far it rises and falls. */
export interface Hills {
  top: number;
  wave: number;
  colour: string;
}

/** Hills from edge to edge, and down to the ground. They begin at a turn of their own, so that ranges differ. */
export function drawHills(
  context: Context,
  width: number,
  height: number,
  { top, wave, colour }: Hills,
  { from, turns = 0.9, step = 12 }: { from: number; turns?: number; step?: number },
): void {
  context.fillStyle = colour;
  context.beginPath();
  context.moveTo(0, height);
  for (let x = 0; x <= width; x += step) {
    context.lineTo(x, height * (top + wave * Math.sin((x / width) * TURN * turns + from)));
  }
  context.lineTo(width, height);
  context.fill();
}

/** A shape as round at its ends as it's high. */
export const pill =
  (...colours: string[]): Paint =>
  (context, width, height) => {
    context.fillStyle = upright(context, height, ...colours);
    context.beginPath();
    context.roundRect(0, 0, width, height, height / 2);
    context.fill();
  };

import { type Canvas, createCanvas, Path2D } from '@napi-rs/canvas';
import type { Context } from '../draw';
import { MIST } from './palette';

/*
 * What the pictures of the late bowl are painted with: flat shapes first, then the light that falls on them.
 */

export const WIDTH = 1280;
export const HEIGHT = 720;

export const SERIF = "'Noto Serif CJK SC', serif";
export const SANS = "'Noto Sans CJK SC', sans-serif";

/** A canvas with something on it. */
export function sheet(width: number, height: number, paint: (context: Context) => void): Canvas {
  const canvas = createCanvas(width, height);
  paint(canvas.getContext('2d'));
  return canvas;
}

const QUALITY = 84;
export const photograph = (canvas: Canvas) => canvas.toBuffer('image/webp', QUALITY);

/** An area by its outline, written as in SVG. */
export function fill(context: Context, outline: string, colour: string | CanvasGradient): void {
  context.fillStyle = colour as string;
  context.fill(new Path2D(outline));
}

/** A round-ended line. */
export function line(context: Context, way: string, colour: string, width: number): void {
  context.strokeStyle = colour;
  context.lineWidth = width;
  context.lineCap = 'round';
  context.lineJoin = 'round';
  context.stroke(new Path2D(way));
}

export function ellipse(
  context: Context,
  x: number,
  y: number,
  rx: number,
  ry: number,
  colour: string | CanvasGradient,
): void {
  context.beginPath();
  context.ellipse(x, y, rx, ry, 0, 0, Math.PI * 2);
  context.fillStyle = colour as string;
  context.fill();
}

export function box(
  context: Context,
  x: number,
  y: number,
  width: number,
  height: number,
  colour: string | CanvasGradient,
  radius = 0,
): void {
  context.beginPath();
  context.roundRect(x, y, width, height, radius);
  context.fillStyle = colour as string;
  context.fill();
}

/** Colours from one height to another. */
export function fading(context: Context, from: number, to: number, ...colours: string[]): CanvasGradient {
  const gradient = context.createLinearGradient(0, from, 0, to);
  for (const [at, colour] of colours.entries()) gradient.addColorStop(at / (colours.length - 1), colour);
  return gradient as unknown as CanvasGradient;
}

/** "#rrggbb" with an opacity from 0 to 1. */
export const sheer = (colour: string, opacity: number) =>
  colour +
  Math.round(opacity * 255)
    .toString(16)
    .padStart(2, '0');

/** Light around a lamp; it makes brighter whatever lies there. */
export function shine(
  context: Context,
  x: number,
  y: number,
  radius: number,
  colour: string,
  strength: number,
): void {
  const gradient = context.createRadialGradient(x, y, 0, x, y, radius);
  // It falls off quickly at first, as lamps do.
  for (const [at, share] of [
    [0, 1],
    [0.12, 0.62],
    [0.3, 0.28],
    [0.6, 0.08],
    [1, 0],
  ])
    gradient.addColorStop(at, sheer(colour, strength * share));
  context.save();
  context.globalCompositeOperation = 'screen';
  context.fillStyle = gradient;
  context.fillRect(x - radius, y - radius, radius * 2, radius * 2);
  context.restore();
}

export function within(context: Context, outline: string, paint: () => void): void {
  context.save();
  context.clip(new Path2D(outline));
  paint();
  context.restore();
}

export interface Light {
  colour: string;
  /** Where it comes from: pixels by which it reaches round the edges. */
  x: number;
  y: number;
  strength: number;
}

/** Light that only catches the edges of what is painted. */
function catchEdges(canvas: Canvas, { colour, x, y, strength }: Light): Canvas {
  return sheet(canvas.width, canvas.height, context => {
    context.drawImage(canvas, 0, 0);
    context.globalCompositeOperation = 'source-in';
    context.fillStyle = colour;
    context.fillRect(0, 0, canvas.width, canvas.height);
    context.globalCompositeOperation = 'destination-out';
    context.filter = 'blur(3px)';
    context.drawImage(canvas, -x, -y);
    context.filter = 'none';
    context.globalCompositeOperation = 'destination-in';
    context.globalAlpha = strength;
    context.drawImage(canvas, 0, 0);
  });
}

/** The rain's cold light behind people, and the stall's warm one in front of them. */
export function lit(canvas: Canvas, lights: readonly Light[], shade?: (context: Context) => void): Canvas {
  const edges = lights.map(light => catchEdges(canvas, light));
  return sheet(canvas.width, canvas.height, context => {
    context.drawImage(canvas, 0, 0);
    context.globalCompositeOperation = 'source-atop';
    shade?.(context);
    context.globalCompositeOperation = 'source-atop';
    for (const edge of edges) context.drawImage(edge, 0, 0);
  });
}

export const behind: Light = { colour: MIST, x: -7, y: -3, strength: 0.75 };

/** Words in the middle of a point. */
export function write(
  context: Context,
  text: string,
  x: number,
  y: number,
  size: number,
  colour: string,
  { font = SERIF, weight = 'bold', align = 'center' as CanvasTextAlign, spacing = 0 } = {},
): void {
  context.font = `${weight} ${size}px ${font}`;
  context.fillStyle = colour;
  context.textAlign = align;
  context.textBaseline = 'middle';
  context.letterSpacing = `${spacing}px`;
  context.fillText(text, x, y);
  context.letterSpacing = '0px';
}

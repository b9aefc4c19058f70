import type { PathMask } from '../HostApi';

const DEGREES = Math.PI / 180;

type Draw = (context: CanvasRenderingContext2D, values: readonly never[]) => void;

/** What a path description may ask for. Angles come in degrees. */
const COMMANDS: Record<string, Draw> = {
  save: context => context.save(),
  restore: context => context.restore(),
  beginPath: context => context.beginPath(),
  closePath: context => context.closePath(),
  stroke: context => context.stroke(),
  fill: context => context.fill(),
  clip: context => context.clip(),
  moveTo: (context, [x, y]) => context.moveTo(x, y),
  lineTo: (context, [x, y]) => context.lineTo(x, y),
  rect: (context, [x, y, width, height]) => context.rect(x, y, width, height),
  arc: (context, [x, y, radius, start, end, counterclockwise]) =>
    context.arc(x, y, radius, start * DEGREES, end * DEGREES, counterclockwise),
  lineWidth: (context, [width]) => {
    context.lineWidth = width;
  },
  strokeStyle: (context, [color]) => {
    context.strokeStyle = color;
  },
  fillStyle: (context, [color]) => {
    context.fillStyle = color;
  },
};

/** Draws a path description on a canvas of the size that it names first; unknown commands are passed by. */
export function drawPath(
  { paths }: PathMask,
  createCanvas: (width: number, height: number) => HTMLCanvasElement,
): HTMLCanvasElement {
  const [, width, height] = paths.find(([command]) => command === 'setSize') ?? [];
  const canvas = createCanvas(Math.ceil(Number(width)) || 1, Math.ceil(Number(height)) || 1);
  const context = canvas.getContext('2d')!;
  for (const [command, ...values] of paths) COMMANDS[command]?.(context, values as never[]);
  return canvas;
}

import type { CanvasElement } from '../host/scene/CanvasElement';
import type { Stage } from '../tests/kit/Stage';

/** Milliseconds of a frame, and of the same picture drawn by PixiJS alone. */
export type Times = [frame: number, picture: number];

/** Runs the stage's next frame and draws it once more. */
export async function timeFrame({ stage: { host, machine } }: { stage: Stage }): Promise<Times> {
  while (machine.clock.fireTimer()) await machine.settled();
  const canvas = host.canvases[0] as CanvasElement;
  const start = performance.now();
  machine.clock.drawFrame();
  const middle = performance.now();
  host.painter.draw(canvas.view, canvas.surface.canvas);
  const end = performance.now();
  await machine.settled();
  return [middle - start, end - middle];
}

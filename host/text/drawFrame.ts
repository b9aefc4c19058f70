import type { Rectangle, TextureSource } from 'pixi.js';

/** Draws a part of a picture on a bare canvas. The part is told in the player's pixels, of which a picture may have several. */
export function drawFrame(
  context: CanvasRenderingContext2D,
  { resource, resolution }: TextureSource,
  part: Rectangle,
  x: number,
  y: number,
  width: number,
  height: number,
): void {
  const { x: left, y: top, width: across, height: down } = part;
  const inPicture = [left, top, across, down].map(length => length * resolution) as [
    number,
    number,
    number,
    number,
  ];
  context.drawImage(resource, ...inPicture, x, y, width, height);
}

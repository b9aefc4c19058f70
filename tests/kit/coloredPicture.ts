import { createCanvas } from '@napi-rs/canvas';

/** A PNG of one colour, for `files`: `{ 'door.png': coloredPicture('#c33', 200, 300) }`. */
export function coloredPicture(color: string, width = 100, height = 100): Uint8Array {
  const canvas = createCanvas(width, height);
  const context = canvas.getContext('2d');
  context.fillStyle = color;
  context.fillRect(0, 0, width, height);
  return canvas.toBuffer('image/png');
}

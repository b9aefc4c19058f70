import { type Canvas, createCanvas, Image } from '@napi-rs/canvas';

/** A picture in another size, as a photograph; black where there is none. */
export const shrink = (picture: string | Uint8Array, width: number, height: number): Uint8Array =>
  drawSmall(picture, width, height).toBuffer('image/jpeg');

interface Caption {
  lines: readonly string[];
  /** As a canvas takes it. */
  font: string;
  colour: string;
  lineHeight: number;
  /** Pixels, the margins at both sides included. */
  width: number;
  margin: number;
}

/** The same with a text beside it. */
export function captioned(
  picture: string | Uint8Array,
  { width, height }: { width: number; height: number },
  caption: Caption,
): Uint8Array {
  const canvas = createCanvas(Math.round(width + caption.width), Math.round(height));
  const context = canvas.getContext('2d');
  context.drawImage(drawSmall(picture, width, height), 0, 0);
  context.font = caption.font;
  context.fillStyle = caption.colour;
  context.textBaseline = 'middle';
  const { lines, lineHeight, margin } = caption;
  for (const [at, line] of lines.entries()) {
    context.fillText(line, width + margin, height / 2 + (at - (lines.length - 1) / 2) * lineHeight);
  }
  return canvas.toBuffer('image/png');
}

function drawSmall(picture: string | Uint8Array, width: number, height: number): Canvas {
  const canvas = createCanvas(Math.round(width), Math.round(height));
  const image = new Image();
  image.src = Buffer.from(picture);
  if (image.width > 0) canvas.getContext('2d').drawImage(image, 0, 0, canvas.width, canvas.height);
  return canvas;
}

import { createCanvas, Image, Path2D } from '@napi-rs/canvas';
import { type CloseUp, type CloseUps, SHAPES } from './closeUps';
import { type Size, unitsOf } from './drawings';

function load(picture: string | Uint8Array): Image {
  const image = new Image();
  image.src = Buffer.from(picture);
  return image;
}

/** In pixels; of a drawing, in its own units. */
export const sizeOf = (picture: Uint8Array): Size =>
  unitsOf(Buffer.from(picture).toString()) ?? load(picture);

/** The part of a photograph or painting as a picture of its own. */
export function cutCloseUp(picture: Uint8Array, kind: CloseUp, { ground, ...parts }: CloseUps): Uint8Array {
  const { w, h, outline } = SHAPES[kind];
  const [x, y, width] = parts[kind]!;
  const canvas = createCanvas(w, h);
  const context = canvas.getContext('2d');
  context.clip(new Path2D(outline));
  if (kind === 'face' && ground) {
    context.fillStyle = ground;
    context.fillRect(0, 0, w, h);
  }
  context.drawImage(load(picture), x, y, width, (width * h) / w, 0, 0, w, h);
  return canvas.toBuffer('image/png');
}

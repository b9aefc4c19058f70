import { createCanvas, Image, Path2D } from '@napi-rs/canvas';
import { type CloseUp, type CloseUps, SHAPES } from './closeUps';
import { type Size, sizeOf as sizeOfDrawing, unitsOf } from './drawings';

function load(picture: string | Uint8Array): Image {
  const image = new Image();
  image.src = Buffer.from(picture);
  return image;
}

/** How large a picture is shown; pixels. */
export const sizeOf = (picture: string | Uint8Array): Size =>
  sizeOfDrawing(Buffer.from(picture).toString()) ?? load(picture);

/** The same in the units in which its parts are told: a drawing has its own. */
export const partsOf = (picture: Uint8Array): Size =>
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

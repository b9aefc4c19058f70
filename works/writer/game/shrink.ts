import { createCanvas, Image } from '@napi-rs/canvas';

/** A picture in another size, as a photograph; black where there is none. */
export function shrink(picture: string | Uint8Array, width: number, height: number): Uint8Array {
  const canvas = createCanvas(Math.round(width), Math.round(height));
  const image = new Image();
  image.src = Buffer.from(picture);
  if (image.width > 0) canvas.getContext('2d').drawImage(image, 0, 0, canvas.width, canvas.height);
  return canvas.toBuffer('image/jpeg');
}

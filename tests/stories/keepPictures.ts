import { mkdirSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createCanvas, ImageData } from '@napi-rs/canvas';

interface Size {
  width: number;
  height: number;
}

const PICTURES = join(tmpdir(), 'stories');

/** Writes what was seen first, and what was found later, to files for people to look at. Answers their paths. */
export function keepPictures(name: string, pictures: readonly (Buffer | undefined)[], size: Size): string[] {
  mkdirSync(PICTURES, { recursive: true });
  return pictures.flatMap((picture, at) => {
    if (!picture) return [];
    const path = join(PICTURES, `${name}-${at === 0 ? 'read' : 'loaded'}.png`);
    writeFileSync(path, pngOf(picture, size));
    return path;
  });
}

function pngOf(pixels: Buffer, { width, height }: Size): Buffer {
  const canvas = createCanvas(width, height);
  canvas.getContext('2d').putImageData(new ImageData(new Uint8ClampedArray(pixels), width, height), 0, 0);
  return canvas.toBuffer('image/png');
}

// Reads stories for `npm run stories`, one after another, in a process of its own.
import { mkdirSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createCanvas, ImageData } from '@napi-rs/canvas';
import type { Story } from './Story';
import { type Failure, StoryCheck, screenOf } from './StoryCheck';

export interface Task {
  story: Story;
  /** How many moments are tried. */
  moments: number;
  withHurry?: boolean;
}

/** What is told of a failure; the pictures are files. */
export interface Report {
  moment: string;
  differences: string[];
}

const PICTURES = join(tmpdir(), 'stories');

function report({ moment, differences, pictures = [] }: Failure, story: Story): Report {
  mkdirSync(PICTURES, { recursive: true });
  const files = pictures.flatMap((picture, at) => {
    if (!picture) return [];
    const path = join(PICTURES, `${story.seed}-${at === 0 ? 'read' : 'loaded'}.png`);
    writeFileSync(path, pngOf(picture, screenOf(story)));
    return path;
  });
  return { moment, differences: [...differences, ...files] };
}

function pngOf(pixels: Buffer, { width, height }: ReturnType<typeof screenOf>): Buffer {
  const canvas = createCanvas(width, height);
  canvas.getContext('2d').putImageData(new ImageData(new Uint8ClampedArray(pixels), width, height), 0, 0);
  return canvas.toBuffer('image/png');
}

process.on('message', async ({ story, moments, withHurry }: Task) => {
  const failure = await new StoryCheck(story).run(moments, withHurry);
  process.send!(failure ? report(failure, story) : null);
});

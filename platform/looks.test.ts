import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { environment } from '../src/engine/config/environment';
import type { AtlasRect } from '../src/engine/corePack/file/UIData';
import { settings } from './settings';

const fileOf = (path: string) => readFileSync(settings.folders['/ui/'] + path.replace(/^ui|\?.*/g, ''));

/** All rectangles of a description, however deep they lie. */
function rectsIn(look: unknown): AtlasRect[] {
  if (typeof look !== 'object' || look === null) return [];
  const rect = look as AtlasRect;
  return 'h' in rect && 'y' in rect ? [rect] : Object.values(look).flatMap(rectsIn);
}

const { modes, ending } = environment.looks;

test.each([...Object.values(modes), ending])('the parts of $src lie in its picture', look => {
  const { src, pic } = look!;
  const header = fileOf(pic);
  const [width, height] = [header.readUInt32BE(16), header.readUInt32BE(20)];
  expect(pic).toContain(`relaywh=${width}x${height}`);
  const rects = rectsIn(JSON.parse(String(fileOf(src))));
  expect(rects.length).toBeGreaterThan(0);
  for (const { x, y, w, h } of rects) {
    expect(x + w).toBeLessThanOrEqual(width);
    expect(y + h).toBeLessThanOrEqual(height);
  }
});

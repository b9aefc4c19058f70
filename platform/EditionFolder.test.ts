import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EditionFolder } from './EditionFolder';

let folder: string;
const told = [vi.spyOn(console, 'error'), vi.spyOn(console, 'warn')];

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'editions-'));
  for (const spy of told) spy.mockReset().mockReturnValue();
});
afterEach(() => rmSync(folder, { recursive: true }));

/** Starts a work, and answers what it found of its last edition. */
function startAt(path: string, edition: object): object | undefined {
  let found: object | undefined;
  new EditionFolder(path).goOn('7', former => {
    found = former;
    return edition;
  });
  return found;
}

it('keeps each edition for the next start', () => {
  const path = join(folder, 'editions');
  const found = [1, 2, 3].map(chapter => startAt(path, { chapter }));
  expect(found).toEqual([undefined, { chapter: 1 }, { chapter: 2 }]);
  expect(readdirSync(path)).toEqual(['7.json']);
});

it.each(['{"chapters":[{"id":"1","na', '', 'null'])('sets a list aside that it can’t read: %s', broken => {
  writeFileSync(join(folder, '7.json'), broken);
  expect([startAt(folder, { chapter: 1 }), startAt(folder, {})]).toEqual([undefined, { chapter: 1 }]);
  expect(readFileSync(join(folder, '7.json.broken'), 'utf8')).toBe(broken);
  expect(told[0]).toHaveBeenCalledWith(expect.stringContaining('7.json.broken'));
});

it('the work starts where no edition can be kept, and its author hears of it', () => {
  const file = join(folder, 'file');
  writeFileSync(file, '');
  expect(startAt(join(file, 'editions'), {})).toBeUndefined();
  expect(told[1]).toHaveBeenCalledWith(expect.stringContaining("can't be written"));
});

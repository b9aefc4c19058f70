import { cpSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { environment } from '../src/engine/config/environment';
import { lateBowl } from '../works/lateBowl';
import { workNumber } from './workNumber';

const sample = (name: string) => fileURLToPath(new URL(`../works/${name}.ts`, import.meta.url));
let folder: string;

beforeAll(() => {
  folder = mkdtempSync(join(tmpdir(), 'works-'));
});

afterAll(() => rmSync(folder, { recursive: true }));

it('samples keep the numbers under which readers have saves', () => {
  expect(String(workNumber(sample('snowyNight')).index)).toBe(environment.work.project_id);
  const { index, guid } = lateBowl;
  expect(workNumber(sample('lateBowl'))).toEqual({ index, guid });
});

it('every file is a work of its own, whatever it says', () => {
  const mine = join(folder, 'lateBowl.ts');
  const copy = join(folder, 'copy.ts');
  for (const file of [mine, copy]) cpSync(sample('lateBowl'), file);
  const files = [...['snowyNight', 'lastFerry', 'lateBowl', 'everything'].map(sample), mine, copy];
  const numbers = files.map(workNumber);
  expect(new Set(numbers.map(({ index }) => index)).size).toBe(files.length);
  expect(new Set(numbers.map(({ guid }) => guid)).size).toBe(files.length);
  expect(numbers.filter(({ index }) => !Number.isSafeInteger(index))).toEqual([]);

  writeFileSync(mine, 'edited');
  symlinkSync(folder, join(folder, 'link'), 'junction');
  expect([mine, join(folder, 'link/lateBowl.ts')].map(workNumber)).toEqual([numbers[4], numbers[4]]);
});

import { mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { checkWork } from '../../works/writer/checkWork';
import type { Work } from '../../works/writer/Work';
import { openWork, type WorkReader } from '../kit/WorkReader';

/** Pixels of the screen. */
const TIN = { x: 540, y: 790 };

const repository = fileURLToPath(new URL('../..', import.meta.url));
const folder = mkdtempSync(join(tmpdir(), 'author-'));
let lighthouse: Work;
let reader: WorkReader;

beforeAll(async () => {
  const examples = readFileSync(join(repository, 'README.md'), 'utf8').matchAll(/```ts\n(.*?)```/gs);
  const story = [...examples].map(([, example]) => example).join('\n');
  for (const part of ['writer', 'lastFerry'])
    symlinkSync(join(repository, 'works', part), join(folder, part), 'junction');
  const path = join(folder, 'lighthouse.ts');
  writeFileSync(path, story);
  ({ lighthouse } = await import(path));
});
afterEach(() => reader.close());
afterAll(() => rmSync(folder, { recursive: true }));

it('the examples of the README tell one story together', async () => {
  const warn = vi.spyOn(console, 'warn');
  checkWork(lighthouse);
  expect(warn).not.toHaveBeenCalled();
  reader = await openWork(lighthouse, { withoutViews: true });
  expect(await reader.read('Climb', '0')).toContain('The lamp turns again.');
  expect(reader.hasEnded).toBe(true);
});

it('the shop of the README sells crackers', async () => {
  reader = await openWork(lighthouse, { drawsOnDemand: true });
  const { stage } = reader;
  while (reader.options().length === 0) await reader.tap();
  await reader.choose('Wait for morning');
  while (!stage.sees('5 coins, tins of crackers: 0')) await reader.tap();
  await stage.tap(TIN.x, TIN.y);
  await reader.until(() => stage.sees('3 coins, tins of crackers: 1'));
  await reader.tapText('Back to the pier');
  await reader.until(() => reader.line() === 'Breakfast: 1.');
});

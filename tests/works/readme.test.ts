import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { checkWork } from '../../works/writer/checkWork';
import type { Work } from '../../works/writer/Work';
import { authorsFolder, WORKS } from '../kit/authorsFolder';
import { openWork, type WorkReader } from '../kit/WorkReader';

/** Pixels of the screen. */
const TIN = { x: 540, y: 790 };

const README = new URL('../../README.md', import.meta.url);
const folder = authorsFolder();
let lighthouse: Work;
let reader: WorkReader;

beforeAll(async () => {
  const examples = readFileSync(README, 'utf8').matchAll(/```ts\n(.*?)```/gs);
  const story = [...examples].map(([, example]) => example).join('\n');
  const path = join(folder, 'lighthouse.ts');
  writeFileSync(path, story.replaceAll("'./", `'${WORKS}/`));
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

/*
 * Joins the TypeScript examples of the README into one module, imports it as a work and plays it.
 * The module lies in a temporary folder with the pictures and the sound it needs, which is removed
 * after all tests. Each test opens a reader of its own, which is closed after it.
 */
import {
  copyFileSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { checkWork } from '../works/writer/checkWork';
import type { Work } from '../works/writer/Work';
import { rectangle } from './kit/svg';
import { openWork, type WorkReader } from './kit/WorkReader';

/** Pixels of the screen. */
const CAN = { x: 400, y: 780 };

const repository = fileURLToPath(new URL('..', import.meta.url));
const folder = mkdtempSync(join(tmpdir(), 'author-'));
let lighthouse: Work;
let reader: WorkReader;

beforeAll(async () => {
  const examples = readFileSync(join(repository, 'README.md'), 'utf8').matchAll(/```ts\n(.*?)```/gs);
  // The order of the README is kept, so an example can use what an earlier one has declared.
  const story = [...examples].map(([, example]) => example).join('\n');
  mkdirSync(join(folder, 'lighthouse'));
  symlinkSync(join(repository, 'works/writer'), join(folder, 'writer'));
  // Whatever SVG the examples name gets a plain rectangle; a name found twice is just written
  // again.
  for (const [picture] of story.matchAll(/[\w-]+\.svg/g)) {
    writeFileSync(join(folder, 'lighthouse', picture), rectangle('#7f93c4', 200));
  }
  copyFileSync(join(repository, 'works/snowyNight/knock.mp3'), join(folder, 'lighthouse/thunder.mp3'));
  const path = join(folder, 'lighthouse.ts');
  writeFileSync(path, story);
  ({ lighthouse } = await import(path));
});
afterEach(() => reader.close());
// This removes the link to `works/writer`, not the folder that it points to.
afterAll(() => rmSync(folder, { recursive: true }));

it('the examples of the README tell one story together', async () => {
  const warn = vi.spyOn(console, 'warn');
  checkWork(lighthouse);
  expect(warn).not.toHaveBeenCalled();
  reader = await openWork(lighthouse, { withoutViews: true });
  expect(await reader.read('Climb', '0')).toContain('The lamp turns again.');
  expect(reader.hasEnded).toBe(true);
});

it('the shop of the README sells oil', async () => {
  reader = await openWork(lighthouse, { drawsOnDemand: true });
  const { stage } = reader;
  while (reader.options().length === 0) await reader.tap();
  await reader.choose('Wait for morning');
  // Taps on until the shop shows its first count; buying one can then takes 2 of the 5 coins.
  while (!stage.sees('5 coins, 0 cans of oil')) await reader.tap();
  await stage.tap(CAN.x, CAN.y);
  await reader.until(() => stage.sees('3 coins, 1 cans of oil'));
  await reader.tapText('Up to the lamp');
  await reader.until(() => reader.line() === '1 cans will do.');
});

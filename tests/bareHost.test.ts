import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createContext, runInContext } from 'node:vm';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { MemoryStore } from '../host/node/MemoryStore';
import { buildEngine } from '../scripts/build';
import { environment } from '../src/engine/config/environment';
import { SALInterface } from '../src/engine/sal/SALInterface';
import { Work } from '../works/writer/Work';
import type { Stage } from './kit/Stage';
import { openStageFor } from './kit/WorkReader';

let folder: string;
let engine: string;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'engine-'));
  engine = readFileSync(await buildEngine(folder), 'utf8');
}, 60_000);

afterAll(() => rmSync(folder, { recursive: true }));

/** Starts the engine as an app's script host does, which has the language and the host functions alone. */
function startEngine({ host: { api } }: Stage): void {
  const functions = Object.entries(api).filter(([name]) => name in SALInterface);
  const scope = createContext(Object.fromEntries(functions));
  // Node adds these to the language.
  runInContext('delete globalThis.console; delete globalThis.WebAssembly', scope);
  expect(runInContext('Object.keys(globalThis)', scope)).toHaveLength(functions.length);
  runInContext(engine, scope);
  scope.startRun(1080, 1920, 'android');
}

it('the engine reads and keeps a story where there is nothing but the language and a host', async () => {
  const work = new Work('雪夜');
  // It takes the place of the one that is packaged with the player.
  work.id = environment.work.project_id;
  work.version = environment.work.w_ver;
  const fox = work.role('狐狸', { stands: 'left' });
  work.chapter('门').tells('谁在门外?', fox.says('是我🦊'), '门开了。');
  const store = new MemoryStore();

  const evening = await openStageFor(work, { store });
  startEngine(evening);
  await evening.until(() => evening.sees('谁在门外?'));
  while (!evening.sees('门开了。')) await evening.tap(540, 1400);
  evening.close();

  const nextEvening = await openStageFor(work, { store });
  startEngine(nextEvening);
  // The last line that was read.
  await nextEvening.until(() => nextEvening.sees('是我🦊'));
  nextEvening.close();
});

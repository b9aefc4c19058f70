import { spawnSync } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { prepareTests } from '../scripts/prepareTests';
import { clearUpper } from '../tests/kit/fakeUpper';
import { measureInBrowser } from './browser';
import { measureButtons } from './buttons';
import { measureChapters } from './chapters';
import { measureConditions } from './conditions';
import { describe, type Figure } from './Figure';
import { measureGame } from './game';
import { measureHour } from './hour';
import { measureLists } from './lists';
import { measureMemory } from './memory';
import { measureLongChapters, measureModes } from './modes';
import { measureRichText } from './richText';
import { measureSaves } from './saves';
import { measureScripts } from './scripts';
import { measureStart } from './start';
import { measureWidgets } from './widgets';

const suites: Record<string, () => Promise<Figure[]>> = {
  browser: measureInBrowser,
  start: measureStart,
  memory: measureMemory,
  chapters: measureChapters,
  conditions: measureConditions,
  richText: measureRichText,
  scripts: measureScripts,
  modes: measureModes,
  buttons: measureButtons,
  longChapters: measureLongChapters,
  widgets: measureWidgets,
  lists: measureLists,
  saves: measureSaves,
  hour: measureHour,
  game: measureGame,
};

/** Each suite runs in a process of its own, so that none finds what another has left. */
function runAll(): void {
  const missing = prepareTests();
  for (const line of missing) console.error(line);
  if (missing.length > 0) process.exit(1);
  for (const name of Object.keys(suites)) {
    const file = fileURLToPath(import.meta.url);
    const { status } = spawnSync(process.execPath, [...process.execArgv, file, name], { stdio: 'inherit' });
    if (status !== 0) process.exitCode = 1;
  }
}

async function run(name: string): Promise<void> {
  // Some suites measure a part alone; the player brings up the rest itself.
  clearUpper();
  // The player puts a console of its own in place.
  const { log } = console;
  for (const figure of await suites[name]()) log(describe(figure));
  process.exit(0);
}

const [name] = process.argv.slice(2);
if (name) await run(name);
else runAll();

import { afterEach, expect, it } from 'vitest';
import { commandRegistry } from '../../src/engine/corePack/core/cmdEvent/commandRegistry';
import { registerCommands } from '../../src/engine/corePack/core/cmdEvent/registerCommands';
import { registerPerformances } from '../../src/engine/corePack/core/cmdEvent/registerPerformances';
import { registerValueCommands } from '../../src/engine/corePack/core/cmdEvent/registerValueCommands';
import { coins, everything, mood, visits } from '../../works/everything';
import { openWork, type WorkReader } from '../kit/WorkReader';

let reader: WorkReader | undefined;

afterEach(() => {
  reader?.close();
  reader = undefined;
});

const ISLAND = ['Look', 'Stop', 'Turn back', 'Rest', 'Dig', '1'];

it.each([
  { ending: 'Home.', isPacked: false, choices: ['Sail', ...ISLAND, 'Home'], end: 15 },
  { ending: 'The sea is wide.', isPacked: true, choices: ['Sail', ...ISLAND, 'Adrift'], end: 15 },
  // It comes as soon as the coins are there, in the middle of the chapter.
  { ending: 'Rich at last.', isPacked: false, choices: ['Find a treasure'], end: 100 },
])('everything that a script can do leads to "$ending"', async way => {
  const { ending, isPacked, choices, end } = way;
  reader = await openWork(everything, { isPacked, withoutViews: true });
  const lines = await reader.read(...choices);
  expect(lines).toContain(ending);
  expect([coins, mood, visits].map(value => Number(reader?.value(value)))).toEqual([end, 45, 1]);
  expect(reader.hasEnded).toBe(true);
});

it('loops, branches, gestures and detours are told in their order', async () => {
  reader = await openWork(everything, { withoutViews: true });
  const lines = await reader.read('Sail', ...ISLAND, 'Adrift');
  expect(lines).toContain('Of ten coins that the purse holds, seven: 7.');
  expect(lines.slice(lines.indexOf('Round 1.'))).toEqual([
    ...['Round 1.', 'The first.', 'Round 2.', 'Another.', 'Sand.', 'Another.'],
    ...['A cave!', 'It is dark.', 'There is the light.', 'Out again.', 'Hole 4.'],
    ...['Swiped.', 'No advert.', 'A letter has come.', 'Come home.', 'Ben has left.', 'I will.'],
    ...['The tide turns.', 'Time to go.', 'The sea is wide.'],
  ]);
});

it('no command is left out', () => {
  for (const register of [registerCommands, registerValueCommands, registerPerformances]) register();
  const scripts = JSON.stringify(everything.chapters.map(({ script }) => script));
  const used = new Set([...scripts.matchAll(/"code":(\d+)/g)].map(([, code]) => Number(code)));
  const missing = [...commandRegistry.keys()].filter(code => !used.has(code));
  expect(missing, 'not told in works/everything.ts').toEqual([]);
});

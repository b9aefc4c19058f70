import { afterEach, expect, it } from 'vitest';
import { coins, everything, mood, visits } from '../works/everything';
import { openWork, type WorkReader } from './kit/WorkReader';

let reader: WorkReader;

afterEach(() => reader.close());

const ISLAND = ['Look', 'Stop', 'Turn back', 'Rest', 'Dig', '1'];

it.each([
  { ending: 'Home.', isPacked: false, choices: ['Sail', ...ISLAND, 'Home'], end: 15 },
  { ending: 'The sea is wide.', isPacked: true, choices: ['Sail', ...ISLAND, 'Adrift'], end: 15 },
  // It comes as soon as the coins are there, in the middle of the chapter.
  { ending: 'Rich at last.', isPacked: false, choices: ['Find a treasure'], end: 100 },
])('everything that a script can do leads to "$ending"', { timeout: 30_000 }, async way => {
  const { ending, isPacked, choices, end } = way;
  reader = await openWork(everything, { isPacked, withoutViews: true });
  const lines = await reader.read(...choices);
  expect(lines).toContain(ending);
  expect([coins, mood, visits].map(value => Number(reader.value(value)))).toEqual([end, 45, 1]);
  expect(reader.hasEnded).toBe(true);
});

it('loops, branches, gestures and detours are told in their order', { timeout: 30_000 }, async () => {
  reader = await openWork(everything, { withoutViews: true });
  const lines = await reader.read('Sail', ...ISLAND, 'Adrift');
  expect(lines.slice(lines.indexOf('Round 1.'))).toEqual([
    ...['Round 1.', 'The first.', 'Round 2.', 'Another.', 'Sand.', 'Another.'],
    ...['A cave!', 'It is dark.', 'There is the light.', 'Out again.', 'Hole 4.'],
    ...['Swiped.', 'No advert.', 'A letter has come.', 'Come home.', 'Ben has left.', 'I will.'],
    ...['The tide turns.', 'Time to go.', 'The sea is wide.'],
  ]);
});

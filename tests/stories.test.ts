/*
 * Checks written stories in two ways. A few seeds are played, and every moment is compared with
 * its load; a hundred more are only written, to see that their scripts hold each command that the
 * work "everything" uses.
 */
import { expect, it } from 'vitest';
import { everything } from '../works/everything';
import type { Work } from '../works/writer/Work';
import { Author } from './stories/Author';
import { sourceOf, workOf } from './stories/Story';
import { StoryCheck } from './stories/StoryCheck';

const MOMENTS = 8;
/** Stories that are only written. */
const MANY = 100;

/** Together they use nearly all that stories are written with. `npm run stories` reads new ones. */
const SEEDS = [23, 259, 488, 236];

it.each(SEEDS)('every moment of a story equals its load: seed %i', async seed => {
  const story = new Author(seed).write();
  // A run without a difference gives nothing, hence the empty object; on failure the message holds
  // the moment and the story's source.
  const { moment, differences } = (await new StoryCheck(story).run(MOMENTS)) ?? {};
  expect(differences, `${moment}\n${sourceOf(story)}`).toBeUndefined();
});

const codesOf = ({ chapters }: Work) => {
  const scripts = JSON.stringify(chapters.map(({ script }) => script));
  // Searching the serialized text also finds commands nested deep within others.
  return [...scripts.matchAll(/"code":(\d+)/g)].map(([, code]) => Number(code));
};

it('together the stories use every command', () => {
  const told = new Set(
    Array.from({ length: MANY }, (_, seed) => codesOf(workOf(new Author(seed).write()))).flat(),
  );
  const missing = codesOf(everything).filter(code => !told.has(code));
  expect(missing, 'not told in tests/stories/everywhere.ts').toEqual([]);
});

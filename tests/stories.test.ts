import { expect, it } from 'vitest';
import { Author } from './stories/Author';
import { sourceOf } from './stories/Story';
import { StoryCheck } from './stories/StoryCheck';

const MOMENTS = 8;

/** Together they use all that stories are written with. `npm run stories` reads new ones. */
const SEEDS = [1, 12, 28, 60];

it.each(SEEDS)('every moment of a story equals its load: seed %i', async seed => {
  const story = new Author(seed).write();
  const { moment, differences } = (await new StoryCheck(story).run(MOMENTS)) ?? {};
  expect(differences, `${moment}\n${sourceOf(story)}`).toBeUndefined();
});

// Reads stories for `npm run stories`, one after another, in a process of its own.
import { keepPictures } from './keepPictures';
import type { Story } from './Story';
import { type Failure, StoryCheck, screenOf } from './StoryCheck';

export interface Task {
  story: Story;
  /** How many moments are tried. */
  moments: number;
  withHurry?: boolean;
}

/** What is told of a failure; the pictures are files. */
export interface Report {
  moment: string;
  differences: string[];
}

function report({ moment, differences, pictures = [] }: Failure, story: Story): Report {
  return {
    moment,
    differences: [...differences, ...keepPictures(String(story.seed), pictures, screenOf(story))],
  };
}

process.on('message', async ({ story, moments, withHurry }: Task) => {
  const failure = await new StoryCheck(story).run(moments, withHurry);
  process.send!(failure ? report(failure, story) : null);
});

import { expect } from 'vitest';
import type { Work } from '../../works/writer/Work';
import { openWork } from './WorkReader';

/** Whims that are the same in every run: a linear congruence over 31 bits. */
function whims(evening: number): (count: number) => number {
  let state = evening;
  return count => {
    state = (state * 1103515245 + 12345) % 2 ** 31;
    return Math.floor((state / 2 ** 31) * count);
  };
}

/** Reads a work on so many evenings, choosing at will, and answers the chapters that nobody has come to. */
export async function unseenChapters(work: Work, evenings: number): Promise<string[]> {
  const unseen = new Set(work.chapters.map(({ name }) => name));
  for (let evening = 0; evening < evenings && unseen.size > 0; evening++) {
    const reader = await openWork(work, { isPacked: evening % 2 === 1, withoutViews: true });
    const choose = whims(evening);
    while (!reader.hasEnded) {
      unseen.delete(work.chapters.find(({ id }) => id === reader.core.chapterId)!.name);
      const open = reader.openOptions();
      if (reader.options().length > 0) expect(open).not.toEqual([]);
      // Codes never reach the reader's eyes; terms do, in the form that views know.
      else expect(reader.line()).not.toMatch(/#(?!t\[\{|[a-su-z]\[|[=>])/);
      await reader.next(open.length > 0 ? open[choose(open.length)] : undefined);
    }
    reader.close();
  }
  return [...unseen];
}

import { expect, it } from 'vitest';
import { snowyNight } from '../../works/snowyNight';
import { SNOWY_TAPS } from '../kit/snowyTaps';
import { openWork } from '../kit/WorkReader';

/** Evenings until every ending should have been found. */
const EVENINGS = 20;

const chapterOf = (wanted: string) => snowyNight.chapters.find(({ id }) => id === wanted)!;

/** Chapters that only the menu leads to. */
const SIDE_STORIES = snowyNight.roles.flatMap(({ entry }) => entry.role_story?.chapter_id ?? []);

/** Whims that are the same in every run: a linear congruence over 31 bits. */
function whims(evening: number): (count: number) => number {
  let state = evening;
  return count => {
    state = (state * 1103515245 + 12345) % 2 ** 31;
    return Math.floor((state / 2 ** 31) * count);
  };
}

it('readers who choose as they like find every chapter and every ending', { timeout: 180_000 }, async () => {
  const unseen = new Set(snowyNight.chapters.map(({ name }) => name));
  for (const id of SIDE_STORIES) unseen.delete(chapterOf(id).name);
  for (let evening = 0; evening < EVENINGS && unseen.size > 0; evening++) {
    const reader = await openWork(snowyNight, {
      isPacked: evening % 2 === 1,
      withoutViews: true,
      taps: SNOWY_TAPS,
    });
    const choose = whims(evening);
    while (!reader.hasEnded) {
      unseen.delete(chapterOf(reader.core.chapterId).name);
      const open = reader.openOptions();
      if (reader.options().length > 0) expect(open).not.toEqual([]);
      // Codes never reach the reader's eyes; terms do, in the form that views know.
      else expect(reader.line()).not.toMatch(/#(?!t\[\{|[a-su-z]\[|[=>])/);
      await reader.next(open.length > 0 ? open[choose(open.length)] : undefined);
    }
    reader.close();
  }
  expect([...unseen]).toEqual([]);
});

it('the side stories are told to their ends', async () => {
  const reader = await openWork(snowyNight, { withoutViews: true });
  for (const id of SIDE_STORIES) {
    reader.engine.CoreObserver.instance.dispachChangerChange(id);
    await reader.until(() => reader.core.chapterId === id && reader.isWaiting);
    expect((await reader.read(0)).at(-1)).toBe('晚安。');
    expect(reader.hasEnded).toBe(true);
  }
  reader.close();
});

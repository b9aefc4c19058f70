import { expect, it } from 'vitest';
import { lastFerry } from '../works/lastFerry';
import { openWork } from './kit/WorkReader';

it.each([
  ['own up', 0, '收到'],
  ['keep quiet', -1, '鳄鱼搬家'],
])('readers who %s come to an ending of their own', async (_way, choice, ending) => {
  const reader = await openWork(lastFerry, { drawsOnDemand: true });
  while (!reader.hasEnded) await reader.next(reader.openOptions().at(choice));
  expect(lastFerry.chapters.find(({ id }) => id === reader.core.chapterId)!.name).toBe(ending);
  reader.close();
});

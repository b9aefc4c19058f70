import { expect, it } from 'vitest';
import { lastFerry } from '../../works/lastFerry';
import { FERRY_TAPS } from '../kit/ferryTaps';
import { openWork } from '../kit/WorkReader';

it.each([
  ['own up', 0, '收到'],
  ['keep quiet', -1, '鳄鱼搬家'],
])('readers who %s come to an ending of their own', { timeout: 120_000 }, async (_way, choice, ending) => {
  const reader = await openWork(lastFerry, { drawsOnDemand: true, taps: FERRY_TAPS });
  while (!reader.hasEnded) await reader.next(reader.openOptions().at(choice));
  expect(lastFerry.chapters.find(({ id }) => id === reader.core.chapterId)!.name).toBe(ending);
  reader.close();
});

it('the captain’s logbook is told to its end', async () => {
  const reader = await openWork(lastFerry, { withoutViews: true });
  const { id } = lastFerry.chapters.find(({ name }) => name === '航行日志')!;
  reader.engine.CoreObserver.instance.dispachChangerChange(id);
  await reader.until(() => reader.core.chapterId === id && reader.isWaiting);
  expect([(await reader.read(0)).at(-1), reader.hasEnded]).toEqual(['一切正常。', true]);
  reader.close();
});

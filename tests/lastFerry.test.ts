import { expect, it } from 'vitest';
import { lastFerry } from '../works/lastFerry';
import { unseenChapters } from './kit/wanderers';

it('readers who choose as they like find every chapter and both endings', async () => {
  expect(await unseenChapters(lastFerry, 20)).toEqual([]);
});

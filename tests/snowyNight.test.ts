/*
 * Lets readers wander through one work and expects no chapter to stay unseen.
 */
import { expect, it } from 'vitest';
import { snowyNight } from '../works/snowyNight';
import { unseenChapters } from './kit/wanderers';

it('readers who choose as they like find every chapter and every ending', async () => {
  expect(await unseenChapters(snowyNight, 20)).toEqual([]);
});

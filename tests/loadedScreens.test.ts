import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { snowyNight } from '../works/snowyNight';
import { offerChapters, repeat } from '../works/writer/flow';
import { Work } from '../works/writer/Work';
import { openWork, type WorkReader } from './kit/WorkReader';

/** Until figures, bands and cameras have come to rest, in milliseconds. */
const REST = 2000;
const FIRST_CAMERA = 7000;

/** What is on show, once nothing moves. The picture stays there to look at. */
async function screen(reader: WorkReader, name: string): Promise<Buffer> {
  await reader.stage.wait(REST);
  return readFileSync(reader.picture(`loaded/${name}.png`));
}

/** Reads a work with a bookmark at every moment. Answers those that come back with another screen. */
async function changedScreens(work: Work): Promise<string[]> {
  const reader = await openWork(work, { width: 270, height: 480, drawsOnDemand: true });
  await reader.stage.wait(FIRST_CAMERA);
  const changed: string[] = [];
  let choices = 0;
  try {
    for (let moment = 1; !reader.hasEnded; moment++) {
      const name = `${work.name}-${moment}`;
      const options = reader.options();
      const before = await screen(reader, `${name}-read`);
      await reader.bookmark(1);
      await reader.openBookmark(1);
      const after = await screen(reader, `${name}-loaded`);
      if (!after.equals(before)) changed.push(`${name} ${reader.line()}${reader.options()}`);
      await reader.next(options.length > 0 ? choices++ % options.length : undefined);
    }
  } finally {
    reader.close();
  }
  return changed;
}

/** Two ways on from a line and from a narration. */
function crossroads(): Work {
  const work = new Work('Crossroads', { material: new URL('../works/snowyNight/', import.meta.url) });
  const fox = work.role('Fox', { stands: 'left', picture: work.figure('fox.svg', 'fox-happy.svg') });
  const [start, wood, hill] = ['Start', 'Wood', 'Hill'].map(name => work.chapter(name));
  start.tells(
    repeat(2, [fox.says('Which way?'), fox.says('Any.', { mood: 1 })]),
    fox.says('Well?'),
    offerChapters([wood, hill]),
  );
  wood.tells(fox.says('Trees.'), 'The path ends.', offerChapters([start, hill]));
  hill.tells('From up here it looks small.');
  return work;
}

it.each([snowyNight, crossroads()])(
  'a bookmark shows a work as it was read: $name',
  { timeout: 300_000 },
  async work => {
    expect(await changedScreens(work)).toEqual([]);
  },
);

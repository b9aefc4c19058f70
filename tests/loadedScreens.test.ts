import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { snowyNight } from '../works/snowyNight';
import { openWork, type WorkReader } from './kit/WorkReader';

/** Until figures, bands and cameras have come to rest, in milliseconds. */
const REST = 2000;
const FIRST_CAMERA = 7000;

/** What is on show, once nothing moves. The picture stays there to look at. */
async function screen(reader: WorkReader, name: string): Promise<Buffer> {
  await reader.stage.wait(REST);
  return readFileSync(reader.picture(`loaded/${name}.png`));
}

it('a bookmark shows the snowy night as it was read', { timeout: 300_000 }, async () => {
  const reader = await openWork(snowyNight, { width: 270, height: 480 });
  await reader.stage.wait(FIRST_CAMERA);
  const seen = new Set<string>();
  const others: string[] = [];
  let choices = 0;
  try {
    while (!reader.hasEnded) {
      const { currentSid } = reader.core;
      // The path doesn't tell the rounds of a loop apart: roles may listen there with an earlier face.
      if (!seen.has(currentSid)) {
        const before = await screen(reader, `${currentSid}-read`);
        await reader.bookmark(1);
        await reader.openBookmark(1);
        const after = await screen(reader, `${currentSid}-loaded`);
        if (!after.equals(before)) others.push(`${currentSid} ${reader.line()}`);
      }
      seen.add(currentSid);
      const options = reader.options();
      await reader.next(options.length > 0 ? choices++ % options.length : undefined);
    }
  } finally {
    reader.close();
  }
  expect(others).toEqual([]);
});

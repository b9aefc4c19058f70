import { createHash } from 'node:crypto';
import { realpathSync } from 'node:fs';
import { relative } from 'node:path';
import { fileURLToPath } from 'node:url';

/** What the platform and its readers' saves know a work by. */
export interface WorkNumber {
  index: number;
  /** For works of the older player. */
  guid: string;
}

const repository = realpathSync.native(fileURLToPath(new URL('..', import.meta.url)));

/** The sample works. Readers have saves under these. */
const SAMPLES: Record<string, WorkNumber> = {
  'works/snowyNight.ts': { index: 1, guid: 'snowy-night' },
  'works/lastFerry.ts': { index: 2, guid: 'last-ferry' },
  'works/lateBowl.ts': { index: 3, guid: 'late-bowl' },
  'works/everything.ts': { index: 4, guid: 'everything' },
};

/** From here on there is room for 13 digits of a digest before numbers lose their last places. */
const OTHERS = 2 ** 52;
const DIGITS = 13;

/**
 * A work has its number from the file that it's started from, whatever the file says: it keeps it when it's edited or
 * gets another title, and its copy is another work.
 */
export function workNumber(file: string): WorkNumber {
  const path = realpathSync.native(file);
  const sample = SAMPLES[relative(repository, path).replaceAll('\\', '/')];
  if (sample) return sample;
  const digest = createHash('sha256').update(path).digest('hex');
  const index = OTHERS + Number.parseInt(digest.slice(0, DIGITS), 16);
  return { index, guid: `work-${index}` };
}

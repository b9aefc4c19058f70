import { mkdtempSync, rmSync } from 'node:fs';
import { constants, tmpdir } from 'node:os';
import { join } from 'node:path';

const SIGNALS = ['SIGINT', 'SIGTERM', 'SIGHUP'] as const;
/** What shells add to the number of the signal that ended a program. */
const ENDED_BY = 128;

/** A folder of this run alone. It goes with the run, also when somebody presses Ctrl-C. */
export function runFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'story-player-'));
  process.on('exit', () => rmSync(folder, { recursive: true, force: true }));
  for (const signal of SIGNALS) process.on(signal, () => process.exit(ENDED_BY + constants.signals[signal]));
  return folder;
}

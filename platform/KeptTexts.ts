import { createHash } from 'node:crypto';
import { mkdirSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Comparison, KeptText } from '../web/keptText';
import { writeWhole } from './wholeFile';

/** What one browser keeps for its reader. Each text has a file of its own: several platforms may write here at once. */
export class KeptTexts {
  constructor(private readonly _folder: string) {}

  compare(times: Record<string, number>): Comparison {
    const onPage = new Map(Object.entries(times));
    const here = new Map(this._all().map(kept => [kept.key, kept]));
    const isLater = (time: number, than = 0) => time > than;
    return {
      newer: [...here.values()].filter(({ key, time }) => isLater(time, onPage.get(key))),
      wanted: [...onPage].filter(([key, time]) => isLater(time, here.get(key)?.time)).map(([key]) => key),
    };
  }

  /** Changes may arrive in another order than they were made in. */
  keep(change: KeptText): void {
    const digest = createHash('sha256').update(change.key).digest('hex');
    const file = join(this._folder, `${digest}.json`);
    if (change.time <= (read(file)?.time ?? 0)) return;
    mkdirSync(this._folder, { recursive: true });
    writeWhole(file, JSON.stringify(change));
  }

  private _all(): KeptText[] {
    let names: string[] = [];
    try {
      names = readdirSync(this._folder);
    } catch {
      // Nothing has been kept yet.
    }
    const files = names.filter(name => name.endsWith('.json'));
    return files.flatMap(name => read(join(this._folder, name)) ?? []);
  }
}

/** A file that isn't there, or can't be read, holds nothing: the browser still has the text. */
function read(file: string): KeptText | undefined {
  try {
    return JSON.parse(readFileSync(file, 'utf8'));
  } catch {
    return undefined;
  }
}

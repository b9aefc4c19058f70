import { existsSync, mkdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { keepAside, writeWhole } from './wholeFile';

/** What readers know works by, from one start to the next. Each work has a file of its own. */
export class EditionFolder {
  constructor(private readonly _path: string) {}

  /**
   * Has a work go on from its last edition, and keeps what it answers for the next one. There is no last one at its first
   * start, and when the file can't be read.
   */
  goOn(work: string, follow: (former?: object) => object): void {
    const file = join(this._path, `${work}.json`);
    let former: object | undefined;
    let obstacle: unknown;
    try {
      former = read(file);
    } catch (error) {
      obstacle = error;
    }
    const edition = follow(former);
    try {
      if (obstacle) throw obstacle;
      mkdirSync(this._path, { recursive: true });
      writeWhole(file, JSON.stringify(edition));
    } catch (error) {
      console.warn(
        `${file} can't be written (${error}). Readers may lose their places with your next changes.`,
      );
    }
  }
}

function read(file: string): object | undefined {
  if (!existsSync(file)) return undefined;
  const content = readFileSync(file, 'utf8');
  try {
    const edition: unknown = JSON.parse(content);
    if (typeof edition === 'object' && edition) return edition;
    throw new Error('it holds no edition');
  } catch (fault) {
    keepAside(file, fault);
    return undefined;
  }
}

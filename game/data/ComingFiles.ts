import { fileListFato, ORead } from '../runtime/files';
import type { OByteReader } from './OByteReader';

/** Files on their way: each is fetched once, and told of to all who wait for it. */
export class ComingFiles {
  private readonly _waiting = new Map<string, (() => void)[]>();

  /** A file that nobody else waits for is taken when it has come. */
  fetch(path: string, take: (reader: OByteReader) => void, told: () => void): void {
    const waiting = this._waiting.get(path);
    if (waiting) {
      waiting.push(told);
      return;
    }
    const all = [told];
    this._waiting.set(path, all);
    ORead(fileListFato(path), reader => {
      if (reader) take(reader);
      this._waiting.delete(path);
      for (const tell of all) tell();
    });
  }
}

import { randomUUID } from 'node:crypto';
import { readFileSync, rmSync, writeFileSync } from 'node:fs';

/** Milliseconds between two looks at a lock that somebody holds. */
const PAUSE = 2;
/** Milliseconds: a step takes a few. What stands for so long was left behind by a process that has ended. */
const PATIENCE = 2000;

/** Lets one process at a time do its step, by a file that the others find in their way. */
export class FileLock {
  constructor(private readonly _path: string) {}

  /** Steps are short: whoever wants the lock does nothing else until he gets it. */
  hold<T>(step: () => T): T {
    this._take();
    try {
      return step();
    } finally {
      rmSync(this._path, { force: true });
    }
  }

  private _take(): void {
    let holder = '';
    let since = performance.now();
    while (!this._create()) {
      const present = this._holder();
      if (present !== holder) {
        holder = present;
        since = performance.now();
      }
      if (performance.now() - since > PATIENCE) this._clear(holder);
      else sleep(PAUSE);
    }
  }

  /** False when somebody has it. Everybody holds it under a name of its own. */
  private _create(): boolean {
    try {
      writeFileSync(this._path, randomUUID(), { flag: 'wx' });
      return true;
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'EEXIST') return false;
      throw error;
    }
  }

  private _holder(): string {
    try {
      return readFileSync(this._path, 'utf8');
    } catch {
      return '';
    }
  }

  /** One at a time, too: a second would take away what the first has just got. */
  private _clear(holder: string): void {
    new FileLock(`${this._path}.old`).hold(() => {
      if (this._holder() === holder) rmSync(this._path, { force: true });
    });
  }
}

const sleep = (milliseconds: number) =>
  Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, milliseconds);

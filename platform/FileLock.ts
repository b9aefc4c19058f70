import { closeSync, openSync, rmSync, statSync } from 'node:fs';

/** Milliseconds between two looks at a lock that somebody holds. */
const PAUSE = 2;
/** Milliseconds: a step takes a few. What stands for so long was left behind by a process that has ended. */
const PATIENCE = 2000;

/** Lets one process at a time do its step, by an empty file that the others find in their way. */
export class FileLock {
  /** Who stood in the way at the last look, and since when. */
  private _seen?: { holder: string; since: number };
  private _other?: FileLock;

  constructor(private readonly _path: string) {}

  /**
   * Steps are short: whoever wants the lock does nothing else until he gets it. Where no file can be made, nobody gets it;
   * the step hears why, and must change nothing.
   */
  hold<T>(step: (obstacle?: unknown) => T): T {
    const obstacle = this._take();
    try {
      return step(obstacle);
    } finally {
      if (!obstacle) rmSync(this._path, { force: true });
    }
  }

  /** Answers why there is no lock. */
  private _take(): unknown {
    for (;;) {
      try {
        closeSync(openSync(this._path, 'wx'));
        return undefined;
      } catch (error) {
        if ((error as NodeJS.ErrnoException).code !== 'EEXIST') return error;
      }
      this._look();
      const { holder = '', since = Number.POSITIVE_INFINITY } = this._seen ?? {};
      if (performance.now() - since <= PATIENCE) sleep(PAUSE);
      else {
        try {
          this._clear(holder);
        } catch (error) {
          return error;
        }
      }
    }
  }

  /** Looks at those with which it's cleared, too: who waits for one that was left behind waits for all of them at once. */
  private _look(): void {
    const holder = holderOf(this._path);
    if (!holder) this._seen = undefined;
    else {
      if (this._seen?.holder !== holder) this._seen = { holder, since: performance.now() };
      this._clearing._look();
    }
  }

  /** One at a time, too: a second would take away what the first has just got. */
  private _clear(holder: string): void {
    this._clearing.hold(() => {
      if (holderOf(this._path) === holder) rmSync(this._path, { force: true });
    });
  }

  private get _clearing(): FileLock {
    this._other ??= new FileLock(`${this._path}.old`);
    return this._other;
  }
}

/** Tells one file of that name from the next. */
function holderOf(path: string): string | undefined {
  try {
    const { ino, birthtimeNs, mtimeNs } = statSync(path, { bigint: true });
    return [ino, birthtimeNs, mtimeNs].join();
  } catch {
    return undefined;
  }
}

const sleep = (milliseconds: number) =>
  Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, milliseconds);

import { type ChildProcess, fork, type Serializable } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { buildEngine } from '../kit/engine';
import type { Report } from './readerProcess';

/** A story that takes longer never ends. */
const LIMIT = 240_000;
/** Drawing leaves a process larger with each story: after so many a new one takes its place. */
const MOST_STORIES = 12;

/** Processes that read stories side by side. Each is a module that gets tasks and sends reports. */
export class ReaderPool<Task> {
  private readonly _idle: ChildProcess[] = [];
  /** How many stories each has read. */
  private readonly _read = new WeakMap<ChildProcess, number>();
  private readonly _waiting: ((reader: ChildProcess) => void)[] = [];
  private readonly _folder = mkdtempSync(join(tmpdir(), 'player-stories-'));

  private constructor(
    readonly size: number,
    private readonly _reader: URL,
  ) {}

  static async open<Task>(size: number, reader: URL): Promise<ReaderPool<Task>> {
    const pool = new ReaderPool<Task>(size, reader);
    writeFileSync(pool._script, JSON.stringify(await buildEngine()));
    for (let count = 0; count < size; count++) pool._free(pool._start());
    return pool;
  }

  /** Answers the story's failure; null when every moment equals its load. */
  async check(task: Task): Promise<Report | null> {
    const reader = this._idle.pop() ?? (await new Promise<ChildProcess>(free => this._waiting.push(free)));
    return new Promise(resolve => {
      const give = (answer: Report | null, next: ChildProcess) => {
        clearTimeout(timer);
        reader.removeAllListeners();
        resolve(answer);
        this._free(next);
      };
      const giveUp = (reason: string) => give({ moment: reason, differences: [reason] }, this._start());
      const timer = setTimeout(() => reader.kill('SIGKILL'), LIMIT);
      reader.once('message', answer => give(answer as Report | null, this._next(reader)));
      reader.once('exit', () => giveUp('the reading never ends, or ends the process'));
      reader.send(task as Serializable);
    });
  }

  close(): void {
    for (const reader of this._idle) reader.kill();
    rmSync(this._folder, { recursive: true, force: true });
  }

  private get _script(): string {
    return join(this._folder, 'engine.json');
  }

  private _start(): ChildProcess {
    return fork(fileURLToPath(this._reader), { env: { ...process.env, ENGINE_SCRIPT: this._script } });
  }

  /** The same process, or another when it has read enough. */
  private _next(reader: ChildProcess): ChildProcess {
    const read = (this._read.get(reader) ?? 0) + 1;
    this._read.set(reader, read);
    if (read < MOST_STORIES) return reader;
    reader.removeAllListeners();
    reader.kill();
    return this._start();
  }

  private _free(reader: ChildProcess): void {
    const next = this._waiting.shift();
    if (next) next(reader);
    else this._idle.push(reader);
  }
}

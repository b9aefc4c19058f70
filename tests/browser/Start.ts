import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { fileURLToPath } from 'node:url';

const repository = fileURLToPath(new URL('../..', import.meta.url));
const script = fileURLToPath(new URL('startForTest.ts', import.meta.url));

/** A work that somebody has started with `npm start`, in a process of its own. */
export class Start {
  private constructor(
    private readonly _process: ChildProcess,
    readonly url: string,
  ) {}

  /** What readers keep and what the run writes lies in the folder; a taken port gives way to the next. */
  static async of(work: string, port: number, folder: string): Promise<Start> {
    const env = {
      ...process.env,
      PORT: String(port),
      TEST_STATE: join(folder, 'state.json'),
      // The second name is that of Windows.
      TMPDIR: folder,
      TEMP: folder,
    };
    const child = spawn(process.execPath, ['--import', 'tsx', script, work], {
      cwd: repository,
      env,
      stdio: ['ignore', 'pipe', 'inherit'],
    });
    for await (const line of createInterface(child.stdout)) {
      const [, url] = / is at (\S+)/.exec(line) ?? [];
      if (url) return new Start(child, url);
    }
    throw new Error(`${work} doesn't start`);
  }

  /** As Ctrl-C does. */
  async stop(): Promise<void> {
    this._process.kill('SIGINT');
    await once(this._process, 'exit');
  }
}

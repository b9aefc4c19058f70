import { registerCommands } from '../../src/engine/corePack/core/cmdEvent/registerCommands';
import { registerValueCommands } from '../../src/engine/corePack/core/cmdEvent/registerValueCommands';
import type { CoreCanvas } from '../../src/engine/corePack/core/coreServices';
import type { ChapterDetail } from '../../src/engine/corePack/createScript/chapterScript';
import { Timer } from '../../src/engine/root/Timer';
import { RecordedHost } from '../RecordedHost';
import { PlainCore } from './PlainCore';

const FRAME = 1000 / 60;

/** All promises under way have run on. */
const settled = () => new Promise(done => setImmediate(done));

/** Reads one chapter, without a stage around it. Close it at the end of the test. */
export class PlainReader {
  readonly host = new RecordedHost();
  readonly core: PlainCore;
  private _time = 0;

  constructor(detail: ChapterDetail) {
    registerValueCommands();
    registerCommands();
    this.core = new PlainCore(null as unknown as CoreCanvas, detail);
    Timer.instance.start();
  }

  /** What was shown since the last time. */
  take(): string[] {
    return this.core.view.lines.splice(0);
  }

  /** Runs whole frames, each with all that it has set off. */
  async frames(count = 1): Promise<void> {
    for (let left = count; left > 0; left--) {
      this._time += FRAME;
      Timer.instance.update(this._time);
      this.core.update();
      await settled();
    }
  }

  close(): void {
    this.core.dispose();
    Timer.instance.stop();
    this.host.remove();
  }
}

/** Opens a chapter and starts it, at a node or at its beginning. */
export async function openChapter(detail: ChapterDetail, sid?: string): Promise<PlainReader> {
  const reader = new PlainReader(detail);
  await settled();
  reader.core.startRun(sid);
  await reader.frames();
  return reader;
}

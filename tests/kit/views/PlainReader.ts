import { registerCommands } from '../../../src/engine/corePack/core/cmdEvent/registerCommands';
import { registerValueCommands } from '../../../src/engine/corePack/core/cmdEvent/registerValueCommands';
import type { CoreCanvas } from '../../../src/engine/corePack/core/coreRegistry';
import type { ChapterDetail } from '../../../src/engine/corePack/createScript/chapterScript';
import { Timer } from '../../../src/engine/root/Timer';
import { openStage, type Stage } from '../Stage';
import { PlainCore } from './PlainCore';

/** Reads one chapter; nothing of the engine's stage is around it. Close it at the end of the test. */
export class PlainReader {
  readonly core: PlainCore;

  constructor(
    readonly stage: Stage,
    detail: ChapterDetail,
  ) {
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
      Timer.instance.update(this.stage.machine.clock.now());
      this.core.update();
      await this.stage.frames();
    }
  }

  close(): void {
    this.core.dispose();
    Timer.instance.stop();
    this.stage.close();
  }
}

/** Opens a chapter and starts it, at a node or at its beginning. */
export async function openChapter(detail: ChapterDetail, sid?: string): Promise<PlainReader> {
  const stage = await openStage();
  const reader = new PlainReader(stage, detail);
  await stage.machine.settled();
  reader.core.startRun(sid);
  await reader.frames();
  return reader;
}

import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { inject } from 'vitest';
import { type RunningPlatform, serve } from '../../platform/serve';
import { settings } from '../../platform/settings';
import { Game } from '../../works/writer/game/Game';
import { publishGameTo } from '../../works/writer/game/publish';
import { detailOf, publishTo } from '../../works/writer/publish';
import type { Work } from '../../works/writer/Work';

const serveAt = (folder: string) => serve(0, join(folder, 'state.json'));

/** A platform for one test file, which serves the built pages and forgets its readers at the end. */
export class TestPlatform {
  private constructor(
    private readonly _platform: RunningPlatform,
    private readonly _folder: string,
  ) {}

  static async start(work?: Work | Game): Promise<TestPlatform> {
    const folder = mkdtempSync(join(tmpdir(), 'player-'));
    settings.folders['/'] = inject('pages');
    if (work) settings.folders['/resource/'] = folder;
    if (work instanceof Game) settings.games = { [work.index]: publishGameTo(folder, work) };
    else if (work) {
      publishTo(folder, work);
      settings.works = { [work.id]: detailOf(work) };
    }
    return new TestPlatform(await serveAt(folder), folder);
  }

  /** The same at one more port; to be closed first. */
  atAnotherPort = (): Promise<RunningPlatform> => serveAt(this._folder);

  get url(): string {
    return this._platform.url;
  }

  close(): void {
    this._platform.close();
    rmSync(this._folder, { recursive: true });
  }
}

import type { SceneClosed } from '../../engine/sal/SYSInterface';
import { findLast } from '../../engine/utils/lists';
import type { SceneSave } from './SceneManager';

/** What a scene hands over as it closes. */
export type Report = Parameters<SceneClosed>;

/** How a scene ends that can't be shown: whoever opened it goes on. */
export const NOTHING_SHOWN: Report = [null, null, true];

/** Who goes on when a scene closes, beside the scripts that wait for it, by their interpreters' numbers. */
export const Opener = { STORY: 0, NOBODY: -1 } as const;

interface Wait {
  script: number;
  scene: object;
  callback: SceneClosed;
}

/** A scene that has come back; saves of older players name the scene below in place of the script that opened it. */
interface Opened {
  script?: number;
  scene?: object;
  /** Once it has closed. */
  report?: Report;
}

/** A scene that has closed, but whose opener doesn't know yet. */
export interface ClosedSave extends Partial<SceneSave> {
  opener: number;
  /** What it hands over. */
  closed: unknown[];
}

/**
 * After a load: the scripts that wait for scenes that they had opened, and those scenes. Either may be there first, and
 * nobody waits for a scene that hasn't come back.
 */
export class SceneWaits {
  private _waits: Wait[] = [];
  private _opened: Opened[] = [];

  wait(wait: Wait): void {
    this._waits.push(wait);
  }

  /** A scene comes back; the answer takes what it hands over as it closes. */
  expect(opener: Omit<Opened, 'report'>): SceneClosed {
    const opened: Opened = { ...opener };
    this._opened.push(opened);
    return (...report) => {
      opened.report = report;
      this.settle();
    };
  }

  /** Once a frame, when all that comes back together is there. */
  settle(): void {
    for (const wait of this._waits) {
      const opened = findLast(this._opened, ({ script, scene }) =>
        script === undefined ? wait.scene === scene : wait.script === script,
      );
      if (opened && !opened.report) continue;
      this._waits = this._waits.filter(each => each !== wait);
      this._opened = this._opened.filter(each => each !== opened);
      wait.callback(...(opened?.report ?? NOTHING_SHOWN));
    }
  }

  /** Scenes that have closed before whoever waits for them was back. */
  getSaveData(): ClosedSave[] {
    return this._opened.flatMap(({ script, report }) =>
      script && script > 0 && report ? [{ opener: script, closed: report[0] ?? [] }] : [],
    );
  }

  clear(): void {
    this._waits = [];
    this._opened = [];
  }
}

import type { SceneClosed } from '../../engine/sal/SYSInterface';

/** What a scene hands over as it closes. */
export type Report = Parameters<SceneClosed>;

/** Who goes on when a scene closes, beside the scripts that wait for it, by their interpreters' numbers. */
export const Opener = { STORY: 0, NOBODY: -1 } as const;

interface Wait {
  script: number;
  scene: object;
  callback: SceneClosed;
}

/** A scene that has closed; saves of older players name the scene below in place of the script. */
interface Close {
  script?: number;
  scene?: object;
  report: Report;
}

const isFor = ({ script, scene }: Close, wait: Wait) =>
  script === undefined ? wait.scene === scene : wait.script === script;

/**
 * After a load: the scripts that wait for scenes that they had opened, and those of the scenes that have closed. Either
 * may be there first.
 */
export class SceneWaits {
  private _waits: Wait[] = [];
  private _closes: Close[] = [];

  wait(wait: Wait): void {
    const close = this._closes.find(each => isFor(each, wait));
    if (!close) {
      this._waits.push(wait);
      return;
    }
    this._closes = this._closes.filter(each => each !== close);
    wait.callback(...close.report);
  }

  close(close: Close): void {
    const wait = this._waits.findLast(each => isFor(close, each));
    if (!wait) {
      this._closes.push(close);
      return;
    }
    this._waits = this._waits.filter(each => each !== wait);
    wait.callback(...close.report);
  }

  clear(): void {
    this._waits = [];
    this._closes = [];
  }
}

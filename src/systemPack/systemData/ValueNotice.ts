import { AuthorLog } from '../tool/error/AuthorLog';
import { Audience, type Viewer } from './Audience';
import { readKey, type SceneKey } from './sceneKeys';

/**
 * The notice that a value has changed. A script may write one many times in a row: who shows it reads it again when the
 * script pauses. What all scenes share, any number of scripts may write: that is read again once a frame.
 */
export class ValueNotice {
  private static _instance?: ValueNotice;
  /** Who shows the story's values, and those that outlive every scene, wherever he stands. */
  readonly shared = new Audience();
  private readonly _changed = new Set<SceneKey>();
  private readonly _waiting = new Set<Viewer>();
  private _scriptsRunning = 0;

  static get instance(): ValueNotice {
    ValueNotice._instance ??= new ValueNotice();
    return ValueNotice._instance;
  }

  /** What a script writes until `scriptPauses` is told then. */
  scriptRuns(): void {
    this._scriptsRunning++;
  }

  scriptPauses(): void {
    if (--this._scriptsRunning === 0) this._tell();
  }

  /** A variable of a scene, a showcase or a function has changed. */
  changed(viewers: readonly Viewer[]): void {
    for (const viewer of viewers) this._waiting.add(viewer);
    if (this._scriptsRunning === 0) this._tell();
  }

  /** A value that all scenes share has changed, whoever wrote it. */
  sharedChanged(key: string): void {
    this._changed.add(readKey(key));
  }

  /** Once a frame, and before a script or a save looks at widgets. */
  tellAll(): void {
    for (const key of this._changed) for (const viewer of this.shared.of(key)) this._waiting.add(viewer);
    this._changed.clear();
    this._tell();
  }

  private _tell(): void {
    if (this._waiting.size === 0) return;
    const viewers = [...this._waiting];
    this._waiting.clear();
    for (const viewer of viewers) {
      try {
        viewer.reread();
      } catch (error) {
        AuthorLog.tell("a changed value can't be shown:", error);
      }
    }
  }
}

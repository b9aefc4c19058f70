import { AuthorLog } from '../tool/error/AuthorLog';
import { Audience, type Viewer } from './Audience';
import { readKey } from './sceneKeys';

/**
 * The notice that a value has changed. A script may write one many times in a row: who shows it reads it again when the
 * script pauses. What all scenes share, any number of scripts may write: that is read again once a frame.
 */
export class ValueNotice {
  private static _instance?: ValueNotice;
  /** Who shows the story's values, and those that outlive every scene, wherever he stands. */
  readonly shared = new Audience();
  private _scriptsRunning = 0;
  private readonly _afterScript = new Set<Viewer>();
  private readonly _inFrame = new Set<Viewer>();

  static get instance(): ValueNotice {
    ValueNotice._instance ??= new ValueNotice();
    return ValueNotice._instance;
  }

  /** What a script writes until `scriptPauses` is told then. */
  scriptRuns(): void {
    this._scriptsRunning++;
  }

  scriptPauses(): void {
    if (--this._scriptsRunning === 0) this._tell(this._afterScript);
  }

  /** A variable of a scene, a showcase or a function has changed. */
  changed(viewers: readonly Viewer[]): void {
    for (const viewer of viewers) {
      if (this._scriptsRunning > 0) this._afterScript.add(viewer);
      else this._reread(viewer);
    }
  }

  /** A value that all scenes share has changed, whoever wrote it. */
  sharedChanged(key: string): void {
    for (const viewer of this.shared.of(readKey(key))) this._inFrame.add(viewer);
  }

  /** Once a frame, and before a script or a save looks at widgets. */
  tellAll(): void {
    this._tell(this._afterScript);
    this._tell(this._inFrame);
  }

  private _tell(waiting: Set<Viewer>): void {
    if (waiting.size === 0) return;
    for (const viewer of [...waiting]) if (waiting.has(viewer)) this._reread(viewer);
  }

  private _reread(viewer: Viewer): void {
    this._afterScript.delete(viewer);
    this._inFrame.delete(viewer);
    try {
      viewer.reread();
    } catch (error) {
      AuthorLog.tell("a changed value can't be shown:", error);
    }
  }
}

import { rt } from '../../runtime/globals';
import type { IMain } from '../IMain';
import { EventCommand } from './EventCommand';

/** Leads to another story, and waits until it's there. One that the work lacks is passed over. */
export abstract class StoryCommand extends EventCommand {
  private _isThere = false;

  init(): boolean {
    if (!rt.tv.data.hasStory(this._target)) {
      this._isThere = true;
      return false;
    }
    this._begin();
    return true;
  }

  protected abstract readonly _target: number;
  protected abstract _begin(): void;

  protected _hideLines(): void {
    for (const box of rt.tv.canvas.message) box.msgBoxFadeOut();
    rt.tv.system.rwFile.autoSave(this.data);
  }

  /** Restarts a story with the other's events. */
  protected _jump(story: IMain): void {
    story.jumpStory(this._target, () => this._arrived());
  }

  protected _arrived(): void {
    this._isThere = true;
  }

  override finish(): boolean {
    return this._isThere;
  }
}

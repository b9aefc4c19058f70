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
    rt.tv.storyList.follow(this.main, () => this._isThere || !this._isAwaited);
    this._begin();
    return true;
  }

  protected abstract readonly _target: number;
  protected abstract _begin(): void;

  protected _hideLines(): void {
    // First: a control may lead away from a line under which the story asks something.
    rt.tv.system.rwFile.autoSave(this.data);
    for (const box of rt.tv.canvas.message) box.msgBoxFadeOut();
  }

  /** The story that a jump leads elsewhere; it may be told beside the events that jump. */
  protected _led(): IMain {
    const { currentStory } = rt.tv.storyList;
    if (currentStory !== this.main) currentStory.destination = this._target;
    return currentStory;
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

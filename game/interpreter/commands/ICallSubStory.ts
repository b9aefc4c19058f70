import { rt } from '../../runtime/globals';
import { host } from '../../runtime/host';
import { IMain } from '../IMain';
import { StoryCommand } from './StoryCommand';

/** Stories that call each other in a ring would fill up the stack, and every save with it. */
const DEEPEST = 1000;

/** Tells another story first, and then goes on here. */
export class ICallSubStory extends StoryCommand {
  protected get _target(): number {
    return this._int(0);
  }

  protected _begin(): void {
    rt.tv.system.rwFile.autoSave(this.data);
    const stack = rt.tv.storyList;
    if (stack.length >= DEEPEST) {
      host.SAL_log(`story ${this.main.storyId} is called again and again`);
      this._arrived();
      return;
    }
    const caller = stack.currentStory;
    rt.tv.data.getStory(this._target, story => {
      // The reader may have gone elsewhere meanwhile.
      if (rt.tv?.storyList !== stack || stack.currentStory !== caller || !this._isAwaited) return;
      const called = new IMain();
      called.callJump(story);
      stack.addStory(called);
      this._arrived();
    });
  }
}

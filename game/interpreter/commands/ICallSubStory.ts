import { rt } from '../../runtime/globals';
import { host } from '../../runtime/host';
import { IMain } from '../IMain';
import { StoryCommand } from './StoryCommand';

/** Stories that call each other in a ring would fill up the stack, and every save with it. */
const DEEPEST = 1000;

/** Tells another story first, and then goes on here. */
export class ICallSubStory extends StoryCommand {
  private _called: IMain | undefined;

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
    rt.tv.data.getStory(this._target, story => {
      // The reader may have gone elsewhere meanwhile.
      if (rt.tv?.storyList !== stack || !this._isAwaited) return;
      this._called = new IMain();
      this._called.callJump(story);
      this.update();
    });
  }

  /** A story that a control has called meanwhile comes first. */
  update(): void {
    const { storyList: stack } = rt.tv;
    if (!this._called || stack.storyList.includes(this._called)) return;
    const isBeside = !stack.storyList.includes(this.main);
    if (!isBeside && stack.currentStory !== this.main) return;
    stack.addStory(this._called);
    if (isBeside) stack.breakIn(stack.length - 1);
    this._arrived();
  }

  /** A control has to see for itself that it's over; a screen can't wait for what it covers. */
  override finish(): boolean {
    const isTold = this._called && rt.tv.storyList.storyList.includes(this._called);
    return super.finish() && (!isTold || this.main.isCui);
  }
}

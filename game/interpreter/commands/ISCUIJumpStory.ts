import { rt } from '../../runtime/globals';
import { scenes } from '../../runtime/scenes';
import { reportStoryJump } from '../weblog';
import { StoryCommand } from './StoryCommand';

/** Leads from a custom screen into a story, on a cleared stage. */
export class ISCUIJumpStory extends StoryCommand {
  protected get _target(): number {
    return this._int(0);
  }

  protected _begin(): void {
    this._hideLines();
    const { canvas, storyList } = rt.tv;
    reportStoryJump(storyList.currentStory, this._target);
    this._jump(this._led());
    if (this.main.isCui && rt.tv.scene.kind === 'SCUI') {
      rt.tv.scene.dispose();
      rt.tv.scene = new scenes.SGame();
    }
    canvas.stopShack();
    canvas.stopFlash();
    canvas.startWeather(0);
    canvas.SCUIJumpfadeOut();
  }
}

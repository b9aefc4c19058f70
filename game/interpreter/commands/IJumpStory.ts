import { rt } from '../../runtime/globals';
import type { IMain } from '../IMain';
import { reportStoryJump } from '../weblog';
import { StoryCommand } from './StoryCommand';

/** Of jumps that say nothing more, in frames. */
const SHORT_FADE = 5;

/** Goes on with another story, when pictures and sounds have faded. */
export class IJumpStory extends StoryCommand {
  private _wait = 0;
  private _story!: IMain;

  protected get _target(): number {
    return this._int(0);
  }

  protected _begin(): void {
    this._hideLines();
    this._story = this._led();
    this._wait = this._fade();
    reportStoryJump(this.main, this._target);
  }

  /** Answers the frames until the jump. */
  private _fade(): number {
    const { Argv } = this.data;
    const { canvas } = rt.tv;
    if (Argv.length <= 3) {
      if (Argv[1] !== '1') return 0;
      canvas.fadeOut(SHORT_FADE);
      return SHORT_FADE;
    }
    if (Argv[4] === '1') {
      if (Argv[8] === '1') rt.oaudio.fadeAll(this._frames(9));
      if (Argv[5] !== '1') return 0;
      canvas.fadeOut(this._frames(6));
      return this._frames(6);
    }
    const frames = this._frames(3);
    if (Argv[1] === '1') {
      canvas.fadeOut(frames);
      rt.oaudio.fadeAll(frames);
    }
    return frames;
  }

  private _frames(at: number): number {
    return Math.max(0, this._int(at) || 0);
  }

  update(): void {
    if (this._wait-- === 0) this._jump(this._story);
  }
}

import { StoryCode } from '../../../codec/StoryCode';
import { DButtonIndex } from '../../data/DRecords';
import { rt } from '../../runtime/globals';
import type { CButtonChoice } from '../../stage/CButtonChoice';
import { openChoice } from '../choiceBlock';
import { submitWeblog } from '../weblog';
import { EventCommand } from './EventCommand';

/** A choice among buttons that stand on the scene. */
export class IButtonDif extends EventCommand {
  private _isPicked = false;
  private _panel!: CButtonChoice;

  init(): void {
    rt.tv.storyList.speak(this.main);
    this._panel = rt.tv.canvas.ButtonChoice;
    rt.tv.system.rwFile.autoSave(this.data);
    openChoice(this, StoryCode.BUTTON_OPTION, StoryCode.BUTTON_CHOICE_END);
    this._panel.setupChoice(this.data.Argv.map(option => new DButtonIndex(option.split(','))));
  }

  /** The story goes on in the option by itself; a choice that was closed, or has no such option, is done. */
  override finish(): boolean {
    if (!this._panel.isFinish()) return false;
    const { index } = this._panel;
    if (index < 0) return true;
    if (!this._isPicked) submitWeblog(this.data.Code, this.main, index, `图片选项${index}`);
    this._isPicked = true;
    this.main.jumpToBranchIndex(StoryCode.BUTTON_OPTION, this.data.Indent, index);
    return this.main.event === this;
  }
}

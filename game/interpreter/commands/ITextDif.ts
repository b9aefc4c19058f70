import { StoryCode } from '../../../codec/StoryCode';
import { rt } from '../../runtime/globals';
import type { CTextChoice, TextOption } from '../../stage/CTextChoice';
import { openChoice } from '../choiceBlock';
import { submitWeblog } from '../weblog';
import { EventCommand } from './EventCommand';

/** A choice among texts: the story goes on in the option that the reader picks. */
export class ITextDif extends EventCommand {
  protected _options: TextOption[] = [];
  /** Where the events of each option begin. */
  protected _branches: readonly number[] = [];
  private _isReported = false;
  protected _panel!: CTextChoice;

  init(): void {
    rt.tv.storyList.speak(this.main);
    this._panel = rt.tv.canvas.TextChoice;
    rt.tv.system.rwFile.autoSave(this.data);
    this._branches = openChoice(this, StoryCode.TEXT_OPTION, StoryCode.TEXT_CHOICE_END);
    this._options = this._offered().map(option => ({
      ...option,
      needIcon: this._asksForAdvert(option.index),
    }));
    this._show();
  }

  protected _offered(): TextOption[] {
    return this._everyArgument();
  }

  protected _everyArgument(): TextOption[] {
    return this.data.Argv.map((text, index) => ({ text, index }));
  }

  private _asksForAdvert(option: number): boolean {
    const first = this.main.story[this._branches[option]];
    return first?.Code === StoryCode.NOTE && (first.Argv[0] ?? '').includes('call_ad');
  }

  protected _show(): void {
    this._panel.setupChoice(this._options);
  }

  /** A choice without options, or one that the stage has closed, is done: the first option's head leads past it. */
  override finish(): boolean {
    if (!this._options.length) return true;
    if (!this._panel.isFinish()) return false;
    const picked = this._options.find(({ index }) => index === this._panel.index);
    if (picked) this._take(picked.index, picked.text);
    return true;
  }

  protected _take(option: number, text: string): void {
    if (!this._isReported) submitWeblog(this.data.Code, this.main, option, text);
    this._isReported = true;
    this.main.jumpToBranchIndex(StoryCode.TEXT_OPTION, this.data.Indent, option);
  }
}

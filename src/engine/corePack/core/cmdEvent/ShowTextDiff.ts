import { NqCommon } from '../../../sal/NqCommon';
import type { CommandRecord, OptionEntry } from '../../createScript/chapterScript';
import type { BaseCore } from '../BaseCore';
import { BranchEvent } from './BranchEvent';
import type { ConditionHolder } from './operations';

export type ChoiceOption = OptionEntry & ConditionHolder;

const START = '开始游戏';
const FAST_LANE = '快捷通道';

/** A choice between texts, each with a branch of its own. */
export class ShowTextDiff extends BranchEvent {
  /** The options as they're shown: with the story's values in their titles. */
  data: ChoiceOption[];
  /** The options are chapters: nobody counts how often they're taken. */
  isSwitchChapter = false;
  /** Whether the choice is saved once it's made. */
  isSaveDiffRestore = true;
  private _selectedCallBack?: (selectIndex: number) => void;

  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    this.data = this.argv.data;
    if (NqCommon.isChangeDiffText) this.changeTitle();
  }

  /** Called with the option before anybody else hears of it. */
  set selectedCallBack(callback: ((selectIndex: number) => void) | undefined) {
    this._selectedCallBack = callback;
  }

  /** A menu that begins a game begins a story here. */
  changeTitle(): void {
    const options = this.data ?? [];
    const start = options.some(({ title }) => title?.includes(FAST_LANE)) ? '开始阅读' : '开始';
    for (const option of options) {
      if (option.title?.includes(START)) option.title = option.title.replaceAll(START, start);
    }
  }

  protected override _decided(): void {
    this._selectedCallBack?.(this.selectIndex);
    super._decided();
    if (this.isSaveDiffRestore) this.noticeAutoSave();
  }
}

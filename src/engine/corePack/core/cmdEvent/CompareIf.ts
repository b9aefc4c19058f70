import type { CommandRecord, OptionEntry } from '../../createScript/chapterScript';
import type { BaseCore } from '../BaseCore';
import { BranchEvent } from './BranchEvent';
import { noticeFlowers } from './flowerNotice';
import type { ConditionHolder } from './operations';
import { VarCompare } from './VarCompare';

/** A fork of the story: on into branch 0 when the conditions hold, into branch 1 otherwise. */
export class CompareIf extends BranchEvent {
  override selectIndex = 0;
  /** The branches; the first one carries the conditions. */
  readonly data: (OptionEntry & ConditionHolder)[];
  varCompare?: VarCompare;

  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    this.data = record.argv.data;
  }

  init(): Promise<string | undefined> {
    const [first] = this.data;
    noticeFlowers(first.conditions);
    this.varCompare = new VarCompare(first, this.core);
    return this.varCompare.init();
  }

  override update(): void {
    if (this.finish || !this.varCompare) return;
    this.varCompare.update();
    if (!this.varCompare.finish) return;
    if (this.varCompare.result === 'true') this.jumpIf();
    else this.jumpElse();
  }

  jumpIf(): void {
    this._jump(0);
  }

  jumpElse(): void {
    this._jump(1);
  }

  protected override _decided(): void {
    super._decided();
    this.noticeAutoSave();
  }

  private _jump(branch: number): void {
    this.selectIndex = branch;
    this.finish = true;
  }
}

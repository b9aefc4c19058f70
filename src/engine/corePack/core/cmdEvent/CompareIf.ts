import type { CommandRecord, OptionEntry } from '../../createScript/chapterScript';
import type { BaseCore } from '../BaseCore';
import { BranchEvent } from './BranchEvent';
import { noticeFlowers } from './flowerNotice';
import { type ConditionHolder, OperandSource } from './operations';
import { VarCompare } from './VarCompare';

/** What says something else each time that it's asked, without anybody's doing. */
const FICKLE: ReadonlySet<number> = new Set([
  OperandSource.RANDOM,
  OperandSource.NETWORK_TIME,
  OperandSource.DEVICE_TIME,
]);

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

  /** Whether dice or the time have a say in it. */
  get isFickle(): boolean {
    const conditions = this.data[0].conditions ?? [];
    const operands = conditions.flatMap(({ var_operate, var_operated }) => [var_operate, var_operated]);
    return operands.some(({ c_type }) => FICKLE.has(Number(c_type)));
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

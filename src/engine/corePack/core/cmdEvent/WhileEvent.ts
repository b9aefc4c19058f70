import { numberOf } from '../../../utils/expression';
import type { CommandRecord, OptionEntry } from '../../createScript/chapterScript';
import { VarCompareController } from '../../new/VarCompareController';
import type { BaseCore } from '../BaseCore';
import type { SavedLoop } from '../rebuild/readerPath';
import { BranchEvent } from './BranchEvent';
import { DataOperator } from './DataOperator';
import { noticeFlowers } from './flowerNotice';
import type { ConditionHolder, Operation } from './operations';
import { isTrueResult, VarCompare } from './VarCompare';
import { whileHere } from './whileHere';

const ENDLESS = 0;
const COUNTED = 1;

interface LoopEntry extends OptionEntry, ConditionHolder {
  /** 0 endless, 1 counted, otherwise as long as the conditions hold. */
  conditionType: number;
  /** Its left operand is the number of rounds. */
  whileNum?: Operation;
}

/** What an open loop says to the node that is to run next. */
export interface LoopAnswer {
  isLoop: boolean;
  /** The node begins the body, which is to be made ready for another round. */
  isFirstSid: boolean;
}

/** A loop: on into its body as branch 0, or past it. Once entered, the interpreter asks it before each node. */
export class WhileEvent extends BranchEvent {
  readonly data: LoopEntry;
  varCompare?: VarCompare;
  /** Rounds that a counted loop may still start. */
  private _loopTime = 0;
  private readonly _firstLoopSid: string;

  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    [this.data] = record.argv.data;
    this._firstLoopSid = this.data.sequence_list?.[0]?.s_id ?? '';
  }

  init(): Promise<string | undefined> | undefined {
    noticeFlowers(this.data.conditions);
    // It would never come to its first node, and so never end.
    if (!this._firstLoopSid) this._skip();
    else if (this.data.conditionType === ENDLESS) this.runWhile();
    else if (this.data.conditionType === COUNTED) this._count();
    else {
      this.varCompare = new VarCompare(this.data, this.core);
      return this.varCompare.init();
    }
  }

  override update(): void {
    if (this.finish || !this.varCompare) return;
    this.varCompare.update();
    if (!this.varCompare.finish) return;
    if (this.varCompare.result === 'true') this.runWhile();
    else this._skip();
  }

  /** Enters the body. */
  runWhile(): void {
    this.selectIndex = 0;
    this.finish = true;
  }

  protected override _decided(): void {
    super._decided();
    this.noticeAutoSave();
  }

  /** Whether the loop goes on with this node. Each arrival at the body's first node begins a round. */
  async checkLoop(sid: string): Promise<LoopAnswer> {
    const isFirstSid = sid === this._firstLoopSid;
    return { isLoop: !isFirstSid || (await this._mayStartRound()), isFirstSid };
  }

  saveStack(): SavedLoop {
    return { sid: this.sid, loopTime: this._loopTime };
  }

  restoreLoopTime(count: number): void {
    this._loopTime = count;
  }

  /** The body is entered even for no rounds: the first check then ends the loop. */
  private _count(): void {
    const enter = (count?: unknown) => {
      this._loopTime = numberOf(count ?? 0);
      this.runWhile();
    };
    whileHere(this, DataOperator.getDataVar(this.data.whileNum!.var_operate), enter, enter);
  }

  private _skip(): void {
    this.selectIndex = -1;
    this.finish = true;
  }

  private _mayStartRound(): boolean | Promise<boolean> {
    if (this.data.conditionType === ENDLESS) return true;
    // A count that is no number never falls below 0.
    if (this.data.conditionType === COUNTED) return !(--this._loopTime < 0);
    return new Promise(resolve => {
      VarCompareController.instance.test(this.data, result => resolve(isTrueResult(result)));
    });
  }
}

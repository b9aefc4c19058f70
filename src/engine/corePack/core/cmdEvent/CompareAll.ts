import type { CommandRecord } from '../../createScript/chapterScript';
import type { StoryReader } from '../../data/BaseDataStore';
import { DataObserver } from '../../data/DataObserver';
import type { BaseCore } from '../BaseCore';
import { BaseEvent } from './BaseEvent';
import type { ConditionHolder } from './operations';
import { VarCompare } from './VarCompare';

/**
 * Looks for the first entry of a list whose conditions hold, one after another, a step each frame. Its answer comes
 * as the notice "resetNull": the place of the entry, or the length of the list when none holds.
 */
export class CompareAll extends BaseEvent {
  /** The entry that is looked at. */
  finishLen = 0;
  selectIndex = 0;
  readonly items: ConditionHolder[];
  observer: DataObserver | null = new DataObserver();
  private _varCompare?: VarCompare;

  constructor(
    record: CommandRecord,
    core?: BaseCore | null,
    /** The values of an earlier moment, in place of the story's. */
    readonly dataStore?: StoryReader | null,
  ) {
    super(record, core);
    this.items = record.argv.data;
  }

  override update(): void {
    const entry = this.items[this.finishLen];
    if (!entry) this.setFinish();
    else if (!entry.conditions?.length) this._choose();
    else if (!this._varCompare) this._start(entry);
    else if (!this._varCompare.finish) this._varCompare.update();
    else if (this._varCompare.result === 'true') this._choose();
    else this._goOn();
  }

  /** Only gives the answer; the finish flag stays as it is. */
  override setFinish(): void {
    this.observer?.notice('resetNull', this.finishLen);
  }

  override dispose(): void {
    this.observer?.removeAllWatch();
    this.observer = null;
  }

  private _start(entry: ConditionHolder): void {
    this._varCompare = new VarCompare(entry, this.core);
    this._varCompare.init(this.dataStore);
  }

  private _choose(): void {
    this.selectIndex = this.finishLen;
    this.finish = true;
    this.setFinish();
  }

  private _goOn(): void {
    this._varCompare = undefined;
    this.finishLen++;
  }
}

import { PublicWatch } from '../../../root/PublicWatch';
import { upper } from '../../../upper';
import type { BaseCore } from '../../core/BaseCore';
import type { SaveRecord, StoredRecord } from '../../SaveLoad/SaveRecord';

const INSERT = 'insertDiffRestoreData';
const MOST_CHOICES = 10;

/** The latest choices as saves of their own, for whoever takes the reader back to one. They travel with his saves. */
export class EndingRestoreData {
  private static _instance?: EndingRestoreData;
  /** Oldest first. */
  restoreDataList: SaveRecord[] = [];
  private readonly _onChoice = (core: BaseCore) => {
    this.insterRestoreData(upper.saveLoad.getCurrentData(core));
  };

  static get instance(): EndingRestoreData {
    EndingRestoreData._instance ??= new EndingRestoreData();
    return EndingRestoreData._instance;
  }

  init(): void {
    const { observe } = PublicWatch.instance;
    observe.removeWatch(INSERT, this._onChoice);
    observe.watch(INSERT, this._onChoice);
  }

  insterRestoreData(record: SaveRecord & Pick<StoredRecord, 'endingRestoreData'>): void {
    if (this.restoreDataList.length >= MOST_CHOICES) this.restoreDataList.shift();
    const { endingRestoreData: _choices, childData: _stories, ...choice } = record;
    this.restoreDataList.push(choice as SaveRecord);
  }

  restore(records?: SaveRecord[] | null): void {
    if (records) this.restoreDataList = records;
  }

  /** A copy. */
  save(): SaveRecord[] {
    return JSON.parse(JSON.stringify(this.restoreDataList));
  }

  dispose(): void {
    this.restoreDataList = [];
  }
}

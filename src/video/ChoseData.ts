import type { BaseCore } from '../engine/corePack/core/BaseCore';
import type { StoredRecord } from '../engine/corePack/SaveLoad/SaveRecord';
import { upper } from '../engine/upper';

/** Keeps the story as it stood at each fork of the present way, so that the next branch begins with the same moment. */
export class ChoseData {
  private _forks: StoredRecord[] = [];

  /** The way begins at a moment of its own. */
  startFrom(record: StoredRecord): void {
    this._forks = [record];
  }

  /** The story has come to a fork. */
  keep(core: BaseCore): void {
    const record: StoredRecord = upper.saveLoad.getCurrentData(core, true);
    // Where a line leads to other chapters, it has been read.
    if (core.current_sq?.core?.[0].finish) record.isLineRead = true;
    this._forks.push(record);
  }

  /** The last fork from which a branch is still to be recorded, once these have none any more. */
  getRestoreData(exhausted: string[]): StoredRecord | undefined {
    this._forks.length = Math.max(this._forks.length - exhausted.length, 0);
    return this._forks.at(-1);
  }
}

import type { BaseCore } from '../../BaseCore';
import type { ShowTextDiff } from '../../cmdEvent/ShowTextDiff';
import { BookDataBase, type SavedBookEntry } from './BookDataBase';

export interface SavedBookOptions extends SavedBookEntry {
  /** The node that holds the choice. */
  optionsSid: string;
  selectIId: string;
}

/** A choice on the page. */
export class BookOptionsData extends BookDataBase {
  /** False on pages that are only looked at: their options take no taps. */
  isAddClick = true;
  core?: BaseCore;
  /** Missing while the entry of an older save hasn't been taken, and when its chapter has lost the node. */
  optionsData?: ShowTextDiff;
  /** The id of the option that was chosen, from an older save. */
  selectIId?: string;

  constructor(choice?: ShowTextDiff) {
    super();
    this.optionsData = choice;
    this.core = choice?.core;
  }

  get cmd(): ShowTextDiff | undefined {
    return this.optionsData;
  }

  /** Needs the core that has the node. */
  override restore(saved: SavedBookOptions): void {
    super.restore(saved);
    this.optionsData = this.core?.getCmd(saved.optionsSid)?.core?.[0] as ShowTextDiff | undefined;
    if (saved.selectIId) this.selectIId = saved.selectIId;
  }
}

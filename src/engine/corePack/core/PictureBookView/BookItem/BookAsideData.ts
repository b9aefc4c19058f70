import type { ShowAside } from '../../cmdEvent/ShowAside';
import { BookDataBase, type SavedBookEntry } from './BookDataBase';

export interface SavedBookAside extends SavedBookEntry {
  text: string;
}

/** A narration on the page. */
export class BookAsideData extends BookDataBase {
  text: string;

  constructor(readonly cmd?: ShowAside) {
    super();
    this.text = cmd?.text ?? '';
  }

  override restore(saved: SavedBookAside): void {
    super.restore(saved);
    this.text = saved.text;
  }
}

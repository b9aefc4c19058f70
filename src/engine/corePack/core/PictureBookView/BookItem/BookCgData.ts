import type { ShowCG } from '../../cmdEvent/ShowCG';
import { BookDataBase, type SavedBookEntry } from './BookDataBase';

export interface SavedBookCg extends SavedBookEntry {
  cgUrl: string;
  text: string;
}

/** An illustration on the page, with its caption. */
export class BookCgData extends BookDataBase {
  /** The picture's address; empty without one. */
  cgUrl: string;
  text: string;

  constructor(readonly cmd?: ShowCG) {
    super();
    this.cgUrl = cmd?.cgPic ?? '';
    this.text = cmd?.text ?? '';
  }

  override restore(saved: SavedBookCg): void {
    super.restore(saved);
    this.cgUrl = saved.cgUrl;
    this.text = saved.text;
  }
}

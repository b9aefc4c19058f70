import type { ShowAside } from '../../cmdEvent/ShowAside';
import { BookDataBase, SAVED_COLOUR, type SavedBookEntry } from './BookDataBase';

export interface SavedBookAside extends SavedBookEntry {
  text: string;
  talkColor: readonly number[];
}

/** A narration on the page. */
export class BookAsideData extends BookDataBase {
  text: string;
  talkColor = SAVED_COLOUR;

  constructor(readonly cmd?: ShowAside) {
    super();
    this.text = cmd?.text ?? '';
  }

  override restore(saved: SavedBookAside): void {
    super.restore(saved);
    this.text = saved.text;
    this.talkColor = saved.talkColor;
  }
}

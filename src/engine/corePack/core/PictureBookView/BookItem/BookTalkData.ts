import type { ShowText } from '../../cmdEvent/ShowText';
import { BookDataBase, type SavedBookEntry } from './BookDataBase';

export interface SavedBookTalk extends SavedBookEntry {
  name: string;
  text: string;
  rolePic: string;
}

/** A spoken line on the page. */
export class BookTalkData extends BookDataBase {
  name: string;
  talkText: string;
  /** The portrait's address. */
  headUrl: string;

  constructor(
    readonly cmd?: ShowText,
    /** The chapter that tells it, if that isn't the one that is read. */
    readonly chapterId?: string,
  ) {
    super();
    this.name = cmd?.roleImageName ?? '';
    this.talkText = cmd?.text ?? '';
    this.headUrl = cmd?.rolePic ?? '';
  }

  override restore(saved: SavedBookTalk): void {
    super.restore(saved);
    this.name = saved.name;
    this.talkText = saved.text;
    this.headUrl = saved.rolePic;
  }
}

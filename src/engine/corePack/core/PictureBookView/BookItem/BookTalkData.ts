import type { ShowText } from '../../cmdEvent/ShowText';
import { BookDataBase, SAVED_COLOUR, type SavedBookEntry } from './BookDataBase';

export interface SavedBookTalk extends SavedBookEntry {
  name: string;
  text: string;
  rolePic: string;
  talkColor: readonly number[];
  nameSkinId: number;
}

/** A spoken line on the page. */
export class BookTalkData extends BookDataBase {
  name: string;
  talkText: string;
  /** The portrait's address. */
  headUrl: string;
  talkColor = SAVED_COLOUR;
  nameSkinId = 0;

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
    this.talkColor = saved.talkColor;
    this.nameSkinId = saved.nameSkinId;
  }
}

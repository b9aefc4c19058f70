import { CoreType } from '../../../../config/CoreType';
import { LongListItem } from '../../../../root/LongListItem';
import { WindowStatic } from '../../../../root/WindowStatic';
import { UIData } from '../../../file/UIData';
import type { BaseEvent } from '../../cmdEvent/BaseEvent';
import type { BookLook } from '../bookLook';

/** An entry on the page of a picture book. */
export abstract class BookListBaseItem extends LongListItem {
  /** Dispatched here when everything of the entry is in place and it can be measured, and anew when more of it comes. */
  static readonly ITEM_LOAD_COMPLETE = 'itemLoadComplete';

  /** Whether the list knows the entry's size. */
  readyComplete = false;
  /** The width that the list notes for the entry, in screen pixels. */
  boxWidth = WindowStatic.SCREEN_WIDTH;
  protected readonly _look = UIData.coreUiData(CoreType.BOOKCORE) as unknown as BookLook;

  /** What the entry shows; none for one that an older save has kept. */
  abstract readonly cmd: BaseEvent | undefined;

  /** Builds the entry, which stands on the page already. `isRestore`: it comes back from a save. */
  abstract initUI(isRestore?: boolean): void;

  /** Out of view an entry costs nothing; the last one may still have something to say. */
  override __update(): void {
    const isLast = this.parent?.childList.at(-1) === this;
    if (this.visible || !this.readyComplete || isLast) super.__update();
  }

  fadeIn(): void {}

  /** The entry is on show from now on. */
  appear(): void {}

  /** The page has come to rest with the entry as its last one. */
  settle(): void {}

  /** Another entry follows: from now on this one is only read again, and its command is no more its concern. */
  leave(): void {}
}

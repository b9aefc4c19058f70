import { NqEvent } from '../common/NqEvent';
import { NqComponent } from '../components/NqComponent';

/** A row of a list. It shows an entry, and tells its list when it's tapped. */
export abstract class RowItem<Entry> extends NqComponent {
  /** Its place in the list. */
  $itemIndex = 0;

  /** A plain list has built it from its template. In an endless one it's bare, and begins with a skin (`skinName`). */
  abstract renderData(entry: Entry): void;

  override onAddToStage(): void {
    this.registEvent();
    this.noticeLoadComplete();
  }

  /** It may come on the stage more than once. */
  registEvent(): void {
    this.removeClick(this.notifyClickItem, this);
    this.click(this.notifyClickItem, this);
  }

  notifyClickItem(): void {
    this.dispatchWith(NqEvent.UIEVENT.SELECT_ITEM, this.$itemIndex);
  }
}

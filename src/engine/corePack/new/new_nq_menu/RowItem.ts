import { NqEvent } from '../common/NqEvent';
import { NqComponent } from '../components/NqComponent';

/** An item that tells its list when it's tapped. */
export class RowItem extends NqComponent {
  /** Its row in the list. */
  $itemIndex = 0;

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

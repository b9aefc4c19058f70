import { NqEvent } from '../common/NqEvent';
import { NqScript } from '../components/NqScript';
import type { NqInfiniteList } from '../new_nq_ui/NqInfiniteList';
import type { NqList } from '../new_nq_ui/NqList';
import type { RowItem } from './RowItem';

/** A page of the menu from which the reader goes back to the first one. */
export abstract class MenuPageScript extends NqScript {
  override onAddToStage(): void {
    this.initView();
    this.registEvents();
  }

  abstract initView(): void;

  registEvents(): void {
    this.part('exitBtn')?.click(this.handleExit, this);
    this.part('backUpBtn')?.click(this.handleBackUpView, this);
  }

  handleBackUpView(): void {
    this.playButtonEffect();
    this.owner.dispatchWith(NqEvent.UIEVENT.CHANGE_PAGE, 'menu_view');
  }

  handleExit(): void {
    this.handleBackUpView();
  }

  /** Fills each row of a list, whenever it's drawn, with what the page has for it by then. */
  protected fillRows<Entry>(
    list: NqList | NqInfiniteList,
    entryOf: (row: number) => Entry | undefined,
  ): void {
    list.setRender(this, ([row, item]: readonly [number, unknown, ...unknown[]]) => {
      const rowItem = item as RowItem<Entry>;
      rowItem.$itemIndex = row;
      const entry = entryOf(row);
      if (entry) rowItem.renderData(entry);
    });
  }
}

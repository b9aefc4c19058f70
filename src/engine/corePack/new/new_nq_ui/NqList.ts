import type { Numeric } from '../../../../systemPack/middleWidget/CultivateDisplayObject';
import { CellStatus, List, type ListCell } from '../../../../systemPack/middleWidget/list/List';
import { Timer } from '../../../root/Timer';
import { NqEvent } from '../common/NqEvent';
import { createNode } from '../components/createNode';
import type { NqComponent } from '../components/NqComponent';
import { itemClass } from './itemClass';

const { RESIZE } = NqEvent.UIEVENT;

/** Items of one skin in a column, a row or a grid. It doesn't scroll by itself. */
export class NqList extends List {
  private _itemName = '';
  private _itemWidth = 0;
  private _itemHeight = 0;
  private _layout = 'vertical';

  /** 0 for each item's own width. */
  get itemWidth(): number {
    return this._itemWidth;
  }

  set itemWidth(width: Numeric) {
    this._itemWidth = Number(width);
  }

  /** 0 for each item's own height. */
  get itemHeight(): number {
    return this._itemHeight;
  }

  set itemHeight(height: Numeric) {
    this._itemHeight = Number(height);
  }

  /** The template of the menu's scene that the items are built from. */
  get itemName(): string {
    return this._itemName;
  }

  set itemName(name: string) {
    this._itemName = name;
    this.renderTarget = itemClass(name) as unknown as new () => ListCell;
  }

  /** Has one item filled again, or all of them. */
  updateRender(index = -1): void {
    this.getAllItem().forEach((item, at) => {
      if (index === -1 || index === at) this._renderHandler?.run([at, item, CellStatus.SHOWN]);
    });
  }

  /** "vertical", "horizontal" or "tileLayout". */
  override get orientation(): string {
    return this._layout;
  }

  override set orientation(layout: string) {
    this._layout = layout;
  }

  /** Items are there as soon as they're built; their pictures follow. */
  override $createItem(): ListCell {
    const item = createNode(this.renderTarget as unknown as new () => NqComponent);
    item.skinName = this._itemName;
    item.noticeLoadComplete();
    return item as ListCell;
  }

  override changeCell(): void {
    if (this._isChangeCells) return;
    this._isChangeCells = true;
    Timer.instance.callLater(this.startRunRender, this);
  }

  updateView(): void {
    this.changeCell();
  }

  override resizeWidthHeight(): void {
    super.resizeWidthHeight();
    this.dispatch(RESIZE);
  }

  override renderNow(): void {
    const place = { vertical: this._below, horizontal: this._beside, tileLayout: this._tile }[this._layout];
    this.getAllItem().forEach((item, at, items) => {
      const [x, y] = at === 0 ? [0, 0] : (place?.call(this, at, item, items[at - 1]) ?? [item.x, item.y]);
      item.x = x;
      item.y = y;
    });
    this.dispatch('render');
    this.dispatch(RESIZE);
  }

  private _below(at: number, _item: ListCell, last: ListCell): number[] {
    if (this._itemHeight) return [0, at * (this._itemHeight + this.rowSpace)];
    return [0, last.y + last.height + this.rowSpace];
  }

  private _beside(at: number, _item: ListCell, last: ListCell): number[] {
    if (this._itemWidth) return [at * (this._itemWidth + this.columnSpace), 0];
    return [last.x + last.width + this.columnSpace, 0];
  }

  /** A grid when the items' size is given, else rows that are filled one after the other. */
  private _tile(at: number, item: ListCell, last: ListCell): number[] {
    const { _itemWidth, _itemHeight, rowSpace, columnSpace, width } = this;
    if (_itemWidth && _itemHeight) {
      const columns = Math.max(Math.floor((width + rowSpace) / (_itemWidth + rowSpace)), 1);
      const row = Math.floor(at / columns);
      return [(at % columns) * (_itemWidth + columnSpace), row * (_itemHeight + rowSpace)];
    }
    const x = last.x + last.width + columnSpace;
    return x + item.width > width ? [0, last.y + last.height + rowSpace] : [x, last.y];
  }
}

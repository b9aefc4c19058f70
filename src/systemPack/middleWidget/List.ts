import { Handler } from '../component/Handler';
import { SystemTimer } from '../tool/SystemTimer';
import { Container } from './Container';
import type { Numeric } from './CultivateDisplayObject';
import { ScrollView } from './ScrollView';
import { UIBaseView } from './UIBaseView';

/** How a cell comes to its place: it stood there, it was kept from earlier, or it was just made. */
export const CellStatus = { SHOWN: 0, KEPT: 1, NEW: 2 } as const;

export interface ListCell extends UIBaseView {
  /** Leaves the list for a while, empty. */
  recover?(): void;
}

/** Cells that were asked for at one moment, and how many of them are still to come. */
interface Count {
  time: number;
  nums: number;
}

/**
 * Shows a number of cells in a grid, row by row or column by column, that can be dragged. A handler fills the cells,
 * all at the end of a frame; once all of them have loaded they are laid out.
 */
export class List extends Container {
  readonly content = new Container();
  renderTarget?: new () => ListCell;
  protected _scroller: ScrollView | null = null;
  private _renderHandler: Handler | null = null;
  /** Cells that left, for when the list grows again. */
  private readonly _cacheItem: ListCell[] = [];
  private _action: Count[] = [];
  private _isChangeCells = false;
  private _item_layouts = 'vertical';
  private _gridNum = 1;
  private _rowSpace = 0;
  private _columnSpace = 0;
  private _numItems = 0;

  constructor() {
    super();
    this.addChild(this.content);
  }

  /** The handler gets a cell's place, the cell, and how it came there, in one list. */
  setRender(caller: unknown, callback: (cell: [number, ListCell, number]) => void, args?: unknown): void {
    this._renderHandler = Handler.cerate(caller, callback, args, false);
  }

  /** "vertical" fills rows, anything else columns. */
  get orientation(): string {
    return this._item_layouts;
  }

  set orientation(orientation: string) {
    this._item_layouts = orientation;
    if (!this._scroller) {
      this._scroller = new ScrollView();
      this._scroller.content = this.content;
      this.setViewPortWH(this._width, this._height);
      this.addChild(this._scroller);
    }
    this._scroller.orientation = orientation;
  }

  protected get isVertical(): boolean {
    return this._item_layouts === 'vertical';
  }

  /** Cells in a row, or in a column. */
  get gridNum(): number {
    return this._gridNum;
  }

  set gridNum(cells: Numeric) {
    this._gridNum = Number(cells);
    this.changeCell();
  }

  get rowSpace(): number {
    return this._rowSpace;
  }

  set rowSpace(space: Numeric) {
    this._rowSpace = Number(space);
    this.changeCell();
  }

  get columnSpace(): number {
    return this._columnSpace;
  }

  set columnSpace(space: Numeric) {
    this._columnSpace = Number(space);
    this.changeCell();
  }

  get numItems(): number {
    return this._numItems;
  }

  /** Cells that are too many go at once; new ones come with the next pass. */
  set numItems(nums: number) {
    this._numItems = nums;
    this.changeCell();
    this._removeSurplus();
    const time = this.getTime();
    if (this._action.length === 0 || this._action[0].time === time) this._action[0] = { time, nums };
    else this._action[1] = { time, nums };
  }

  setViewPortWH(width: number, height: number): void {
    if (!this._scroller) return;
    this._scroller.width = width;
    this._scroller.height = height;
  }

  override resizeWidthHeight(): void {
    super.resizeWidthHeight();
    this.setViewPortWH(this._width, this._height);
  }

  /** It's complete only once its cells are. */
  override addToStage(): void {}

  /** Has the cells filled anew at the end of the frame. */
  changeCell(): void {
    if (this._isChangeCells) return;
    this._isChangeCells = true;
    SystemTimer.instance.callLater(this.startRunRender, this);
  }

  /** Tells the counts of different frames apart. */
  protected getTime(): number {
    return SystemTimer.instance.getTime();
  }

  $createItem(): ListCell {
    return new this.renderTarget!();
  }

  startRunRender(): void {
    if (this.isDispose) return;
    if (!this.renderTarget || !this._renderHandler) {
      console.error(this.renderTarget ? '请设置renderHandler' : '请设置render对象');
      return;
    }
    // A pass that no count has asked for, but a change of the grid, counts its cells too.
    if (this._action.length === 0) this._action.push({ time: this.getTime(), nums: this._numItems });
    for (let place = 0; place < this._numItems; place++) this._renderCell(place);
    if (this.isDispose) return;
    this._removeSurplus();
    if (this._numItems > 0) return;
    this._action.shift();
    this._isChangeCells = false;
    if (!this._init) this.complete();
  }

  getAllItem(): ListCell[] {
    return this.content.childList as ListCell[];
  }

  clear(): void {
    this.content.removeAllChild();
  }

  /** Brings a cell into view. */
  setSelectIndex(index: number): void {
    const cells = this.getAllItem();
    if (!this._scroller || index < 0 || index >= cells.length) return;
    const isWide = this._item_layouts === 'horizontal';
    const length = isWide ? this.content.width : this.content.height;
    const view = isWide ? this._scroller.width : this._scroller.height;
    const placeOf = (cell: ListCell) => (isWide ? cell.x : cell.y);
    if (length > view && length - placeOf(cells[index]) < view) {
      this._scroller.moveToBottom();
      return;
    }
    const first = cells.slice(0, index + 1).findLast(cell => length - placeOf(cell) >= view);
    if (!first) return;
    if (isWide) this._scroller.moveToX(-first.x);
    else this._scroller.moveToY(-first.y);
  }

  /** Lays the cells out. */
  renderNow(): void {
    const cells = this.getAllItem();
    if (this.isVertical) this._layOut(cells, 'x', 'y', this._columnSpace, this._rowSpace);
    else this._layOut(cells, 'y', 'x', this._rowSpace, this._columnSpace);
    this.dispatch('render');
  }

  override dispose(): void {
    if (this.isDispose) return;
    this._scroller?.dispose();
    this._scroller = null;
    this._renderHandler?.clear();
    while (this._cacheItem.length > 0) this._cacheItem.pop()!.dispose();
    this._action = [];
    super.dispose();
  }

  private _renderCell(place: number): void {
    const shown = this.getAllItem()[place];
    const kept = shown ? undefined : this._cacheItem.pop();
    const cell = shown ?? kept ?? this.$createItem();
    if (!shown) this.content.addChild(cell);
    if (shown || kept) {
      this._renderHandler!.run([place, cell, shown ? CellStatus.SHOWN : CellStatus.KEPT]);
      this.$itemCount();
      return;
    }
    // A new cell may have loaded by the end of its first filling; it's counted once, and not before that.
    let isFilled = false;
    let isLoaded = false;
    cell.once(UIBaseView.LOAD_COMPLETE, () => {
      isLoaded = true;
      if (isFilled) this.$itemCount();
    });
    this._renderHandler!.run([place, cell, CellStatus.NEW]);
    isFilled = true;
    if (isLoaded) this.$itemCount();
  }

  /** Another cell of the pass has loaded. */
  private $itemCount(): void {
    const [count] = this._action;
    if (!count || --count.nums > 0 || this.isDispose) return;
    this._isChangeCells = false;
    this._action.shift();
    if (this._action.length > 0) {
      this.changeCell();
      return;
    }
    this.renderNow();
    if (this._scroller?.needRefreshToBottom()) this._scroller.moveToBottom();
    if (!this._init) this.complete();
  }

  private _removeSurplus(): void {
    const cells = this.getAllItem();
    while (cells.length > this._numItems) {
      const cell = cells[cells.length - 1];
      cell.recover?.();
      this.content.removeChild(cell);
      this._cacheItem.push(cell);
    }
  }

  /** Goes along one axis, and on to the next row (or column) as soon as one is full; each is as deep as its deepest. */
  private _layOut(
    cells: ListCell[],
    along: 'x' | 'y',
    across: 'x' | 'y',
    space: number,
    rowSpace: number,
  ): void {
    const lengthOf = (cell: ListCell, axis: 'x' | 'y') => (axis === 'x' ? cell.width : cell.height);
    let place = 0;
    let row = 0;
    let depth = 0;
    cells.forEach((cell, at) => {
      if (at % this._gridNum === 0) {
        place = 0;
        row += depth + (at === 0 ? 0 : rowSpace);
        depth = 0;
      } else place += space;
      cell[along] = place;
      cell[across] = row;
      place += lengthOf(cell, along);
      depth = Math.max(depth, lengthOf(cell, across));
    });
  }
}

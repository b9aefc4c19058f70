import { findLast } from '../../../engine/utils/lists';
import { Handler } from '../../component/Handler';
import { SystemTimer } from '../../tool/SystemTimer';
import { Container } from '../Container';
import type { Numeric } from '../CultivateDisplayObject';
import { ScrollView } from '../ScrollView';
import { UIBaseView } from '../UIBaseView';
import { type ListCell, ListContent } from './ListContent';

/** How a cell comes to its place: it stood there, it was kept from earlier, or it was just made. */
export const CellStatus = { SHOWN: 0, KEPT: 1, NEW: 2 } as const;

export type { ListCell };

/**
 * Shows a number of cells in a grid, row by row or column by column, that can be dragged. A handler fills the cells,
 * all at the end of a frame; once all of them have loaded they are laid out.
 */
export class List extends Container {
  readonly content = new ListContent();
  renderTarget?: new () => ListCell;
  protected _scroller: ScrollView | null = null;
  protected _renderHandler: Handler | null = null;
  /** Cells that left, for when the list grows again. */
  private readonly _cacheItem: ListCell[] = [];
  /** New cells that the present pass waits for. */
  private readonly _awaited = new Set<ListCell>();
  /** A pass is put off to the end of the frame, or under way. */
  protected _isChangeCells = false;
  private _isFilling = false;
  /** The number of cells has changed since the pass began: another one follows. */
  private _isOutdated = false;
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
      this.content.isScrolled = true;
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
    this._isOutdated = true;
    this.changeCell();
    this._removeSurplus();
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

  $createItem(): ListCell {
    return new this.renderTarget!();
  }

  startRunRender(): void {
    if (this.isDispose) return;
    if (!this.renderTarget || !this._renderHandler) {
      console.error(this.renderTarget ? '请设置renderHandler' : '请设置render对象');
      return;
    }
    this._isOutdated = false;
    this._isFilling = true;
    for (let place = 0; place < this._numItems && !this.isDispose; place++) this._renderCell(place);
    this._isFilling = false;
    this._removeSurplus();
    this._endPass();
  }

  getAllItem(): ListCell[] {
    return this.content.cells;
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
    const first = findLast(cells.slice(0, index + 1), cell => length - placeOf(cell) >= view);
    if (!first) return;
    if (isWide) this._scroller.moveToX(-first.x);
    else this._scroller.moveToY(-first.y);
  }

  /** Lays the cells out. */
  renderNow(): void {
    const cells = this.getAllItem();
    if (this.isVertical) this._layOut(cells, 'x', 'y', this._columnSpace, this._rowSpace);
    else this._layOut(cells, 'y', 'x', this._rowSpace, this._columnSpace);
    this._bringBack();
    this.dispatch('render');
  }

  override dispose(): void {
    if (this.isDispose) return;
    this._scroller?.dispose();
    this._scroller = null;
    this._renderHandler?.clear();
    while (this._cacheItem.length > 0) this._cacheItem.pop()!.dispose();
    super.dispose();
  }

  private _renderCell(place: number): void {
    const shown = this.getAllItem()[place];
    const kept = shown ? undefined : this._cacheItem.pop();
    const cell = shown ?? kept ?? this.$createItem();
    const status = shown ? CellStatus.SHOWN : kept ? CellStatus.KEPT : CellStatus.NEW;
    if (status === CellStatus.NEW) {
      this._awaited.add(cell);
      // Some have nothing to load: they are complete as soon as they are in.
      cell.once(UIBaseView.LOAD_COMPLETE, () => this._stopWaiting(cell));
    }
    if (!shown) this.content.addChild(cell);
    this._renderHandler!.run([place, cell, status]);
  }

  private _stopWaiting(cell: ListCell): void {
    if (this._awaited.delete(cell)) this._endPass();
  }

  /** Once all its cells have loaded a pass ends; one that is out of date isn't laid out. */
  private _endPass(): void {
    if (this._isFilling || this._awaited.size > 0 || this.isDispose) return;
    this._isChangeCells = false;
    if (this._isOutdated) {
      this.changeCell();
      return;
    }
    if (this._numItems > 0) this.renderNow();
    else this._bringBack();
    if (!this._init) this.complete();
  }

  /** Cells that were dragged away may be all that is left. */
  private _bringBack(): void {
    if (this._scroller?.needRefreshToBottom()) this._scroller.moveToBottom();
  }

  private _removeSurplus(): void {
    const cells = this.getAllItem();
    while (cells.length > this._numItems) {
      const cell = cells[cells.length - 1];
      cell.recover?.();
      this.content.removeChild(cell);
      this._cacheItem.push(cell);
      this._stopWaiting(cell);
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

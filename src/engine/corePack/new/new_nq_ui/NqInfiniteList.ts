import { Handler } from '../../../../systemPack/component/Handler';
import type { Numeric } from '../../../../systemPack/middleWidget/CultivateDisplayObject';
import { createNode } from '../components/createNode';
import type { NqComponent } from '../components/NqComponent';
import { itemClass } from './itemClass';
import { NqInfiniteScroller } from './NqInfiniteScroller';
import { NqSprite } from './NqSprite';

/**
 * A column of items, each of which is built when it's first seen, filled once, and kept. Only those in view stand in the
 * tree; it moves them itself.
 */
export class NqInfiniteList extends NqSprite {
  readonly content = new NqSprite();
  readonly scroller = new NqInfiniteScroller();
  /** Every item built so far, by its place in the list. */
  private readonly _childMap = new Map<number, NqComponent>();
  /** The places of the first and the last item in view. */
  private _renderFrom = 0;
  private _renderTo = -1;
  private _numItems = 0;
  private _rowSpace = 0;
  private _endSpace = 0;
  private _itemName = '';
  private _renderTarget?: new () => NqComponent;
  private _renderHandler?: Handler;
  private _isChangeCells = false;

  /** Set, it opens with its last items; the first ones needn't be built for that. */
  startsAtEnd?: string | boolean;

  /** Only kept: each item has its own size. */
  itemWidth?: Numeric;
  itemHeight?: Numeric;

  constructor() {
    super();
    this.content.touchEable = false;
    this.addChild(this.content);
    this.addChild(this.scroller);
    this.scroller.orientation = 'vertical';
    this.scroller.moveYCallback = step => this.moveYCallback(step);
  }

  setRenderTarget(Item: new () => NqComponent): void {
    this._renderTarget = Item;
  }

  /** The handler gets an item's place and the item, in one list. It also chooses the skin. */
  setRender(caller: unknown, callback: (item: [number, NqComponent]) => void): void {
    this._renderHandler = Handler.cerate(caller, callback, undefined, false);
  }

  get itemName(): string {
    return this._itemName;
  }

  set itemName(name: string) {
    this._itemName = name;
    this._renderTarget = itemClass(name);
  }

  get numItems(): number {
    return this._numItems;
  }

  set numItems(count: Numeric) {
    this._numItems = Number(count);
    this.changeCell();
  }

  get rowSpace(): number {
    return this._rowSpace;
  }

  set rowSpace(space: Numeric) {
    this._rowSpace = Number(space);
    this.changeCell();
  }

  /** Free room below the last item. */
  get endSpace(): number {
    return this._endSpace;
  }

  set endSpace(space: Numeric) {
    this._endSpace = Number(space);
    this.changeCell();
  }

  changeCell(): void {
    if (this._isChangeCells) return;
    this._isChangeCells = true;
    this.callLater(() => this.startRunRender());
  }

  /** Shows the beginning, or the end. */
  startRunRender(): void {
    this._isChangeCells = false;
    if (this.isDispose) return;
    if (this.startsAtEnd) this.moveToBottom();
    else if (this._startAt(0)) this._fillBelow();
    if (this._renderTo < this._renderFrom) return;
    if (!this._init) this.complete();
  }

  /** Shows the end. */
  moveToBottom(): void {
    if (!this._startAt(this._numItems - 1)) return;
    this._last.y = this.height - this._endSpace - this._last.height;
    this._fillAbove();
    this._closeGaps();
  }

  removeContentChild(): void {
    for (const item of [...this.content.childList].reverse()) this.content.removeChild(item);
  }

  /** Moves the items down, or up by a negative step, as far as there are more of them. */
  moveYCallback(step: number): void {
    if (this._renderTo < this._renderFrom) return;
    let way = Math.max(-this.height, Math.min(step, this.height));
    if (way > 0 && this._renderFrom === 0) way = Math.min(way, Math.max(-this._first.y, 0));
    if (way < 0 && this._renderTo === this._numItems - 1)
      way = Math.max(way, Math.min(this.height - this._end, 0));
    if (!way) return;
    this._shift(way);
    this._closeGaps();
    this.dispatch('render');
  }

  override setWH(width: number, height: number): void {
    super.setWH(width, height);
    this.setChildrenWH();
  }

  override resizeWidthHeight(): void {
    super.resizeWidthHeight();
    this.setChildrenWH();
  }

  setChildrenWH(): void {
    for (const part of [this.scroller, this.content]) part.setWH(this._width, this._height);
  }

  override dispose(): void {
    if (this.isDispose) return;
    for (const item of this._childMap.values()) item.dispose();
    this._childMap.clear();
    this._renderHandler?.clear();
    super.dispose();
  }

  private get _first(): NqComponent {
    return this._childMap.get(this._renderFrom)!;
  }

  private get _last(): NqComponent {
    return this._childMap.get(this._renderTo)!;
  }

  /** Where the last item in view ends, or the whole list. */
  private get _end(): number {
    const room = this._renderTo === this._numItems - 1 ? this._endSpace : 0;
    return this._last.y + this._last.height + room;
  }

  /** Leaves one item in view, at the top; false when there is none. */
  private _startAt(place: number): boolean {
    this.removeContentChild();
    this._renderFrom = place;
    this._renderTo = place;
    if (this._numItems < 1 || !this._renderTarget) {
      this._renderTo = place - 1;
      return false;
    }
    this._show(place).y = 0;
    return true;
  }

  private _fillBelow(): void {
    while (this._end < this.height && this._renderTo < this._numItems - 1) {
      const y = this._end + this._rowSpace;
      this._show(++this._renderTo).y = y;
    }
  }

  private _fillAbove(): void {
    while (this._first.y > 0 && this._renderFrom > 0) {
      const { y } = this._first;
      const item = this._show(--this._renderFrom);
      item.y = y - item.height - this._rowSpace;
    }
  }

  private _shift(way: number): void {
    for (let place = this._renderFrom; place <= this._renderTo; place++) this._childMap.get(place)!.y += way;
    this._fillAbove();
    this._fillBelow();
    while (this._renderTo > this._renderFrom && this._last.y > this.height) this._hide(this._renderTo--);
    while (this._renderFrom < this._renderTo && this._first.y + this._first.height < 0)
      this._hide(this._renderFrom++);
  }

  /** What came in with a move may end within the view. Items that don't fill the list stand at its top. */
  private _closeGaps(): void {
    if (this._renderTo === this._numItems - 1 && this._end < this.height)
      this._shift(this.height - this._end);
    if (this._renderFrom === 0 && this._first.y > 0) this._shift(-this._first.y);
  }

  private _hide(place: number): void {
    this.content.removeChild(this._childMap.get(place)!);
  }

  private _show(place: number): NqComponent {
    const known = this._childMap.get(place);
    const item = known ?? createNode(this._renderTarget!);
    if (!known) {
      this._childMap.set(place, item);
      this._renderHandler?.run([place, item]);
    }
    this.content.addChild(item);
    // Nothing of it is drawn beyond its own box.
    if (!known) item.changeNode();
    return item;
  }
}

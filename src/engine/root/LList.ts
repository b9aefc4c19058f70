import type { HostTouch } from '../../../host/HostApi';
import { SALInterface } from '../sal/SALInterface';
import { actAnew } from './actAnew';
import { across, down } from './designPixels';
import { ItemsInView } from './ItemsInView';
import type { LListItem } from './LListItem';
import { LScrollView } from './LScrollView';
import { LSprite } from './LSprite';
import { ScrollViewX } from './ScrollViewX';
import { ScrollViewY } from './ScrollViewY';
import { TapWatch } from './TapWatch';
import { WindowStatic } from './WindowStatic';

/** Gap between items in design pixels, unless the owner sets another. */
const ITEM_SPACING = 20;
/** How long the way to the next page takes in page-jump mode, in milliseconds. */
const PAGE_JUMP = 200;

type Done = (() => void) | null;

/** Sums of screen fractions may fall a hair short of the whole pixel that they stand for. */
const wholePixels = (pixels: number) => Math.floor(pixels + 1e-6);

/**
 * A list that the reader drags and flicks, down or sideways. Its size and those of its items are screen pixels;
 * spacing and padding are design pixels. Items are shown from the first `drawItems` on, and those out of view are
 * hidden.
 */
export class LList extends LSprite {
  /** The room for the items: the list's size without the padding. */
  contentWidth = 0;
  contentHeight = 0;
  itemSpacing = ITEM_SPACING;
  /** Whether items out of view are hidden. */
  isNeedOptimize = true;
  /** How far items are seen outside the list, which doesn't cut them off; as a fraction of the screen. */
  seenBeyond = 0;
  /** A page jump is on its way. */
  isJumping = false;
  /** Absent until the first item is added. */
  items: LListItem[] | null = null;
  /** Top, bottom, left, right. */
  readonly padding: readonly number[];
  readonly scrollView: LScrollView;

  private readonly _scrollX = new ScrollViewX();
  private readonly _scrollY = new ScrollViewY();
  private _isVertical = true;
  private _isDrag = false;
  private _isJumpIndex = false;
  private _currentIndex = 0;
  private _isPressed = false;
  private _isLaidOut = false;
  /** While the host moves the scroll view, only the host knows where it is. */
  private _isMoving = false;
  /** Whoever waits for the end of that move. */
  private _onMoved: Done = null;
  /** Of each axis, as it was at the first touch there. */
  private _touchScaleX: number | null = null;
  private _touchScaleY: number | null = null;
  private _showCallBack: ((indexes: number[]) => void) | null = null;

  private readonly _tap = new TapWatch();
  private readonly _inView = new ItemsInView();
  private _isOverflowing = false;

  constructor(width: number, height: number, isDrag = true, padding: readonly number[] = [0, 0, 0, 0]) {
    super(width, height);
    this.padding = padding;
    this.resizeWidthHeight(width, height);
    this.isDrag = isDrag;
    this._setContentSize(width, height);
    const [top, , left] = padding;
    this.scrollView = new LScrollView();
    this.scrollView.x = across(left);
    this.scrollView.y = down(top);
    this.addChild(this.scrollView);
    this._scrollX.init(this.scrollView, this.contentWidth, this.contentHeight, this.scrollView.x);
    this._scrollY.init(this.scrollView, this.contentWidth, this.contentHeight, this.scrollView.y);
    this.addEventListener(LSprite.ENTER_FREAM, this.updateItem, this);
  }

  addItem(item: LListItem): void {
    this.addItemByIndex(item, 0);
  }

  /** Inserts an item before the last `lastIndex` ones. */
  addItemByIndex(item: LListItem, lastIndex: number): void {
    item.visible = false;
    this.items ??= [];
    this.items.splice(Math.max(this.items.length - lastIndex, 0), 0, item);
    this.scrollView.addChild(item);
    this._inView.lookAnew();
  }

  /** Lays the items out; called again whenever items came, went or changed their size. */
  drawItems(): void {
    if (!this.items) return;
    this._axis.drawItems(this.items, 0, 0, this.itemSpacing);
    this._isLaidOut = true;
    this._lookAnew();
  }

  refresh(): void {
    this.drawItems();
  }

  /** Disposes the items from `index` on and lays the rest out again. */
  removeIndexToLast(index: number): void {
    if (!this.items) return;
    for (const item of this.items.splice(index)) item.dispose();
    // The host measures by the last one, which may have been out of view.
    const last = this.items.at(-1);
    if (last?.isAddChild) last.visible = true;
    this.drawItems();
  }

  resize(width: number, height: number): void {
    this._setContentSize(width, height);
    this.resizeWidthHeight(this.contentWidth, this.contentHeight);
    this._scrollX.resizeSize(this.contentWidth, this.contentHeight);
    this._scrollY.resizeSize(this.contentWidth, this.contentHeight);
    this._lookAnew();
  }

  /** Scrolls to the end, or to the start when everything fits; in host time (ms). */
  setBottom(ms = 0, callback?: Done): void {
    const { x, y } = this.scrollView;
    if (this._isVertical) this._moveView(x, Math.min(this.getBottomY(), 0), ms, callback);
    else this._moveView(Math.min(this.getBottomX(), 0), y, ms, callback);
  }

  setTop(ms = 0, callback?: Done): void {
    this._moveView(this.scrollView.x, 0, ms, callback);
  }

  /** Scrolls until the item stands at the list's start. */
  moveToIndex(ms: number, index: number, callback?: Done): void {
    if (!this.items?.[index]) return;
    const { x, y } = this.scrollView;
    if (this._isVertical) this._moveView(x, this.getIndexY(index), ms, callback);
    else this._moveView(this.getIndexX(index), y, ms, callback);
  }

  /** Where the scroll view stands when the list shows its end. */
  getBottomY(): number {
    return this._scrollY.getBottomY();
  }

  getBottomX(): number {
    return this._scrollX.getBottomX();
  }

  getIndexX(index: number): number {
    return -this.items![index].x;
  }

  getIndexY(index: number): number {
    return -this.items![index].y;
  }

  /** How far down the last item reaches, in whole pixels; 0 before the first layout. */
  get realyHeight(): number {
    const last = this.items?.at(-1);
    if (!last || !this._isVertical || !this._isLaidOut) return 0;
    return wholePixels(this._scrollY.lastItemPosition * WindowStatic.SCREEN_HEIGHT + last.itemHeight);
  }

  get realyWidth(): number {
    const last = this.items?.at(-1);
    if (!last || this._isVertical || !this._isLaidOut) return 0;
    return wholePixels(this._scrollX.lastItemPosition * WindowStatic.SCREEN_WIDTH + last.itemWidth);
  }

  /** How far the list is scrolled, as a fraction of the screen's height. */
  get srcollViewY(): number {
    return this._scrollY.srcollViewY;
  }

  set srcollViewY(y: number) {
    this._scrollY.srcollViewY = y;
  }

  /** The same as it's seen: while the host moves the list, only the host knows. */
  protected get seenViewY(): number {
    const { scrollView } = this;
    if (!this._isMoving) return scrollView.y;
    return SALInterface.SAL_getElementPosY(scrollView.container) / WindowStatic.SCREEN_HEIGHT;
  }

  /** Whether the last touch was a tap: it neither dragged the list nor stopped a flick. */
  get wasTapped(): boolean {
    return this._tap.isTap;
  }

  /** Whether a flick runs. */
  get isUpdateScroll(): boolean {
    return this._axis.isUpdateScroll;
  }

  get isVertical(): boolean {
    return this._isVertical;
  }

  set isVertical(isVertical: boolean) {
    this._isVertical = isVertical;
    this._lookAnew();
  }

  /** Page-jump mode: every drag moves the list by exactly one item. */
  get isJumpIndex(): boolean {
    return this._isJumpIndex;
  }

  set isJumpIndex(isJumpIndex: boolean) {
    this._isJumpIndex = isJumpIndex;
    this._scrollX.isJump = isJumpIndex;
    this._scrollY.isJump = isJumpIndex;
  }

  get isDrag(): boolean {
    return this._isDrag;
  }

  set isDrag(isDrag: boolean) {
    if (isDrag === this._isDrag) return;
    this._isDrag = isDrag;
    if (isDrag) this.initEventListener();
    else this.removeEventSelfListener();
  }

  /** Hears which items are on show whenever that changes. */
  set ShowItemChangeCallBack(callBack: ((indexes: number[]) => void) | null) {
    this._showCallBack = callBack;
  }

  initEventListener(): void {
    SALInterface.SAL_addTouchDown(this.container, this._tdown, undefined, this);
    SALInterface.SAL_addTouchUp(this.container, this._tup, undefined, this);
    SALInterface.SAL_addTouchMove(this.container, this._tmove, undefined, this);
    SALInterface.SAL_addTouchCancel(this.container, this._tcancel, undefined, this);
  }

  removeEventSelfListener(): void {
    SALInterface.SAL_removeTouchDown(this.container, this._tdown, this);
    SALInterface.SAL_removeTouchUp(this.container, this._tup, this);
    SALInterface.SAL_removeTouchMove(this.container, this._tmove, this);
    SALInterface.SAL_removeTouchCancel(this.container, this._tcancel, this);
  }

  /** Also called by children that keep their touches to themselves, see `bubblingTDown`. */
  _tdown(touch: HostTouch): void {
    this._isPressed = true;
    this._tap.press(touch, this.isUpdateScroll);
    if (this._isVertical) this._touchScaleY ??= this.getGloableScale().y;
    else this._touchScaleX ??= this.getGloableScale().x;
    this._axis._tdown(touch, this._touchScale);
    this.dispatch(LSprite.DOWN, touch);
  }

  _tmove(touch: HostTouch): void {
    if (!this._isPressed || this.isJumping) return;
    this._tap.follow(touch);
    if (this._isMoving) {
      if (this._tap.isTap) return;
      this._takeOver(touch);
    }
    const isAtLast = this._currentIndex >= (this.items?.length ?? 0) - 1;
    this._axis._tmove(touch, this._touchScale, this._isJumpIndex, isAtLast);
    this.dispatch(LSprite.MOVE, touch);
  }

  _tup(touch: HostTouch): void {
    if (!this._isPressed) return;
    this._tap.follow(touch);
    const travel = this._axis._tup(touch, this._touchScale);
    if (this._isJumpIndex && travel !== 0) this._jump(travel > 0 ? -1 : 1);
    this.dispatch(LSprite.UP, touch);
    this._isPressed = false;
  }

  _tcancel(touch: HostTouch): void {
    this._tup(touch);
    this.dispatch(LSprite.OUT, touch);
  }

  /** For children that keep their touches to themselves. */
  mouseUp(touch: HostTouch): void {
    this._tup(touch);
  }

  /** One frame: a flick goes on, and items come into view or leave it. */
  updateItem(): void {
    if (this._isDispose) return;
    this._axis.updateAutoScroll();
    if (!this._isLaidOut || !this.isNeedOptimize || !this.items) return;
    if (this._overflows()) this._showItemsInView(this.items);
    else this._inView.showAll(this.items);
  }

  override dispose(): void {
    if (this._isDispose) return;
    if (this.items) for (const item of this.items) item.dispose();
    this.items = null;
    this._scrollX.dispose();
    this._scrollY.dispose();
    this.scrollView.dispose();
    super.dispose();
  }

  private get _axis(): ScrollViewX | ScrollViewY {
    return this._isVertical ? this._scrollY : this._scrollX;
  }

  private get _touchScale(): number {
    return (this._isVertical ? this._touchScaleY : this._touchScaleX)!;
  }

  private _setContentSize(width: number, height: number): void {
    const [top, bottom, left, right] = this.padding;
    this.contentWidth = width - left - right;
    this.contentHeight = height - top - bottom;
  }

  private _moveView(x: number, y: number, ms: number, callback?: Done): void {
    const { scrollView } = this;
    const isThere = !this._isMoving && scrollView.x === x && scrollView.y === y;
    const time = isThere ? 0 : ms;
    this._isMoving = time > 0;
    this.isJumping = false;
    this._onMoved = callback ?? null;
    const move = (end: () => void) => scrollView.moveTo(x, y, time, end);
    actAnew(scrollView, move, () => this._endMove());
  }

  private _endMove(): void {
    const callback = this._onMoved;
    this._onMoved = null;
    this._isMoving = false;
    this.isJumping = false;
    callback?.();
  }

  /** The reader drags the list while it moves by itself: the move is over. */
  private _takeOver(touch: HostTouch): void {
    const { scrollView } = this;
    const { container } = scrollView;
    SALInterface.SAL_stopElementAction(container);
    scrollView.x = SALInterface.SAL_getElementPosX(container) / WindowStatic.SCREEN_WIDTH;
    scrollView.y = SALInterface.SAL_getElementPosY(container) / WindowStatic.SCREEN_HEIGHT;
    this._axis._tdown(touch, this._touchScale);
    this._endMove();
  }

  private _jump(step: number): void {
    const index = this._currentIndex + step;
    if (this.items?.[index]) this._currentIndex = index;
    if (!this.items?.[this._currentIndex]) return;
    this.moveToIndex(PAGE_JUMP, this._currentIndex);
    this.isJumping = this._isMoving;
  }

  private _lookAnew(): void {
    this._inView.lookAnew();
    this._isOverflowing = false;
  }

  private _showItemsInView(items: readonly LListItem[]): void {
    const { scrollView } = this;
    let { x, y } = scrollView;
    if (this._isMoving) {
      x = SALInterface.SAL_getElementPosX(scrollView.container) / WindowStatic.SCREEN_WIDTH;
      y = SALInterface.SAL_getElementPosY(scrollView.container) / WindowStatic.SCREEN_HEIGHT;
    }
    this._inView.setView(this._isVertical, this.containerWidth, this.contentHeight, this.seenBeyond);
    if (this._inView.update(items, x, y)) this._showCallBack?.(this._inView.indexes);
  }

  /**
   * Whether there is more than fits. The host adds up all items to tell, so a long list is believed to stay long
   * until something is laid out again; a list that fits is short, and soon measured.
   */
  private _overflows(): boolean {
    this._isOverflowing ||= this._isVertical
      ? this.scrollView.height > this.contentHeight
      : this.scrollView.width > this.containerWidth;
    return this._isOverflowing;
  }
}

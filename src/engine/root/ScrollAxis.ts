import type { HostTouch, MaybeElement } from '../../../host/HostApi';
import { wallTime } from '../sal/wallTime';
import { LEventListener } from './LEventListener';
import type { LListItem } from './LListItem';
import type { LScrollView } from './LScrollView';
import { WindowStatic } from './WindowStatic';

/** Screen pixels left free below the last item when a list stands at its end. */
const END_MARGIN = 20;
/** A press that lasts longer is a drag and never a flick; in milliseconds. */
const LONGEST_FLICK = 300;
/** A shorter way is a tap; in list pixels. */
const SHORTEST_FLICK = 20;
/** Slower fingers start no flick; in list pixels per millisecond. */
const SLOWEST_FLICK = 0.65;
/** A flick this slow stands still. */
const STANDSTILL = 0.001;
/** How much of the screen one frame of a flick covers for each list pixel per millisecond. */
const SCREEN_PER_SPEED = 1 / 100;

/**
 * How a scrolling list moves and lays out its items along one axis. Positions are fractions of the screen;
 * fingers are followed in list pixels, which are screen pixels divided by the list's scale.
 */
export abstract class ScrollAxis extends LEventListener {
  contentWidth = 0;
  contentHeight = 0;
  /** The larger, the longer a flick runs. */
  coefficient = 3;
  /** Whether a flick runs. */
  isUpdateScroll = false;
  /** In page-jump mode nothing flicks. */
  isJump = false;
  /** Where the last item was laid out. */
  lastItemPosition = 0;

  protected _scrollView!: LScrollView;
  /** Where the scroll view stands at the start of the list. */
  protected _rest = 0;
  private _velocity = 0;
  private _pressTime = 0;
  private _downPosition = 0;
  private _lastPosition = 0;
  private _extent: number | null = null;

  init(scrollView: LScrollView, width: number, height: number, rest = 0): void {
    this._scrollView = scrollView;
    this._rest = rest;
    this.resizeSize(width, height);
  }

  resizeSize(width: number, height: number): void {
    this.contentWidth = width;
    this.contentHeight = height;
    this._extent = null;
  }

  _tdown(touch: HostTouch, scale: number): void {
    this.clearUpdataAutoScroll();
    this._extent = null;
    this._pressTime = wallTime();
    this._downPosition = this._pointOf(touch) / scale;
    this._lastPosition = this._downPosition;
  }

  /** In page-jump mode a list at its last item can't be dragged on. */
  _tmove(touch: HostTouch, scale: number, isJump: boolean, isOut: boolean): void {
    const position = this._pointOf(touch) / scale;
    const delta = (position - this._lastPosition) / this._screenSize;
    if (isJump && isOut && delta < 0) return;
    this._drag(delta, scale);
    this._lastPosition = position;
  }

  /** Answers how far the finger went, in list pixels; 0 for a tap. */
  _tup(touch: HostTouch, scale: number): number {
    const duration = wallTime() - this._pressTime;
    const travel = this._pointOf(touch) / scale - this._downPosition;
    if (duration > LONGEST_FLICK) return travel;
    if (Math.abs(travel) < SHORTEST_FLICK) return 0;
    this._checkAutoScroll(travel / duration);
    return travel;
  }

  /** Starts a flick if the finger was fast enough. */
  _checkAutoScroll(velocity: number): void {
    this._velocity = velocity;
    if (Math.abs(velocity) < SLOWEST_FLICK || this.isJump) return;
    this._extent = null;
    this.isUpdateScroll = true;
  }

  clearUpdataAutoScroll(): void {
    this.isUpdateScroll = false;
  }

  /** One frame of a flick. */
  updateAutoScroll(): void {
    if (!this.isUpdateScroll) return;
    this._velocity /= 1 + 0.1 / this.coefficient;
    if (Math.abs(this._velocity) <= STANDSTILL) {
      this._velocity = 0;
      this.clearUpdataAutoScroll();
      return;
    }
    const position = this._position + this._velocity * SCREEN_PER_SPEED;
    const end = this._endFor(this._keptExtent());
    if (position <= this._rest && position >= end) {
      this._position = position;
      return;
    }
    const isLonger = this._keptExtent() + END_MARGIN > this._contentSize;
    this._position = position < end && isLonger ? end : this._rest;
    this.clearUpdataAutoScroll();
  }

  /** Stacks the items; new ones are shown. Margins are fractions of the screen, the spacing is design pixels. */
  drawItems(items: readonly LListItem[], marginTop: number, marginLeft: number, spacing: number): void {
    const ratio = WindowStatic.BASE_RATIO_SCALE;
    const screen = this._screenSize;
    let position = this._firstItemPosition(marginLeft);
    let before: LListItem | undefined;
    for (const item of items) {
      const gap = (item.itemSpace >= 0 ? item.itemSpace : spacing) * ratio;
      if (before) position += (this._sizeOf(before) + gap) / screen;
      this._place(item, position, marginTop, marginLeft);
      if (!item.isAddChild) {
        item.visible = true;
        item.isAddChild = true;
      }
      before = item;
    }
    this.lastItemPosition = position;
    this._extent = null;
  }

  /** Where the scroll view stands when the list shows its end. */
  protected _endPosition(): number {
    return this._endFor(this._measure());
  }

  /**
   * Moves the scroll view with the finger, between its end and its start. Below `limit` a step counts as one
   * toward the end.
   */
  protected _dragBy(delta: number, scale: number, limit: number): void {
    const extent = this._keptExtent() / scale;
    if (extent <= this._contentSize) return;
    const position = this._position + delta;
    const end = this._endFor(extent);
    if (delta < limit && position < end) this._position = end;
    else this._position = Math.min(position, this._rest);
  }

  /** It is never drawn, so it needs no element of the host. */
  protected override _createContainer(): MaybeElement {
    return null;
  }

  protected abstract get _position(): number;
  protected abstract set _position(position: number);
  protected abstract get _contentSize(): number;
  protected abstract get _screenSize(): number;
  protected abstract _measure(): number;
  protected abstract _pointOf(touch: HostTouch): number;
  protected abstract _sizeOf(item: LListItem): number;
  protected abstract _firstItemPosition(marginLeft: number): number;
  protected abstract _place(item: LListItem, position: number, marginTop: number, marginLeft: number): void;
  protected abstract _drag(delta: number, scale: number): void;

  private _endFor(extent: number): number {
    return -(extent + END_MARGIN - this._contentSize) / this._screenSize;
  }

  /** The host adds up all items to measure them, so it's asked once for each gesture and layout. */
  private _keptExtent(): number {
    this._extent ??= this._measure();
    return this._extent;
  }
}

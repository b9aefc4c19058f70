import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { type HostElement, type HostTouch, host } from '../runtime/host';
import { type Child, elementIn, isDisplayObject } from './OContainer';
import { ODisplayObject } from './ODisplayObject';

/** Which way a finger moves the list. */
const FIXED = 0;
const ACROSS = 1;
const DOWN = 2;

/** A press that moves further than this, in pixels, is a drag: items don't take it for a click. */
const DRAG_DISTANCE = 10;
/** What a notch of the wheel scrolls, in pixels. */
const NOTCH = 25;
/** A list that was let go loses this much of its speed in each frame, in pixels. */
const FRICTION = 0.5;

/** A list that shows a part of its items and is dragged through them. */
export class OSlideContainer extends ODisplayObject {
  slideType = DOWN;
  /** How far the items reach; owners may claim more. */
  currentWidth = 0;
  currentHeight = 0;
  /** From 0 down to what still lies beyond the edge. */
  currentOffsetX = 0;
  currentOffsetY = 0;
  childList: Child[] = [];
  /** The present press, or the last one, was a drag. */
  hasMoved = false;
  /** Pixels a frame, after the list was let go. */
  speed = 0;
  private readonly _items: HostElement;
  private readonly _touched: HostElement;
  private readonly _onWheel = (amount: number) => this._roll(amount);
  private _pressed: HostTouch | null = null;
  private _last: HostTouch = { x: 0, y: 0 };
  /** Heights of the finger in the last two frames. */
  private _heights: [before: number, now: number] = [0, 0];

  constructor(width: number, height: number) {
    super();
    this.width = width;
    this.height = height;
    this.element = host.SALShowContainer(width, height);
    this._items = host.SALContainer(width, height);
    this._touched = host.SALContainer(width, height);
    host.SAL_addElement(this.element, this._items);
    host.SAL_addElement(this.element, this._touched);
    host.SAL_setElementBlockTouch(this._touched, false);
    host.SAL_addTouchDown(this._touched, (touch: HostTouch) => this._press(touch));
    host.SAL_addTouchMove(this._touched, (touch: HostTouch) => this._drag(touch));
    host.SAL_addTouchUp(this._touched, () => this.touchCancel());
    host.SAL_addTouchCancel(this._touched, () => this.touchCancel());
    if (!GloableData.getInstance().isMobile()) host.SAL_addWheel(rt.g, this._onWheel);
  }

  addChild(child: Child): void {
    if (isDisplayObject(child)) child.parent = this;
    host.SAL_addElement(this._items, elementIn(child));
    this.childList.push(child);
  }

  /** The child itself lives on. */
  removeChild(child: Child): void {
    if (isDisplayObject(child)) child.parent = null;
    host.SAL_removeElement(this._items, elementIn(child));
    this.childList = this.childList.filter(each => each !== child);
  }

  override setSize(width: number, height: number): void {
    super.setSize(width, height);
    host.SAL_setElementSize(this._items, width, height);
    host.SAL_setElementSize(this._touched, width, height);
  }

  setSlideEnable(on: boolean): void {
    this.slideType = on ? DOWN : FIXED;
  }

  /** Scrolls by pixels; a list that can't be dragged goes both ways. */
  touchScrollBar(dx: number, dy: number): void {
    this._measure();
    this._scroll(this.slideType === DOWN ? 0 : dx, this.slideType === ACROSS ? 0 : dy);
  }

  resetScrollBar(): void {
    this.currentOffsetX = 0;
    this.currentOffsetY = 0;
    host.SAL_setContainerOffset(this._items, 0, 0);
  }

  /** One frame; without it a list doesn't glide on. */
  update(): void {
    if (this._pressed) {
      this._heights = [this._heights[1], this._last.y];
    } else if (this.speed) {
      this.touchScrollBar(0, this.speed);
      const slower = Math.max(0, Math.abs(this.speed) - FRICTION);
      this.speed = Math.sign(this.speed) * slower;
    }
  }

  private _press(touch: HostTouch): void {
    this._pressed = touch;
    this._last = touch;
    this._heights = [touch.y, touch.y];
    this.speed = 0;
    this.hasMoved = false;
    this._measure();
  }

  private _drag(touch: HostTouch): void {
    if (!this._pressed || this.slideType === FIXED) return;
    const { x, y } = this._last;
    this._last = touch;
    const distance = Math.hypot(touch.x - this._pressed.x, touch.y - this._pressed.y);
    this.hasMoved ||= distance > DRAG_DISTANCE;
    if (this.slideType === ACROSS) this._scroll(touch.x - x, 0);
    else this._scroll(0, touch.y - y);
    // A drag is no tap on the story, nor does it hurry it on; a finger that trembles is no drag.
    if (this.hasMoved) rt.onTouchDown = false;
  }

  /** Lets the list go. */
  touchCancel(): void {
    if (this._pressed) this.speed = Math.floor(this._heights[1] - this._heights[0]);
    this._pressed = null;
  }

  private _roll(amount: number): void {
    this.touchScrollBar(0, NOTCH * Math.max(-1, Math.min(1, amount)));
  }

  private _scroll(dx: number, dy: number): void {
    this.currentOffsetX = within(this.currentOffsetX + dx, this.width - this.currentWidth);
    this.currentOffsetY = within(this.currentOffsetY + dy, this.height - this.currentHeight);
    host.SAL_setContainerOffset(this._items, this.currentOffsetX, this.currentOffsetY);
  }

  /** One item tells the size of the list; several only ever make it larger. */
  private _measure(): void {
    const items = this.childList.filter(isDisplayObject);
    if (items.length === 1) this.currentWidth = this.currentHeight = 0;
    for (const { x, y, width, height } of items) {
      this.currentWidth = Math.max(this.currentWidth, x + width);
      this.currentHeight = Math.max(this.currentHeight, y + height);
    }
  }

  override setMouseEnable(enabled: boolean): void {
    super.setMouseEnable(enabled);
    host.SAL_setElementMouseEnable(this._touched, enabled);
  }

  override leave(): void {
    super.leave();
    host.SAL_removeWheel(rt.g, this._onWheel);
    for (const child of this.childList) if (isDisplayObject(child)) child.leave();
  }
}

function within(offset: number, lowest: number): number {
  return Math.min(0, Math.max(offset, lowest));
}

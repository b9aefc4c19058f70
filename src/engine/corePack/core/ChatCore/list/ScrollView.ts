import type { HostTouch } from '../../../../../../host/HostApi';
import { TapWatch } from '../../../../root/TapWatch';
import { NqCommon } from '../../../../sal/NqCommon';
import { SALInterface } from '../../../../sal/SALInterface';
import type { PageBehind } from '../../ExButton/PageBehind';
import { ChatCoreStatic } from '../ChatCoreStatic';
import { DragTool, type IDragTool } from './DragTool';
import type { List } from './List';
import { LoadCircularAnim } from './LoadCircularAnim';

/** A finger that goes further than this ends fast-forward; in pixels. */
const QUICK_AREA = 50;

/** Moves the messages under the reader's finger. */
export class ScrollView implements IDragTool, PageBehind {
  readonly dragTool = new DragTool(this);
  readonly tap = new TapWatch();
  private readonly _spinner = new LoadCircularAnim();
  private _y = 0;
  private _isPressed = false;
  private _pressX = 0;
  private _pressY = 0;

  /** The height is that of the messages' room, in screen pixels. */
  constructor(
    private readonly _list: List,
    readonly scrollViewHeight: number,
  ) {
    const { node } = _list;
    node.addChild(this._spinner);
    // The editor alone says what its preview shows.
    if (NqCommon.isRealView) return;
    node.mouseEnable = true;
    SALInterface.SAL_addTouchDown(node.container, this.press, undefined, this);
    SALInterface.SAL_addTouchMove(node.container, this.drag, undefined, this);
    SALInterface.SAL_addTouchUp(node.container, this.handleTouchUp, undefined, this);
    SALInterface.SAL_addTouchCancel(node.container, this.handleTouchUp, undefined, this);
    _list.observer.watch(DragTool.DRAG_BACK, this.dragTool.playAnim, this.dragTool);
  }

  /** How far the messages stand below their top, or with a negative value above it; in pixels. */
  get domY(): number {
    return this._y;
  }

  set domY(y: number) {
    if (Number.isNaN(y)) return;
    if (y > 0) this._spinner.playLoading();
    else this._spinner.stopLoading();
    this._y = y;
    this._list.node.setOffset(0, y / ChatCoreStatic.H);
  }

  get domHeight(): number {
    return this._list.contentHeight;
  }

  notifyLoadData(): void {
    this._list.observer.notice(DragTool.DRAG_START);
  }

  press(touch: HostTouch): void {
    this._isPressed = true;
    this._pressX = touch.x;
    this._pressY = touch.y;
    this.tap.press(touch, this.dragTool.isGliding);
    this.dragTool.newHandleTouchDown(touch);
  }

  drag(touch: HostTouch): void {
    const way = Math.max(Math.abs(touch.x - this._pressX), Math.abs(touch.y - this._pressY));
    if (way >= QUICK_AREA) NqCommon.setQuickSkipEnd();
    if (!this._isPressed) return;
    this.tap.follow(touch);
    if (!this.tap.isTap) this._list.leaveToReader();
    const before = this._y;
    this.dragTool.newHandleDrag(touch);
    this._tellTitle(before);
  }

  handleTouchUp(): void {
    this.dragTool.newHandleTouchUp();
    this._isPressed = false;
  }

  /** One frame. */
  update(): void {
    const before = this._y;
    this.dragTool.update();
    this._tellTitle(before);
  }

  /** The list's node takes its listeners and the wheel with it. */
  dispose(): void {
    this.dragTool.dispose();
  }

  /** The reader has moved the messages, or a flick still does. A title bar that hides is back where they begin. */
  private _tellTitle(before: number): void {
    if (this._y !== before) this._list.tellTitle(this._y > before || this._y >= 0 ? 'top' : 'bottom');
  }
}

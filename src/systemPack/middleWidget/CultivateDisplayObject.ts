import type { MaybeElement, TouchCallback } from '../../../host/HostApi';
import { SALInterface } from '../sal/SALInterface';
import { SystemViewStatic } from '../tool/SystemViewStatic';
import { EventListener } from './EventListener';

export interface Point {
  x: number;
  y: number;
}

/** A number, or a text that spells one: attributes come as texts. One that spells none is NaN. */
export type Numeric = number | string | null | undefined;

interface Touch {
  callback: TouchCallback;
  caller: unknown;
  param: unknown;
}

/** The host's functions for each kind of touch, in the order in which listeners are taken away. */
const TOUCHES = {
  cancel: { add: 'SAL_addTouchCancel', remove: 'SAL_removeTouchCancel' },
  click: { add: 'SAL_addClick', remove: 'SAL_removeClick' },
  down: { add: 'SAL_addTouchDown', remove: 'SAL_removeTouchDown' },
  up: { add: 'SAL_addTouchUp', remove: 'SAL_removeTouchUp' },
  move: { add: 'SAL_addTouchMove', remove: 'SAL_removeTouchMove' },
} as const;
type TouchKind = keyof typeof TOUCHES;

/** Stops a tap that nobody else here listens for. */
const takeTap = () => {};

/**
 * A node of the scenes' display tree over one container of the host. Positions and sizes are design pixels of the
 * scene; the scale to the screen is set once, on the stage.
 */
export class CultivateDisplayObject extends EventListener {
  /** Number of the node made last. */
  private static _lastId = 0;

  readonly $id: number;
  /** Set for good at the end of `dispose`. */
  isDispose = false;
  /** A child has moved or has a new size; whoever lays the children out takes the mark away. */
  $resize = false;

  protected _node: MaybeElement;
  protected _parent: CultivateDisplayObject | null = null;
  protected _childList: CultivateDisplayObject[] = [];
  protected _x = 0;
  protected _y = 0;
  /** 0 for as large as the content. */
  protected _width = 0;
  protected _height = 0;
  /** As last given to `width` and `height`. */
  protected _drawWidth = 0;
  protected _drawHeight = 0;
  /** The content as last measured, before scaling. */
  protected _autoW = 0;
  protected _autoH = 0;
  protected _isRefreshAutoWH = false;
  protected _anchorX = 0;
  protected _anchorY = 0;
  protected _scaleX = 1;
  protected _scaleY = 1;
  protected _alpha = 1;
  protected _rotate = 0;
  protected _zIndex = 0;
  protected _visible = true;
  protected _mirror = 0;
  protected _touchEable = true;
  protected _mouseThrough: unknown = false;
  private _touches: Partial<Record<TouchKind, Touch>> = {};
  /** Those in whose place `changeNode` has put others. */
  private _formerNodes?: MaybeElement[];

  constructor() {
    super();
    this.$id = ++CultivateDisplayObject._lastId;
    this._node = this._createNode();
  }

  protected _createNode(): MaybeElement {
    return SALInterface.SALContainer();
  }

  /** In drawing order. */
  get childList(): CultivateDisplayObject[] {
    return this._childList;
  }

  set childList(children: CultivateDisplayObject[]) {
    this._childList = children;
  }

  get node(): MaybeElement {
    return this._node;
  }

  set node(node: MaybeElement) {
    this._node = node;
  }

  /** Whether the content is to be measured anew; true goes for all that hold it, too. */
  get isRefreshAutoWH(): boolean {
    return this._isRefreshAutoWH;
  }

  set isRefreshAutoWH(isStale: boolean) {
    this._isRefreshAutoWH = isStale;
    if (isStale && this._parent) this._parent.isRefreshAutoWH = true;
  }

  get x(): number {
    return this._x;
  }

  set x(x: Numeric) {
    this._x = Number(x);
    this.isRefreshAutoWH = true;
    this.setPos();
  }

  get y(): number {
    return this._y;
  }

  set y(y: Numeric) {
    this._y = Number(y);
    this.isRefreshAutoWH = true;
    this.setPos();
  }

  /** Sends the position. */
  setPos(): void {
    if (this.isDispose) return;
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = SystemViewStatic;
    SALInterface.SAL_setPosition(this._node, this._x / SCREEN_WIDTH, this._y / SCREEN_HEIGHT);
    this.parentInvalid();
  }

  /** A child that was taken out still names its last parent. */
  get parent(): CultivateDisplayObject | null {
    return this._parent;
  }

  set parent(parent: CultivateDisplayObject | null) {
    this._parent = parent;
  }

  /** Hidden by false and 0, as texts too, and by the empty text. */
  get visible(): boolean {
    return this._visible;
  }

  set visible(visible: unknown) {
    const isZero = (typeof visible === 'string' || typeof visible === 'number') && Number(visible) === 0;
    const isShown = visible !== false && visible !== 'false' && !isZero;
    if (this.isDispose || isShown === this._visible) return;
    this._visible = isShown;
    SALInterface.SAL_setElementVisible(this._node, isShown);
  }

  /** Place among the parent's elements. One that is set before there is a parent has no effect. */
  get zIndex(): number {
    return this._zIndex;
  }

  set zIndex(index: Numeric) {
    this._zIndex = Number(index);
    if (this._parent) SALInterface.SAL_setElementIndex(this._parent.node, this._node, this._zIndex);
  }

  /** 0 to 1. */
  get alpha(): number {
    return this._alpha;
  }

  set alpha(alpha: Numeric) {
    this._alpha = Number(alpha);
    SALInterface.SAL_setElementOpacity(this._node, this._alpha);
  }

  /** Degrees about the anchor. Every descendant takes the same angle. */
  get rotate(): number {
    return this._rotate;
  }

  set rotate(angle: Numeric) {
    this._rotate = Number(angle);
    for (const child of this._childList) child.rotate = this._rotate;
    SALInterface.SAL_setRotate(this._node, this._rotate, this._anchorX, this._anchorY);
  }

  get scaleX(): number {
    return this._scaleX;
  }

  set scaleX(scale: Numeric) {
    this._scaleX = Number(scale);
    this.setScale();
  }

  get scaleY(): number {
    return this._scaleY;
  }

  set scaleY(scale: Numeric) {
    this._scaleY = Number(scale);
    this.setScale();
  }

  set scale(scale: Numeric) {
    this._scaleX = Number(scale);
    this._scaleY = this._scaleX;
    this.setScale();
  }

  /** Sends the scale. */
  setScale(): void {
    if (this.isDispose) return;
    this.isRefreshAutoWH = true;
    SALInterface.SAL_setElementScale(this._node, this._scaleX, this._scaleY);
  }

  /** The size before scaling: what lies within is measured by it. */
  get innerWidth(): number {
    if (this._width) return this._width;
    if (!this._autoW || this._isRefreshAutoWH) this.refreshDisplayObjectWH();
    return this._autoW;
  }

  get innerHeight(): number {
    if (this._height) return this._height;
    if (!this._autoH || this._isRefreshAutoWH) this.refreshDisplayObjectWH();
    return this._autoH;
  }

  /** Takes the size before scaling, answers the one after it. */
  get width(): number {
    return this.innerWidth * Math.abs(this._scaleX);
  }

  set width(width: Numeric) {
    this._width = Number(width);
    this._drawWidth = this._width;
    this.resizeWidthHeight();
  }

  /** Takes the size before scaling, answers the one after it. */
  get height(): number {
    return this.innerHeight * Math.abs(this._scaleY);
  }

  set height(height: Numeric) {
    this._height = Number(height);
    this._drawHeight = this._height;
    this.resizeWidthHeight();
  }

  /**
   * From now on only what lies within the present size is shown. The new element begins at the parent's origin,
   * above its siblings, and takes the last listener of each kind along.
   */
  changeNode(): void {
    if (!this._parent) return;
    const former = this._node;
    const node = SALInterface.SALShowContainer(this.width, this.height);
    for (const child of this._childList) {
      SALInterface.SAL_removeElement(former, child.node);
      SALInterface.SAL_addElement(node, child.node);
    }
    // The widget's own picture stays in the former element, and is still measured and changed there.
    SALInterface.SAL_removeElement(this._parent.node, former);
    this._formerNodes = [...(this._formerNodes ?? []), former];
    SALInterface.SAL_addElement(this._parent.node, node);
    this._node = node;
    for (const [kind, { callback, caller, param }] of Object.entries(this._touches)) {
      this._listen(kind as TouchKind, callback, caller, param);
    }
  }

  /** Measures the content. */
  refreshDisplayObjectWH(): void {
    this._autoH = SALInterface.SAL_getElementHeight(this._node);
    this._autoW = SALInterface.SAL_getElementWidth(this._node);
    this._isRefreshAutoWH = false;
  }

  /** Sends the size once both lengths are given. */
  resizeWidthHeight(): void {
    if (this._width === 0 || this._height === 0) return;
    SALInterface.SAL_setElementSize(this._node, Math.ceil(this._width), Math.ceil(this._height));
    this.parentInvalid();
  }

  setWH(width: number, height: number): void {
    this._width = width;
    this._height = height;
    SALInterface.SAL_setElementSize(this._node, width, height);
    this.parentInvalid();
  }

  /** 0 none, 1 left to right, 2 top to bottom, 3 both. */
  get mirror(): number {
    return this._mirror;
  }

  set mirror(type: number) {
    this._mirror = type;
    SALInterface.SAL_setElementMirrorType(this._node, type);
  }

  /** The point that sits at the node's position, as fractions of its size. */
  setAnchor(x: number, y: number): void {
    this._anchorX = x;
    this._anchorY = y;
    SALInterface.SAL_setElementAnchor(this._node, x, y);
  }

  /** Whether position and scale alone tell where its children are seen. */
  get isPlainlyPlaced(): boolean {
    const isStraight = !this._rotate && !this._mirror && !this._anchorX && !this._anchorY;
    return isStraight && this._scaleX > 0 && this._scaleY > 0;
  }

  /** The sum of the positions up to the root; scales, angles and anchors don't count. */
  localToGlobal(): Point {
    return this.findParentPos({ x: this._x, y: this._y });
  }

  findParentPos(point: Point): Point {
    if (!this._parent) return point;
    const { x, y } = this._parent.localToGlobal();
    return { x: point.x + x, y: point.y + y };
  }

  get touchEable(): boolean {
    return this._touchEable;
  }

  set touchEable(isTouchable: boolean) {
    SALInterface.SAL_setElementMouseEnable(this._node, isTouchable);
    this._touchEable = isTouchable;
  }

  /** Lets touches through to what lies below; otherwise they stop here, even if nobody listens. */
  get mouseThrough(): unknown {
    return this._mouseThrough;
  }

  set mouseThrough(isThrough: unknown) {
    this._mouseThrough = isThrough;
    if (!isThrough) {
      this.removeClick(takeTap);
      this.click(takeTap);
    }
    SALInterface.SAL_setElementBlockTouch(this._node, !isThrough);
  }

  // Touches: the parameter comes before the touch. `removeAllEvent` knows the last listener of each kind.

  touchDown(callback: TouchCallback, caller?: unknown, param?: unknown): void {
    this._listen('down', callback, caller, param);
  }

  touchUp(callback: TouchCallback, caller?: unknown, param?: unknown): void {
    this._listen('up', callback, caller, param);
  }

  touchMove(callback: TouchCallback, caller?: unknown, param?: unknown): void {
    this._listen('move', callback, caller, param);
  }

  touchCancel(callback: TouchCallback, caller?: unknown, param?: unknown): void {
    this._listen('cancel', callback, caller, param);
  }

  click(callback: TouchCallback, caller?: unknown, param?: unknown): void {
    this._listen('click', callback, caller, param);
  }

  removeClick(callback: TouchCallback, caller?: unknown): void {
    SALInterface.SAL_removeClick(this._node, callback, caller);
  }

  removeAllEvent(): void {
    for (const kind of Object.keys(TOUCHES) as TouchKind[]) {
      const touch = this._touches[kind];
      if (touch) SALInterface[TOUCHES[kind].remove](this._node, touch.callback, touch.caller);
    }
    this._touches = {};
  }

  removeTouchDown(callback: TouchCallback, caller?: unknown): void {
    SALInterface.SAL_removeTouchDown(this._node, callback, caller);
  }

  removeTouchMove(callback: TouchCallback, caller?: unknown): void {
    SALInterface.SAL_removeTouchMove(this._node, callback, caller);
  }

  removeTouchUp(callback: TouchCallback, caller?: unknown): void {
    SALInterface.SAL_removeTouchUp(this._node, callback, caller);
  }

  removeTouchCancel(callback: TouchCallback, caller?: unknown): void {
    SALInterface.SAL_removeTouchCancel(this._node, callback, caller);
  }

  /** Puts a node above the others, taking it from its former parent. */
  addChild(child: CultivateDisplayObject): void {
    if (this.isDispose) return;
    if (child.parent === this) {
      const at = this._childList.indexOf(child);
      if (at >= 0) this._childList.splice(at, 1);
    } else {
      child.parent?.removeChild(child);
    }
    this._childList.push(child);
    child.parent = this;
    SALInterface.SAL_addElement(this._node, child.node);
  }

  /** Takes a child out; it can be added again. */
  removeChild(child: CultivateDisplayObject): void {
    const at = this._childList.indexOf(child);
    if (at < 0) return;
    this._childList.splice(at, 1);
    child.dispatch('remove');
    SALInterface.SAL_removeElement(this._node, child.node);
    this.isRefreshAutoWH = true;
  }

  removeAllChild(): void {
    while (this._childList.length > 0) {
      const [child] = this._childList;
      child.dispose();
      // One that was disposed before it came here stays behind.
      if (this._childList[0] === child) this._childList.shift();
    }
  }

  /** Dispatches here and then on each node above that has heard of such events. */
  dispatchWith(type: string, data?: unknown): void {
    const targets: CultivateDisplayObject[] = [];
    for (let node: CultivateDisplayObject | null = this; node; node = node.parent) {
      if (node.hasEventListener(type)) targets.push(node);
    }
    for (const target of targets) target.dispatch(type, data);
  }

  override dispose(): void {
    if (this.isDispose) return;
    this._parent?.removeChild(this);
    this.dispatch('remove_from_stage');
    this.removeAllChild();
    this.removeAllListener();
    this.removeAllEvent();
    this._endElements();
    super.dispose();
    this.isDispose = true;
    this._parent = null;
    this._node = null;
  }

  /** What lies in the node beside its children ends first: the host may end it with the node. */
  protected _endElements(): void {
    SALInterface.SAL_destroyElement(this._node);
    for (const former of this._formerNodes ?? []) SALInterface.SAL_destroyElement(former);
  }

  parentInvalid(): void {
    if (this._parent) this._parent.$resize = true;
  }

  /** The frame's step, children first. */
  update(): void {
    for (const child of this._childList) child.update();
  }

  private _listen(kind: TouchKind, callback: TouchCallback, caller: unknown, param: unknown): void {
    this._touches[kind] = { callback, caller, param };
    SALInterface[TOUCHES[kind].add](this._node, callback, param, caller);
  }
}

import type { ActionDescription, HostAction, HostTouch, MaybeElement } from '../../../host/HostApi';
import { host } from '../sal/host';
import { NqCommon } from '../sal/NqCommon';
import { SALInterface } from '../sal/SALInterface';
import { releashProp } from '../utils/releashProp';
import { across, down } from './designPixels';
import { TweenMgr } from './TweenMgr';
import { WindowStatic } from './WindowStatic';

export interface Point {
  x: number;
  y: number;
}

/** A box in screen pixels. */
export interface Box {
  x: number;
  y: number;
  w: number;
  h: number;
}

type Done = (() => void) | null;

/**
 * The children of all nodes whose frame walk is under way, each level above the one that it came from. One list
 * for the whole tree saves a copy of every child list in every frame.
 */
const walked: (LDisplayObject | null)[] = [];
let walkedEnd = 0;

/** Where `_getRealyXY` puts its answer: a position is sent far too often for a new record each time. */
const placed: Point = { x: 0, y: 0 };

/**
 * A node of the display tree. It owns a container of the host, remembers what it told the host, and passes every
 * change on at once. Positions are fractions of the screen, whatever the parent; inner offsets are design pixels.
 *
 * Apps reach every node of the stage through `coreMgr` on `windowInfo`: what is public here and in the nodes on top is
 * theirs, too, also where nothing here calls it.
 */
export class LDisplayObject {
  /** Number of the node made last. */
  static $id = 0;
  /** Multiplies every scale that goes to the host. */
  static USE_DIFF_SCALE = 1;

  protected _x = 0;
  protected _y = 0;
  protected _scaleX = 1;
  protected _scaleY = 1;
  /** Scale that has gathered down the tree, see `reDrawXYScale`. */
  protected _drawScaleX = 1;
  protected _drawScaleY = 1;
  /** The position as last given, before `reDrawXYScale` changed it. */
  protected _drawX = 0;
  protected _drawY = 0;
  protected _alpha = 1;
  protected _rotate = 0;
  protected _width = 0;
  protected _height = 0;
  protected _zIndex = 0;
  protected _anchorX = 0;
  /** Without an inner offset, the letterbox margin isn't added either. */
  protected _innerX: number | null = null;
  protected _innerY: number | null = null;
  protected _drawInnerX: number | null = null;
  protected _drawInnerY: number | null = null;
  /** How far shakes have the node off its position. */
  protected _shakenX = 0;
  protected _shakenY = 0;
  /** The position last sent, as fractions of the screen. */
  protected _realyX = 0;
  protected _realyY = 0;
  protected _anchorY = 0;
  protected _visible = true;
  protected _mirror = 0;
  protected _parent: LDisplayObject | null = null;
  /** Set for good at the end of `dispose`; every other field is empty then. */
  _isDispose = false;
  protected _containerWidth = 0;
  protected _containerHeight = 0;
  protected _isUseInnerDiff = true;
  protected $offsetX = 0;
  protected $offsetY = 0;
  protected _myScaleX = 1;
  protected _myScaleY = 1;
  protected _globalPos: Point = { x: 0, y: 0 };
  readonly $id: number;
  protected _childList: LDisplayObject[] | null = [];
  protected _container: MaybeElement;
  /** The running tween of `ZZTween`. */
  tweenId?: number | null;

  /** A size in pixels makes the container take touches there. */
  constructor(width?: number, height?: number) {
    this.$id = ++LDisplayObject.$id;
    this._container = this._createContainer(width, height);
  }

  protected _createContainer(width?: number, height?: number): MaybeElement {
    return SALInterface.SALContainer(width, height);
  }

  /** In drawing and frame order. */
  get childList(): LDisplayObject[] {
    return this._childList!;
  }

  set childList(children: LDisplayObject[]) {
    this._childList = children;
  }

  get container(): MaybeElement {
    return this._container;
  }

  set container(container: MaybeElement) {
    this._container = container;
  }

  /** The size last given to `resizeWidthHeight`, in pixels. */
  get containerWidth(): number {
    return this._containerWidth;
  }

  get containerHeight(): number {
    return this._containerHeight;
  }

  /** Sizes the container, in pixels; one without width or height is only remembered. */
  resizeWidthHeight(width: number, height: number): void {
    this._containerWidth = width;
    this._containerHeight = height;
    if (this._isDispose || !width || !height) return;
    SALInterface.SAL_setElementSize(this._container, width, height);
  }

  /** Fraction of the screen's width from the parent's origin. */
  get x(): number {
    return this._x;
  }

  set x(x: number) {
    this._x = x;
    this._drawX = x;
    this.setPos();
  }

  /** Added to the position in design pixels, with the letterbox margin; null for no offset. */
  get innerX(): number | null {
    return this._innerX;
  }

  set innerX(x: number | null | undefined) {
    this._innerX = x ?? null;
    this._drawInnerX = this._innerX;
    this.setPos();
  }

  /** Added to the position in design pixels, with the letterbox margin; null for no offset. */
  get innerY(): number | null {
    return this._innerY;
  }

  set innerY(y: number | null | undefined) {
    this._innerY = y ?? null;
    this._drawInnerY = this._innerY;
    this.setPos();
  }

  setY(y: number): void {
    this.y = y;
  }

  getY(): number {
    return this.y;
  }

  /** Fraction of the screen's height from the parent's origin. */
  get y(): number {
    return this._y;
  }

  set y(y: number) {
    this._y = y;
    this._drawY = y;
    this.setPos();
  }

  /** 0 not mirrored, 1 left to right. */
  set mirror(type: number) {
    this._mirror = type;
    if (!this._isDispose) SALInterface.SAL_setElementMirrorType(this._container, type);
  }

  setVisible(visible: boolean): void {
    this.visible = visible;
  }

  getVisible(): boolean {
    return this.visible;
  }

  get visible(): boolean {
    return this._visible;
  }

  set visible(visible: unknown) {
    const shown = Boolean(visible);
    if (this._isDispose || shown === this._visible) return;
    this._visible = shown;
    SALInterface.SAL_setElementVisible(this._container, shown);
  }

  /** Place among the parent's elements. It only reaches the host while the node has a parent. */
  get zIndex(): number {
    return this._zIndex;
  }

  set zIndex(index: number) {
    this._zIndex = index;
    if (this._isDispose || !this._parent) return;
    SALInterface.SAL_setElementIndex(this._parent.node, this._container, index);
  }

  /** The point that sits at the node's position, as fractions of its size. */
  setAnchor(x: number, y: number): void {
    this._anchorX = x;
    this._anchorY = y;
    if (!this._isDispose) SALInterface.SAL_setElementAnchor(this._container, x, y);
  }

  /** The element that turns with `rotation`. */
  get dom(): MaybeElement {
    return this._container;
  }

  /** Degrees about the anchor. Every descendant takes the same angle. */
  get rotation(): number {
    return this._rotate;
  }

  set rotation(angle: number) {
    this._rotate = angle;
    if (this._isDispose) return;
    if (this._childList) for (const child of this._childList) child.rotation = angle;
    SALInterface.SAL_setRotate(this.dom, angle, this._anchorX, this._anchorY);
  }

  /** Whether a save is being put back here. */
  get isRestoring(): boolean {
    return this._parent?.isRestoring ?? false;
  }

  /** Whether the screen here is rebuilt as it once stood: by a load, in a preview, or as a picture of an earlier moment. */
  get isRebuilt(): boolean {
    return this._parent ? this._parent.isRebuilt : NqCommon.isRealView;
  }

  /** Whether everything here is there at once, without animation: where the screen is rebuilt, and in fast-forward. */
  get isAtOnce(): boolean {
    return NqCommon.isQuickSkip || this.isRebuilt;
  }

  /** How long a change takes here, in milliseconds: no time on a screen that is rebuilt, `quick` in fast-forward. */
  paced(usual: number, quick = 0): number {
    if (this.isRebuilt) return 0;
    return NqCommon.isQuickSkip ? quick : usual;
  }

  /** Setting it changes the link alone, no child list. */
  get parent(): LDisplayObject | null {
    return this._parent;
  }

  set parent(parent: LDisplayObject | null) {
    this._parent = parent;
  }

  get scaleX(): number {
    return this._scaleX;
  }

  set scaleX(scale: number) {
    this._scaleX = scale;
    this.setScale();
  }

  get scaleY(): number {
    return this._scaleY;
  }

  set scaleY(scale: number) {
    this._scaleY = scale;
    this.setScale();
  }

  get allScaleX(): number {
    return this._myScaleX * this._scaleX;
  }

  get allScaleY(): number {
    return this._myScaleY * this._scaleY;
  }

  set scale(scale: number) {
    this.scaleY = scale;
    this.scaleX = scale;
  }

  /** A second factor, for effects that must leave the first alone. */
  get myScaleX(): number {
    return this._myScaleX;
  }

  set myScaleX(scale: number) {
    this._myScaleX = scale;
    this.setScale();
  }

  get myScaleY(): number {
    return this._myScaleY;
  }

  set myScaleY(scale: number) {
    this._myScaleY = scale;
    this.setScale();
  }

  /** Sends the scale. */
  setScale(): void {
    if (this._isDispose) return;
    const factor = LDisplayObject.USE_DIFF_SCALE;
    SALInterface.SAL_setElementScale(
      this._container,
      this._scaleX * factor * this._myScaleX,
      this._scaleY * factor * this._myScaleY,
    );
  }

  get curWidth(): number {
    return this.scaleX * this.width;
  }

  get curHeight(): number {
    return this.scaleY * this.height;
  }

  /** Unscaled, in pixels. Each reading asks the host, so keep it where it's needed often. */
  get width(): number {
    if (this._isDispose) return 0;
    this._width = SALInterface.SAL_getElementWidth(this._container);
    return this._width;
  }

  set width(width: number) {
    this._width = width;
  }

  /** Unscaled, in pixels. Each reading asks the host, so keep it where it's needed often. */
  get height(): number {
    if (this._isDispose) return 0;
    this._height = SALInterface.SAL_getElementHeight(this._container);
    return this._height;
  }

  set height(height: number) {
    this._height = height;
  }

  /** The opacity last set; host fades don't change it. */
  get alpha(): number {
    return this._alpha;
  }

  set alpha(alpha: number) {
    this._alpha = alpha;
    if (!this._isDispose) SALInterface.SAL_setElementOpacity(this._container, alpha);
  }

  /** Shifts everything inside the container, by fractions of the screen. */
  setOffset(x: number, y: number): void {
    this.$offsetX = x;
    this.$offsetY = y;
    if (!this._isDispose) SALInterface.SAL_setContainerOffset(this._container, x, y);
  }

  get offsetX(): number {
    return this.$offsetX;
  }

  set offsetX(x: number) {
    this.setOffset(x, this.$offsetY);
  }

  get offsetY(): number {
    return this.$offsetY;
  }

  set offsetY(y: number) {
    this.setOffset(this.$offsetX, y);
  }

  /** Where the node goes, as fractions of the screen. The record is the same at each call: read it at once. */
  _getRealyXY(): Point {
    let x = this._x + this._shakenX;
    let y = this._y + this._shakenY;
    if (this._innerX != null) {
      x += across(this._innerX);
      if (this._isUseInnerDiff) x += WindowStatic.BASE_RATIO_X;
    }
    if (this._innerY != null) {
      y += down(this._innerY);
      if (this._isUseInnerDiff) y += WindowStatic.BASE_RATIO_Y;
    }
    placed.x = x;
    placed.y = y;
    return placed;
  }

  /** Whether inner offsets count from the letterboxed design area; off inside a node that stands there already. */
  set isUseInnerDiff(use: boolean) {
    this._isUseInnerDiff = use;
    this.setPos();
  }

  /** Sends the position. */
  setPos(): void {
    if (this._isDispose) return;
    const { x, y } = this._getRealyXY();
    this._realyX = x;
    this._realyY = y;
    SALInterface.SAL_setPosition(this._container, x, y);
  }

  /** Draws the node farther off its position, by fractions of the screen; `x` and `y` stay what they are. */
  shakeBy(x: number, y: number): void {
    this._shakenX += x;
    this._shakenY += y;
    this.setPos();
  }

  get relayX(): number {
    return this._realyX;
  }

  get relayY(): number {
    return this._realyY;
  }

  /** The element that a parent adds to its own and that holds the children's. */
  get node(): MaybeElement {
    return this._container;
  }

  /** Puts a node on top of the others, taking it from its former parent. */
  addChild(child: LDisplayObject): void {
    if (this._isDispose) return;
    const former = child.parent;
    if (former && former !== this) former.removeChild(child, false);
    this._childList ??= [];
    this._childList.push(child);
    child.parent = this;
    SALInterface.SAL_addElement(this.node, child.node);
  }

  removeAllChild(): void {
    if (!this._childList) return;
    for (const child of this._childList.slice()) child.dispose();
    if (this._childList) this._childList = [];
  }

  /** Takes a child out and disposes it, or only detaches it, to be added again. */
  removeChild(child: LDisplayObject, isDispose = true): void {
    const at = this._childList?.indexOf(child) ?? -1;
    if (at < 0) return;
    this._childList!.splice(at, 1);
    if (isDispose) child.dispose();
    else SALInterface.SAL_removeElement(this.node, child.node);
  }

  getFadeToAct(alpha: number, time?: number): HostAction {
    return host.SALAction({ type: 'fadeTo', opacity: alpha, duration: time });
  }

  /** Fades in host time (ms). The stored `alpha` stays, unless there is no time to fade in. */
  fadeTo(alpha: number, time?: number, callBack?: Done): void {
    if (this._isDispose) return;
    if (!time) this.alpha = alpha;
    this._run(this.getFadeToAct(alpha, time), callBack);
  }

  getMoveToAct(x: number, y: number, time?: number): HostAction {
    return this.getAct({
      type: 'moveTo',
      targetX: x * windowInfo.width,
      targetY: y * windowInfo.height,
      duration: time,
    });
  }

  /** The scale from the top of the tree down to this node, without the second factors. */
  getGloableScale(): Point {
    return { x: this.allParentScaleX, y: this.allParentScaleY };
  }

  /** Moves in host time (ms) to a bare fraction of the screen: inner offsets and margins don't count. */
  moveTo(x: number, y: number, time = 0, callBack?: Done): void {
    if (this._isDispose) return;
    if (!time) {
      this.x = x;
      this.y = y;
    }
    this._run(this.getMoveToAct(x, y, time), () => {
      this._x = x;
      this._y = y;
      callBack?.();
    });
  }

  getScaleToAct(scale: number, time?: number): HostAction {
    return this._getZoomToAct(scale, scale, time);
  }

  /** Zooms in host time (ms) to that scale, whatever the second factors are. */
  scaleTo(scale: number, time?: number, callBack?: Done): void {
    this._zoomTo(scale, scale, time, callBack);
  }

  /** Zooms in host time (ms) to those scales, whatever the second factors are. */
  scaleAnimation(scaleX: number, scaleY: number, time?: number, callBack?: Done): void {
    this._zoomTo(scaleX, scaleY, time, callBack);
  }

  scaleXYTo(scaleX: number, scaleY: number, time?: number, callBack?: Done): void {
    this._zoomTo(scaleX, scaleY, time, callBack);
  }

  /** Actions that run together. */
  getGroup(actions: HostAction[]): HostAction {
    return this.getAct({ type: 'group', actions });
  }

  /** Actions that run one after another. */
  getSequence(actions: HostAction[]): HostAction {
    return this.getAct({ type: 'sequence', actions });
  }

  runActGroup(group: HostAction, callBack?: Done): void {
    this._run(group, callBack);
  }

  runActSequence(sequence: HostAction, callBack?: Done): void {
    this._run(sequence, callBack);
  }

  getAct(description: ActionDescription): HostAction {
    if (description.targetX) description.targetX *= LDisplayObject.USE_DIFF_SCALE;
    if (description.targetY) description.targetY *= LDisplayObject.USE_DIFF_SCALE;
    return host.SALAction(description);
  }

  /** Zooms without keeping the new scale; the callback comes by time, not by the action. */
  scaleRespectiveTo(scaleX: number, scaleY: number, time: number, callBack?: Done): void {
    if (this._isDispose) return;
    this._run(this._getZoomToAct(scaleX, scaleY, time));
    SALInterface.SAL_setTimeout(callBack, time);
  }

  runCallBackByTime(callBack: () => void, time?: number): void {
    if (time === 0) callBack();
    else SALInterface.SAL_setTimeout(callBack, time);
  }

  disposeChild(): void {
    if (this._childList) for (const child of this._childList.slice()) child.dispose();
    this._childList = null;
  }

  /** One frame: the children in order, each with its own children first. One added meanwhile waits a frame. */
  __update(): void {
    const children = this._childList;
    if (!children?.length) return;
    const start = walkedEnd;
    const end = start + children.length;
    for (let i = 0; i < children.length; i++) walked[start + i] = children[i];
    walkedEnd = end;
    try {
      for (let i = start; i < end; i++) {
        const child = walked[i]!;
        if (!child._isDispose) child.__update();
      }
    } finally {
      walked.fill(null, start, end);
      walkedEnd = start;
    }
  }

  disposeContainer(): void {
    if (this._container) SALInterface.SAL_destroyElement(this._container);
    this._container = null;
  }

  disposeItem(): void {
    this._parent?.removeChild(this, false);
  }

  /** Where the node was last placed, as a fraction of the screen from its left edge. */
  getScreenX(): number {
    return this.relayX + (this._parent?.getScreenX() ?? 0);
  }

  getScreenY(): number {
    return this.relayY + (this._parent?.getScreenY() ?? 0);
  }

  /** Ends the node and everything below it, once. */
  dispose(): void {
    if (this._isDispose) return;
    TweenMgr.removeTweensByTarget(this);
    this.tweenId = null;
    this.disposeChild();
    this.disposeItem();
    this.disposeContainer();
    releashProp(this);
    this._isDispose = true;
  }

  /** Shows a touch to the `_tdown` handlers of all ancestors, from the outermost inwards. */
  bubblingTDown(event: HostTouch): void {
    const ancestors: TouchDownTarget[] = [];
    for (let node = this._parent; node; node = node.parent) ancestors.push(node);
    for (const node of ancestors.reverse()) {
      if (!node._isDispose) node._tdown?.(event);
    }
  }

  /** The bare position on the screen in pixels, without inner offsets, margins, anchors and scales. */
  localToGlobal(): Point {
    this._globalPos.x = this.x * WindowStatic.SCREEN_WIDTH;
    this._globalPos.y = this.y * WindowStatic.SCREEN_HEIGHT;
    this.findParentPos();
    return this._globalPos;
  }

  /** Adds the ancestors' positions to the one under way in `localToGlobal`. */
  findParentPos(): void {
    for (let node = this._parent; node; node = node.parent) {
      this._globalPos.x += node.x * WindowStatic.SCREEN_WIDTH;
      this._globalPos.y += node.y * WindowStatic.SCREEN_HEIGHT;
    }
  }

  /** Spreads positions and inner offsets, as last given, by the scale gathered from the top of the tree. */
  reDrawXYScale(): void {
    this._drawScaleX = this._scaleX * (this._parent?._drawScaleX ?? 1);
    this._drawScaleY = this._scaleY * (this._parent?._drawScaleY ?? 1);
    if (this._drawInnerX) this._innerX = this._drawInnerX * this._drawScaleX;
    if (this._drawInnerY) this._innerY = this._drawInnerY * this._drawScaleY;
    this._x = this._drawX * this._drawScaleX;
    this._y = this._drawY * this._drawScaleY;
    this.setPos();
    if (this._childList) for (const child of this._childList) child.reDrawXYScale();
  }

  get allParentScaleX(): number {
    return this.scaleX * (this._parent?.allParentScaleX ?? 1);
  }

  get allParentScaleY(): number {
    return this.scaleY * (this._parent?.allParentScaleY ?? 1);
  }

  get left(): number {
    return this.x;
  }

  set left(x: number) {
    this.x = x;
  }

  /** Distance from the parent's right edge, as a fraction of the screen. */
  get right(): number {
    return this._freeX() - this.x;
  }

  set right(distance: number) {
    this.x = this._freeX() - distance;
  }

  get top(): number {
    return this.y;
  }

  set top(y: number) {
    this.y = y;
  }

  /** Distance from the parent's bottom edge, as a fraction of the screen. */
  get bottom(): number {
    return this._freeY() - this.y;
  }

  set bottom(distance: number) {
    this.y = this._freeY() - distance;
  }

  /** Distance below the parent's middle, as a fraction of the screen. */
  get middleTB(): number {
    return this.y - this._freeY() / 2;
  }

  set middleTB(distance: number) {
    this.y = this._freeY() / 2 + distance;
  }

  /** Distance right of the parent's middle, as a fraction of the screen. */
  get middleLR(): number {
    return this.x - this._freeX() / 2;
  }

  set middleLR(distance: number) {
    this.x = this._freeX() / 2 + distance;
  }

  /** The node's box within its parent. */
  getRange(): Box {
    const w = this.width * this.scaleX * this.myScaleX;
    const h = this.height * this.scaleY * this.myScaleY;
    return {
      x: this.x * WindowStatic.SCREEN_WIDTH - this._anchorX * w,
      y: this.y * WindowStatic.SCREEN_HEIGHT - this._anchorY * h,
      w,
      h,
    };
  }

  /** What the node leaves free of its parent's width, as a fraction of the screen. */
  private _freeX(): number {
    return ((this._parent?.containerWidth ?? 0) - this.width * this.scaleX) / WindowStatic.SCREEN_WIDTH;
  }

  private _freeY(): number {
    return ((this._parent?.containerHeight ?? 0) - this.height * this.scaleY) / WindowStatic.SCREEN_HEIGHT;
  }

  private _getZoomToAct(scaleX: number, scaleY: number, time?: number): HostAction {
    return this.getAct({ type: 'zoomTo', targetX: scaleX, targetY: scaleY, duration: time });
  }

  private _zoomTo(scaleX: number, scaleY: number, time?: number, callBack?: Done): void {
    if (this._isDispose) return;
    if (!time) {
      this.scaleX = scaleX;
      this.scaleY = scaleY;
    }
    this._run(this._getZoomToAct(scaleX, scaleY, time), () => {
      this._scaleX = scaleX;
      this._scaleY = scaleY;
      callBack?.();
    });
  }

  private _run(action: HostAction, callBack?: Done): void {
    if (!this._isDispose) host.SAL_runAction(this._container, action, callBack);
  }
}

/** An ancestor that may want to see touches on what it holds. */
interface TouchDownTarget extends LDisplayObject {
  _tdown?(event: HostTouch): void;
}

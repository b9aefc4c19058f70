import { Container } from 'pixi.js';
import type { HostElement } from '../HostApi';
import type { TouchListeners } from '../touch/TouchListeners';

const DEGREES = Math.PI / 180;

export const MIRROR_NONE = 0;
export const MIRROR_LEFT_RIGHT = 1;
export const MIRROR_TOP_BOTTOM = 2;

/**
 * One element of the scene graph over a PixiJS container. It keeps the values it was given, since the players
 * read them back, and turns them into the container's transform.
 */
export abstract class Element implements HostElement {
  abstract readonly kind: string;

  /** What PixiJS draws. */
  readonly view: Container;
  parent: ParentElement | null = null;
  /** Sort key among the parent's children; equal keys keep their adding order. */
  index = 0;

  /** None until a player listens: an element without listeners never takes a touch. */
  listeners: TouchListeners | null = null;
  touchable = true;
  blocksTouch = true;
  destroyed = false;

  protected _x = 0;
  protected _y = 0;
  protected _scaleX = 1;
  protected _scaleY = 1;
  protected _anchorX = 0;
  protected _anchorY = 0;
  /** Degrees, about a centre given as fractions of the size. */
  protected _angle = 0;
  protected _centerX = 0.5;
  protected _centerY = 0.5;
  protected _mirror = MIRROR_NONE;

  constructor(view: Container = new Container()) {
    this.view = view;
    view.eventMode = 'none';
  }

  /** Unscaled size in pixels, as the players ask for it. */
  abstract get width(): number;
  abstract get height(): number;

  /** The area that takes touches, in the element's own pixels. */
  get touchWidth(): number {
    return this.width;
  }

  get touchHeight(): number {
    return this.height;
  }

  get x(): number {
    return this._x;
  }

  get y(): number {
    return this._y;
  }

  get scaleX(): number {
    return this._scaleX;
  }

  get scaleY(): number {
    return this._scaleY;
  }

  get angle(): number {
    return this._angle;
  }

  get opacity(): number {
    return this.view.alpha;
  }

  get visible(): boolean {
    return this.view.visible;
  }

  setPosition(x: number, y: number): void {
    this._x = x;
    this._y = y;
    this._place();
  }

  setScale(x: number, y: number): void {
    this._scaleX = x;
    this._scaleY = y;
    this._place();
  }

  setAnchor(x: number, y: number): void {
    this._anchorX = x;
    this._anchorY = y;
    this._place();
  }

  setRotation(angle: number, centerX = 0.5, centerY = 0.5): void {
    this._angle = angle;
    this._centerX = centerX;
    this._centerY = centerY;
    this._place();
  }

  setMirror(type: number): void {
    this._mirror = type;
    this._place();
  }

  setOpacity(opacity: number): void {
    this.view.alpha = Math.min(Math.max(opacity, 0), 1);
  }

  setVisible(visible: boolean): void {
    this.view.visible = visible;
  }

  /** The size for pictures and texts, the touch area for containers. */
  abstract setSize(width: number, height: number): void;

  /** Takes new content; what that is depends on the kind of element. */
  reset(_content: unknown): void {}

  /** Detaches the element and frees what it holds; afterwards every call passes it by. */
  destroy(): void {
    if (this.destroyed) return;
    this.destroyed = true;
    this.parent?.remove(this);
    this.listeners = null;
    this._free();
    this.view.destroy();
  }

  /** Frees pictures and the like before the PixiJS container goes. */
  protected _free(): void {}

  /**
   * Sends the transform to PixiJS. Position marks the anchor; turning and mirroring happen about their own
   * centres. Called again by subclasses when their size changes.
   */
  protected _place(): void {
    const { view } = this;
    if (this.destroyed) return;
    if (this._angle === 0 && this._mirror === MIRROR_NONE) {
      if (this._anchorX === 0 && this._anchorY === 0) {
        view.pivot.set(0, 0);
      } else {
        view.pivot.set(this._anchorX * this.width, this._anchorY * this.height);
      }
      view.rotation = 0;
      view.scale.set(this._scaleX, this._scaleY);
      view.position.set(this._x, this._y);
      return;
    }
    const { width, height } = this;
    const centerX = this._angle === 0 ? 0.5 : this._centerX;
    const centerY = this._angle === 0 ? 0.5 : this._centerY;
    const flipX = this._mirror === MIRROR_LEFT_RIGHT ? -1 : 1;
    const flipY = this._mirror === MIRROR_TOP_BOTTOM ? -1 : 1;
    // A mirrored picture stays in its box: the pivot moves to where the centre lies in the flipped picture.
    view.pivot.set((flipX < 0 ? 1 - centerX : centerX) * width, (flipY < 0 ? 1 - centerY : centerY) * height);
    view.rotation = this._angle * DEGREES;
    view.scale.set(this._scaleX * flipX, this._scaleY * flipY);
    view.position.set(
      this._x + (centerX - this._anchorX) * width * this._scaleX,
      this._y + (centerY - this._anchorY) * height * this._scaleY,
    );
  }
}

/** An element that holds others: the canvas and the two kinds of container. */
export abstract class ParentElement extends Element {
  /** In drawing order: by index, equal ones in the order they were added. */
  readonly children: Element[] = [];
  /** Where PixiJS children go; subclasses may put them below a clipping or shifting layer. */
  protected get _content(): Container {
    return this.view;
  }

  /** Adds an element on top of those with the same index, taking it from its former parent. */
  add(element: Element): void {
    element.parent?.remove(element);
    element.parent = this;
    this._insert(element);
  }

  remove(element: Element): void {
    const at = this.children.indexOf(element);
    if (at < 0) return;
    this.children.splice(at, 1);
    this._content.removeChild(element.view);
    element.parent = null;
  }

  reorder(element: Element, index: number): void {
    if (element.parent !== this || element.index === index) return;
    element.index = index;
    this.children.splice(this.children.indexOf(element), 1);
    this._insert(element);
  }

  /** Farthest right and bottom edge of the children, hidden ones included; anchors aren't taken off. */
  get width(): number {
    let right = 0;
    for (const child of this.children) right = Math.max(right, child.x + child.width * child.scaleX);
    return right;
  }

  get height(): number {
    let bottom = 0;
    for (const child of this.children) bottom = Math.max(bottom, child.y + child.height * child.scaleY);
    return bottom;
  }

  private _insert(element: Element): void {
    const { children } = this;
    let at = children.length;
    while (at > 0 && children[at - 1].index > element.index) at--;
    children.splice(at, 0, element);
    this._content.addChildAt(element.view, at);
  }
}

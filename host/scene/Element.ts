import { Container, type Sprite } from 'pixi.js';
import type { HostElement } from '../HostApi';
import type { TouchListeners } from '../touch/TouchListeners';

const DEGREES = Math.PI / 180;

const MIRROR_NONE = 0;
const MIRROR_LEFT_RIGHT = 1;
const MIRROR_TOP_BOTTOM = 2;
const MIRROR_BOTH = 3;

/**
 * One element of the scene graph over a PixiJS container. It keeps the values it was given, since the players
 * read them back, and turns them into the container's transform. There are thousands of them, one for each
 * character of a text: what few need stays out of here.
 */
export abstract class Element implements HostElement {
  abstract readonly kind: string;

  /** What PixiJS draws; its own pixels are the element's. */
  view: Container;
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
  private _mask: Sprite | null = null;
  private _maskFits = false;
  /** Whether PixiJS was ever told more than a position. */
  private _shaped = false;

  constructor(view: Container = new Container()) {
    this.view = view;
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
    if (this._angle !== 0 || this._mirror !== MIRROR_NONE) {
      this._place();
      return;
    }
    this.view.position.set(x, y);
    this.parent?.forgetSize();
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

  /**
   * Shows the element only where the mask is opaque. The mask lies in the element's pixels, or fits the element
   * whatever its size, and dies with it.
   */
  setMask(mask: Sprite | null, fits = false): void {
    const mount = mask || this._mask ? this._mount() : null;
    if (!mount) {
      mask?.destroy();
      return;
    }
    const former = this._mask;
    this._mask = mask;
    this._maskFits = fits;
    if (mask) {
      mount.addChild(mask);
      this._masked.setMask({ mask, channel: 'alpha' });
      this._fitMask();
    } else {
      this._masked.mask = null;
    }
    former?.destroy();
  }

  /** Multiplies the element's colours: black leaves its outline only, white changes nothing. */
  setTint(tint: number): void {
    const mount = this._mount();
    if (mount) mount.tint = tint;
  }

  /** Detaches the element and frees what it holds; afterwards every call passes it by. */
  destroy(): void {
    if (this.destroyed) return;
    this.destroyed = true;
    this.parent?.remove(this);
    this.listeners = null;
    this._free();
    this._mask?.destroy();
    this._mask = null;
    this.view.destroy();
  }

  /** Frees pictures and the like before the PixiJS container goes. */
  protected _free(): void {}

  /** The container that takes masks and tints; kinds without one have neither. */
  protected _mount(): Container | null {
    return null;
  }

  /** What a mask cuts. */
  protected get _masked(): Container {
    return this.view;
  }

  /** Whether PixiJS must hear of a new size, because the element is placed or turned by a part of it. */
  protected get _followsSize(): boolean {
    return this._anchorX !== 0 || this._anchorY !== 0 || this._angle !== 0 || this._mirror !== MIRROR_NONE;
  }

  /** Brings PixiJS and the parent's size up to date. Subclasses call it again when their size changes. */
  protected _place(): void {
    if (this.destroyed) return;
    this.parent?.forgetSize();
    this._transform();
  }

  /** Sends the transform to PixiJS. Position marks the anchor; turns and mirrors have centres of their own. */
  protected _transform(): void {
    const { view } = this;
    this._fitMask();
    const sized = this._followsSize;
    if (!sized && !this._shaped && this._scaleX === 1 && this._scaleY === 1) {
      view.position.set(this._x, this._y);
      return;
    }
    this._shaped = true;
    const width = sized ? this.width : 0;
    const height = sized ? this.height : 0;
    const mirrored = this._mirror !== MIRROR_NONE;
    const turned = this._angle !== 0;
    // The point of the box that stays where it is, whatever the scale, the angle and the mirror do about it.
    const fixedX = turned ? this._centerX : mirrored ? 0.5 : this._anchorX;
    const fixedY = turned ? this._centerY : mirrored ? 0.5 : this._anchorY;
    const flipX = this._mirror === MIRROR_LEFT_RIGHT || this._mirror === MIRROR_BOTH ? -1 : 1;
    const flipY = this._mirror === MIRROR_TOP_BOTTOM || this._mirror === MIRROR_BOTH ? -1 : 1;
    view.pivot.set((flipX < 0 ? 1 - fixedX : fixedX) * width, (flipY < 0 ? 1 - fixedY : fixedY) * height);
    view.rotation = this._angle * DEGREES;
    view.scale.set(this._scaleX * flipX, this._scaleY * flipY);
    view.position.set(
      this._x + (fixedX - this._anchorX) * width * this._scaleX,
      this._y + (fixedY - this._anchorY) * height * this._scaleY,
    );
  }

  private _fitMask(): void {
    if (this._mask && this._maskFits) this._mask.setSize(this.width, this.height);
  }
}

/** An element that holds others: the canvas, the containers, and what is built of several elements. */
export abstract class ParentElement extends Element {
  /** In drawing order: by index, equal ones in the order they were added. */
  readonly children: Element[] = [];
  /** Size of the children as last measured; it stands until one of them moves or changes. */
  private _right = 0;
  private _bottom = 0;
  private _measured = false;
  private _replaces = false;

  /** Where the children's views go; subclasses may put them into a clipping or shifting layer. */
  protected get _content(): Container {
    return this.view;
  }

  /** Adds an element on top of those with the same index, taking it from its former parent. */
  add(element: Element): void {
    for (let above: Element | null = this; above; above = above.parent) if (above === element) return;
    element.parent?.remove(element);
    element.parent = this;
    this._insert(element);
    this.forgetSize();
  }

  remove(element: Element): void {
    if (element.parent !== this) return;
    this._takeOut(element);
    this._content.removeChild(element.view);
    element.parent = null;
    this.forgetSize();
  }

  /** Gives a child its sort key. */
  reorder(element: Element, index: number): void {
    if (element.parent !== this || element.index === index) return;
    element.index = index;
    this._takeOut(element);
    this._content.removeChild(element.view);
    this._insert(element);
  }

  /** Farthest right and bottom edge of the children, hidden ones included; anchors aren't taken off. */
  get width(): number {
    if (!this._measured) this._measure();
    return this._right;
  }

  get height(): number {
    if (!this._measured) this._measure();
    return this._bottom;
  }

  /**
   * The size counts anew, here and in all parents: a child came, went, moved or changed. It ends at a parent that
   * is to be measured anyway, since those above it are then, too.
   */
  forgetSize(): void {
    let parent: ParentElement | null = this;
    while (parent?._measured) {
      parent._measured = false;
      parent = parent.parent;
    }
  }

  /** A child of the same size looks different; only boxes that keep a picture of their children care. */
  forgetPicture(): void {}

  protected override _free(): void {
    const children = this.children.splice(0);
    // All at once: taking thousands out one by one searches the list for each.
    this._content.removeChildren();
    for (const child of children) {
      child.parent = null;
      child.destroy();
    }
  }

  protected override _place(): void {
    super._place();
    if (this.destroyed || this._followsSize === this._replaces) return;
    // Children change the size often, so it's looked at once before each picture. The parents know of it by then.
    this._replaces = this._followsSize;
    this.view.onRender = this._replaces ? () => this._transform() : null;
  }

  private _measure(): void {
    let right = 0;
    let bottom = 0;
    for (const child of this.children) {
      right = Math.max(right, child.x + child.width * child.scaleX);
      bottom = Math.max(bottom, child.y + child.height * child.scaleY);
    }
    this._right = right;
    this._bottom = bottom;
    this._measured = true;
  }

  private _insert(element: Element): void {
    const { children } = this;
    let at = children.length;
    while (at > 0 && children[at - 1].index > element.index) at--;
    if (at === children.length) children.push(element);
    else children.splice(at, 0, element);
    this._content.addChildAt(element.view, at);
  }

  private _takeOut(element: Element): void {
    const { children } = this;
    if (children[children.length - 1] === element) children.pop();
    else children.splice(children.indexOf(element), 1);
  }
}

import {
  type ActionDescription,
  type HostElement,
  host,
  type MaybeElement,
  type TouchCallback,
} from '../runtime/host';

/** Where an element is hung: a display object, or the bare canvas. */
type Holder = ODisplayObject | HostElement;

const TOUCHES = {
  click: 'Click',
  touchDown: 'TouchDown',
  touchUp: 'TouchUp',
  touchCancel: 'TouchCancel',
  touchMove: 'TouchMove',
  touchEnter: 'TouchEnter',
} as const;

type DisplayEvent = keyof typeof TOUCHES;

/** What turns around which point of the element. */
const MIDDLE = 0;
const CORNER = 1;
const POINT = 10;
/** Even one millisecond would show the old angle for a frame. */
const AT_ONCE_MS = 0;

/**
 * Something on the screen, over one element of the host. Its fields are what was asked for last: while an action runs,
 * they already say where it leads.
 */
export class ODisplayObject {
  x = 0;
  y = 0;
  width = 0;
  height = 0;
  scale_x = 1;
  scale_y = 1;
  anchor_x = 0;
  anchor_y = 0;
  /** Made by each subclass; none once it's destroyed, alone or with what holds it. */
  element: MaybeElement;
  /** Degrees. */
  rotation = 0;
  /** -1 until it's first turned; then around its middle (0), its corner (1) or a point of it (10). */
  rotateType = -1;
  rotateCenterX = 0;
  rotateCenterY = 0;
  alpha = 1;
  mirror = false;
  visible = true;
  block: boolean | undefined;
  mouseEnable = true;
  parent: Holder | null = null;
  /** For whoever owns it. */
  tag: unknown = null;
  index = 0;
  sizeGrid: readonly number[] | undefined;

  setPosition(x: number, y: number): void {
    this.x = x;
    this.y = y;
    host.SAL_setPosition(this.element, x, y);
  }

  setSize(width: number, height: number): void {
    this.width = width;
    this.height = height;
    host.SAL_setElementSize(this.element, width, height);
  }

  setScale(x: number, y: number): void {
    this.scale_x = x;
    this.scale_y = y;
    host.SAL_setElementScale(this.element, x, y);
  }

  setAnchor(x: number, y: number): void {
    this.anchor_x = x;
    this.anchor_y = y;
    host.SAL_setElementAnchor(this.element, x, y);
  }

  /** 0 to 1. */
  setAlpha(alpha: number): void {
    this.alpha = alpha;
    host.SAL_setElementOpacity(this.element, alpha);
  }

  /** The centre is a fraction of the size. */
  setRotation(angle: number, centerX = 0.5, centerY = 0.5): void {
    this.rotation = angle;
    host.SAL_setRotate(this.element, angle, centerX, centerY);
  }

  setVisible(visible: boolean): void {
    if (visible === this.visible) return;
    this.visible = visible;
    host.SAL_setElementVisible(this.element, visible);
  }

  /** Higher ones are drawn above lower ones. On the canvas this also puts the element there. */
  setIndex(index: number): void {
    this.index = index;
    if (this.parent) host.SAL_setElementIndex(elementOf(this.parent), this.element, index);
  }

  /** Keeps touches from what lies below. */
  setBlockTouch(block: boolean): void {
    if (block === this.block) return;
    this.block = block;
    host.SAL_setElementBlockTouch(this.element, block);
    if (!block) return;
    // Only an element that listens is asked at all.
    host.SAL_addClick(this.element, nothing);
    host.SAL_addTouchDown(this.element, nothing);
    host.SAL_addTouchUp(this.element, nothing);
    host.SAL_addTouchMove(this.element, nothing);
  }

  // Movements, in milliseconds

  moveTo(x: number, y: number, duration: number, callback?: () => void): void {
    this.x = x;
    this.y = y;
    this._run({ type: 'moveTo', targetX: x, targetY: y, duration }, callback);
  }

  scaleTo(x: number, y: number, duration: number, callback?: () => void): void {
    this.scale_x = x;
    this.scale_y = y;
    this._run({ type: 'zoomTo', targetX: x, targetY: y, duration }, callback);
  }

  fadeTo(alpha: number, duration: number, callback?: () => void): void {
    this.alpha = alpha;
    this._run({ type: 'fadeTo', opacity: alpha, duration }, callback);
  }

  /** Turns around a point that's given in pixels when `type` is 10. */
  rotateImage(angle: number, duration: number, x: number, y: number, loop = false, type = MIDDLE): void {
    this.rotation = angle;
    this.rotateType = type;
    this.rotateCenterX = x;
    this.rotateCenterY = y;
    const [targetX, targetY] = this._center(type, x, y);
    this._run({ type: 'rotateTo', angle, duration, targetX, targetY, loop });
  }

  private _center(type: number, x: number, y: number): [x: number, y: number] {
    if (type === CORNER) return [0, 0];
    if (type === POINT && this.width && this.height) return [x / this.width, y / this.height];
    return [0.5, 0.5];
  }

  private _run(description: ActionDescription, callback?: () => void): void {
    host.SAL_runAction(this.element, host.SALAction(description), callback);
  }

  setMouseEnable(enabled: boolean): void {
    this.mouseEnable = enabled;
    host.SAL_setElementMouseEnable(this.element, enabled);
  }

  /** Touches on transparent pixels go to what lies below. */
  setTransparencyFiltering(on: boolean): void {
    host.SAL_setTransparencyFiltering(this.element, on);
  }

  addEvent(name: DisplayEvent, handler: TouchCallback, parameter?: unknown, caller?: unknown): void {
    const touch = TOUCHES[name];
    if (touch) host[`SAL_add${touch}`](this.element, handler, parameter, caller);
  }

  removeEvent(name: DisplayEvent, handler: TouchCallback): void {
    const touch = TOUCHES[name];
    if (touch) host[`SAL_remove${touch}`](this.element, handler);
  }

  /** Stretches a picture without its edges: left, right, top and bottom, in pixels. */
  setSizeGrid(insets: readonly number[], width: number, height: number): void {
    this.sizeGrid = insets;
    this.width = width;
    this.height = height;
    host.SAL_ninePartDivide(this.element, insets, width, height);
  }

  /** The point around which it turns is a part of its size, which it may have got just now. */
  protected _turnAgain(): void {
    const { rotation, rotateType, rotateCenterX, rotateCenterY } = this;
    if (rotateType === POINT) {
      this.rotateImage(rotation, AT_ONCE_MS, rotateCenterX, rotateCenterY, false, POINT);
    }
  }

  setMirror(mirror: boolean): void {
    this.mirror = mirror;
    host.SAL_setElementMirrorType(this.element, mirror ? 1 : 0);
  }

  stopAction(): void {
    host.SAL_stopElementAction(this.element);
    this.rotateImage(0, AT_ONCE_MS, 0, 0);
  }

  /** Ends all movements where they lead. */
  stopToGoal(): void {
    const { rotation, rotateType, rotateCenterX, rotateCenterY } = this;
    this.stopAction();
    this.setPosition(this.x, this.y);
    this.setScale(this.scale_x, this.scale_y);
    this.setAlpha(this.alpha);
    this.rotateImage(rotation, AT_ONCE_MS, rotateCenterX, rotateCenterY, false, rotateType);
  }

  /** Where it stands and how large it's seen, turned or not. */
  getRect(): { x: number; y: number; width: number; height: number } {
    const { element, x, y } = this;
    return {
      x,
      y,
      width: host.SAL_getElementWidth(element) * this.scale_x,
      height: host.SAL_getElementHeight(element) * this.scale_y,
    };
  }

  /** Its element goes, and nobody will see it any more: the host hears nothing more of it. */
  leave(): void {
    this.element = undefined;
  }

  dispose(): void {
    const { element } = this;
    this.leave();
    host.SAL_destroyElement(element);
    this.parent = null;
    this.tag = null;
  }
}

function nothing(): void {}

function elementOf(holder: Holder | null | undefined): MaybeElement {
  return holder instanceof ODisplayObject ? holder.element : holder;
}

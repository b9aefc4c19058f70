import { Bounds, getLocalBounds, Matrix, Point } from 'pixi.js';
import { ButtonElement } from '../scene/ButtonElement';
import { ContainerElement } from '../scene/ContainerElement';
import { type Element, ParentElement } from '../scene/Element';
import { GraphicElement } from '../scene/GraphicElement';
import { ShowContainerElement } from '../scene/ShowContainerElement';
import { SpriteElement } from '../scene/SpriteElement';

interface Search {
  readonly touch: Point;
  /** Pixels that a finger covers. */
  readonly finger: number;
  readonly found: Element[];
  /** The small button whose edge is nearest to the touch, and what lies above it. */
  near?: { button: ButtonElement; distance: number; above: Element[] };
}

/**
 * What a touch at a point of the canvas reaches, topmost first, down to the first element that blocks it. A button that is
 * smaller than the finger is reached beside itself, too, if no other one lies there.
 */
export function elementsAt(root: Element, x: number, y: number, finger = 0): Element[] {
  const search: Search = { touch: new Point(x, y), finger, found: [] };
  collect(root, search);
  const { found, near } = search;
  return near && !found.some(isButton) ? [...near.above, near.button] : found;
}

const isButton = (element: Element) => element instanceof ButtonElement;

/** True when nothing below the element gets the touch. */
function collect(element: Element, search: Search): boolean {
  const { touch, finger, found } = search;
  if (!element.visible) return false;
  const isCutOff = element instanceof ShowContainerElement && !isInBox(element, toOwnPixels(element, touch));
  if (element instanceof ParentElement && !isCutOff) {
    const { children } = element;
    for (let i = children.length - 1; i >= 0; i--) if (collect(children[i], search)) return true;
  }
  if (!element.touchable || !element.listeners?.size) return false;
  if (!takes(element, toOwnPixels(element, touch))) {
    if (finger > 0 && element instanceof ButtonElement) consider(element, search);
    return false;
  }
  found.push(element);
  return element.blocksTouch;
}

/** Notes a small button that the finger covers a part of. */
function consider(button: ButtonElement, search: Search): void {
  const { touch, finger, found, near } = search;
  const { touchWidth, touchHeight, view, listeners } = button;
  // One without its picture isn't seen.
  if (touchWidth === 0 || !listeners?.hears('click')) return;
  const { a, b, c, d } = view.getGlobalTransform(new Matrix());
  const [width, height] = [touchWidth * Math.hypot(a, b), touchHeight * Math.hypot(c, d)];
  if (width >= finger && height >= finger) return;
  const { x, y } = toOwnPixels(button, touch);
  const across = besideBox((x / touchWidth) * width, width, finger);
  const down = besideBox((y / touchHeight) * height, height, finger);
  const distance = Math.hypot(across, down);
  if (distance < (near?.distance ?? Number.POSITIVE_INFINITY)) {
    search.near = { button, distance, above: [...found] };
  }
}

/** Pixels from a box on one axis; beyond reach where even a box as large as the finger would end. */
function besideBox(at: number, length: number, finger: number): number {
  const distance = Math.max(-at, at - length, 0);
  return distance <= Math.max((finger - length) / 2, 0) ? distance : Number.POSITIVE_INFINITY;
}

/** Whether an element takes touches at one of its own pixels. */
function takes(element: Element, point: Point): boolean {
  // Neither fills its box: a shape begins at its own numbers, a container's pictures may lie beside its origin.
  if (element instanceof GraphicElement || (element instanceof ContainerElement && !element.hasArea)) {
    return getLocalBounds(element.view, new Bounds()).containsPoint(point.x, point.y);
  }
  if (!isInBox(element, point)) return false;
  const isPicture = element instanceof SpriteElement || element instanceof ButtonElement;
  return !(isPicture && element.onlyOpaque) || element.isOpaqueAt(point.x, point.y);
}

function isInBox({ touchWidth, touchHeight }: Element, { x, y }: Point): boolean {
  return x >= 0 && y >= 0 && x < touchWidth && y < touchHeight;
}

/** Turned, scaled, mirrored and shifted elements are touched where they're seen. */
function toOwnPixels(element: Element, touch: Point): Point {
  return element.view.getGlobalTransform(new Matrix()).applyInverse(touch, new Point());
}

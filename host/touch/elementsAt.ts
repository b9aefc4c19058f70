import { Bounds, getLocalBounds, Matrix, Point } from 'pixi.js';
import { ButtonElement } from '../scene/ButtonElement';
import { ContainerElement } from '../scene/ContainerElement';
import { type Element, ParentElement } from '../scene/Element';
import { GraphicElement } from '../scene/GraphicElement';
import { ShowContainerElement } from '../scene/ShowContainerElement';
import { SpriteElement } from '../scene/SpriteElement';

/** What a touch at a point of the canvas reaches, topmost first, down to the first element that blocks it. */
export function elementsAt(root: Element, x: number, y: number): Element[] {
  const found: Element[] = [];
  collect(root, new Point(x, y), found);
  return found;
}

/** True when nothing below the element gets the touch. */
function collect(element: Element, touch: Point, found: Element[]): boolean {
  if (!element.visible) return false;
  const isCutOff = element instanceof ShowContainerElement && !isInBox(element, toOwnPixels(element, touch));
  if (element instanceof ParentElement && !isCutOff) {
    const { children } = element;
    for (let i = children.length - 1; i >= 0; i--) if (collect(children[i], touch, found)) return true;
  }
  if (!element.touchable || !element.listeners?.size || !takes(element, toOwnPixels(element, touch)))
    return false;
  found.push(element);
  return element.blocksTouch;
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

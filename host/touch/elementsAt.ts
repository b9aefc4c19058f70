import { Matrix, Point } from 'pixi.js';
import { type Element, ParentElement } from '../scene/Element';

/** What a touch at a point of the canvas reaches, topmost first, down to the first element that blocks it. */
export function elementsAt(root: Element, x: number, y: number): Element[] {
  const found: Element[] = [];
  collect(root, x, y, found);
  return found;
}

/** True when nothing below the element gets the touch. */
function collect(element: Element, x: number, y: number, found: Element[]): boolean {
  if (!element.visible) return false;
  if (element instanceof ParentElement) {
    const { children } = element;
    for (let i = children.length - 1; i >= 0; i--) if (collect(children[i], x, y, found)) return true;
  }
  if (!element.touchable || !element.listeners?.size || !covers(element, x, y)) return false;
  found.push(element);
  return element.blocksTouch;
}

function covers(element: Element, x: number, y: number): boolean {
  const point = element.view.getGlobalTransform(new Matrix()).applyInverse(new Point(x, y));
  return point.x >= 0 && point.y >= 0 && point.x <= element.touchWidth && point.y <= element.touchHeight;
}

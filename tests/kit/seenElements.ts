import { Matrix, Point } from 'pixi.js';
import type { CanvasElement } from '../../host/scene/CanvasElement';
import { type Element, ParentElement } from '../../host/scene/Element';

/** Where something is seen, in canvas pixels. */
export interface Box {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

/** Fainter than this nobody sees anything. */
const FAINT = 0.02;

/** All elements that can be seen on a canvas, those below first. */
export function seenElements(canvas: CanvasElement): Element[] {
  const seen: Element[] = [];
  collect(canvas, 1, seen);
  return seen.filter(element => {
    const { left, right, top, bottom } = boxOf(element);
    return right > 0 && bottom > 0 && left < canvas.width && top < canvas.height;
  });
}

function collect(element: Element, opacity: number, seen: Element[]): void {
  const own = opacity * element.opacity;
  if (!element.visible || own < FAINT) return;
  seen.push(element);
  if (element instanceof ParentElement) for (const child of element.children) collect(child, own, seen);
}

export const boxOf = (element: Element): Box => placeOf(element, element.width, element.height);

/** Where so much of an element lies. */
export function placeOf(element: Element, width: number, height: number): Box {
  const matrix = element.view.getGlobalTransform(new Matrix());
  const corners = [new Point(0, 0), new Point(width, 0), new Point(0, height), new Point(width, height)];
  for (const corner of corners) matrix.apply(corner, corner);
  const xs = corners.map(corner => corner.x);
  const ys = corners.map(corner => corner.y);
  return { left: Math.min(...xs), right: Math.max(...xs), top: Math.min(...ys), bottom: Math.max(...ys) };
}

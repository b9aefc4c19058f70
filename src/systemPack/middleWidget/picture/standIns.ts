import type { HostElement } from '../../../../host/HostApi';
import { SALInterface } from '../../sal/SALInterface';
import type { Frame } from './PictureElement';
import { type FigureData, figure } from './pathFigures';

// What can stand in a picture's place

/** One frame of a larger picture. */
export function frameElement(
  url: string,
  [x, y, width, height]: Frame,
  onLoaded: (isThere: boolean) => void,
): HostElement {
  const sprite = SALInterface.SALSprite(
    url,
    () => onLoaded(true),
    () => onLoaded(false),
  );
  SALInterface.SAL_setElementClip(sprite, width, height, x, y);
  return sprite;
}

/** A disc or sector (0), a rectangle (1) or a line (2). */
export function figureElement(type: number, data: FigureData, onDrawn: () => void): HostElement {
  const { shape, width, height } = figure(type, data);
  const element = SALInterface.SALShape();
  SALInterface.SAL_setElementSize(element, width, height);
  SALInterface.SAL_drawShape(element, shape, onDrawn);
  return element;
}

/** A box in one colour. */
export function graphicElement(graphic: {
  type: string;
  width: number;
  height: number;
  alpha: number;
  color: string;
  direction: string;
}): HostElement {
  const element = SALInterface.SALShape();
  SALInterface.SAL_drawShape(element, { x: 0, y: 0, ...graphic });
  return element;
}

import type { HostElement, MaybeElement } from '../../../host/HostApi';
import { SALInterface } from '../sal/SALInterface';

/** Red, green and blue, 0 to 255. */
export type Rgb = readonly [red: number, green: number, blue: number];

const ROUNDED_RECTANGLE = 4;
const OPAQUE = 255;
const BENEATH = -1;

/** One flat colour beneath everything else in a container. */
export class Rect {
  radius?: number;
  private _shape?: HostElement;

  constructor(private _node: MaybeElement) {}

  get node(): MaybeElement {
    return this._node;
  }

  drawRect(width: number, height: number, color: Rgb): void {
    this._draw([0, 0, width, height], color);
  }

  drawBorderRadiusRect(radius: number, width: number, height: number, color: Rgb): void {
    this._draw([0, 0, width, height, radius], color);
  }

  /** Degrees, about a point given as fractions of the shape. */
  setRotate(angle: number, centerX = 0, centerY = 0): void {
    if (this._shape) SALInterface.SAL_setRotate(this._shape, angle, centerX, centerY);
  }

  clear(): void {
    if (!this._shape) return;
    SALInterface.SAL_destroyElement(this._shape);
    this._shape = undefined;
  }

  dispose(): void {
    this._node = null;
    this.clear();
    this.radius = undefined;
  }

  private _draw(box: number[], [red, green, blue]: Rgb): void {
    this.clear();
    if (!this._node) return;
    const color = SALInterface.SALColor(red, green, blue, OPAQUE);
    this._shape = SALInterface.SALGraphic(ROUNDED_RECTANGLE, box, color);
    SALInterface.SAL_addElement(this._node, this._shape);
    SALInterface.SAL_setElementIndex(this._node, this._shape, BENEATH);
  }
}

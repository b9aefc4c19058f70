import type { HostElement, MaybeElement } from '../../../../host/HostApi';
import { SALInterface } from '../../sal/SALInterface';

/** Thickness of the parts of a picture that keep their size, in its own pixels. */
export type Insets = readonly [left: number, right: number, top: number, bottom: number];

/** A rectangle of a larger picture. */
export type Frame = readonly [x: number, y: number, width: number, height: number];

interface Part {
  x: number;
  y: number;
  w: number;
  h: number;
  isCut: boolean;
}

/**
 * The host's element of a picture widget. Authors count in pixels of the full size, whatever resolution is on show: how
 * the picture is stretched, and which part is cut out of it, follows from one to the next.
 */
export class PictureElement {
  /** It's cut once all four numbers are known, and stays so when that is switched off. */
  readonly part: Partial<Part> = {};
  /** The author's pixels for each pixel of the picture on show: the host counts in those. */
  private _pixelSize = 1;
  private _stretched: { insets: Insets; width: number; height: number } | null = null;

  constructor(public element: MaybeElement) {}

  /** Puts another element in its place. */
  replace(element: HostElement): void {
    SALInterface.SAL_destroyElement(this.element);
    this.element = element;
    this._pixelSize = 1;
  }

  set pixelSize(size: number) {
    if (size === this._pixelSize) return;
    this._pixelSize = size;
    SALInterface.SAL_setElementScale(this.element, size, size);
    this.cut();
    if (this._stretched) this._stretch();
  }

  /** As the picture is shown. */
  get width(): number {
    return SALInterface.SAL_getElementWidth(this.element) * this._pixelSize;
  }

  get height(): number {
    return SALInterface.SAL_getElementHeight(this.element) * this._pixelSize;
  }

  /** The picture's own size: while it's stretched, it measures as large as it's drawn. */
  measure(): [width: number, height: number] {
    if (this._stretched) SALInterface.SAL_ninePartDivide(this.element, null);
    const size: [number, number] = [this.width, this.height];
    if (this._stretched) this._stretch();
    return size;
  }

  stretch(insets: Insets, width: number, height: number): void {
    this._stretched = { insets, width, height };
    this._stretch();
  }

  unstretch(): void {
    this._stretched = null;
    SALInterface.SAL_ninePartDivide(this.element, null);
  }

  /** Shows the part alone. */
  cut(): void {
    const { x, y, w, h, isCut } = this.part;
    if (x === undefined || y === undefined || !w || !h || !isCut) return;
    const [width, height, left, top] = [w, h, x, y].map(length => length / this._pixelSize);
    SALInterface.SAL_setElementClip(this.element, width, height, left, top);
  }

  private _stretch(): void {
    const { insets, width, height } = this._stretched!;
    const size = this._pixelSize;
    const [left, right, top, bottom] = insets.map(inset => inset / size);
    SALInterface.SAL_ninePartDivide(this.element, [top, bottom, left, right], width / size, height / size);
  }
}

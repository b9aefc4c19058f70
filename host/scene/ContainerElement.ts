import { Container } from 'pixi.js';
import { ParentElement } from './Element';

/** Holds elements and moves, scales, fades and hides them together. A size set on it is only its touch area. */
export class ContainerElement extends ParentElement {
  override readonly kind: string = 'container';
  protected _areaWidth = 0;
  protected _areaHeight = 0;
  /** Holds the children once they have been shifted, so that the touch area stays where it is. */
  private _layer: Container | null = null;

  constructor(width = 0, height = 0) {
    super();
    this.setSize(width, height);
  }

  /** Whether touches are taken by a set size; else they are by what the container shows. */
  get hasArea(): boolean {
    return this._areaWidth > 0 && this._areaHeight > 0;
  }

  override get touchWidth(): number {
    return this._areaWidth || this.width;
  }

  override get touchHeight(): number {
    return this._areaHeight || this.height;
  }

  setSize(width: number, height: number): void {
    this._areaWidth = width || 0;
    this._areaHeight = height || 0;
  }

  /** Shifts all children, without a change to the size that the container reports. */
  setOffset(x: number, y: number): void {
    if (!this._layer && x === 0 && y === 0) return;
    this._shift().position.set(x, y);
  }

  protected override get _content(): Container {
    return this._layer ?? this.view;
  }

  protected override _mount(): Container {
    return this.view;
  }

  /** The layer that can be shifted or clipped, made when it's first needed. */
  protected _shift(): Container {
    if (this._layer) return this._layer;
    const layer = new Container();
    for (const child of this.children) layer.addChild(child.view);
    this._layer = this.view.addChildAt(layer, 0);
    return layer;
  }

  protected override _free(): void {
    super._free();
    this._layer?.destroy();
  }
}

import { Graphics } from 'pixi.js';
import { ContainerElement } from './ContainerElement';

/** A container of a fixed area that cuts off what lies outside. */
export class ShowContainerElement extends ContainerElement {
  override readonly kind = 'area';
  private _clip!: Graphics;

  override get width(): number {
    return this._areaWidth;
  }

  override get height(): number {
    return this._areaHeight;
  }

  /** Runs for the first time within the base constructor. */
  override setSize(width: number, height: number): void {
    super.setSize(width, height);
    if (!this._clip) {
      this._clip = this.view.addChild(new Graphics());
      this._shift().mask = this._clip;
    }
    this._clip.clear().rect(0, 0, this._areaWidth, this._areaHeight).fill(0);
    this._place();
  }

  protected override _free(): void {
    super._free();
    this._clip.destroy();
  }
}

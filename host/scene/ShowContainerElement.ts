import { type Container, Graphics, type Sprite } from 'pixi.js';
import { ContainerElement } from './ContainerElement';
import { GraphicElement } from './GraphicElement';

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
    this.forgetPicture();
  }

  override setOffset(x: number, y: number): void {
    super.setOffset(x, y);
    this.forgetPicture();
  }

  /** A mask takes the place of the clip. */
  override setMask(mask: Sprite | null, fits?: boolean): void {
    this._clip.visible = !mask;
    super.setMask(mask, fits);
    if (!mask) this._masked.mask = this._clip;
    this.forgetPicture();
  }

  /** Called whenever a child has changed. */
  override forgetSize(): void {
    super.forgetSize();
    this.forgetPicture();
  }

  /**
   * A mask costs a picture of its own at each frame: what it leaves of shapes, which hardly ever change, is kept.
   * Other children change without a word to their parent.
   */
  override forgetPicture(): void {
    const { view } = this;
    const hasMask = !this._clip.visible;
    const isKept = hasMask && this.children.every(child => child instanceof GraphicElement);
    if (isKept !== view.isCachedAsTexture) view.cacheAsTexture(isKept);
    if (isKept) view.updateCacheTexture();
  }

  protected override get _masked(): Container {
    return this._shift();
  }

  protected override _free(): void {
    super._free();
    this._clip.destroy();
  }
}

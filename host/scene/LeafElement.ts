import { Container, type Sprite } from 'pixi.js';
import { Element } from './Element';

const NO_TINT = 0xffffff;

/**
 * An element that PixiJS draws as one leaf: a picture or a shape. Leaves hold nothing, so one that is masked,
 * tinted or exchanged gets a container around it; most never need that.
 */
export abstract class LeafElement<Leaf extends Container> extends Element {
  protected _leaf: Leaf;
  private _wrapped = false;

  constructor(leaf: Leaf) {
    super(leaf);
    this._leaf = leaf;
  }

  override setTint(tint: number): void {
    if (tint !== NO_TINT || this._wrapped) super.setTint(tint);
  }

  override setMask(mask: Sprite | null, fits?: boolean): void {
    if (mask || this._wrapped) super.setMask(mask, fits);
  }

  protected override _mount(): Container {
    if (this._wrapped) return this.view;
    const leaf = this._leaf;
    const mount = new Container();
    mount.alpha = leaf.alpha;
    mount.visible = leaf.visible;
    const above = leaf.parent;
    if (above) above.addChildAt(mount, above.getChildIndex(leaf));
    mount.addChild(leaf);
    leaf.alpha = 1;
    leaf.visible = true;
    leaf.updateTransform({ x: 0, y: 0, rotation: 0, scaleX: 1, scaleY: 1, pivotX: 0, pivotY: 0 });
    this.view = mount;
    this._wrapped = true;
    this._place();
    return mount;
  }

  /** Draws with another leaf from now on. */
  protected _exchange(leaf: Leaf): void {
    const mount = this._mount();
    mount.addChildAt(leaf, 0);
    this._leaf.destroy();
    this._leaf = leaf;
  }

  protected override _free(): void {
    if (this._wrapped) this._leaf.destroy();
  }
}

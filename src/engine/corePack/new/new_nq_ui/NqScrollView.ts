import type { MaybeElement } from '../../../../../host/HostApi';
import type { CultivateDisplayObject } from '../../../../systemPack/middleWidget/CultivateDisplayObject';
import { SALInterface } from '../../../../systemPack/sal/SALInterface';
import { NqScroller } from './NqScroller';
import { NqSprite } from './NqSprite';

/** Shows a part of its children, which can be dragged once an orientation is set. */
export class NqScrollView extends NqSprite {
  readonly content = new NqSprite();
  private _scroller?: NqScroller;

  constructor() {
    super();
    this.content.touchEable = false;
    super.addChild(this.content);
  }

  /** Only this element cuts off what leaves it. */
  protected override _createNode(): MaybeElement {
    return SALInterface.SALShowContainer(0, 0);
  }

  /** While it's true, nothing can be dragged. */
  get disableSlide(): boolean {
    return this._scroller ? !this._scroller.touchEable : false;
  }

  set disableSlide(isDisabled: boolean) {
    if (!this._scroller || isDisabled === this.disableSlide) return;
    this._scroller.touchEable = !isDisabled;
    if (!isDisabled) this._scroller.resetStatus();
  }

  override addChild(child: CultivateDisplayObject): void {
    this.content.addChild(child);
  }

  moveToBottom(): void {
    if (this._scroller && this.content.height >= this._scroller.height) this._scroller.moveToBottom();
  }

  moveToTop(): void {
    this._scroller?.moveToTop();
  }

  get orientation(): string | undefined {
    return this._scroller?.orientation;
  }

  /** "horizontal", or "vertical". */
  set orientation(orientation: string) {
    if (!this._scroller) {
      this._scroller = new NqScroller();
      this._scroller.content = this.content;
      this.content.setWH(0, 0);
      this.resetScrollerViewWH();
      super.addChild(this._scroller);
    }
    this._scroller.orientation = orientation === 'horizontal' ? orientation : 'vertical';
  }

  override resizeWidthHeight(): void {
    super.resizeWidthHeight();
    this.resetScrollerViewWH();
  }

  override setWH(width: number, height: number): void {
    super.setWH(width, height);
    this.resetScrollerViewWH();
  }

  /** Content that is dragged is as large as what it holds; other content fills the view. */
  resetScrollerViewWH(): void {
    if (!this._scroller) {
      this.content.setWH(this._width, this._height);
      return;
    }
    this._scroller.width = this._width;
    this._scroller.height = this._height;
  }
}

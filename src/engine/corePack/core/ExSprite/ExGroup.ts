import type { MaybeElement } from '../../../../../host/HostApi';
import { LDisplayObject } from '../../../root/LDisplayObject';
import { SALInterface } from '../../../sal/SALInterface';

/** Holds pictures and texts of a performance, to be moved, faded and turned together. */
export class ExGroup extends LDisplayObject {
  private _isClipped = false;

  constructor(readonly groupId: number) {
    super();
  }

  /** Its members turn about their own anchors; the group itself doesn't turn, or it would leave the screen. */
  override get dom(): MaybeElement {
    return null;
  }

  /** A group of a fixed size shows nothing outside it: that is how titles come out of a line. */
  override resizeWidthHeight(width: number, height: number): void {
    if (!this._isClipped && width && height) this._clip(width, height);
    super.resizeWidthHeight(width, height);
  }

  /** Only containers that are made for it cut off what lies outside, so another one takes the place of the first. */
  private _clip(width: number, height: number): void {
    this._isClipped = true;
    const former = this._container;
    this._container = SALInterface.SALShowContainer(width, height);
    for (const child of this.childList) {
      SALInterface.SAL_removeElement(former, child.node);
      SALInterface.SAL_addElement(this._container, child.node);
      SALInterface.SAL_setElementIndex(this._container, child.node, child.zIndex);
    }
    SALInterface.SAL_destroyElement(former);
    if (this.parent) SALInterface.SAL_addElement(this.parent.node, this._container);
    this.zIndex = this._zIndex;
    this.alpha = this._alpha;
    this.setScale();
    this.setPos();
  }
}

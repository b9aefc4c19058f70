import type { CultivateDisplayObject } from '../../../../systemPack/middleWidget/CultivateDisplayObject';
import { NqEvent } from '../common/NqEvent';
import { NqScript } from '../components/NqScript';

const { ADD_TO_STAGE, RESIZE, REMOVE_FROME_STAGE } = NqEvent.UIEVENT;

const isSet = (length?: number): length is number => length !== undefined && !Number.isNaN(length);

/** Places its owner in the parent by its distances from the edges or the middle. Two opposite edges stretch it. */
export class LayoutScript extends NqScript {
  /** The parent whose size is followed. */
  private _parent?: CultivateDisplayObject | null;
  private readonly _place = () => this.refreshLayout();

  override _onAdded(): void {
    super._onAdded();
    const { owner } = this;
    owner.addEventListener('layout_change', this._place);
    owner.addEventListener(RESIZE, this._place);
    if (owner.parent) this._followParent();
    else owner.addEventListener(ADD_TO_STAGE, this.addToStage, this);
    this.refreshLayout();
    owner.once(REMOVE_FROME_STAGE, () => this._parent?.removeEventListener(RESIZE, this._place));
  }

  override addToStage(): void {
    super.addToStage();
    this._followParent();
    this.refreshLayout();
  }

  refreshLayout(): void {
    const { owner } = this;
    const { parent, left, right, top, bottom, horizontal, vertical } = owner;
    if (!parent) return;
    if (isSet(left) && isSet(right)) owner.setWH(parent.width - left - right, owner.height);
    if (isSet(top) && isSet(bottom)) owner.setWH(owner.width, parent.height - top - bottom);
    owner.refreshLayout();
    // Between two edges an anchor doesn't count.
    if (isSet(left) && !isSet(horizontal)) owner.x = left;
    if (isSet(top) && !isSet(vertical)) owner.y = top;
  }

  /** A page that is shown again may have another one. */
  private _followParent(): void {
    this._parent?.removeEventListener(RESIZE, this._place);
    this._parent = this.owner.parent;
    this._parent?.addEventListener(RESIZE, this._place);
  }
}

import { SALInterface } from '../sal/SALInterface';
import { LListItem } from './LListItem';

/**
 * An item of a list that may have thousands. Out of view it leaves its host's list, too: with every step the host moves
 * all that stands in it. The last one stays, since the host measures some lists by it.
 */
export class LongListItem extends LListItem {
  override get visible(): boolean {
    return super.visible;
  }

  override set visible(visible: unknown) {
    const before = super.visible;
    super.visible = visible;
    const { parent } = this;
    if (!parent || super.visible === before) return;
    if (super.visible) SALInterface.SAL_addElement(parent.node, this.node);
    else if (parent.childList.at(-1) !== this) SALInterface.SAL_removeElement(parent.node, this.node);
  }
}

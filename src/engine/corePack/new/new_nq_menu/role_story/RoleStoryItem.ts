import { NqEvent } from '../../common/NqEvent';
import { RowItem } from '../RowItem';

export interface RoleStoryEntry {
  roleId: string;
  /** The picture's address; absent until it's known whether the story is open. */
  src?: string;
  name: string;
  /** The story is still locked. */
  mask: boolean;
}

const WHITE = '255,255,255,255';

/** A role in the list of those who have a story. */
export class RoleStoryItem extends RowItem<RoleStoryEntry> {
  /** Its picture is there, or can't be had; before that it takes no taps. */
  isActive = false;

  override notifyClickItem(): void {
    if (this.isActive) super.notifyClickItem();
  }

  override renderData({ src, name, mask }: RoleStoryEntry): void {
    this.writeParts({ roleNameLabel: name });
    const picture = this.part('roleSp');
    if (!picture || src === undefined || picture.isLoadComplete || picture.src) return;
    picture.once(NqEvent.UIEVENT.LOAD_COMPLETE, () => {
      this.isActive = true;
    });
    if (mask) picture.maskColor = WHITE;
    picture.src = src;
  }
}

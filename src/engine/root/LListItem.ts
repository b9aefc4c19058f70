import { LSprite } from './LSprite';

/** One item of a scrolling list. */
export class LListItem extends LSprite {
  /** What the list stacks it by, in screen pixels; set by the owner before the layout. */
  itemWidth = 0;
  itemHeight = 0;
  /** Whether a layout has placed and shown it. */
  isAddChild = false;
  /** Gap before this item in design pixels; -1 takes the list's spacing. */
  itemSpace = -1;
}

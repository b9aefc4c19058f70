import { WindowStatic } from '../../../root/WindowStatic';
import type { NqSprite } from '../new_nq_ui/NqSprite';

export type NodeClass = new () => NqSprite;

/** What markup is made of. The classes come in at bring-up, since many of them draw markup themselves. */
export const Nq = {
  /** Nodes by their tag. */
  tags: new Map<string, NodeClass>(),
  /** Nodes of templates by their skin's name. */
  components: new Map<string, NodeClass>(),
  /** The node of every other template. */
  Component: undefined as NodeClass | undefined,
  /** Screen pixels for each design pixel. */
  get BaseScale(): number {
    return WindowStatic.BASE_RATIO_SCALE;
  },
};

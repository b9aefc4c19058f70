import type { CommonScript } from '../../../../systemPack/component/CommonScript';
import type { CultivateDisplayObject } from '../../../../systemPack/middleWidget/CultivateDisplayObject';
import { WindowStatic } from '../../../root/WindowStatic';
import type { NqSprite } from '../new_nq_ui/NqSprite';

/** What stands in markup: an `NqSprite`, or a text, which knows less. */
export type NqNode = CultivateDisplayObject &
  Partial<Pick<NqSprite, 'componentScript' | 'componentData' | 'onclick'>> & {
    addComponent?(script: CommonScript): void;
  };

/** What markup is made of. The classes come in at bring-up, since many of them draw markup themselves. */
export const Nq = {
  /** Nodes by their tag. */
  tags: new Map<string, new () => NqNode>(),
  /** Nodes of templates by their skin's name. */
  components: new Map<string, new () => NqSprite>(),
  /** The node of every other template. */
  Component: undefined as (new () => NqSprite) | undefined,
  /** Screen pixels for each design pixel. */
  get BaseScale(): number {
    return WindowStatic.BASE_RATIO_SCALE;
  },
};

import type { LDisplayObject } from '../../../root/LDisplayObject';
import { Timer } from '../../../root/Timer';
import { WindowStatic } from '../../../root/WindowStatic';
import { SALInterface } from '../../../sal/SALInterface';
import type { NqSprite } from '../new_nq_ui/NqSprite';

const TICKER = 'ticker';

/**
 * A view of the story's own kind on a page of the menu. It counts in pixels of the screen, the page in those of the
 * design, and it has no place among the stage's own nodes, which hear of each frame.
 */
export class StoryInset<View extends LDisplayObject = LDisplayObject> {
  private readonly _step = () => this.view.__update();

  constructor(
    private readonly _page: NqSprite,
    readonly view: View,
  ) {
    SALInterface.SAL_addElement(_page.node, view.node);
    view.scale = 1 / WindowStatic.BASE_RATIO_SCALE;
    Timer.instance.watch(TICKER, this._step);
  }

  dispose(): void {
    Timer.instance.removeWatch(TICKER, this._step);
    SALInterface.SAL_removeElement(this._page.node, this.view.node);
    this.view.dispose();
  }
}

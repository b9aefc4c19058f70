import type { CultivateDisplayObject } from '../../../../../systemPack/middleWidget/CultivateDisplayObject';
import { NqCommon } from '../../../../sal/NqCommon';
import { SALInterface } from '../../../../sal/SALInterface';
import { RatioMgr } from '../../../mgr/RatioMgr';
import type { NqSprite } from '../../new_nq_ui/NqSprite';

const NAMES: Record<number, string | undefined> = {
  [RatioMgr.HEIGHT]: '高清',
  [RatioMgr.MID]: '标清',
  [RatioMgr.LOW]: '低清',
};
/** How far it reaches over its button, in design pixels. */
const OVERLAP = 40;
/** What it leaves free at the screen's edge. */
const MARGIN = 16;

/** How fine the work's pictures are: a button that tells it, and above that the choice between three definitions. */
export class DefinitionChoice {
  isOpen = false;

  constructor(private readonly _page: NqSprite) {}

  /** Opens the choice, or closes it. */
  toggle(): void {
    const [button, choice] = [this._page.part('choseDefinition'), this._page.part('attachMenuSp')];
    if (!button || !choice) return;
    if (!this.isOpen) {
      const label = button.part('definitionLabel') ?? button;
      const middle = placeWithin(choice.parent, label).x + label.width / 2;
      const farthest = (choice.parent?.width ?? Number.POSITIVE_INFINITY) - choice.width - MARGIN;
      choice.x = Math.min(middle - choice.width / 2, farthest);
      choice.y = placeWithin(choice.parent, button).y - choice.height + OVERLAP;
    }
    this._show(!this.isOpen);
  }

  choose(pixels: number): void {
    NqCommon.setPix(pixels);
    this.tellPresent();
    this.close();
  }

  tellPresent(): void {
    const name = NAMES[NqCommon.getPix() ?? 0];
    if (name) this._page.part('choseDefinition')?.writeParts({ definitionLabel: name });
  }

  /** It waits a turn, so that a tap on the choice still counts. */
  close(): void {
    const choice = this._page.part('attachMenuSp');
    if (!choice?.visible) return;
    SALInterface.SAL_setTimeout(() => {
      if (!choice.isDispose) this._show(false);
    }, 0);
  }

  /** What lies behind the choice hears of taps beside it. */
  private _show(isOpen: boolean): void {
    this.isOpen = isOpen;
    this._page.showParts({ attachMenuSp: isOpen, otherView: isOpen });
  }
}

/** Where a node stands in one of those around it. */
function placeWithin(outer: CultivateDisplayObject | null | undefined, node: CultivateDisplayObject) {
  let [x, y] = [0, 0];
  for (let each: typeof outer = node; each && each !== outer; each = each.parent) {
    x += each.x;
    y += each.y;
  }
  return { x, y };
}

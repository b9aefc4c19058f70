import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import { NMainRole } from './NMainRole';
import { inWideLayout } from './WideBox';
import { standOnScreen } from './wideLayout';

const PORTRAIT_SCALE = 1.5;
/** How much further to the right the plate stands, in design pixels. */
const NAME_SHIFT = 420;

/** The main character's box in the wide layout: the portrait stands on the band. */
export class SpNMainRole extends inWideLayout(NMainRole) {
  override get posY(): number {
    return 0;
  }

  protected override _makeParts(): void {
    super._makeParts();
    standOnScreen(this._headGroup!);
  }

  protected override get _textDrop(): number {
    return 20;
  }

  protected override get _nameDrop(): number {
    return 30;
  }

  protected override _placeSpeaker(): void {
    this._portrait.innerY = this._textBack.innerY;
    this._placeHead(PORTRAIT_SCALE);
  }

  protected override _plateX(): number {
    return this._nameUI.x + NAME_SHIFT;
  }

  protected override _shakesText(targets: readonly number[]): boolean {
    return targets.includes(ShowShakeTargetEnum.TEXT);
  }
}

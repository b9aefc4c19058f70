import type { LDisplayObject, Point } from '../../../root/LDisplayObject';
import type { TermIntroductionList } from '../../../root/TermIntroductionList';
import { WindowStatic } from '../../../root/WindowStatic';
import type { BaseCore } from '../BaseCore';
import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import { inWideLayout } from '../HalfCoreView/WideBox';
import { WIDE_BAND_OPACITY, wideScreenWidth } from '../HalfCoreView/wideLayout';
import { BustTextItemView } from './BustTextItemView';
import { Side } from './speakerSides';

const PORTRAIT_SCALE = 2.5;

/** The plate's left edge, in design pixels. */
const NAME_X = 155;

/** A bust speaker in the wide layout: he stands on the lower edge of the screen, comes and goes at once, and has no frame. */
export class SpBustTextItemView extends inWideLayout(BustTextItemView) {
  constructor(side: Side, core: BaseCore, terms?: TermIntroductionList | null) {
    super(side, core, terms);
    // Places count from the edges of the screen.
    this.x = -WindowStatic.BASE_RATIO_X;
  }

  override get posY(): number {
    return -WindowStatic.BASE_RATIO_Y;
  }

  protected override get _bubbleParent(): LDisplayObject {
    return this.parent!;
  }

  protected override _makeParts(): void {
    super._makeParts();
    this._portrait.frame.alpha = 0;
  }

  protected override _plateX(): number {
    return NAME_X;
  }

  protected override get _foot(): Point {
    const { BASE_RATIO_SCALE, SCREEN_HEIGHT } = WindowStatic;
    return { x: this.side === Side.RIGHT ? wideScreenWidth() : 0, y: SCREEN_HEIGHT / BASE_RATIO_SCALE };
  }

  protected override get _plateOpacity(): number {
    return WIDE_BAND_OPACITY;
  }

  protected override get _zoom(): number {
    return super._zoom * PORTRAIT_SCALE;
  }

  /** The text makes way for the options; the speaker himself stays on the lower edge. */
  protected override _updateItemPos(button: Point): void {
    super._updateItemPos(button);
    this._portrait.y = -this.y;
  }

  protected override _fadeItemPos(): void {
    this.y = 0;
    this._portrait.y = 0;
  }

  protected override _scaleAt(): number {
    return super._scaleAt(0);
  }

  protected override _moveTime(): number {
    return 0;
  }

  protected override _shakesText(targets: readonly number[]): boolean {
    return targets.includes(ShowShakeTargetEnum.TEXT);
  }
}

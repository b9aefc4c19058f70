import type { LDisplayObject, Point } from '../../../root/LDisplayObject';
import type { Insets } from '../../../root/LSprite';
import { LText } from '../../../root/LText';
import type { TermIntroductionList } from '../../../root/TermIntroductionList';
import { WindowStatic } from '../../../root/WindowStatic';
import type { BaseCore } from '../BaseCore';
import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import {
  NAME_ABOVE_BAND,
  placeBand,
  showBand,
  showPlate,
  WIDE_BAND_OPACITY,
  WIDE_FONT_SIZE,
  WIDE_GROW_FRAMES,
  WIDE_INSETS,
  WIDE_TEXT_COLOUR,
  wideScreenWidth,
  wideTextHeight,
  wideTextWidth,
} from '../HalfCoreView/wideLayout';
import { BustTextItemView } from './BustTextItemView';
import { Side } from './speakerSides';

const PORTRAIT_SCALE = 2.5;

/** Design pixels: the plate's left edge, and how much lower the name stands on it. */
const NAME_X = 155;
const NAME_DROP = 20;

/** A bust speaker in the wide layout: he stands on the lower edge of the screen, comes and goes at once, and has no frame. */
export class SpBustTextItemView extends BustTextItemView {
  constructor(side: Side, core: BaseCore, terms?: TermIntroductionList | null) {
    super(side, core, terms);
    // Places count from the edges of the screen.
    this.x = -WindowStatic.BASE_RATIO_X;
  }

  override get posY(): number {
    return -WindowStatic.BASE_RATIO_Y;
  }

  override setTalkBackAtlas(): void {
    showBand(this._textBack);
  }

  override setNameBackAtlas(): void {
    showPlate(this._nameBack);
  }

  protected override get _backInsets(): Insets {
    return WIDE_INSETS;
  }

  protected override get _plateInsets(): Insets {
    return WIDE_INSETS;
  }

  protected override get _growFrames(): number {
    return WIDE_GROW_FRAMES;
  }

  protected override get _bubbleParent(): LDisplayObject {
    return this.parent!;
  }

  protected override _makeParts(): void {
    super._makeParts();
    this._headBack.alpha = 0;
  }

  protected override _makeName(): LText {
    return new LText();
  }

  protected override setTextInfo(): void {
    this._setFont(WIDE_FONT_SIZE, WIDE_TEXT_COLOUR, wideTextWidth(), wideTextHeight(this._talkUI));
  }

  protected override setTextBackInfo(): void {
    const [top, bottom] = this._styled('talk_text_area');
    const height = this._textHeight + top + bottom;
    placeBand(this._textBack, height, this._textLableCustom, top);
    this._growBack(wideScreenWidth(), height);
  }

  protected override setNameInfo(): void {
    this._setName(WIDE_FONT_SIZE, this._textBack.innerY! - NAME_ABOVE_BAND, null, NAME_DROP);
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

  /** The options stand beside the speaker. */
  protected override _updateItemPos(): void {}

  protected override _fadeItemPos(): void {}

  protected override _moveTime(): number {
    return 0;
  }

  protected override _shakesText(targets: readonly number[]): boolean {
    return targets.includes(ShowShakeTargetEnum.TEXT);
  }
}

import type { Insets } from '../../../root/LSprite';
import { LText } from '../../../root/LText';
import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import { NMainRole } from './NMainRole';
import {
  NAME_ABOVE_BAND,
  placeBand,
  showBand,
  showPlate,
  standOnScreen,
  WIDE_FONT_SIZE,
  WIDE_GROW_FRAMES,
  WIDE_INSETS,
  WIDE_TEXT_COLOUR,
  wideScreenWidth,
  wideTextHeight,
  wideTextWidth,
} from './wideLayout';

const PORTRAIT_SCALE = 1.5;

/** Design pixels: the text's way down the band beyond its insets, the plate's to the right, the name's down the plate. */
const TEXT_DROP = 20;
const NAME_SHIFT = 420;
const NAME_DROP = 30;

/** The main character's box in the wide layout: the portrait stands on the band. */
export class SpNMainRole extends NMainRole {
  override get posY(): number {
    return 0;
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

  protected override _makeParts(): void {
    super._makeParts();
    standOnScreen(this._headGroup!);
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
    placeBand(this._textBack, height, this._textLableCustom, top + TEXT_DROP);
    this._growBack(wideScreenWidth(), height);
  }

  protected override _placeSpeaker(): void {
    this._faceSp.innerY = this._textBack.innerY;
    this._placeHead(PORTRAIT_SCALE);
  }

  protected override setNameInfo(): void {
    this._setName(WIDE_FONT_SIZE, this._textBack.innerY! - NAME_ABOVE_BAND, null, NAME_DROP);
  }

  protected override _plateX(): number {
    return this._nameUI.x + NAME_SHIFT;
  }

  protected override _shakesText(targets: readonly number[]): boolean {
    return targets.includes(ShowShakeTargetEnum.TEXT);
  }
}

import type { Insets } from '../../../root/LSprite';
import { LText } from '../../../root/LText';
import { SupportMsg } from './SupportMsg';
import type { SpeakerRecord } from './talkRecords';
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

/** The plate's left edge and how much lower the name stands on it, in design pixels. */
const NAME_X = 600;
const NAME_DROP = 20;

/** The speech box of the side roles in the wide layout: one band for all of them. */
export class SpSupportMsg extends SupportMsg {
  override get posY(): number {
    return 0;
  }

  override talk(record: SpeakerRecord, showAll = false): Promise<void> {
    this.visible = false;
    return super.talk(record, showAll);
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

  protected override get _passesTapMarks(): boolean {
    return true;
  }

  protected override get _staysBehind(): boolean {
    return true;
  }

  protected override _makeParts(): void {
    super._makeParts();
    standOnScreen(this._headGroup!);
  }

  protected override _makeName(): LText {
    return new LText();
  }

  /** Band and name come for a hidden text too. */
  protected override _showParts(): void {
    super._showParts(true);
  }

  protected override setTextInfo(): void {
    this._setFont(WIDE_FONT_SIZE, WIDE_TEXT_COLOUR, wideTextWidth(), wideTextHeight(this._talkUI));
  }

  protected override setTextBackInfo(): void {
    const [top, bottom] = this._talkUI.talk_text_area;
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
}

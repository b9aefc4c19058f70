/*
 * Wraps one text element of the host in a display object. Its setters keep the value in a field
 * and pass it straight on to the element, so nothing here waits for a later step. The two limits
 * travel to the host together, and so do font size and line height, which makes the order of the
 * last two matter. The story methods are empty so that callers may treat this text like one that
 * has to be told to show itself.
 */
import type { HostColor } from '../../../../../host/HostApi';
import {
  CultivateDisplayObject,
  type Numeric,
} from '../../../../systemPack/middleWidget/CultivateDisplayObject';
import { SALInterface } from '../../../../systemPack/sal/SALInterface';
import { get16To10Color } from '../../../utils/colour';

const OPAQUE = 255;

/** The lightest text: one element of the host, without codes. */
export class NqSimpleText extends CultivateDisplayObject {
  private readonly _textFiled = SALInterface.SALText('');
  private _text = '';
  private _maxWidth?: number;
  private _maxHeight?: number;
  private _fontColor?: HostColor;
  /**
   * Reaches the host only once a setter for size or line height has run.
   */
  private _fontSize = 40;
  /** A multiple of the font size. */
  private _lineHeight = 1.25;

  constructor() {
    super();
    SALInterface.SAL_addElement(this._node, this._textFiled);
  }

  get text(): string {
    return this._text;
  }

  set text(text: string) {
    this._text = text;
    SALInterface.SAL_resetElement(this._textFiled, text);
  }

  get maxWidth(): number | undefined {
    return this._maxWidth;
  }

  set maxWidth(width: Numeric) {
    this._maxWidth = Number(width);
    this.setTextMaxWH();
  }

  get maxHeight(): number | undefined {
    return this._maxHeight;
  }

  set maxHeight(height: Numeric) {
    this._maxHeight = Number(height);
    this.setTextMaxWH();
  }

  /**
   * A limit that isn't set yet goes along as 0, since the host takes both at once.
   */
  setTextMaxWH(): void {
    SALInterface.SAL_setElementSize(this._textFiled, this._maxWidth ?? 0, this._maxHeight ?? 0);
  }

  get fontColor(): HostColor | undefined {
    return this._fontColor;
  }

  /** "#rrggbb" or "#rrggbbaa", or the same as numbers. */
  set fontColor(color: string | readonly number[] | HostColor | undefined) {
    // [255, 0, 0] gets 255 as its alpha and is opaque; a colour of the host passes unchanged.
    // Undefined leaves the former colour in place.
    const channels = typeof color === 'string' ? get16To10Color(color) : color;
    if (!channels) return;
    if (Array.isArray(channels)) {
      const [red, green, blue, alpha = OPAQUE] = channels as number[];
      this._fontColor = SALInterface.SALColor(red, green, blue, alpha);
    } else {
      this._fontColor = channels as HostColor;
    }
    SALInterface.SAL_setTextColor(this._textFiled, this._fontColor);
  }

  get fontSize(): number {
    return this._fontSize;
  }

  /** The host's own line height holds again. */
  set fontSize(size: Numeric) {
    this._fontSize = Number(size);
    SALInterface.SAL_setTextFontSize(this._textFiled, this._fontSize);
  }

  get lineHeight(): number {
    return this._lineHeight;
  }

  set lineHeight(multiple: Numeric) {
    this._lineHeight = Number(multiple);
    // The host wants a length, not a multiple: 1.25 at size 40 gives 50. A later change of size
    // doesn't work it out again, so set the size first.
    SALInterface.SAL_setTextFontSize(this._textFiled, this._fontSize, this._lineHeight * this._fontSize, 0);
  }

  // Where a story's text may stand in its place

  showStory(): void {}

  showBookMark(): void {}
}

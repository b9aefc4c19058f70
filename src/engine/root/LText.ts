import type { HostColor, HostElement } from '../../../host/HostApi';
import { SALInterface } from '../sal/SALInterface';
import { get16To10Color } from '../utils/colour';
import { LAdaptText } from './LAdaptText';
import { LSprite } from './LSprite';
import { charactersOf } from './textMarkup';

const ELLIPSIS = '...';
/** Number of the host's text style. */
const OUTLINE = 1;
/** Pictures that the platform's fonts don't have. */
const EMOJI = /[\u{1f300}-\u{1f64f}]/gu;

/** Texts that take turns, each for so many frames. */
interface Cycle {
  texts: readonly string[];
  interval: number;
  loop: boolean;
}

/**
 * A plain label: a single text of the host, without codes. Its size is what a rich text of the same font would take,
 * in screen pixels.
 */
export class LText extends LSprite {
  private _textF: HostElement;
  private _tempText: LAdaptText;
  private _textTxt = '';
  private _textSize = 0;
  private _lineHeiight = 1.25;
  /** The box as last set; 0 for none. */
  private _boxWidth = 0;
  private _boxHeight = 0;
  private _cycle: Cycle | null = null;
  private _aniIndex = 0;
  private _freamTime = 0;

  constructor(_width?: number, _height?: number, _isBreakAll?: boolean) {
    super();
    this._tempText = new LAdaptText();
    this._textF = SALInterface.SALText('');
    SALInterface.SAL_setTextFont(this._textF, LAdaptText.fontFamily);
    SALInterface.SAL_addElement(this._container, this._textF);
  }

  get text(): string {
    return this._textTxt;
  }

  set text(text: string | null | undefined) {
    if (this._isDispose || text == null) return;
    this._textTxt = String(text).replace(EMOJI, '');
    this._tempText.text = this._textTxt;
    SALInterface.SAL_resetElement(this._textF, this._textTxt);
  }

  /** Whether each new text counts for the number of characters read. */
  set isCalculateFontNum(counts: boolean) {
    this._tempText.isCalculateFontNum = counts;
  }

  /** Takes "#ff8000", a colour of the host, or a list, which gets its alpha if it lacks one. */
  set textColor(color: string | number[] | HostColor) {
    const numbers = typeof color === 'string' ? get16To10Color(color) : color;
    if (!Array.isArray(numbers)) {
      SALInterface.SAL_setTextColor(this._textF, numbers);
      return;
    }
    if (numbers.length < 4) numbers.push(255);
    const [red, green, blue, alpha] = numbers;
    SALInterface.SAL_setTextColor(this._textF, SALInterface.SALColor(red, green, blue, alpha));
    this._tempText.textColor = numbers;
  }

  get textSize(): number {
    return this._textSize;
  }

  set textSize(pixels: number) {
    this._textSize = pixels;
    SALInterface.SAL_setTextFontSize(this._textF, pixels);
    this._tempText.textSize = pixels;
  }

  /** The line height is a multiple of the size, the spacing is in pixels. */
  setTextInfo(size: number, lineHeight: number, space = 0): void {
    this._textSize = size;
    this._lineHeiight = lineHeight;
    SALInterface.SAL_setTextFontSize(this._textF, size, size * lineHeight, space);
    this._tempText.textSize = size;
    this._tempText.lineHeight = lineHeight;
    this._tempText.fontSpace = space;
  }

  get lineHeight(): number {
    return this._lineHeiight;
  }

  override get width(): number {
    return this._isDispose ? 0 : this._tempText.width;
  }

  /** The width at which lines break. */
  override set width(pixels: number) {
    this._boxWidth = pixels;
    this._tempText.maxWidth = pixels;
    this.setTextMaxWidth(pixels, this._boxHeight);
  }

  override get height(): number {
    return this._isDispose ? 0 : this._tempText.height;
  }

  override set height(pixels: number) {
    this._boxHeight = pixels;
    this._tempText.maxHeight = pixels;
    this.setTextMaxWidth(this._boxWidth, pixels);
  }

  setTextMaxWidth(width: number, height: number): void {
    SALInterface.SAL_setElementSize(this._textF, width, height);
  }

  /** Anchors the text alone. */
  override setAnchor(x: number, y: number): void {
    this._anchorX = x;
    this._anchorY = y;
    if (!this._isDispose) SALInterface.SAL_setElementAnchor(this._textF, x, y);
  }

  /** Edges the letters in another colour; the width is in pixels. */
  setOutLine(width: number, color: string | readonly number[]): void {
    SALInterface.SAL_setTextStyle(this._textF, { style: OUTLINE, width, color });
  }

  /** The text of the host, for callers that style it themselves. */
  get textField(): HostElement {
    return this._textF;
  }

  /** Cuts a text that doesn't fit its box, and ends it with "...". */
  setAmit(): void {
    if (!this._boxHeight) return;
    const measurer = new LAdaptText();
    const count = measurer.measureWordNum({
      text: this._textTxt,
      fontSize: this._textSize,
      lineHeight: this._lineHeiight,
      maxWidth: this._boxWidth,
      maxHeight: this._boxHeight,
    });
    if (measurer.textLine.length > count) this.text = this._firstCharacters(count - 2) + ELLIPSIS;
    measurer.dispose();
  }

  /** Shows texts in turn, a new one every so many frames. A turn that runs already goes on with its own texts. */
  textAnimation(texts: readonly string[], interval: number, loop?: boolean): void {
    if (texts.length === 0) return;
    this.text = texts[0];
    if (this._cycle) return;
    this._cycle = { texts, interval, loop: Boolean(loop) };
    this.addEventListener(LText.ENTER_FREAM, this._turn, this);
  }

  /** Stops the turn; the text on show stays. */
  stopAni(): void {
    this._cycle = null;
    this._aniIndex = 0;
    this._freamTime = 0;
    this.removeEventListener(LText.ENTER_FREAM, this._turn, this);
  }

  override dispose(): void {
    if (this._isDispose) return;
    SALInterface.SAL_destroyElement(this._textF);
    this._tempText.dispose();
    super.dispose();
  }

  /** The text's beginning; line breaks take no room. */
  private _firstCharacters(count: number): string {
    let kept = '';
    let left = count;
    for (const character of charactersOf(this._textTxt)) {
      if (left <= 0) break;
      kept += character;
      if (character !== '\n') left--;
    }
    return kept;
  }

  private _turn(): void {
    if (!this._cycle) return;
    const { texts, interval, loop } = this._cycle;
    this._freamTime++;
    if (this._freamTime % interval !== 0) return;
    if (this._aniIndex === texts.length - 1 && !loop) {
      this.stopAni();
      return;
    }
    this._aniIndex = (this._aniIndex + 1) % texts.length;
    this.text = texts[this._aniIndex];
  }
}

import type { HostTouch, MaybeElement } from '../../../host/HostApi';
import { SALInterface } from '../sal/SALInterface';
import { LBaseText, type TextColor } from './LBaseText';
import { LClipBox } from './LClipBox';
import { TextDrag } from './TextDrag';
import { hiddenPauseOf } from './textMarkup';
import { type CharacterRecord, isCharacter, type TextRecord } from './textRecords';
import { WindowStatic } from './WindowStatic';

const WHITE = [255, 255, 255, 255];
const FONT_SIZE = 24;
const LINE_HEIGHT = 1.5;
const FONT_SPACE = 3;
/** Milliseconds from one character to the next. */
const SPEED = 20;
const MAX_WIDTH = 300;

/** Room that the last line gets at the bottom of a full box, as a multiple of its size. */
const LAST_LINE_HEIGHT = 1.25;
/** Pixels that a text may reach out of its box before it scrolls, since sums of fractions aren't exact. */
const TOLERANCE = 1;

/** Design pixels. */
const SIDE_MARGIN = 20;

type Done = (() => void) | null;

/**
 * A text with markup that types itself, one character at a time. One that is taller than its box follows the typing,
 * and can be scrolled with a finger afterwards. Sizes, spacing and the box are screen pixels.
 */
export class LCustomText extends LBaseText {
  /** A scrolled text stands at its top again, or has left it. */
  static readonly TOP_POS = 'top_pos';
  static readonly UN_TOP_POS = 'un_top_pos';

  private _fontSpeed = SPEED;
  /** The typing clock. */
  private _tempT: number | null = null;
  /** Keeps the story waiting for a text that is hidden. */
  private _holdTimer: number | null = null;
  private readonly _drag: TextDrag;
  /** Cuts off what has left the box; there while the text is taller than it. */
  private _box: LClipBox | null = null;

  constructor(
    text?: string | null,
    color: TextColor = WHITE,
    fontSize = FONT_SIZE,
    lineHeight = LINE_HEIGHT,
    fontSpace = FONT_SPACE,
    speed = SPEED,
    maxWidth = MAX_WIDTH,
    maxHeight = 0,
    isBreakAll = true,
  ) {
    super(text, color, fontSize, isBreakAll);
    this._drag = new TextDrag(this._viewPort, {
      isDrawn: () => this._loadComplete,
      onTap: (touch: HostTouch) => this.bubblingTDown(touch),
      onScroll: isAtTop => this.dispatch(isAtTop ? LCustomText.TOP_POS : LCustomText.UN_TOP_POS),
    });
    this.setConfig(color, fontSize, lineHeight, fontSpace, speed, maxWidth, maxHeight);
    this.addEventListener(LCustomText.ENTER_FREAM, this._beginPause, this);
  }

  /** Speed and box stay as they are unless given. */
  override setConfig(
    color: TextColor = WHITE,
    fontSize = FONT_SIZE,
    lineHeight = LINE_HEIGHT,
    fontSpace = FONT_SPACE,
    speed?: number,
    maxWidth?: number,
    maxHeight?: number,
  ): void {
    super.setConfig(color, fontSize);
    this.lineHeight = lineHeight;
    this.fontSpace = fontSpace;
    if (speed !== undefined) this._fontSpeed = speed;
    this.maxWidth = maxWidth;
    this.maxHeight = maxHeight;
  }

  /** Milliseconds from one character to the next, once typing starts or goes on. */
  set fontSpeed(speed: number) {
    this._fontSpeed = speed;
  }

  override get maxWidth(): number {
    return super.maxWidth;
  }

  override set maxWidth(pixels: number | undefined) {
    if (pixels == null) return;
    super.maxWidth = pixels;
    this.resizeWidthHeight(pixels, this._maxHeight);
  }

  /** Height of the box; 0 for any. */
  override get maxHeight(): number {
    return super.maxHeight;
  }

  override set maxHeight(pixels: number | undefined) {
    if (pixels == null) return;
    super.maxHeight = pixels;
    this.resizeWidthHeight(this._maxWidth, pixels);
  }

  /** How much of the box the text fills, in whole pixels; 0 without a box. */
  viewPortTextHeight(): number {
    return Math.trunc(Math.min(this.height, this._maxHeight));
  }

  /** How far the text is scrolled, as a fraction of the screen: 0 at the top, negative below. */
  viewPortY(): number {
    return this._viewPort.y;
  }

  /** Types the text; calls back when it's there. */
  startRunText(callBack?: Done, caller?: unknown): void {
    this._setCallBack(callBack, caller);
    this._stopTyping();
    if (this.needHide) {
      this._hold(hiddenPauseOf(this._text));
      return;
    }
    // Terms that came before typing began anew.
    this.initEntryClick();
    this._goOn();
  }

  /** Shows the text at once, up to the next place where it waits for a tap. */
  showAllText(callBack?: Done, caller?: unknown): void {
    this._setCallBack(callBack, caller);
    if (!this._isComplete) {
      this._endPause();
      this._stopTyping();
      this._layOut();
      this._drawStretch();
    }
    this.updateCallBack();
  }

  /** The reader taps: a pause ends, or the rest is shown, and then calls back. */
  finishCurrentTalk(callBack?: Done): void {
    this.clearSkipTimeout();
    this._layOut();
    if (this._isEffectBlock || !this.waitFinish()) this._goOn();
    else this.showAllText(callBack);
  }

  /** Whether the line is done and the view may go on. */
  isRenderNextTalk(): boolean {
    if (this._isEffectBlock || !this.waitFinish()) return false;
    return this._isComplete || !this._text;
  }

  override draw(record: TextRecord): void {
    if (isCharacter(record) && record.isNewLine) this._setBottom(record);
    super.draw(record);
  }

  override updateCallBack(): void {
    if (!this._isComplete) return;
    const { showAllCallBack, showAllCaller } = this;
    this._setCallBack(null);
    this._stopTyping();
    this.initEntryClick();
    showAllCallBack?.call(showAllCaller);
    this.dispatchSkipEvent();
  }

  override clearDrawText(): void {
    if (this._isDispose) return;
    super.clearDrawText();
    // The first text comes before there is anything to drag.
    this._drag?.clear();
    this._stopTyping();
    this._openBox();
  }

  /** Types on from where the text stopped. */
  protected override _goOn(): void {
    this._endPause();
    this._stopTyping();
    this._tempT = SALInterface.SAL_setInterval(() => this._type(), this._fontSpeed);
  }

  /** A finger may also come down on a term to scroll the text. */
  protected override _holdTouches(element: MaybeElement): void {
    if (this._isStory || this._isBookMark) return;
    SALInterface.SAL_addTouchDown(element, this._drag.press, undefined, this._drag);
    SALInterface.SAL_addTouchUp(element, this._drag.cancel, undefined, this._drag);
  }

  /** One beat of the typing clock. The text is complete one beat after its last character. */
  private _type(): void {
    const record = this._textLine.shift();
    if (!record) this._loadComplete = true;
    else if (this._stopsAt(record)) this._stopTyping();
    else this.draw(record);
    this.updateCallBack();
  }

  /** Draws what comes up to the next tap that the text waits for; other pauses are passed over. */
  private _drawStretch(): void {
    this._loadComplete = true;
    if (this._effectTextHide || this._isRestBlank) this._textLine = [];
    const end = this._textLine.findIndex(record => !isCharacter(record) && record.block);
    const records = end < 0 ? this._takeAll() : this._textLine.splice(0, end + 1);
    for (const record of records) this.draw(record);
  }

  /** Ends a hidden text, after its pause. */
  private _hold(pause: number): void {
    this._textLine = [];
    this._loadComplete = true;
    if (pause) this._holdTimer = SALInterface.SAL_setTimeout(() => this.updateCallBack(), pause);
    else this.updateCallBack();
  }

  /** Moves a full box up, so that the line which begins is its last one. */
  private _setBottom({ y, maxFontSize }: CharacterRecord): void {
    if (!this._maxHeight) return;
    const top = y * this.screenHeight;
    if (top + maxFontSize * this._lineHeight - this._maxHeight <= TOLERANCE) return;
    this._viewPort.y = (this._maxHeight - top - maxFontSize * LAST_LINE_HEIGHT) / this.screenHeight;
    this._drag.limit = this._viewPort.y;
    this._drag.listen();
    this._closeBox();
  }

  /** Outlines and shadows may still leave the box at its sides. */
  private _closeBox(): void {
    if (this._box) return;
    const margin = SIDE_MARGIN * WindowStatic.BASE_RATIO_SCALE;
    this._box = new LClipBox(this._maxWidth + 2 * margin, this._maxHeight);
    this._box.x = -margin / this.screenWidth;
    this._box.offsetX = margin / this.screenWidth;
    this._box.addChild(this._viewPort);
    this.addChild(this._box);
  }

  private _openBox(): void {
    if (!this._box) return;
    this.addChild(this._viewPort);
    this.removeChild(this._box);
    this._box = null;
  }

  private _setCallBack(callBack?: Done, caller?: unknown): void {
    this.showAllCallBack = callBack ?? null;
    this.showAllCaller = caller ?? null;
  }

  private _stopTyping(): void {
    SALInterface.SAL_clearInterval(this._tempT);
    SALInterface.SAL_clearTimeout(this._holdTimer);
    this._tempT = null;
    this._holdTimer = null;
  }
}

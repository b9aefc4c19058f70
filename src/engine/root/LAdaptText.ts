import { NqCommon } from '../sal/NqCommon';
import { LBaseText, type TextColor } from './LBaseText';
import { lookAlike, mergeRecords } from './mergeRecords';
import type { TextRecord } from './textRecords';

/** Shorter texts are drawn quickly enough as they are. */
const LONG_TEXT = 100;

/** A text with markup that appears at once, as far as its pauses let it. */
export class LAdaptText extends LBaseText {
  constructor(text?: string | null, color?: TextColor, fontSize?: number, isBreakAll?: boolean) {
    super(text, color, fontSize, isBreakAll);
    this.addEventListener(LAdaptText.ENTER_FREAM, this._onFrame, this);
  }

  /** Shows the text up to its first pause; calls back when it's shown whole. */
  drawText(callBack?: (() => void) | null): void {
    this.showAllCallBack = callBack ?? null;
    this._goOn();
  }

  /** Shows all that is left, without pauses. */
  showAllText(): void {
    this._endPause();
    this._layOut();
    if (this._isComplete) return;
    const records = this._takeAll();
    if (!this.needHide) for (const record of records) this.draw(record);
    this._complete();
  }

  /** The reader taps: a pause ends, or what comes next is shown. */
  finishCurrentTalk(_callBack?: unknown): void {
    this.clearSkipTimeout();
    if (this._isAnalysed) this._goOn();
  }

  /** Whether the line is done and the view may go on. */
  isRenderNextTalk(): boolean {
    if (this._isEffectBlock || !this.waitFinish()) return false;
    return this._loadComplete || !this._text;
  }

  /** Lays the text out anew, with like characters of a long one in a single piece, which is drawn faster. */
  mergeCommonText(): void {
    this._isMergeCommonText = true;
    this.anasylseText();
    this._isMergeCommonText = false;
    if (this._textLine.length >= LONG_TEXT) this.textLine = mergeRecords(this._textLine);
  }

  /** Whether two characters look alike, also in what the first list names, whatever the second names. */
  checkCommonProperties(
    a: TextRecord | null | undefined,
    b: TextRecord | null | undefined,
    whiteList?: readonly string[],
    blackList?: readonly string[],
  ): boolean {
    return lookAlike(a, b, whiteList, blackList);
  }

  /** Shows what comes up to the next pause. */
  protected override _goOn(): void {
    this._layOut();
    if (!this._isAnalysed || this._isComplete) return;
    this._endPause();
    if (this._effectTextHide || this._isRestBlank) this._textLine = [];
    const end = this._textLine.findIndex(record => this._stopsAt(record));
    const records = end < 0 ? this._takeAll() : this._textLine.splice(0, end + 1);
    for (const record of records) this.draw(record);
    if (end < 0) this._complete();
  }

  private _complete(): void {
    this._loadComplete = true;
    this.updateCallBack();
  }

  private _onFrame(): void {
    if (NqCommon.isQuickSkip) this.showAllText();
    else this._beginPause();
  }
}

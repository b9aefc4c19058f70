import type { HostColor, HostElement, TextStyle as HostTextStyle, MaybeElement } from '../../../host/HostApi';
import { STATIC_RES } from '../resources/STATIC_RES';
import { NqCommon } from '../sal/NqCommon';
import { SALInterface } from '../sal/SALInterface';
import { get16To10Color } from '../utils/colour';
import { LDisplayObject } from './LDisplayObject';
import { LMeasuredText } from './LMeasuredText';
import { LSprite } from './LSprite';
import { PublicWatch } from './PublicWatch';
import { type CharacterRecord, isCharacter, type TextRecord } from './textRecords';
import { WindowStatic } from './WindowStatic';

const WHITE = [255, 255, 255, 255];
const ELLIPSIS = '...';
/** How long a text that goes on by itself stays after its end, in milliseconds: 18 frames. */
const SKIP_DELAY = 300;
/** How long any pause takes in auto-play, in milliseconds. */
const AUTO_PLAY_PAUSE = 1333;

const OUTLINE = 1;
const SHADOW = 2;
const UNDERLINE = 4;

/** "#ff8000", or red, green, blue and perhaps alpha from 0 to 255. */
export type TextColor = string | readonly number[];

/**
 * A text with markup on the stage: an element of the host for each character, so that each can look and appear as it
 * likes. Subclasses say when the characters come; terms among them open the glossary when they are tapped.
 */
export class LBaseText extends LMeasuredText {
  /** The text was to go on by itself, and does so now. */
  static readonly SKIP_BLOCK = 'skipBlock';

  /** Called when the text is shown whole. */
  showAllCallBack: (() => void) | null = null;
  showAllCaller: unknown = null;

  /** Holds all that is drawn; moving it scrolls the text. */
  protected _viewPort: LDisplayObject;
  /** Whether every record has been drawn. */
  protected _loadComplete = false;
  /** Milliseconds of the pause that was reached last. */
  textWait = 0;

  /** What the text stopped at, until the next frame sees it. */
  private _status: 'wait' | 'block' | null = null;
  /** Ends the pause under way. */
  private _tempWait: number | null = null;
  private skipTiemout: number | null = null;

  private _textFileds: HostElement[] = [];
  private _outLine: HostTextStyle | null = null;
  private _shadow: HostTextStyle | null = null;
  /** Pixels that the preview of a save may fill. */
  private _showHeight = 0;
  private _isCalculateFontNum = false;

  /** What opens the glossary when it's tapped, and the number of the term at the same place. */
  private _entryList: MaybeElement[] = [];
  private _entryIndexList: number[] = [];
  private _entryImageArray: LSprite[] = [];
  /** How many of them answer taps already. */
  private _tappableCount = 0;

  constructor(text?: string | null, color: TextColor = WHITE, fontSize?: number, isBreakAll = true) {
    super(isBreakAll);
    this._viewPort = new LDisplayObject();
    if (fontSize) this._fontSize = fontSize;
    this.textColor = color;
    this.text = text;
    this.addChild(this._viewPort);
  }

  override get text(): string {
    return super.text;
  }

  override set text(text: string | null | undefined) {
    if (text == null || this._isDispose) return;
    super.text = text;
    if (!this._isCalculateFontNum) return;
    const { length } = text.replaceAll('\\n', '\n');
    PublicWatch.instance.observe.notice(PublicWatch.ADD_TEXT_NUMBER, length);
  }

  /** Reaches what is drawn with the next layout. */
  set textColor(color: TextColor) {
    const numbers = typeof color === 'string' ? get16To10Color(color) : color;
    const [red, green, blue, alpha = 255] = numbers;
    // Some callers give the alpha as a fraction, and then always this one.
    this._fontColor = [red, green, blue, alpha === 1 ? 255 : alpha];
  }

  setConfig(color: TextColor, fontSize: number): void {
    this.textColor = color;
    this.fontSize = fontSize;
  }

  setOutLine(width: number, color: TextColor): void {
    this._outLine = { style: OUTLINE, width, color };
    this._startAgain();
  }

  setShadow(width: number, color: TextColor, offsetX = 0, offsetY = 0): void {
    this._shadow = { style: SHADOW, width, color, offsetX, offsetY };
    this._startAgain();
  }

  /** Sizes the area that takes touches; without a size it's that of the text. */
  setWH(width?: number, height?: number): void {
    this._viewPort.resizeWidthHeight(width ?? this.width, height ?? this.height);
  }

  /** Whether each new text counts for the number of characters read. */
  set isCalculateFontNum(counts: boolean) {
    this._isCalculateFontNum = counts;
  }

  set isStory(isStory: boolean) {
    this._isStory = isStory;
  }

  /** The height that the preview of a save may fill, in pixels. */
  set showHeight(pixels: number | undefined) {
    if (pixels) this._showHeight = pixels;
  }

  /** The elements that open the glossary. */
  get termList(): readonly MaybeElement[] {
    return this._entryList;
  }

  // Drawing

  draw(record: TextRecord): void {
    if (!isCharacter(record)) return;
    const field = this.createTextField(record.text);
    this.initEntryArr(record, field);
    this.drawLastEntryImage(record);
    this.drawTextField(record, field);
    this.drawUnderline(record, field);
  }

  createTextField(text: string): HostElement {
    const field = SALInterface.SALText('');
    SALInterface.SAL_resetElement(field, text);
    this._textFileds.push(field);
    return field;
  }

  initEntryArr({ isEntry, entryIndex }: CharacterRecord, field: HostElement): void {
    if (isEntry) this._addEntry(field, entryIndex);
  }

  drawTextField(record: CharacterRecord, field: HostElement): void {
    const fontSize = this._isStory ? record.originFontSize : record.fontSize;
    // Smaller characters stand on the same ground as the largest one of their line.
    const drop = this._isStory ? 0 : Math.max(record.maxFontSize - record.fontSize, 0);
    SALInterface.SAL_setTextColor(field, this.convertColor(record.color));
    SALInterface.SAL_setPosition(field, record.x, record.y + drop / this.screenHeight);
    SALInterface.SAL_setTextFontSize(field, fontSize, fontSize * this._lineHeight, this._fontSpace);
    SALInterface.SAL_setTextFontStyle(field, record.fontStyle);
    SALInterface.SAL_setTextFontWeight(field, record.fontWeight);
    SALInterface.SAL_setTextFont(field, this._fontFamily);
    SALInterface.SAL_addElement(this._viewPort.container, field);
    if (this._outLine) SALInterface.SAL_setTextStyle(field, this._outLine);
    if (this._shadow) SALInterface.SAL_setTextStyle(field, this._shadow);
  }

  drawUnderline({ hasUnderline }: CharacterRecord, field: HostElement): void {
    if (hasUnderline) SALInterface.SAL_setTextStyle(field, { style: UNDERLINE });
  }

  /** Draws the mark that follows a term. */
  drawLastEntryImage({ isLastEntry, x, y, width, entryIndex }: CharacterRecord): LSprite | undefined {
    if (!isLastEntry) return undefined;
    const scale = WindowStatic.BASE_RATIO_SCALE;
    const mark = new LSprite();
    mark.scale = scale;
    mark.src = STATIC_RES.get('engine/termUI/termUI.png');
    mark.x = x + (width - this._entryImageWidth / 2) / this.screenWidth;
    mark.y = y + (this._entryImageWidth * scale * 2) / 3 / this.screenHeight;
    this._viewPort.addChild(mark);
    this._addEntry(mark.node, entryIndex);
    this._entryImageArray.push(mark);
    return mark;
  }

  convertColor(color: readonly number[]): HostColor {
    if (!Array.isArray(color)) console.warn(`color is worry！ ${color}`);
    const [red = 255, green = 255, blue = 255, alpha = 255] = Array.isArray(color) ? color : WHITE;
    return SALInterface.SALColor(red, green, blue, alpha);
  }

  // The end of the text

  protected get _isComplete(): boolean {
    return this._loadComplete && this._textLine.length === 0;
  }

  /** Ends the text, if all of it has been drawn. */
  updateCallBack(): void {
    if (!this._isComplete) return;
    this.initEntryClick();
    this.showAllCallBack?.call(this.showAllCaller);
    this.dispatchSkipEvent();
  }

  /** Has the terms drawn so far open the glossary. */
  initEntryClick(): void {
    for (; this._tappableCount < this._entryList.length; this._tappableCount++) {
      const element = this._entryList[this._tappableCount];
      this._holdTouches(element);
      SALInterface.SAL_addClick(element, showTerm, this._entryIndexList[this._tappableCount]);
    }
  }

  /** Has the text go on by itself after a moment, if a code says so and nothing else hurries it on. */
  dispatchSkipEvent(): void {
    if (!this._isSkipBlock) return;
    this._isSkipBlock = false;
    if (NqCommon.isQuickSkip || NqCommon.bAutoPlayStory) return;
    this.clearSkipTimeout();
    this.skipTiemout = SALInterface.SAL_setTimeout(() => {
      this.skipTiemout = null;
      this.dispatch(LBaseText.SKIP_BLOCK);
    }, SKIP_DELAY);
  }

  clearSkipTimeout(): void {
    if (this.skipTiemout === null) return;
    SALInterface.SAL_clearTimeout(this.skipTiemout);
    this.skipTiemout = null;
  }

  /** Keeps the touches of a term from what lies below. */
  protected _holdTouches(element: MaybeElement): void {
    SALInterface.SAL_addTouchDown(element, ignoreTouch);
    SALInterface.SAL_addTouchUp(element, ignoreTouch);
  }

  // Pauses

  /** Whether no pause is under way. */
  waitFinish(): boolean {
    return this._tempWait === null;
  }

  clearWait(): void {
    if (this._tempWait === null) return;
    SALInterface.SAL_clearTimeout(this._tempWait);
    this._tempWait = null;
  }

  /** Shows what follows a pause. */
  protected _goOn(): void {}

  /** Whether the text stops at a record. A pause begins with the next frame. */
  protected _stopsAt(record: TextRecord): boolean {
    if (isCharacter(record)) return false;
    if (record.block) {
      this._status = 'block';
      this._isEffectBlock = true;
    } else if (record.textWait) {
      this._status = 'wait';
      this.textWait = record.textWait;
    }
    return this._status !== null;
  }

  /** One frame: begins the pause that was reached. A tap that the text waits for isn't needed in auto-play. */
  protected _beginPause(): void {
    const isAuto = NqCommon.bAutoPlayStory;
    if (!this._status || (this._status === 'block' && !isAuto)) return;
    this._endPause();
    const end = () => {
      this._tempWait = null;
      this._goOn();
    };
    this._tempWait = SALInterface.SAL_setTimeout(end, isAuto ? AUTO_PLAY_PAUSE : this.textWait);
  }

  /** Forgets what the text stopped at. */
  protected _endPause(): void {
    this.clearWait();
    this._status = null;
    this._isEffectBlock = false;
  }

  // The backlog and the previews of saves

  /** Draws the whole text for the backlog: in one size and colour, with all that stood out in bold. */
  showStory(): void {
    this._isStory = true;
    this._layOut();
    for (const record of this._takeAll()) {
      if (!isCharacter(record)) continue;
      plainForBacklog(record);
      this.draw(record);
    }
    this.initEntryClick();
    this._loadComplete = true;
    this._isStory = false;
  }

  /** Draws the text for the preview of a save: plain, and cut to the height that it may fill. */
  showBookMark(): void {
    this._isBookMark = true;
    this.anasylseText();
    this.dealShowHeight();
    for (const record of this._takeAll()) if (isCharacter(record)) this._drawPreview(record);
    this.initEntryClick();
    this._loadComplete = true;
    this._isBookMark = false;
  }

  /** Ends the text with "..." where the preview is full. */
  dealShowHeight(): void {
    const characters = this._textLine.filter(isCharacter);
    const [first] = characters;
    if (!this._showHeight || !first || this._height <= this._showHeight) return;
    const lines = Math.floor(this._showHeight / (first.fontSize * this._lineHeight));
    const shown = characters.filter(record => record.lineNum < lines).slice(0, -1);
    const last = shown.pop() ?? first;
    this._textLine = [...shown, { ...last, text: ELLIPSIS }];
  }

  private _drawPreview(record: CharacterRecord): void {
    const { isEntry, x, y, originFontSize, originColor, color, fontWeight } = record;
    const field = this.createTextField(record.text);
    this.initEntryArr(record, field);
    const mark = this.drawLastEntryImage(record);
    if (mark) mark.y = y + this._entryImageWidth / 5 / this.screenHeight;
    SALInterface.SAL_setPosition(field, x, y);
    SALInterface.SAL_setTextColor(field, this.convertColor(isEntry ? color : originColor));
    const pitch = originFontSize * this._lineHeight;
    SALInterface.SAL_setTextFontSize(field, originFontSize, pitch, this._fontSpace);
    SALInterface.SAL_setTextFontWeight(field, isEntry ? fontWeight : 'normal');
    SALInterface.SAL_addElement(this._viewPort.container, field);
  }

  // The end of the object

  /** Takes away the text and all that was drawn of it; the settings stay. */
  override clearDrawText(): void {
    if (this._isDispose) return;
    super.clearDrawText();
    this._endPause();
    this.showAllCallBack = null;
    this.showAllCaller = null;
    this._loadComplete = false;
    this._viewPort.y = 0;
    this._eraseDrawn();
    this.clearSkipTimeout();
  }

  cleanAllText(): void {
    this.clearDrawText();
  }

  override dispose(): void {
    if (this._isDispose) return;
    this.clearDrawText();
    this._viewPort.dispose();
    super.dispose();
  }

  protected override _eraseDrawn(): void {
    for (const field of this._textFileds) SALInterface.SAL_destroyElement(field);
    for (const mark of this._entryImageArray) this._viewPort.removeChild(mark);
    this._textFileds = [];
    this._entryImageArray = [];
    this._entryList = [];
    this._entryIndexList = [];
    this._tappableCount = 0;
  }

  /** Hands all records over; none is left to draw. */
  protected _takeAll(): TextRecord[] {
    const records = this._textLine;
    this._textLine = [];
    return records;
  }

  private _addEntry(element: MaybeElement, index: number): void {
    this._entryList.push(element);
    this._entryIndexList.push(index);
  }

  /** Takes the text anew, for a setting that what is drawn can't follow. */
  private _startAgain(): void {
    this._isAnalysed = false;
    // Past the own setter, since the characters have been counted.
    if (this._text) super.text = this._text;
  }
}

function ignoreTouch(): void {}

function showTerm(index: number): void {
  PublicWatch.instance.observe.notice('showTermModal', index);
}

/** Takes colours and sizes away; whatever had them, or was slanted, is bold instead. Terms keep their colour. */
function plainForBacklog(record: CharacterRecord): void {
  const { isEntry, isUsedEffectColor, isUsedEffectFontSize, fontStyle } = record;
  if (isUsedEffectColor || isUsedEffectFontSize || fontStyle === 'italic') record.fontWeight = 'bold';
  if (isEntry) record.fontWeight = 'normal';
  else record.color = record.originColor;
  record.fontStyle = 'normal';
  record.fontSize = record.originFontSize;
}

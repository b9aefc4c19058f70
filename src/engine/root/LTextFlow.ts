import { upper } from '../upper';
import { LMovingNode } from './LMovingNode';
import { cutDecimals, TextRuler } from './TextRuler';
import {
  type Alignment,
  charactersOf,
  holdTogether,
  isCodeLike,
  isEmptyEffect,
  readCode,
  type TermArgument,
  type TextStyle,
  tokensOf,
} from './textMarkup';
import { type CharacterRecord, isCharacter, type TextRecord } from './textRecords';
import { WindowStatic } from './WindowStatic';

const TERM_COLOR = [75, 133, 255];
/** Screen pixels, and a multiple of the size. */
export const DEFAULT_SIZE = 24;
export const DEFAULT_LINE_HEIGHT = 1.25;
/** Width of the mark after a term, in design pixels. */
const TERM_MARK_WIDTH = 15;

/** A term on its way into the layout: its plain text, and how each character of it looks. */
interface Entry {
  text: string;
  info: TextStyle[];
}

/**
 * A text with markup, laid out in lines: a record for each character, and one for each place where the text pauses.
 * Sizes, widths and spacing are screen pixels, positions are fractions of the screen. How the records come on the
 * screen is left to the classes on top.
 */
export class LTextFlow extends LMovingNode {
  /** The family of every rich text and plain label. */
  static readonly fontFamily = '微软雅黑';

  /** Index of the last line. */
  lineNum = 0;

  protected _text = '';
  /** The text as it's cut into codes and pieces; absent when there is none. */
  protected _editedText: string[] | null = null;
  protected _textLine: TextRecord[] = [];
  /** Whether the records fit the text and its settings. */
  protected _isAnalysed = false;
  protected _isBreakAll: boolean;
  private _isBlank = true;

  protected _fontSize = DEFAULT_SIZE;
  protected _fontFamily = LTextFlow.fontFamily;
  protected _fontColor: number[] = [255, 255, 255, 255];
  protected _fontSpace = 0;
  /** As a multiple of the font size. */
  protected _lineHeight = DEFAULT_LINE_HEIGHT;
  /** Lines break there; 0 for never. */
  protected _maxWidth = 0;
  protected _maxHeight = 0;

  /** Whether the records are laid out for the backlog, or for the preview of a save: both in one size. */
  protected _isStory = false;
  protected _isBookMark = false;
  /** Whether like characters will be drawn together, which takes lines no higher than their largest character. */
  protected _isMergeCommonText = false;
  protected _entryImageWidth = TERM_MARK_WIDTH * WindowStatic.BASE_RATIO_SCALE;

  /** Whether the text goes on by itself once it's shown whole. */
  protected _isSkipBlock = false;
  /** Whether the text is hidden altogether. */
  protected _effectTextHide = false;
  /** Whether a reader must tap before the text goes on. */
  protected _isEffectBlock = false;

  private _screenWidth = WindowStatic.SCREEN_WIDTH;
  private _screenHeight = WindowStatic.SCREEN_HEIGHT;
  private _oneLineDisableAlign = false;

  /** How the characters look from here on. */
  protected _style: TextStyle = {};
  private _effectTextUnderline = false;
  private _effectTextAlign: Alignment | null = null;
  private readonly _disabled = new Set<string>();

  private _entry: Entry | null = null;
  private _entryIndex = -1;
  private _entryNumArr: number[] = [];
  private _hasTerm = false;

  /** The pen: where the next character goes, as a fraction of the screen, and how far the line reaches in pixels. */
  private _currentDrawX = 0;
  private _measureWidth = 0;

  /** Without `isBreakAll` no code is read, and lines break anywhere. */
  constructor(isBreakAll = true) {
    super();
    this._isBreakAll = isBreakAll;
  }

  get text(): string {
    return this._text;
  }

  /** Takes a new text, with codes; an absent one changes nothing. "\n" stands for a line break too. */
  set text(text: string | null | undefined) {
    if (text == null) return;
    this.clearDrawText();
    this._text = text;
    const broken = text.replaceAll('\\n', '\n');
    this._editedText = this._isBreakAll ? tokensOf(broken) : charactersOf(broken);
  }

  // Settings

  set breakAll(isBreakAll: boolean) {
    this._isBreakAll = isBreakAll;
  }

  set fontSpace(pixels: number) {
    this._fontSpace = pixels;
    this._isAnalysed = false;
  }

  get lineHeight(): number {
    return this._lineHeight;
  }

  set lineHeight(multiple: number) {
    this._lineHeight = multiple;
    this._isAnalysed = false;
  }

  get maxWidth(): number {
    return this._maxWidth;
  }

  set maxWidth(pixels: number | undefined) {
    this._maxWidth = pixels ?? 0;
    this._isAnalysed = false;
  }

  get maxHeight(): number {
    return this._maxHeight;
  }

  set maxHeight(pixels: number | undefined) {
    this._maxHeight = pixels ?? 0;
    this._isAnalysed = false;
  }

  get fontSize(): number {
    return this._fontSize;
  }

  set fontSize(pixels: number) {
    this._fontSize = pixels;
    this._isAnalysed = false;
  }

  get textSize(): number {
    return this._fontSize;
  }

  set textSize(pixels: number) {
    this.fontSize = pixels;
  }

  set fontFamily(family: string) {
    this._fontFamily = family;
    this._isAnalysed = false;
  }

  /** Counts for single measurements; a layout begins with normal letters. */
  set fontWeight(weight: string) {
    this._style.fontWeight = weight;
    this._isAnalysed = false;
  }

  set fontStyle(style: string) {
    this._style.fontStyle = style;
    this._isAnalysed = false;
  }

  /** Leaves a text of one line on the left, whatever its codes say. */
  get oneLineDisableAlign(): boolean {
    return this._oneLineDisableAlign;
  }

  set oneLineDisableAlign(disabled: boolean) {
    this._oneLineDisableAlign = disabled;
  }

  /** Pixels that a position of 1 stands for. */
  get screenWidth(): number {
    return this._screenWidth;
  }

  set screenWidth(pixels: number) {
    this._screenWidth = pixels;
  }

  get screenHeight(): number {
    return this._screenHeight;
  }

  set screenHeight(pixels: number) {
    this._screenHeight = pixels;
  }

  /** Switches codes off, named like "#c". They still vanish from the text. */
  disableEffect(signs: readonly string[]): void {
    if (!Array.isArray(signs)) return;
    for (const sign of signs) this._disabled.add(sign);
  }

  // What the layout answers

  get isAnalysed(): boolean {
    return this._isAnalysed;
  }

  get textLine(): TextRecord[] {
    return this._textLine;
  }

  set textLine(records: readonly TextRecord[]) {
    if (Array.isArray(records)) this._textLine = [...records];
  }

  /** The numbers of the terms met, in reading order and perhaps repeated. */
  get entryNumArray(): number[] {
    return this._entryNumArr;
  }

  get hasTerm(): boolean {
    return this._hasTerm;
  }

  /** Whether there is nothing to see: a code hides the text, or all of it is blank. */
  get needHide(): boolean {
    this._layOut();
    return this._effectTextHide || this._isBlank;
  }

  /** In pixels. A text that is centred or at the right takes the whole width that it may. */
  override get width(): number {
    this._layOut();
    const isAligned = /#p\[[cr]\]/.test(this._text) && !this._disabled.has('#p');
    const isWide = isAligned && !(this._oneLineDisableAlign && this.lineNum === 0);
    return isWide ? Math.max(this._maxWidth, this._width) : this._width;
  }

  override set width(pixels: number) {
    this._width = pixels;
  }

  override get height(): number {
    this._layOut();
    return this._height;
  }

  override set height(pixels: number) {
    this._height = pixels;
  }

  get textWidth(): number {
    return this.width;
  }

  get textHeight(): number {
    return this.height;
  }

  /** Forgets the text and all that was read from it; the settings stay. */
  clearDrawText(): void {
    this._text = '';
    this._editedText = null;
    this._textLine = [];
    this._isAnalysed = false;
    this._isBlank = true;
    this.lineNum = 0;
    this._entryNumArr = [];
    // A line that is replaced before its end must not make the next one go on by itself.
    this._isSkipBlock = false;
    this._resetMarkup();
  }

  // Markup

  /**
   * Does what a token says if it's a code, and answers the text in its place: null when nothing is left of it. A
   * code within a term's text changes the look of that text alone, which comes as `style`.
   */
  matchEffectText(token: string, style?: TextStyle): string | null {
    const code = readCode(token);
    if (!code) return token;
    switch (code.sign) {
      case '#c':
        return this._readColor(code.color, style) ? null : token;
      case '#s':
        if (code.size === null) (style ?? this._style).fontSize = undefined;
        else if (!this._disabled.has('#s'))
          (style ?? this._style).fontSize = code.size * WindowStatic.BASE_RATIO_SCALE;
        return null;
      case '#b':
        if (!this._disabled.has('#b')) (style ?? this._style).fontWeight = code.isOn ? 'bold' : 'normal';
        return null;
      case '#i':
        if (!this._disabled.has('#i')) (style ?? this._style).fontStyle = code.isOn ? 'italic' : 'normal';
        return null;
      case '#u':
        if (!this._disabled.has('#u')) this._effectTextUnderline = code.isOn;
        return null;
      case '#p':
        if (!this._disabled.has('#p')) this._effectTextAlign = code.align;
        return null;
      case '#h':
        if (!this._disabled.has('#h')) this._effectTextHide = true;
        return null;
      case '#>':
        if (!this._disabled.has('#>')) this._isSkipBlock = true;
        return null;
      case '#=':
        if (this._pauses('#=')) this._textLine.push({ block: true, lineNum: this.lineNum });
        return null;
      case '#w':
        if (this._pauses('#w')) this._textLine.push({ textWait: code.wait, lineNum: this.lineNum });
        return null;
      case '#t':
        return this._startTerm(code.term);
      default:
        return this._valueAt(code.sign, code.path, token);
    }
  }

  /** Splits a term's own text into the plain text and the look of each character. */
  filterEscapeStr(text: string): [text?: string, info?: TextStyle[]] {
    if (!text) return [undefined, undefined];
    const style: TextStyle = {};
    const info: TextStyle[] = [];
    let plain = '';
    for (const token of tokensOf(text)) {
      // Codes never show here, also those that can't be read.
      if (isCodeLike(token)) {
        this.matchEffectText(token, style);
        continue;
      }
      plain += token;
      for (const _ of charactersOf(token)) info.push({ ...style });
    }
    return [plain, info];
  }

  /** Whether a text consists of codes alone. */
  checkEmptyEffect(text: string): boolean {
    return isEmptyEffect(text);
  }

  private _readColor(color: number[] | null, style: TextStyle | undefined): boolean {
    const isColor = color?.length === 3 || color?.length === 4;
    if (color && !isColor) {
      if (!style) this._style.color = undefined;
      return false;
    }
    if (!color) (style ?? this._style).color = undefined;
    else if (!this._disabled.has('#c')) (style ?? this._style).color = color;
    return true;
  }

  /** Whether the text stops at all: not while a screen is only rebuilt. */
  private _pauses(sign: string): boolean {
    return !this.isRebuilt && !this._disabled.has(sign);
  }

  private _startTerm({ text, index = -1 }: TermArgument): string | null {
    if (!text) return null;
    const [plain, info] = this.filterEscapeStr(String(text));
    if (!plain || !info || this._disabled.has('#t')) return null;
    this._entry = { text: plain, info };
    this._entryIndex = index;
    this._entryNumArr.push(index);
    return plain;
  }

  /** A member of a story object or list as text. A way that leads nowhere stays as it's typed. */
  private _valueAt(sign: '#o' | '#l', path: readonly string[], token: string): string | null {
    const data = upper.dataStore?.getSystemData();
    let value: unknown = sign === '#o' ? data?.obj : data?.list;
    const depth = sign === '#o' ? 2 : 3;
    if (path.length < depth) return token;
    for (const key of path.slice(0, depth)) {
      if (value === null || typeof value !== 'object' || !Object.hasOwn(value, key)) return token;
      value = (value as Record<string, unknown>)[key];
    }
    if (typeof value === 'string') return value;
    return value ? null : token;
  }

  private _resetMarkup(): void {
    this._style = { fontWeight: 'normal', fontStyle: 'normal' };
    this._effectTextUnderline = false;
    this._effectTextAlign = null;
    this._effectTextHide = false;
    this._entry = null;
  }

  // Layout

  /** Lays the whole text out anew. */
  anasylseText(): void {
    if (!this._editedText) {
      this._textLine = [];
      return;
    }
    this._eraseDrawn();
    this._resetMarkup();
    this._isAnalysed = true;
    this._textLine = [];
    this._hasTerm = false;
    this._isEffectBlock = false;
    this.lineNum = 0;
    this._currentDrawX = 0;
    this._measureWidth = 0;
    this._width = 0;
    const ruler = new TextRuler();
    for (let at = 0; at < this._editedText.length; at++) this._layToken(at, ruler);
    ruler.dispose();
    this._width = Math.max(this._width, this._measureWidth);
    this._isBlank = this._isRestBlank;
    this.initTextPosY();
    this.updateAlignWay();
  }

  /** Ends the line. */
  nextLine(): void {
    this._width = Math.max(this._width, this._measureWidth);
    this._measureWidth = 0;
    this._currentDrawX = 0;
    this.lineNum++;
  }

  /** Gives every line its place below the others; its largest character, or the text's size, makes its height. */
  initTextPosY(): void {
    const largest = new Array<number>(this.lineNum + 1).fill(0);
    for (const record of this._textLine) {
      if (!isCharacter(record)) continue;
      const size = this._isStory ? record.originFontSize : record.fontSize;
      largest[record.lineNum] = Math.max(largest[record.lineNum], size);
    }
    let height = 0;
    const tops = largest.map(size => {
      const top = height;
      height += this._lineHeight * (this._isMergeCommonText && size ? size : Math.max(size, this._fontSize));
      return top / this._screenHeight;
    });
    for (const record of this._textLine) {
      if (!isCharacter(record)) continue;
      record.y = tops[record.lineNum];
      record.maxFontSize = largest[record.lineNum];
    }
    const isEmpty = largest.every(size => size === 0);
    this._height = isEmpty ? this.lineNum * this._fontSize * this._lineHeight : height;
  }

  /** Moves the lines to the middle or to the right, if a code says so. */
  updateAlignWay(): void {
    const align = this._effectTextAlign;
    if (!align || align === 'l' || this._maxWidth <= 0 || this._isBookMark) return;
    if (this._oneLineDisableAlign && this._textLine.at(-1)?.lineNum === 0) return;
    const characters = this._textLine.filter(isCharacter);
    for (let start = 0; start < characters.length; ) {
      let end = start;
      while (characters[end + 1]?.lineNum === characters[start].lineNum) end++;
      const shift = this._freeWidth(characters[end], align) / this._screenWidth;
      for (; start <= end; start++) characters[start].x += shift;
    }
  }

  /** How far a line moves, by its last character, in pixels. */
  private _freeWidth({ x, width, italic, fontSize }: CharacterRecord, align: Alignment): number {
    const free = this._maxWidth - x * this._screenWidth - width;
    if (free <= 0) return 0;
    if (align === 'c') return free / 2;
    // A slanted letter leans out of its box.
    return italic ? free - fontSize / 5 : free;
  }

  /** Whether the records that are left show nothing. */
  protected get _isRestBlank(): boolean {
    return !this._textLine.some(record => isCharacter(record) && /\S/.test(record.text));
  }

  protected _layOut(): void {
    if (!this._isAnalysed) this.anasylseText();
  }

  /** Takes away what was drawn from records that are about to go. */
  protected _eraseDrawn(): void {}

  private _layToken(at: number, ruler: TextRuler): void {
    const text = this.matchEffectText(this._editedText![at]);
    if (text !== null) {
      if (this._entry) this._hasTerm = true;
      if (text.includes('\n') || text.includes('\\n')) this.nextLine();
      else this._layText(text, at, ruler);
    }
    this._entry = null;
  }

  /** Lays out the text that stands in a token's place. */
  private _layText(text: string, at: number, ruler: TextRuler): void {
    const size = this._sizeOf(this._style);
    if (this._maxWidth > 0 && text !== ' ') {
      const own = this._measure(text, size, this._style, ruler);
      const unbroken = this._unbrokenWidth(own, at, ruler);
      // What is wider than a line can't be kept whole anyway.
      const width = unbroken < this._maxWidth ? unbroken : own;
      if (width < this._maxWidth && this._penX + width > this._maxWidth) this.nextLine();
    }
    const characters = charactersOf(text);
    for (let i = 0; i < characters.length; i++) {
      this._layCharacter(characters[i], this._entry?.info[i], i === characters.length - 1, ruler);
    }
  }

  /** The width of a token with the marks that shouldn't be torn from it. */
  private _unbrokenWidth(width: number, at: number, ruler: TextRuler): number {
    const tokens = this._editedText!;
    if (!holdTogether(tokens[at], tokens[at + 1])) return width;
    let whole = this._entry ? width + this._markWidth : width;
    for (let next = at + 1; holdTogether(tokens[next - 1], tokens[next]); next++) {
      whole += this._fontSpace + this._measure(tokens[next], this._sizeOf(this._style), this._style, ruler);
    }
    return whole;
  }

  private _layCharacter(
    character: string,
    own: TextStyle | undefined,
    isLast: boolean,
    ruler: TextRuler,
  ): void {
    const { _style: around, _entry: entry } = this;
    const fontSize = this._sizeOf(own?.fontSize ? own : around);
    const fontWeight = own?.fontWeight ?? around.fontWeight ?? 'normal';
    let width = ruler.measure(character, fontSize, fontWeight, this._fontFamily);
    if (this._maxWidth > 0 && this._penX + width > this._maxWidth) {
      // A blank gives way at the end of a line: at the start of the next one it would look like an indent.
      if (character === ' ' && this._currentDrawX > 0) width = Math.max(this._maxWidth - this._penX, 0);
      else this.nextLine();
    }
    const isLastEntry = entry !== null && isLast;
    if (isLastEntry) width += this._markWidth;
    const fontSpace = isLast ? this._fontSpace : 0;
    const before = this._lastCharacter;
    const record: CharacterRecord = {
      text: character,
      x: this._currentDrawX,
      y: 0,
      lineNum: this.lineNum,
      isNewLine: before !== null && before.lineNum !== this.lineNum,
      fontSize,
      originFontSize: this._fontSize,
      maxFontSize: fontSize,
      isUsedEffectFontSize: (own?.fontSize ?? around.fontSize) !== undefined,
      color: [...(own?.color ?? (entry ? TERM_COLOR : (around.color ?? this._fontColor)))],
      originColor: [...this._fontColor],
      isUsedEffectColor: (own?.color ?? around.color) !== undefined,
      width,
      fontWeight,
      fontStyle: own?.fontStyle ?? around.fontStyle ?? 'normal',
      italic: around.fontStyle === 'italic',
      hasUnderline: entry !== null || this._effectTextUnderline,
      isEntry: entry !== null,
      entryIndex: entry ? this._entryIndex : -1,
      isLastEntry,
      fontSpace,
    };
    this._textLine.push(record);
    this._currentDrawX += (width + fontSpace) / this._screenWidth;
    this._measureWidth += width + fontSpace;
  }

  /** Room for the mark after a term, in pixels. */
  private get _markWidth(): number {
    return this._entryImageWidth * WindowStatic.BASE_RATIO_SCALE;
  }

  private get _lastCharacter(): CharacterRecord | null {
    for (let at = this._textLine.length - 1; at >= 0; at--) {
      const record = this._textLine[at];
      if (isCharacter(record)) return record;
    }
    return null;
  }

  /** How far the line reaches, in pixels. */
  private get _penX(): number {
    return cutDecimals(this._currentDrawX * this._screenWidth);
  }

  private _sizeOf(style: TextStyle): number {
    return this._isStory || this._isBookMark ? this._fontSize : (style.fontSize ?? this._fontSize);
  }

  private _measure(
    text: string,
    size: number,
    { fontWeight = 'normal' }: TextStyle,
    ruler: TextRuler,
  ): number {
    return ruler.measure(text, size, fontWeight, this._fontFamily);
  }
}

/*
 * Turns a text with codes into host text elements, one for each joined run of a line or column.
 * Setters store a value and mark the text stale; nothing is laid out until update() runs or a text
 * size is read, so several changes cost one layout. showAllText then destroys the old elements,
 * lays out the tokens, places the viewport by the alignment, draws the runs and calls complete().
 * The viewport carries the alignment, while the container inside it carries the layout's own
 * offset.
 */
import type { HostElement, TextStyle } from '../../../../host/HostApi';
import { TextRuler } from '../../../engine/root/TextRuler';
import { type Attributes, ComponentTypeEnum } from '../../interface/CultivateInterface';
import { SALInterface } from '../../sal/SALInterface';
import { SystemViewStatic } from '../../tool/SystemViewStatic';
import type { Numeric } from '../CultivateDisplayObject';
import { AttributeKind, UIBaseView } from '../UIBaseView';
import { layoutColumns } from './textColumns';
import {
  joinRuns,
  layoutLines,
  type Measure,
  type TextLayout,
  type TextRun,
  type TextSettings,
} from './textLines';
import { textTokens } from './textReg';

const { TEXT, NUMBER } = AttributeKind;

/** What texts take beside all widgets, in this order: the alignment ends up in the text. */
const ATTRIBUTES: readonly (readonly [key: string, kind: number])[] = [
  ['text', TEXT],
  ['fontColor', TEXT],
  ['fontSize', NUMBER],
  ['alignHorizontal', NUMBER],
  ['alignVertical', NUMBER],
  ['indentation', NUMBER],
  ['outLineColor', TEXT],
  ['outLineWidth', NUMBER],
  ['alignment', TEXT],
  ['composeType', TEXT],
  ['lineHeightType', TEXT],
  ['lineHeight', TEXT],
  ['fontSpace', NUMBER],
  ['paragraphHeight', NUMBER],
];

const FONT = 'Helvetica Neue';
/**
 * The size handed to the layout as the shown size never falls below this, though the font size
 * itself is passed on unchanged.
 */
const SMALLEST_SIZE = 10;
const OPAQUE = 255;
const PERCENT = 100;

/** Text effects of the host. */
const OUTLINE = 1;
const SHADOW = 2;
const UNDERLINE = 4;

const VERTICAL = 1;
/** Line heights in pixels, or as a share of the font size. */
const IN_PIXELS = 1;
const ROWS_IN_PIXELS = 2;

/** The codes that an alignment adds to the text. */
const ALIGNMENT_CODES: Record<string, string> = { right: '#p[r]', center: '#p[c]' };

/** The share of the free room that lies before a text: at its start, in its middle, at its end. */
const SHARES: Record<number, number | undefined> = { 1: 0.5, 2: 1 };

/**
 * One object shared by every text without tokens, so it must not be changed in place.
 */
const NOTHING: TextLayout = {
  lines: [],
  width: 0,
  height: 0,
  isFullWidth: false,
  isFullHeight: false,
  x: 0,
};

/** A text with codes, in lines or in columns. It's laid out anew only after a change, and then once. */
export class TextView extends UIBaseView {
  /**
   * Shared by all texts and made with the first measurement that needs it.
   */
  private static _ruler?: TextRuler;

  protected readonly _viewport = new UIBaseView();
  protected readonly _textContainer = new UIBaseView();
  private _tokens: string[] = [];
  private _textLayout = NOTHING;
  /**
   * The elements now drawn. This class owns them and must destroy them itself, before a new layout
   * and on disposal.
   */
  private readonly _textFileds: HostElement[] = [];
  private _isStale = false;

  private _text = '';
  private _isPlain = false;
  private _fontSize = 1;
  private _fontColor = '#000000';
  private _fontSpace = 0;
  private _lineHeight = 125;
  private _lineHeightType = 0;
  private _rowSpace: Numeric = 0;
  private _rowSpaceType: Numeric = 1;
  private _paragraphHeight = 0;
  private _indentation = 0;
  private _alignment?: string;
  private _alignHorizontal = 0;
  private _alignVertical = 0;
  private _composeType = 0;
  private _maxLines = Number.NaN;
  private _maxWidth = 0;
  private _maxHeight = 0;
  private _outLineColor?: string;
  private _outLineWidth: Numeric = 0;
  private _shadow?: TextStyle;

  constructor() {
    super();
    this.$type = ComponentTypeEnum.TEXTVIEW;
    this.addChild(this._viewport);
    this._viewport.addChild(this._textContainer);
  }

  override setAttributes(attributes: Attributes): void {
    super.setAttributes(attributes);
    // Runs after the shared attributes, through the setters below, in the order of the list.
    for (const [key, kind] of ATTRIBUTES) this.setAttr(key, attributes[key], kind);
  }

  // Attributes

  get text(): string {
    return this._text;
  }

  set text(text: unknown) {
    // The code becomes part of the stored text: "abc" aligned right is kept, and read back, as
    // "abc#p[r]". Null and undefined become an empty text.
    this._text = String(text ?? '') + (ALIGNMENT_CODES[this._alignment ?? ''] ?? '');
    this._tokens = textTokens(this._text);
    this._change();
  }

  get alignment(): string | undefined {
    return this._alignment;
  }

  set alignment(alignment: string | undefined) {
    this._alignment = alignment;
    // Goes through the text setter, as the tokens have to be cut again with the code. With no text
    // yet the alignment just waits for the next one.
    if (this._text) this.text = this._text;
  }

  /** Off, codes are drawn as they were typed. */
  set enableReg(isOn: unknown) {
    this._isPlain = !isOn;
  }

  get fontSize(): number {
    return this._fontSize;
  }

  set fontSize(size: Numeric) {
    this._fontSize = Number(size);
    this._change();
  }

  get fontColor(): string {
    return this._fontColor;
  }

  set fontColor(color: string | undefined) {
    // An empty colour keeps the former one and causes no new layout.
    if (!color) return;
    this._fontColor = color;
    this._change();
  }

  get fontSpace(): number {
    return this._fontSpace;
  }

  set fontSpace(space: Numeric) {
    this._fontSpace = Number(space);
    this._change();
  }

  /** It's read as a multiple of the font size, whatever it was given in. */
  get lineHeight(): number {
    // A row space other than 0 wins. Type 1 is already a multiple and is returned as it is,
    // although the constant is named for pixels; type 2 is divided by the font size, so 50 at size
    // 40 gives 1.25. Any other type falls through to the line height.
    if (this._rowSpace) {
      const rowSpace = Number(this._rowSpace);
      if (Number(this._rowSpaceType) === IN_PIXELS) return rowSpace;
      if (Number(this._rowSpaceType) === ROWS_IN_PIXELS) return rowSpace / this._fontSize;
    }
    // 125 as a percentage and 50 pixels at a font size of 40 both give 1.25.
    return this._lineHeight / (this._lineHeightType === IN_PIXELS ? this._fontSize : PERCENT);
  }

  set lineHeight(height: Numeric) {
    this._lineHeight = Number(height);
    this._change();
  }

  get lineHeightType(): number {
    return this._lineHeightType;
  }

  set lineHeightType(type: Numeric) {
    // The same type again doesn't make the text stale, which saves a layout.
    if (Number(type) === this._lineHeightType) return;
    this._lineHeightType = Number(type);
    this._change();
  }

  /** Goes before `lineHeight` where it's set. */
  set rowSpace(space: Numeric) {
    if (Number(space) === Number(this._rowSpace)) return;
    this._rowSpace = space;
    this._change();
  }

  /** 1 for a multiple of the font size, 2 for pixels. */
  set rowSpaceType(type: Numeric) {
    if (Number(type) === Number(this._rowSpaceType)) return;
    this._rowSpaceType = type;
    this._change();
  }

  get paragraphHeight(): number {
    return this._paragraphHeight;
  }

  set paragraphHeight(height: Numeric) {
    this._paragraphHeight = Number(height);
    this._change();
  }

  get indentation(): number {
    return this._indentation;
  }

  set indentation(characters: Numeric) {
    this._indentation = Number(characters);
    this._change();
  }

  /** Where the text stands within its largest size: 0 at the start, 1 in the middle, 2 at the end. */
  get alignHorizontal(): number {
    return this._alignHorizontal;
  }

  set alignHorizontal(align: Numeric) {
    this._alignHorizontal = Number(align);
    this._change();
  }

  get alignVertical(): number {
    return this._alignVertical;
  }

  set alignVertical(align: Numeric) {
    this._alignVertical = Number(align);
    this._change();
  }

  /** 1 for columns from right to left. */
  get composeType(): number {
    return this._composeType;
  }

  set composeType(type: Numeric) {
    this._composeType = Number(type);
    this._change();
  }

  get maxLines(): number {
    return this._maxLines;
  }

  set maxLines(lines: Numeric) {
    this._maxLines = Number(lines);
    this._change();
  }

  set maxWidth(width: Numeric) {
    this._maxWidth = Number(width);
    // The viewport takes on the limit as its own width, whatever the text will need.
    this._viewport.width = this._maxWidth;
    this._change();
  }

  set maxHeight(height: Numeric) {
    this._maxHeight = Number(height);
    this._viewport.height = this._maxHeight;
    this._change();
  }

  override get w(): number {
    return this._maxWidth;
  }

  /**
   * Sets the limit for the layout and the widget's own width together, while maxWidth alone leaves
   * the latter open. Reading gives the limit back.
   */
  override set w(width: Numeric) {
    this.maxWidth = width;
    this.width = width;
  }

  override get h(): number {
    return this._maxHeight;
  }

  /**
   * Works as w does, for the height.
   */
  override set h(height: Numeric) {
    this.maxHeight = height;
    this.height = height;
  }

  set outLineColor(color: string | undefined) {
    this._outLineColor = color;
    this._change();
  }

  set outLineWidth(width: Numeric) {
    this._outLineWidth = width;
    this._change();
  }

  setShadow(width: number, color: TextStyle['color'], offsetX = 0, offsetY = 0): void {
    this._shadow = { style: SHADOW, width, color, offsetX, offsetY };
    this._change();
  }

  /** Hears when the text gets out of date, and when it's about to be laid out. */
  changeNeedAnalyseStatus(_isStale: boolean): void {}

  protected get needAnalyse(): boolean {
    return this._isStale;
  }

  private _change(isStale = true): void {
    // The hook is called before the flag changes, so needAnalyse still gives the former state
    // inside it.
    this.changeNeedAnalyseStatus(isStale);
    this._isStale = isStale;
  }

  // Sizes: a text that is out of date is laid out first

  get textWidth(): number {
    // Reading a size may therefore draw the text and complete the widget. Where the layout fills
    // the full width, the limit counts in place of the measured width.
    if (this._isStale) this.showAllText();
    return this._textLayout.isFullWidth ? this._maxWidth : this._textLayout.width;
  }

  get textHeight(): number {
    if (this._isStale) this.showAllText();
    return this._textLayout.isFullHeight ? this._maxHeight : this._textLayout.height;
  }

  override get innerWidth(): number {
    // A width of 0 counts as not set, and the text's own width is used.
    return this._width || this.textWidth;
  }

  override get innerHeight(): number {
    return this._height || this.textHeight;
  }

  measureTextWidth(text: string, fontSize: number, fontName = FONT, fontWeight = 'normal'): number {
    // An empty text needs no ruler.
    if (!text) return 0;
    TextView._ruler ??= new TextRuler();
    return TextView._ruler.measure(text, fontSize, fontWeight, fontName);
  }

  // Drawing

  override update(): void {
    super.update();
    // Changes made since the last update are drawn here together, unless reading a size has
    // already done it.
    if (this._isStale) this.showAllText();
  }

  override addToStage(): void {
    // Marks the text stale, so the next update draws it even when no setter has been called.
    this._change();
  }

  /** Draws what has changed at once; it says each time that it's complete. */
  showAllText(): void {
    // Kept in a variable because anasylseText clears the flag, and the drawing below still depends
    // on it. When nothing is stale, the runs already drawn stay and only the alignment is worked
    // out again.
    const isNew = this._isStale;
    if (isNew) this.anasylseText();
    this.composeHorzVert();
    if (isNew)
      for (const line of this._textLayout.lines) for (const run of joinRuns(line)) this._drawText(run);
    this.complete();
  }

  protected anasylseText(): void {
    // Has to come before anything reads a size: composeHorzVert asks for textWidth, which would
    // call showAllText again without end while the flag is set.
    this._change(false);
    // The old runs go first, or they would stay visible under the new ones.
    for (const field of this._textFileds) SALInterface.SAL_destroyElement(field);
    this._textFileds.length = 0;
    const measure: Measure = (text, size, weight) => this.measureTextWidth(text, size, FONT, weight);
    // Only type 1 gives columns; any other value is laid out in lines.
    const layout = this._composeType === VERTICAL ? layoutColumns : layoutLines;
    this._textLayout = this._tokens.length > 0 ? layout(this._settings, measure) : NOTHING;
    // Also takes back any dragging, so a changed text begins at its start again. Columns may start
    // at an offset other than 0.
    this._textContainer.x = this._textLayout.x;
    this._textContainer.y = 0;
  }

  /**
   * Gathers the values of this moment for the layout. At the starting font size of 1 the shown
   * size is 10.
   */
  private get _settings(): TextSettings {
    return {
      tokens: this._tokens,
      isPlain: this._isPlain,
      fontSize: this._fontSize,
      shownSize: Math.max(this._fontSize, SMALLEST_SIZE),
      fontColor: this._fontColor,
      fontSpace: this._fontSpace,
      lineHeight: this.lineHeight,
      paragraphHeight: this._paragraphHeight,
      indentation: this._indentation,
      maxWidth: this._maxWidth,
      maxHeight: this._maxHeight,
      maxLines: this._maxLines,
    };
  }

  /** Places the text within its largest size. */
  protected composeHorzVert(): void {
    // With a limit of 400 and a text of 100, the middle gives 300 * 0.5 = 150 and the end 300. An
    // unknown alignment, a limit of 0 or a text longer than its limit gives 0.
    const placeOf = (limit: number, length: number, align: number) =>
      limit > length ? (limit - length) * (SHARES[align] ?? 0) : 0;
    this._viewport.x = placeOf(this._maxWidth, this.textWidth, this._alignHorizontal);
    this._viewport.y = placeOf(this._maxHeight, this.textHeight, this._alignVertical);
  }

  private _drawText(run: TextRun): void {
    const field = SALInterface.SALText('');
    // Listed as soon as it exists, so that the next layout or disposal finds it.
    this._textFileds.push(field);
    SALInterface.SAL_addElement(this._textContainer.node, field);
    SALInterface.SAL_resetElement(field, run.text);
    const [red, green, blue] = this.hex2Rgb(run.fontColor);
    SALInterface.SAL_setTextColor(field, SALInterface.SALColor(red, green, blue, OPAQUE));
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = SystemViewStatic;
    // The host takes positions as shares of the screen, so pixels are divided by its size.
    SALInterface.SAL_setPosition(field, run.x / SCREEN_WIDTH, run.y / SCREEN_HEIGHT);
    // Only a run of a single character passes its spacing on; longer runs get 0.
    const space = run.text.length > 1 ? 0 : run.fontSpace;
    // The line height is a multiple, so size 40 at 1.25 gives rows of 50 pixels.
    SALInterface.SAL_setTextFontSize(field, run.fontSize, run.fontSize * this.lineHeight, space);
    SALInterface.SAL_setTextFontStyle(field, run.fontStyle);
    SALInterface.SAL_setTextFontWeight(field, run.fontWeight);
    SALInterface.SAL_setTextFont(field, FONT);
    // An outline needs both a width above 0 and a colour. The width is stored as it was given,
    // hence the conversion here.
    if (Number(this._outLineWidth) > 0 && this._outLineColor) {
      const outline = { style: OUTLINE, width: Number(this._outLineWidth), color: this._outLineColor };
      SALInterface.SAL_setTextStyle(field, outline);
    }
    if (this._shadow) SALInterface.SAL_setTextStyle(field, this._shadow);
    if (run.isUnderlined) SALInterface.SAL_setTextStyle(field, { style: UNDERLINE });
  }

  override dispose(): void {
    // Done while the widget is still whole, before the base class disposes of the rest. The
    // emptied list keeps a second call from destroying an element twice.
    for (const field of this._textFileds) SALInterface.SAL_destroyElement(field);
    this._textFileds.length = 0;
    super.dispose();
  }
}

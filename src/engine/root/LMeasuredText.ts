import { DEFAULT_LINE_HEIGHT, DEFAULT_SIZE, LTextFlow } from './LTextFlow';
import { cutDecimals, TextRuler } from './TextRuler';
import { isCharacter } from './textRecords';

const ELLIPSIS = '...';

/** A text to measure; what is absent is the text object's own. */
export interface TextSample {
  text: string;
  fontSize?: number;
  fontWeight?: string;
  fontFamily?: string;
}

/** A text and the font that it is laid out in. */
export interface TextDescription extends Partial<TextSample> {
  fontStyle?: string;
  lineHeight?: number;
  fontSpace?: number;
  maxWidth?: number;
  maxHeight?: number;
}

export interface TextBox {
  text: string;
  fontSize: number;
  /** As a multiple of the font size. */
  lineHeight: number;
  maxWidth: number;
  maxHeight: number;
  fontWeight?: string;
}

/**
 * A laid-out text that tells how much room texts take, and can be cut to the room that there is. What is measured takes
 * the place of the text's own: views use an object for measuring alone, or give it its text afterwards.
 */
export class LMeasuredText extends LTextFlow {
  /** The width of a text as one piece, in pixels; codes count as text. */
  measureTextWidth({ text, fontSize, fontWeight, fontFamily }: TextSample, ruler?: TextRuler): number {
    const own = ruler ?? new TextRuler();
    const width = own.measure(
      text,
      fontSize ?? this._fontSize,
      fontWeight ?? this._style.fontWeight ?? 'normal',
      fontFamily ?? this._fontFamily,
    );
    if (!ruler) own.dispose();
    return width;
  }

  subStr(value: number, places?: number): number {
    return cutDecimals(value, places);
  }

  /** Takes a text with its font, lays it out and answers its size in pixels. Text and font stay. */
  measureTextWH(description: TextDescription): { width: number; height: number } {
    if (description.text == null) return { width: 0, height: 0 };
    this.text = description.text;
    this.fontSize = description.fontSize || DEFAULT_SIZE;
    this.fontFamily = description.fontFamily || LTextFlow.fontFamily;
    this.lineHeight = description.lineHeight ?? DEFAULT_LINE_HEIGHT;
    this.fontSpace = description.fontSpace ?? 0;
    this.maxWidth = description.maxWidth ?? 0;
    this.maxHeight = description.maxHeight ?? 0;
    this.anasylseText();
    return { width: this._width, height: this._height };
  }

  /** The text of each line as it's laid out, or of each group of so many lines. Text and font stay. */
  getCalcultedText(text: string, fontSize: number, fontSpace = 0, maxWidth = 0, linesPerGroup = 1): string[] {
    this.text = text;
    this.maxWidth = maxWidth;
    this.fontSize = fontSize;
    this.fontSpace = fontSpace;
    this.anasylseText();
    const groups = new Array<string>(Math.ceil((this.lineNum + 1) / linesPerGroup)).fill('');
    for (const record of this._textLine) {
      if (isCharacter(record)) groups[Math.floor(record.lineNum / linesPerGroup)] += record.text;
    }
    return groups;
  }

  /** How many records, from the first, fit into a box. Text and font stay. */
  measureWordNum({ text, fontSize, lineHeight, maxWidth, maxHeight, fontWeight }: TextBox): number {
    this.fontSize = fontSize;
    this.lineHeight = lineHeight;
    this.maxWidth = maxWidth;
    this.maxHeight = maxHeight;
    if (fontWeight) this.fontWeight = fontWeight;
    this.text = text;
    this._layOut();
    const lines = Math.floor(maxHeight / (lineHeight * fontSize));
    const outside = this._textLine.findIndex(record => record.lineNum >= lines);
    return outside < 0 ? this._textLine.length : outside;
  }

  /** Cuts the text to one line of a width, or to a box, and ends it with "..." if something is lost. */
  convertEffectText(limitWidth: number, limitHeight?: number): void {
    if (limitHeight !== undefined && this._maxWidth !== limitWidth) this.maxWidth = limitWidth;
    this._layOut();
    const count = limitHeight === undefined ? this._fitOnLine(limitWidth) : this._fitInBox(limitHeight);
    if (count <= 0 || count > this._textLine.length) return;
    const kept = this._textLine.slice(0, count);
    const ellipsis = this.measureTextWidth({ text: ELLIPSIS });
    if (ellipsis > this.measureTextWidth({ text: kept.at(-1)!.text ?? '' })) kept.pop();
    const last = kept.at(-1);
    if (kept.length > 1) Object.assign(last!, { text: ELLIPSIS, width: ellipsis });
    this._textLine = kept;
    if (!last) return;
    const edges = kept.map(each => (isCharacter(each) ? each.x * this.screenWidth + each.width : 0));
    this._width = Math.max(...edges);
  }

  /** How many records stay when the text is cut to one line; Infinity when all of it fits. */
  private _fitOnLine(limitWidth: number): number {
    if (this.measureTextWidth({ text: this._text }) < limitWidth) return Number.POSITIVE_INFINITY;
    const outside = this._textLine.findIndex(
      record => isCharacter(record) && record.x * this.screenWidth + record.width >= limitWidth,
    );
    // Codes make a text look wider than it is.
    return outside < 0 ? Number.POSITIVE_INFINITY : outside;
  }

  /** How many records stay when the text is cut to a height; Infinity when it has fewer lines. */
  private _fitInBox(limitHeight: number): number {
    const lines = Math.floor(limitHeight / (this._fontSize * this._lineHeight));
    const last = this._textLine.at(-1);
    if (lines <= 0 || !last || lines - 1 > last.lineNum) return Number.POSITIVE_INFINITY;
    const outside = this._textLine.findIndex(record => record.lineNum >= lines);
    return outside < 0 ? this._textLine.length : outside;
  }
}

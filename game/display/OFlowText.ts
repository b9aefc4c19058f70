import { rt } from '../runtime/globals';
import { type HostColor, host } from '../runtime/host';
import { OColorVal } from '../runtime/OColorVal';
import { isMark, textMarks } from '../runtime/textMarks';
import { OContainer } from './OContainer';
import { OText } from './OText';

const SMALLEST = 12;
/** Of the font size. */
const LINE_HEIGHT = 1.2;
/** Marks that only the message box acts on, with their arguments. */
const TYPING_MARKS = /\u00cb\[\d*\]|[\u00cc-\u00cf]/g;

/** A text that wraps; its codes may change the colour within it. */
export class OFlowText extends OContainer {
  text = '';
  size: number;
  font = '';
  lineHeight = 24;
  /** Pixels. */
  maxWidth = 2000;
  /** Of what is laid out next. */
  currentColor: HostColor;
  textWidth = 0;
  textHeight = 0;
  mainText: OText | null = null;
  private _style: [style: number, color?: HostColor] | undefined;
  private _penX = 0;
  private _penY = 0;

  constructor(
    text: string,
    private readonly _usesBitmapFont = false,
  ) {
    super();
    const { FontSize, FontUiColor } = rt.tv.data.System;
    this.size = FontSize;
    this.currentColor = FontUiColor;
    this.setText(text);
  }

  setText(text: string): void {
    this.clear();
    this.text = text;
    const shown = rt.utils.madeString(text).replace(TYPING_MARKS, '');
    if (rt.utils.getStringisColor(shown)) this._layOut(shown);
    else this._showWhole(rt.utils.setStringNoColor(shown));
  }

  private _showWhole(text: string): void {
    const whole = this._write(text);
    host.SAL_setElementSize(whole.element, this.maxWidth, 0);
    whole.setTextLineHeight(this.lineHeight);
    this._add(whole);
    this.mainText = whole;
    this.textWidth = whole.textWidth;
    this.textHeight = whole.textHeight;
  }

  /** Character by character, since each may have a colour of its own. */
  private _layOut(text: string): void {
    this._penX = this._penY = this.textWidth = this.textHeight = 0;
    for (let rest = text; rest; ) {
      // Emoji are two units long, and one character.
      const [character] = rest;
      rest = rest.slice(character.length);
      if (character === textMarks.lineBreak) this._breakLine();
      else if (character === textMarks.colour && isMark(character, rest[0])) {
        const [color, behind] = rt.utils.TextToTemp2(rest);
        this.currentColor = new OColorVal(color.replaceAll(' ', '')).getColor();
        rest = behind;
      } else this._place(character);
    }
  }

  private _breakLine(): void {
    this._penX = 0;
    this._penY += this.lineHeight;
  }

  private _place(character: string): void {
    const placed = this._write(character);
    if (this._penX + placed.textWidth > this.maxWidth) this._breakLine();
    placed.setPosition(this._penX, this._penY);
    this._add(placed);
    this._penX += placed.textWidth;
    this.textWidth = Math.max(this.textWidth, Math.round(this._penX));
    this.textHeight = Math.max(this.textHeight, Math.round(this._penY + this.lineHeight));
  }

  private _write(text: string): OText {
    const written = new OText(text, this._usesBitmapFont, this.size);
    written.setColor(this.currentColor);
    // An empty name would take the text out of the work's own font.
    if (this.font) written.setFont(this.font);
    written.setTextSize(this.size);
    return written;
  }

  private _add(text: OText): void {
    if (this._style) text.setTextStyle(...this._style);
    this.addChild(text);
  }

  clear(): void {
    this.clearChildren();
    this.mainText = null;
  }

  /** For the next text; what is shown keeps its own. */
  setFont(font: string): void {
    this.font = font;
  }

  setColor(color: HostColor): void {
    this.currentColor = color;
  }

  /** Lays the text out again; the line height is a multiple of the size. */
  setTextSize(size: number, lineHeight?: number): void {
    this.size = Math.max(SMALLEST, size);
    this.setTextLineHeight(lineHeight);
    this.setText(this.text);
  }

  setTextLineHeight(factor?: number): void {
    this.lineHeight = Math.round(this.size * (factor || LINE_HEIGHT));
  }

  setTextStyle(style: number, color?: HostColor): void {
    if (!style) return;
    this._style = [style, color];
    for (const text of this.childList) if (text instanceof OText) text.setTextStyle(style, color);
  }
}

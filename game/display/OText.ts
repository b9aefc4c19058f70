import { measureText } from '../runtime/files';
import { rt } from '../runtime/globals';
import { type HostColor, host } from '../runtime/host';
import { BitmapFont } from './BitmapFont';
import { ODisplayObject } from './ODisplayObject';

const DEFAULT_SIZE = 20;
/** Of all that the player says itself. */
export const PLAYER_FONT = '微软雅黑';
/** How far outlines and shadows reach, in pixels. */
const EFFECT_OFFSET = 1.5;

/** Gives a text of the host the outline (1) or shadow (2) that the work asks for; 0 leaves it alone. */
export function styleText(text: Pick<ODisplayObject, 'element'>, style: number, color?: HostColor): void {
  if (!style) return;
  const offset = { offsetX: EFFECT_OFFSET, offsetY: EFFECT_OFFSET };
  host.SAL_setTextStyle(text.element, { style, color, ...offset });
}

/** One text, in the device's font or the work's own. */
export class OText extends ODisplayObject {
  text: string;
  size: number;
  lineHeight = 24;
  textWidth = 0;
  textHeight = 0;

  constructor(
    text: string | number,
    private readonly _usesBitmapFont = false,
    textSize = DEFAULT_SIZE,
  ) {
    super();
    this.text = String(text);
    this.size = textSize || DEFAULT_SIZE;
    this.element = host.SALText(this.text, null, _usesBitmapFont);
    host.SAL_setTextFontSize(this.element, this.size);
    if (!_usesBitmapFont) this.setFont(PLAYER_FONT);
    const color = rt.tv?.data?.System.FontUiColor;
    if (color) this.setColor(color);
    this._measure();
  }

  setText(text: string | number): void {
    if (String(text) === this.text) return;
    this.text = String(text);
    host.SAL_resetElement(this.element, this.text);
    this._measure();
  }

  /** Takes a font that was loaded from a list of its own. */
  setBitmapFont(listPath: string): void {
    const font = this._usesBitmapFont && BitmapFont.getInstance().getFontFromFontpool(listPath);
    if (font) host.SAL_setTextFont(this.element, font);
  }

  setFont(font: string): void {
    host.SAL_setTextFont(this.element, font);
  }

  setColor(color: HostColor): void {
    host.SAL_setTextColor(this.element, color);
  }

  setTextSize(size: number): void {
    this.size = size;
    host.SAL_setTextFontSize(this.element, size);
    this._measure();
  }

  /** Breaks lines that are longer. */
  wrap(width: number): void {
    host.SAL_setElementSize(this.element, width, 0);
    this._measure();
  }

  setTextLineHeight(height: number): void {
    this.lineHeight = height;
    host.SAL_setTextFontSize(this.element, this.size, height);
    this._measure();
  }

  setTextStyle(style: number, color?: HostColor): void {
    styleText(this, style, color);
  }

  private _measure(): void {
    const size = this._usesBitmapFont
      ? measureText(this.text, this.size)
      : host.SAL_getTextSize(this.element);
    [this.textWidth, this.textHeight] = size;
    [this.width, this.height] = size;
  }
}

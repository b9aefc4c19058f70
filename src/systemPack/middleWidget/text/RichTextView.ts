import { TapWatch } from '../../../engine/root/TapWatch';
import type { Attributes } from '../../interface/CultivateInterface';
import type { Point } from '../CultivateDisplayObject';
import { AttributeKind } from '../UIBaseView';
import { TextView } from './TextView';

/** A text that can be dragged when it's longer than its box. */
export class RichTextView extends TextView {
  // Works set up a scroll bar, which no reader has ever seen: the values are kept for saves alone.
  scrollbarsWidth = 30;
  scrollbarsColor = '#ffffff';
  scrollbarsAlways = 500;
  private _isClipped = false;
  /** Where the finger was, in screen pixels. */
  private _lastDown: Point | null = null;
  private readonly _tap = new TapWatch();

  override setAttributes(attributes: Attributes): void {
    super.setAttributes(attributes);
    this.setAttr('scrollbarsWidth', attributes.scrollbarsWidth, AttributeKind.NUMBER);
    this.setAttr('scrollbarsColor', attributes.scrollbarsColor);
    this.setAttr('scrollbarsAlways', attributes.scrollbarsAlways, AttributeKind.NUMBER);
  }

  override complete(partsLeft?: number, data?: unknown): void {
    super.complete(partsLeft, data);
    if (this.isDispose) return;
    const { innerWidth: width, innerHeight: height } = this;
    if (!width || !height) return;
    if (!this._isClipped) {
      this._isClipped = true;
      this._viewport.setWH(width, height);
      this._viewport.changeNode();
      this.touchDown(this._onDown, this);
      this.touchMove(this._onMove, this);
      this.touchUp(this._onUp, this);
      this.touchCancel(this._onUp, this);
    }
    this._viewport.setWH(width, height);
    this._viewport.setPos();
  }

  /** Whether the text is longer than its box. */
  cheakIsMove(): boolean {
    return this._isSideways ? this.textWidth >= this.innerWidth : this.textHeight >= this.innerHeight;
  }

  private get _isSideways(): boolean {
    return this.composeType !== 0 && !Number.isNaN(this.composeType);
  }

  /** A drag is no tap. */
  override $handleClick(): void {
    if (!this._isClipped || this._tap.isTap) super.$handleClick();
  }

  private _onDown({ x, y }: Point): void {
    this._tap.press({ x, y });
    this._lastDown = this.cheakIsMove() ? { x, y } : null;
  }

  private _onMove({ x, y }: Point): void {
    if (!this._lastDown) return;
    this._tap.follow({ x, y });
    const text = this._textContainer;
    const limit = (place: number, rest: number) => Math.min(Math.max(place, rest), 0);
    if (this._isSideways) text.x = limit(text.x + x - this._lastDown.x, this.innerWidth - this.textWidth);
    else text.y = limit(text.y + y - this._lastDown.y, this.innerHeight - this.textHeight);
    this._lastDown = { x, y };
  }

  private _onUp(): void {
    this._lastDown = null;
  }
}

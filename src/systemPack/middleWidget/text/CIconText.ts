/*
 * Puts a text to the right of a picture and centres the lower of the two on the higher one. Its
 * properties pass straight through to the two parts, so no second copy can get out of step. Each
 * part reports LOAD_COMPLETE to _onPart: the widget is completed once both have come, and later
 * reports only run customLayout again.
 */
import type { Attributes } from '../../interface/CultivateInterface';
import { Container } from '../Container';
import type { Numeric } from '../CultivateDisplayObject';
import { ImgView } from '../picture/ImgView';
import { AttributeKind, UIBaseView } from '../UIBaseView';
import { TextView } from './TextView';

/** A small picture with a text beside it, both on one height. */
export class CIconText extends Container {
  readonly imgView = new ImgView();
  readonly textView = new TextView();
  /**
   * Subclasses may set another default.
   */
  protected _space = 22;
  private readonly _loaded = new Set<UIBaseView>();

  constructor() {
    super();
    this.addChild(this.imgView);
    this.addChild(this.textView);
    // These defaults are set before any attributes come.
    this.textView.fontSize = 40;
    this.textView.fontColor = '#ffffff';
    for (const part of [this.imgView, this.textView]) {
      part.mouseThrough = true;
      part.addEventListener(UIBaseView.LOAD_COMPLETE, () => this._onPart(part));
    }
  }

  override setAttributes(attributes: Attributes): void {
    super.setAttributes(attributes);
    this.setAttr('src', attributes.src);
    this.setAttr('text', attributes.text);
    this.setAttr('fontSize', attributes.fontSize, AttributeKind.NUMBER);
    this.setAttr('fontColor', attributes.fontColor);
    this.setAttr('maxLines', attributes.maxLines, AttributeKind.NUMBER);
  }

  /** It's complete with its parts. */
  override addToStage(): void {}

  /** Between picture and text. */
  get space(): number {
    return this._space;
  }

  set space(space: Numeric) {
    this._space = Number(space);
  }

  get src(): string {
    return this.imgView.src;
  }

  /**
   * Nothing moves here yet; the text is placed again when the new picture has loaded.
   */
  set src(src: string) {
    this.imgView.src = src;
  }

  get text(): string {
    return this.textView.text;
  }

  set text(text: unknown) {
    this.textView.text = text;
  }

  get fontSize(): number {
    return this.textView.fontSize;
  }

  set fontSize(size: Numeric) {
    this.textView.fontSize = size;
  }

  get fontColor(): string {
    return this.textView.fontColor;
  }

  set fontColor(color: string | undefined) {
    this.textView.fontColor = color;
  }

  set maxLines(lines: Numeric) {
    this.textView.maxLines = lines;
  }

  override customLayout(): void {
    const { imgView: icon, textView: text } = this;
    // An icon 40 wide at 0 with a space of 22 puts the text at 62.
    text.x = icon.x + icon.width + this._space;
    // Only the lower part is moved down. With an icon 80 high and a text of 50 the difference is
    // -30, so the icon stays at 0 and the text goes to 15.
    const difference = text.height - icon.height;
    icon.y = Math.max(difference, 0) / 2;
    text.y = Math.max(-difference, 0) / 2;
  }

  /** Complete with the first of each; a later picture or text may have another size. */
  private _onPart(part: UIBaseView): void {
    this._loaded.add(part);
    // Once the widget is complete, each further load only needs new positions; completing again
    // would tell listeners a second time.
    if (this._init) this.customLayout();
    else if (this._loaded.size === 2) this.complete();
  }
}

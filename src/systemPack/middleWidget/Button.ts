import { type Attributes, ComponentTypeEnum } from '../interface/CultivateInterface';
import { Container } from './Container';
import type { Numeric } from './CultivateDisplayObject';
import { ImgView } from './picture/ImgView';
import { TextView } from './text/TextView';
import { AttributeKind, UIBaseView } from './UIBaseView';

const { TEXT, NUMBER } = AttributeKind;

/** What buttons take beside all widgets; the picture comes last, when all that fits it is known. */
const ATTRIBUTES: readonly (readonly [key: string, kind: number])[] = [
  ['text', TEXT],
  ['fontSize', NUMBER],
  ['fontColor', TEXT],
  ['alignHorizontal', NUMBER],
  ['alignVertical', NUMBER],
  ['scale9Grid', TEXT],
  ['textRange', TEXT],
  ['check9Grid', TEXT],
  ['src', TEXT],
];

/** Along each axis: the names of the sizes, and which of the text's four insets lie on it. */
const AXES = [
  { place: 'x', size: 'width', own: 'w', limit: 'maxWidth', picture: '_width', insets: [2, 3] },
  { place: 'y', size: 'height', own: 'h', limit: 'maxHeight', picture: '_height', insets: [0, 1] },
] as const;

/** A picture with a text on it. The text fills the picture, or the picture, cut in nine, grows with the text. */
export class Button extends Container {
  protected _buttonImg!: ImgView;
  protected _buttonText!: TextView;
  private _check9Grid: unknown = false;
  private _needRefresh = true;
  /** The size that the author gave; 0 for none. */
  private readonly _given = { w: 0, h: 0 };
  private _textRange?: string;

  constructor() {
    super();
    this.$type = ComponentTypeEnum.BUTTON;
    this.initButton();
  }

  protected initButton(): void {
    this._buttonImg = new ImgView();
    this._buttonText = new TextView();
    for (const part of [this._buttonImg, this._buttonText]) {
      part.mouseThrough = true;
      this.addChild(part);
    }
    this._buttonImg.addEventListener(UIBaseView.LOAD_COMPLETE, this._onPicture, this);
  }

  /** It's complete with its picture. */
  override addToStage(): void {}

  override setAttributes(attributes: Attributes): void {
    super.setAttributes(attributes);
    for (const [key, kind] of ATTRIBUTES) this.setAttr(key, attributes[key], kind);
  }

  override onInitAttribute({ src }: Attributes): void {
    // Without a picture it would never be complete, and its scene never shown.
    if (src === undefined) this.src = '';
    this.refreshBtnImgView();
  }

  // Attributes of the parts

  get src(): string {
    return this._buttonImg.src;
  }

  set src(src: string) {
    this._buttonImg.src = src;
  }

  override get w(): number {
    return super.w;
  }

  override set w(width: Numeric) {
    this._takeSize('w', Number(width));
  }

  override get h(): number {
    return super.h;
  }

  override set h(height: Numeric) {
    this._takeSize('h', Number(height));
  }

  get text(): string {
    return this._buttonText.text;
  }

  set text(text: unknown) {
    this._buttonText.text = text;
    this.refreshBtnImgView();
  }

  get fontSize(): number {
    return this._buttonText.fontSize;
  }

  set fontSize(size: Numeric) {
    this._buttonText.fontSize = size;
  }

  get fontColor(): string {
    return this._buttonText.fontColor;
  }

  set fontColor(color: string | undefined) {
    this._buttonText.fontColor = color;
  }

  get alignHorizontal(): number {
    return this._buttonText.alignHorizontal;
  }

  set alignHorizontal(align: Numeric) {
    this._buttonText.alignHorizontal = align;
  }

  get alignVertical(): number {
    return this._buttonText.alignVertical;
  }

  set alignVertical(align: Numeric) {
    this._buttonText.alignVertical = align;
  }

  get scale9Grid(): string | undefined {
    return this._buttonImg.scale9Grid;
  }

  set scale9Grid(insets: string | undefined) {
    this._buttonImg.scale9Grid = insets;
    this._needRefresh = true;
  }

  /** The text's distance from the picture's top, bottom, left and right edge, where the picture grows. */
  get textRange(): string | undefined {
    return this._textRange;
  }

  set textRange(insets: string | undefined) {
    this._textRange = insets;
  }

  /** Whether the picture is cut in nine and grows with the text. */
  get check9Grid(): unknown {
    return this._check9Grid;
  }

  set check9Grid(isGrowing: unknown) {
    this._check9Grid = isGrowing === 'true' ? true : isGrowing === 'false' ? false : isGrowing;
    this._needRefresh = true;
    this.refreshBtnImgView();
  }

  override update(): void {
    super.update();
    if (!this._needRefresh) return;
    this._needRefresh = false;
    if (!this._check9Grid) this._buttonImg.cancelScale9Grid();
    else if (this._buttonImg.scale9Grid) this._buttonImg.setScale9Grid();
  }

  /** Fits picture and text to each other. */
  refreshBtnImgView(): void {
    if (!this.$isInit) return;
    if (this._check9Grid) this._fitPicture();
    else this._fitText();
  }

  private _takeSize(own: 'w' | 'h', length: number): void {
    this._given[own] = length;
    if (own === 'w') {
      this.width = length;
      this._buttonImg.width = length;
    } else {
      this.height = length;
      this._buttonImg.height = length;
    }
    this._buttonText[own] = length;
    this.refreshBtnImgView();
  }

  private _fitText(): void {
    for (const { own, size, limit } of AXES) {
      if (this._given[own]) continue;
      this._buttonText[size] = this._buttonImg[size];
      this._buttonText[limit] = this._buttonImg[size];
    }
  }

  private _fitPicture(): void {
    const picture = this._buttonImg.getTextureInfo();
    if (!picture._width || !picture._height) return;
    const insets = (this._textRange ?? '0,0,0,0').split(',').map(Number);
    for (const { place, size, own, limit, picture: natural, insets: along } of AXES) {
      const [before, after] = along.map(at => insets[at]);
      const length = picture[natural];
      const text = this._buttonText;
      text[place] = before;
      if (this._given[own] && this._given[own] < length) {
        // A picture is never drawn smaller than it is.
        this._takeSize(own, length);
        return;
      }
      if (!this._given[own]) {
        // The text's own length: an earlier fit may have set another.
        text[size] = 0;
        text[limit] = 0;
        const needed = text[size] + before + after;
        this._buttonImg[size] = Math.max(needed, length);
        if (needed > length) continue;
      }
      const room = (this._given[own] || length) - before - after;
      text[size] = room;
      text[limit] = room;
    }
  }

  private _onPicture(): void {
    this.refreshBtnImgView();
    this.complete();
    this.parentInvalid();
  }
}

/*
 * Builds an alert from a dimmed backdrop and a box, and keeps it out of sight until its pictures
 * are there. `setSource` fills in the texts, hides the whole and starts three loads; the last one
 * to report leads to `complete` and then to the touch handlers. `customLayout` fits the alert to
 * its parent and shows it again. Subclasses size the box and decide in `close` what closing means.
 */
import { STATIC_RES } from '../../engine/resources/STATIC_RES';
import { Container } from '../middleWidget/Container';
import { ImgView } from '../middleWidget/picture/ImgView';
import { TextView } from '../middleWidget/text/TextView';
import { UIBaseView } from '../middleWidget/UIBaseView';

/**
 * An empty picture or button text counts as left out, since the defaults are chosen with `||`.
 */
export interface AlertSource {
  title?: string;
  text?: string;
  mainBg?: string;
  closeBtnBg?: string;
  closeBtnText?: string;
}

const SHADE = 0.5;
const TEXT_SIZE = 36;
const BUTTON_HEIGHT = 84;
const BUTTON_BOTTOM = 30;

/** A panel over the dimmed screen, with a title, a text and a button. A touch beside it closes it, too. */
export abstract class BaseAlert extends Container {
  protected readonly _backdrop = new ImgView();
  protected readonly _box = new Container();
  protected readonly _panel = new ImgView();
  protected readonly _closeButton = new Container();
  protected readonly _title = new TextView();
  protected readonly _text = new TextView();
  private readonly _buttonImg = new ImgView();
  private readonly _buttonText = new TextView();
  /** Pictures that haven't come yet; until then it can't be seen. */
  private readonly _loading = new Set<ImgView>();

  constructor() {
    super();
    this.addChild(this._backdrop);
    this.addChild(this._box);
    for (const part of [this._panel, this._closeButton, this._title, this._text]) this._box.addChild(part);
    this._closeButton.addChild(this._buttonImg);
    this._closeButton.addChild(this._buttonText);
    // The touch handler is on the picture, so the label on it must let touches pass.
    this._buttonText.mouseThrough = true;
  }

  /** It's complete with its pictures. */
  override addToStage(): void {}

  setSource({ title, text, mainBg, closeBtnBg, closeBtnText }: AlertSource): void {
    this.alpha = 0;
    // Its parts would take touches already.
    this.visible = false;
    this._title.text = title;
    this._title.fontColor = '#000000';
    this._text.text = text;
    this._text.fontSize = TEXT_SIZE;
    this._text.fontColor = '#2C2C2C';
    this._buttonText.text = closeBtnText || '确定';
    this._buttonText.fontSize = TEXT_SIZE;
    this._buttonText.fontColor = '#ffffff';
    this._backdrop.alpha = SHADE;
    this._show(this._buttonImg, closeBtnBg || STATIC_RES.get('engine/弹窗/1080图/公共资源/btnBack.png'));
    this._show(this._panel, mainBg || STATIC_RES.get('engine/弹窗/1080图/公共资源/alertBack.png'));
    this._show(this._backdrop, STATIC_RES.get('engine/img/black.png'));
  }

  abstract close(): void;

  /**
   * Without a parent it does nothing, and the alert stays hidden. Subclasses give the box its size
   * before they call this, as it ends with `update`.
   */
  override customLayout(): void {
    const { parent } = this;
    if (!parent) return;
    this.w = parent.width;
    this.h = parent.height;
    this._backdrop.sizeGrid([1, 1, 1, 1], this.width, this.height);
    this._box.horizontal = 0;
    this._box.vertical = 0;
    this._closeButton.h = BUTTON_HEIGHT;
    this._closeButton.w = this._buttonImg.width;
    this._closeButton.bottom = BUTTON_BOTTOM;
    this._closeButton.horizontal = 0;
    this._buttonText.horizontal = 0;
    this._buttonText.vertical = 0;
    this.alpha = 1;
    this.visible = true;
    this.update();
  }

  protected registEvent(): void {
    // The alert itself gets touches only where a picture is missing.
    for (const part of [this, this._backdrop, this._buttonImg]) part.touchDown(this.close, this);
  }

  /**
   * The listener is set before `src`, so that a load which reports at once isn't missed. With
   * three pictures waiting the set shrinks to 2, 1 and 0, and only the last step goes on. After a
   * second `setSource` a picture may have two listeners; `delete` is true for just one of them.
   */
  private _show(picture: ImgView, src: string): void {
    this._loading.add(picture);
    picture.once(UIBaseView.LOAD_COMPLETE, () => {
      if (!this._loading.delete(picture) || this._loading.size > 0 || this.isDispose) return;
      this.complete();
      this.registEvent();
    });
    picture.src = src;
  }
}

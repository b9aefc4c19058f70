import { across, down } from '../../../root/designPixels';
import { LButton } from '../../../root/LButton';
import type { NodeListener } from '../../../root/LEventListener';
import { LSprite } from '../../../root/LSprite';
import { LText } from '../../../root/LText';
import { WindowStatic } from '../../../root/WindowStatic';

/** A button of the ending pages: two skins, scaled to the screen, and perhaps a caption in their middle. */
export class EndingBtn extends LSprite {
  private readonly _button = new LButton();
  private _caption: LText | null = null;
  private _diffX = 0;
  private _diffY = 0;

  constructor() {
    super();
    this._button.scale = WindowStatic.BASE_RATIO_SCALE;
    this.addChild(this._button);
    this._button.addEventListener(LButton.LOAD_COMPLETE, this._skinsLoaded, this);
    // A skin that can't be had keeps nobody waiting.
    for (const skin of [this._button.upSprite, this._button.downSprite]) {
      skin?.addEventListener(LSprite.LOAD_ERROR, this._button.isLoadAll, this._button);
    }
  }

  get btn(): LButton {
    return this._button;
  }

  get text(): LText | null {
    return this._caption;
  }

  /** Shifts the caption; set in design pixels, read as a fraction of the screen. */
  get diffX(): number {
    return this._diffX;
  }

  set diffX(pixels: number) {
    this._diffX = across(pixels);
    this.refreshTextPosition();
  }

  get diffY(): number {
    return this._diffY;
  }

  set diffY(pixels: number) {
    this._diffY = down(pixels);
    this.refreshTextPosition();
  }

  addEvent(type: string, callBack: NodeListener, caller: unknown = this, args?: unknown): void {
    this._button.addEventListener(type, callBack, caller, args);
  }

  /** A whole picture, or the rectangle x, y, width, height of an atlas. */
  setUpSrc(src: string, rect?: readonly number[]): void {
    this._button.setUpSrc(src, rect);
  }

  setDownSrc(src: string, rect?: readonly number[]): void {
    this._button.setDownSrc(src, rect);
  }

  /** The size is in design pixels. */
  createText(text: string, fontSize: number, color: string): void {
    const caption = new LText();
    caption.textSize = fontSize * WindowStatic.BASE_RATIO_SCALE;
    caption.textColor = color;
    caption.text = text;
    this._caption = caption;
    this.addChild(caption);
    this.refreshTextPosition();
  }

  /** Puts the caption into the middle of the skins. */
  refreshTextPosition(): void {
    if (!this._caption) return;
    const { width, height } = this._button;
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    this._caption.x = across(width / 2) - this._caption.width / 2 / SCREEN_WIDTH + this._diffX;
    this._caption.y = down(height / 2) - this._caption.height / 2 / SCREEN_HEIGHT + this._diffY;
  }

  private _skinsLoaded(): void {
    this.refreshTextPosition();
    this.dispatch(LSprite.LOAD_COMPLETE);
  }
}

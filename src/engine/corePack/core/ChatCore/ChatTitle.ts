/*
 * Draws the chat's name centred on a bar as wide as the screen, and slides the bar out over the
 * upper edge and back. The constructor sizes bar and text from the look, sets the name and then
 * loads the bar's picture; nothing is visible until that load has ended. ChatStaticData must
 * already hold the screen's size, since widths and positions are worked out from it.
 */
import { HTTPURL } from '../../../config/HTTPURL';
import { actAnew } from '../../../root/actAnew';
import { LSprite } from '../../../root/LSprite';
import { LText } from '../../../root/LText';
import { TextGround } from '../../../root/TextGround';
import { WindowStatic } from '../../../root/WindowStatic';
import { ChatStaticData } from './ChatStaticData';
import type { ChatLook } from './chatLook';

/** What stays free beside the longest name, in design pixels. */
const SIDE = 40;
/** Milliseconds in which the bar hides or comes back. */
const SLIDE_TIME = 150;

/** The bar with the name of the chat, above the messages. It can hide while they move up. */
export class ChatTitle extends LSprite {
  /** In screen pixels. */
  readonly barHeight: number;
  private readonly _text = new LText();
  private _isHidden = false;

  constructor(look: ChatLook, name: string) {
    super();
    const { W } = ChatStaticData;
    const scale = WindowStatic.BASE_RATIO_SCALE;
    const { title_src: src, title_color: colour } = look;
    this.barHeight = look.area_y * scale;
    const bar = new TextGround(() => colour);
    this.addChild(bar);
    this.addChild(this._text);
    this._text.textColor = typeof colour === 'string' ? colour : [...colour];
    this._text.textSize = look.title_size * scale;
    this._text.width = W - 2 * SIDE * scale;
    this._text.height = this._text.textSize * this._text.lineHeight;
    this.name = name;
    this.visible = false;
    const show = () => {
      bar.sizeGrid(look.tittle_size_grid_group, W, this.barHeight);
      this.visible = true;
    };
    // Both listeners are in place before setAtlas starts the load. A failed picture shows the bar
    // too, or the name would stay invisible.
    bar.addEventListener(LSprite.LOAD_COMPLETE, show);
    bar.addEventListener(LSprite.LOAD_ERROR, show);
    bar.setAtlas(HTTPURL.CDN_URL + (look.pic_src ?? ''), [src.x, src.y, src.w, src.h]);
  }

  set name(name: string) {
    const { W, H } = ChatStaticData;
    this._text.text = name;
    this._text.setAmit();
    // Positions are fractions of the screen: a text 400 pixels wide on 1080 gets about 0.315,
    // which leaves 340 pixels on either side.
    this._text.x = (1 - this._text.width / W) / 2;
    this._text.y = (this.barHeight - this._text.height) / H / 2;
  }

  get isHidden(): boolean {
    return this._isHidden;
  }

  hide(): void {
    // Set before the slide ends, so isHidden tells where the bar is heading.
    this._isHidden = true;
    this._slideTo(-this.barHeight / ChatStaticData.H);
  }

  comeBack(): void {
    this._isHidden = false;
    this._slideTo(0);
  }

  private _slideTo(y: number): void {
    actAnew(this, end => this.moveTo(0, y, this.paced(SLIDE_TIME), end));
  }
}

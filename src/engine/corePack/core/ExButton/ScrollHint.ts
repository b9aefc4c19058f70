import type { HostTouch } from '../../../../../host/HostApi';
import { STATIC_RES } from '../../../resources/STATIC_RES';
import type { LList } from '../../../root/LList';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';

/** The strip is plain but for its edges. */
const STRIP_INSETS = [1, 1, 1, 1];

/** An arrow that blinks on a strip along the lower edge of a list, until the reader scrolls it. */
export class ScrollHint extends LSprite {
  readonly strip = new LSprite();
  readonly arrow = new LSprite();
  private _list: LList | null = null;
  /** Half of a blink, in milliseconds. */
  private _time = 0;

  constructor() {
    super();
    this.visible = false;
    for (const picture of [this.strip, this.arrow]) {
      this.addChild(picture);
      picture.addEventListener(LSprite.LOAD_COMPLETE, this._place, this);
    }
    this.arrow.scale = WindowStatic.BASE_RATIO_SCALE;
  }

  /** Without a time it stands still. */
  show(list: LList, time = 0): void {
    this.hide();
    this._list = list;
    this._time = time;
    list.addEventListener(LSprite.MOVE, this.hide, this);
    this.visible = true;
    // Most choices never need the pictures.
    this.strip.src = STATIC_RES.get('engine/弹窗/1080图/公共资源/Rectangle.png');
    this.arrow.src = STATIC_RES.get('engine/弹窗/1080图/公共资源/white.png');
    this._place();
    this._blink(list);
  }

  hide(): void {
    this.visible = false;
    this._list?.removeEventListener(LSprite.MOVE, this.hide, this);
    this._list = null;
  }

  /** Whether a finger comes down on the strip: it may scroll the list, but doesn't mean the half-hidden item below. */
  covers({ y }: HostTouch): boolean {
    return this.visible && y >= this.strip.getScreenY() * WindowStatic.SCREEN_HEIGHT;
  }

  private _place(): void {
    const { strip, arrow, _list: list } = this;
    if (!list || !strip.loadComplete || !arrow.loadComplete) return;
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE } = WindowStatic;
    const height = strip.relayHeight * BASE_RATIO_SCALE;
    strip.sizeGrid(STRIP_INSETS, list.contentWidth, height);
    strip.x = list.getScreenX() - this.getScreenX();
    strip.y = list.getScreenY() - this.getScreenY() + (list.contentHeight - height) / SCREEN_HEIGHT;
    arrow.x = strip.x + (list.contentWidth - arrow.spWidth) / 2 / SCREEN_WIDTH;
    arrow.y = strip.y + (height - arrow.spHeight) / 2 / SCREEN_HEIGHT;
  }

  private _blink(list: LList): void {
    const isShown = () => !this._isDispose && this._list === list;
    if (!this._time || !isShown()) return;
    this.arrow.fadeTo(0, this._time, () => {
      if (isShown()) this.arrow.fadeTo(1, this._time, () => this._blink(list));
    });
  }
}

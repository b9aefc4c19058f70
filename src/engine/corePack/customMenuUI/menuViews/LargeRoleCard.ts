import { across, down } from '../../../root/designPixels';
import type { LAdaptText } from '../../../root/LAdaptText';
import { LClipList } from '../../../root/LClipList';
import { LListItem } from '../../../root/LListItem';
import { LSprite } from '../../../root/LSprite';
import { Tween } from '../../../root/Tween';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import { Utils } from '../../../utils/Utils';
import { type CardContent, type CardFrames, CardPictures, cardText, place } from './cardParts';

/** How the card grows and shrinks: the size to reach, and the step of each frame. */
const GROW = { size: 1.1, step: 1.1 / 18.75 };
const SETTLE = { size: 1, step: -0.2 / 6.25 };
const SHRINK = { size: 0.2, step: -0.8 / 18.75 };
/** Milliseconds between the shrinking and the flight, and of that. */
const PAUSE = 100;
const FLIGHT = 300;

/** The middle of the design, in design pixels. */
const MIDDLE = [540, 960] as const;
const INTRODUCTION = { x: 200, y: 862, width: 710, height: 640 };
const GREY = [86, 86, 86];
/** Names and lines that take more room are written smaller. */
const LONG = 10;

/** Holds the story until the reader closes it, and leads to the role's page. */
export class LargeRoleCard extends LSprite {
  private readonly _panel = new LSprite();
  private readonly _pictures: CardPictures;
  private readonly _link: LSprite;
  private _zoom = 0;
  private _course: readonly { size: number; step: number }[] = [];
  private _onEnd?: () => void;
  private _isClosing = false;
  /** All its pictures are there; nobody sees it before. */
  isReady = false;

  constructor(
    private readonly _frames: CardFrames,
    content: CardContent,
    onReady: () => void,
    onLink: () => void,
    private readonly _onClosed: () => void,
  ) {
    super();
    this.visible = false;
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE } = WindowStatic;
    this._pictures = new CardPictures(_frames);
    const veil = this._part('卡片蒙层');
    veil.sizeGrid([5, 5, 5, 5], SCREEN_WIDTH, SCREEN_HEIGHT);
    // What lies below gets no taps.
    this.resizeWidthHeight(SCREEN_WIDTH, SCREEN_HEIGHT);
    this.mouseEnable = true;
    SALInterface.SAL_addTouchDown(this.container, () => NqCommon.setQuickSkipEnd());
    this.addChild(veil);
    this.addChild(this._panel);

    const role = this._pictures.role(content.picture);
    role.scale = 0.95;
    const centred: [LSprite, number, number][] = [
      [this._part('0-1底图'), 0, 0],
      [role, 80, -390],
      [this._part('1-2长简介底'), 10, 220],
      [this._nameOf(content.name), -320, -410],
      [this._titleOf(content.title), -260, -220],
    ];
    for (const [part, x, y] of centred) {
      part.setAnchor(0.5, 0.5);
      this._panel.addChild(place(part, MIDDLE[0] + x, MIDDLE[1] + y));
    }
    this._addIntroduction(content.content, BASE_RATIO_SCALE);
    this._link = this._button('2-1 查看故事按钮', '查看TA的故事', 190, 1566, onLink);
    this._button('2-1关闭按钮', '关闭卡片', 680, 1566, () => this.close());
    this._pictures.whenLoaded(() => {
      if (this._isDispose) return;
      this.isReady = true;
      this._take([GROW, SETTLE]);
      onReady();
    });
    this._setZoom(0);
    this.addEventListener(LSprite.ENTER_FREAM, this._step, this);
  }

  set hasLink(isShown: boolean) {
    this._link.visible = isShown;
  }

  /** From the size that it has reached, also while it still grows. */
  close(): void {
    if (this._isClosing || this._isDispose) return;
    this._isClosing = true;
    this._take([SHRINK], () => {
      SALInterface.SAL_setTimeout(() => {
        if (this._isDispose) return;
        const away = { x: 0.9, y: 0.95, scaleX: 0, scaleY: 0, alpha: 0 };
        Tween.get(this._panel).to(away, FLIGHT).call(this._onClosed);
      }, PAUSE);
    });
  }

  override dispose(): void {
    if (this._isDispose) return;
    Tween.removeTween(this._panel);
    super.dispose();
  }

  private _part(name: string): LSprite {
    return this._pictures.part(name);
  }

  private _nameOf(name: string): LSprite {
    const plate = this._part('1-0姓名');
    addCentred(plate, cardText(name, Utils.getStrRealLength(name) <= LONG ? 45 : 36, 380));
    return plate;
  }

  private _titleOf(title: string): LSprite {
    const plate = this._part('1-1一句话');
    const text = cardText(Utils.replaceVTX(title), Utils.getStrRealLength(title) <= LONG ? 38 : 32, 360);
    text.lineHeight = 1.5;
    addCentred(plate, text);
    plate.visible = Boolean(title);
    return plate;
  }

  /** The list measures in screen pixels. */
  private _addIntroduction(content: string, scale: number): void {
    const { x, y, width, height } = INTRODUCTION;
    const text = cardText(Utils.replaceVTX(content), 48 * scale, width * scale, GREY);
    text.lineHeight = 1.5;
    text.mergeCommonText();
    text.showAllText();
    const item = new LListItem();
    item.itemWidth = text.textWidth;
    item.itemHeight = text.textHeight;
    item.addChild(text);
    const list = new LClipList(width * scale, height * scale);
    list.addItem(item);
    list.drawItems();
    list.scale = 1 / scale;
    this._panel.addChild(place(list, x, y));
  }

  private _button(frame: string, caption: string, x: number, y: number, onTap: () => void): LSprite {
    const button = this._part(frame);
    const text = cardText(caption, 38, 0);
    text.showAllText();
    const { w = 0, h = 0 } = this._frames[frame] ?? {};
    button.addChild(place(text, (w - text.textWidth) / 2, (h - text.textHeight) / 2));
    button.mouseEnable = true;
    button.addEventListener(LSprite.CLICK, onTap);
    this._panel.addChild(place(button, x, y));
    return button;
  }

  private _take(course: readonly { size: number; step: number }[], onEnd?: () => void): void {
    this._course = course;
    this._onEnd = onEnd;
  }

  private _step(): void {
    const [leg, ...rest] = this._course;
    if (!leg) return;
    const isThere = leg.step > 0 ? this._zoom >= leg.size : this._zoom <= leg.size;
    this._setZoom(isThere ? leg.size : this._zoom + leg.step);
    if (!isThere) return;
    this._course = rest;
    if (rest.length === 0) this._onEnd?.();
  }

  /** About the middle of the screen. */
  private _setZoom(zoom: number): void {
    this._zoom = zoom;
    this._panel.scale = WindowStatic.BASE_RATIO_SCALE * zoom;
    this._panel.x = 0.5 - across(MIDDLE[0] * zoom);
    this._panel.y = 0.5 - down(MIDDLE[1] * zoom);
  }
}

/** On a plate that stands by its middle. */
function addCentred(plate: LSprite, text: LAdaptText): void {
  text.showAllText();
  plate.addChild(place(text, -text.textWidth / 2, -text.textHeight / 2));
}

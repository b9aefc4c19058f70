import { SALInterface } from '../sal/SALInterface';
import { LAdaptText } from './LAdaptText';
import { LDisplayObject } from './LDisplayObject';
import { LSprite } from './LSprite';
import { PublicWatch } from './PublicWatch';
import { WindowStatic } from './WindowStatic';

const TEXT = '未满足该选项的条件';
/** In design pixels. */
const TEXT_SIZE = 50;
/** Milliseconds that it stands, and that it takes to leave. */
const TIME = 2500;
const LEAVING = 1000;
/** How far it rises meanwhile, as a fraction of the screen. */
const RISE = 0.05;
/** Above everything else around the story. */
const TOP = 9999;

/** Says that an option can't be taken. */
export class SelectDomTip extends LDisplayObject {
  private _text?: LAdaptText;
  private _timer?: number | null;
  private readonly _onNotice = (isShow?: boolean) => this.openconditionTip(isShow);

  constructor() {
    super();
    this.visible = false;
    PublicWatch.instance.observe.watch(PublicWatch.SHOW_SELECT_DOM, this._onNotice);
  }

  /** One that is on show stays as it is. */
  openconditionTip(isShow = true): void {
    if (!isShow) {
      this._hide();
      return;
    }
    if (this.visible) return;
    this._text ??= this._build();
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    this.x = 0.5 - this._text.textWidth / 2 / SCREEN_WIDTH;
    this.y = 0.5 - this._text.textHeight / 2 / SCREEN_HEIGHT;
    this.zIndex = TOP;
    this.alpha = 1;
    this.visible = true;
    this._timer = SALInterface.SAL_setTimeout(() => this._leave(), TIME);
  }

  override dispose(): void {
    if (this._isDispose) return;
    this._hide();
    PublicWatch.instance.observe.removeWatch(PublicWatch.SHOW_SELECT_DOM, this._onNotice);
    super.dispose();
  }

  private _leave(): void {
    this.moveTo(this.x, this.y - RISE, LEAVING);
    this.fadeTo(0, LEAVING, () => this._hide());
  }

  private _hide(): void {
    SALInterface.SAL_clearTimeout(this._timer);
    SALInterface.SAL_stopElementAction(this.container);
    this.visible = false;
  }

  private _build(): LAdaptText {
    const text = new LAdaptText(TEXT, [255, 255, 255, 255], TEXT_SIZE * WindowStatic.BASE_RATIO_SCALE);
    text.showAllText();
    const { textWidth, textHeight } = text;
    const box = new LSprite();
    box.drawBorderRadiusRect(0, textWidth + textHeight, textHeight * 1.25, [0, 0, 0, 255]);
    box.alpha = 0.7;
    box.x = -textHeight / 2 / WindowStatic.SCREEN_WIDTH;
    box.y = -textHeight / 8 / WindowStatic.SCREEN_HEIGHT;
    this.addChild(box);
    this.addChild(text);
    return text;
  }
}

/*
 * Shows one alert at a time and fits its panel to the text. A call of show first hides what was
 * open; with a text for a second button it hands the question to CoreObserver and keeps a handle
 * to take it back, otherwise it fills its own panel. That panel becomes visible when isShow is set
 * and both pictures have loaded or failed, so show and the load events all end in _showLoaded,
 * whichever comes last. Sizes are worked out in design pixels, multiplied by the screen's scale
 * and stored as fractions of the screen.
 */
import { STATIC_RES } from '../../resources/STATIC_RES';
import { LAdaptText } from '../../root/LAdaptText';
import { LDisplayObject } from '../../root/LDisplayObject';
import { LSprite } from '../../root/LSprite';
import { LText } from '../../root/LText';
import { WindowStatic } from '../../root/WindowStatic';
import { NqCommon } from '../../sal/NqCommon';
import { SALInterface } from '../../sal/SALInterface';
import { atLeisure } from '../../utils/leisure';
import { type Confirm, CoreObserver } from '../CoreObserver';

type Action = (() => void) | null;

const PICTURES = 'engine/弹窗/1080图/公共资源/';
const TEXT_COLOUR = [44, 44, 44, 255];
const WHITE = [255, 255, 255, 255];
const PAPER = '#fffaf0';
const AMBER = '#bb6d28';

/** Sizes in design pixels, for pictures that can't be had. */
const PANEL = { width: 600, height: 400 };
const BUTTON = { width: 300, height: 84 };
/** A finger finds a button also a little below it. */
const TOUCH_HEIGHT = 122;
const RADIUS = 28;
const EDGES = [80, 80, 80, 80];
const TITLE_SIZE = 40;
const TEXT_SIZE = 36;
/** Free at both sides of the text together. */
const TEXT_ROOM = 60;
/** Longer lines break. */
const LONGEST_LINE = 960;

/** Upper edges, as fractions of the panel's height. */
const TITLE_TOP = 0.18;
const TEXT_TOP = 0.41;
/**
 * On a panel 400 high the title starts at 72, the text at 164 and the button at 276; being 84
 * high, the button ends at 360, 40 above the lower edge.
 */
const BUTTON_TOP = 0.69;

/**
 * The engine's one alert: a title, a text and a button before the darkened stage. With two buttons it's a question like
 * all others, which the page shows.
 */
export class AlertView extends LSprite {
  private static _instance?: AlertView;

  /** Whether a tap beside the panel closes the alert. */
  isClickBackAllowClose = true;
  /** Asked for and not closed since; it may wait for its pictures. */
  isShow = false;
  private _question?: Confirm;
  /**
   * Stays true after the loading, so an instance asks for its pictures once.
   */
  private _isLoading = false;
  private _btnCallBack: Action = null;
  private _closeCallBack: Action = null;
  private readonly _mask = new LSprite();
  private readonly _alert = new LDisplayObject();
  private readonly _back = new LSprite();
  private readonly _titleTxt = new LText();
  private readonly _contentTxt = new LAdaptText('', TEXT_COLOUR);
  private readonly _btnBack = new LSprite();
  private readonly _btnTxt = new LText();
  /**
   * Kept in a field because removeWatch needs the same function that watch was given.
   */
  private readonly _onLogin = () => this.hide();

  static get instance(): AlertView {
    AlertView._instance ??= new AlertView();
    return AlertView._instance;
  }

  constructor() {
    super();
    this.visible = false;
    const { BASE_RATIO_SCALE: scale, SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    this._mask.drawGraphic([0, 0, 0, 255], SCREEN_WIDTH, SCREEN_HEIGHT);
    this._mask.alpha = 0.5;
    this._titleTxt.textColor = TEXT_COLOUR;
    this._titleTxt.textSize = TITLE_SIZE * scale;
    this._contentTxt.textSize = TEXT_SIZE * scale;
    this._contentTxt.maxWidth = LONGEST_LINE * scale;
    this._btnTxt.textColor = WHITE;
    this._btnTxt.textSize = TEXT_SIZE * scale;
    this.addChild(this._mask);
    this.addChild(this._alert);
    for (const part of [this._back, this._titleTxt, this._contentTxt, this._btnBack, this._btnTxt]) {
      this._alert.addChild(part);
    }
    // The panel takes taps too, so that one beside the button doesn't reach the mask and close the
    // alert.
    for (const part of [this._mask, this._back, this._btnBack]) part.mouseEnable = true;
    this._mask.addEventListener(LSprite.CLICK, () => {
      if (this.isClickBackAllowClose) this._close();
    });
    this._btnBack.addEventListener(LSprite.CLICK, this._confirm, this);
    NqCommon.observer.watch('toLoginSuccess', this._onLogin);
    atLeisure(() => this._load());
  }

  /** Takes the place of an alert that is open. A second button, if there is a text for it, only closes. */
  show(
    title: string,
    content: string,
    btnTxt?: string,
    okCallBack?: Action,
    closeCallBack?: Action,
    closeStr?: string,
  ): void {
    this.hide();
    if (closeStr) {
      // isShow stays false on this path, so pictures that arrive late don't bring up the panel
      // beside the question.
      this._question = CoreObserver.instance.confirm(
        title,
        content,
        btnTxt ?? '',
        closeStr,
        okCallBack ?? undefined,
        closeCallBack ?? undefined,
      );
      return;
    }
    this.isShow = true;
    this._btnCallBack = okCallBack ?? null;
    this._closeCallBack = closeCallBack ?? null;
    this._titleTxt.text = title;
    this._contentTxt.text = content;
    this._btnTxt.text = btnTxt ?? '';
    this._load();
    // Pictures that came earlier send no more events, so this call shows the alert; while they are
    // still on their way it returns, and the last event does it.
    this._showLoaded();
  }

  hide(): void {
    this.isShow = false;
    this.visible = false;
    if (this._question) this._question.show = false;
    this._question = undefined;
  }

  override dispose(): void {
    if (this._isDispose) return;
    NqCommon.observer.removeWatch('toLoginSuccess', this._onLogin);
    if (AlertView._instance === this) AlertView._instance = undefined;
    super.dispose();
  }

  private _confirm(): void {
    const action = this._btnCallBack;
    this.hide();
    // After the tap: it may open the next alert.
    if (action) SALInterface.SAL_setTimeout(action, 0);
  }

  private _close(): void {
    const action = this._closeCallBack;
    // Hidden before the callback runs: an alert that the callback opens would otherwise be hidden
    // at once.
    this.hide();
    action?.();
  }

  private _load(): void {
    if (this._isLoading || this._isDispose) return;
    this._isLoading = true;
    for (const [part, file] of [
      [this._back, 'alertBack.png'],
      [this._btnBack, 'btnBack.png'],
    ] as const) {
      // Listening comes before src, so that a picture answering at once is heard too.
      part.addEventListener(LSprite.LOAD_COMPLETE, this._showLoaded, this);
      part.addEventListener(LSprite.LOAD_ERROR, this._showLoaded, this);
      part.src = STATIC_RES.get(PICTURES + file);
    }
  }

  private _showLoaded(): void {
    if (!this.isShow || !this._back.loadComplete || !this._btnBack.loadComplete) return;
    this._layOut();
    this.visible = true;
  }

  private _layOut(): void {
    const scale = WindowStatic.BASE_RATIO_SCALE;
    const [panel, text] = [this._back, this._contentTxt];
    text.showAllText();
    // textWidth is in screen pixels and the panel in design pixels, hence the division. At scale
    // 0.5 a text 400 wide needs 800 + 60 = 860, more than the 600 of a drawn panel; on the screen
    // that is 430, which leaves 15 at each side.
    const width = Math.max(panel.width || PANEL.width, Math.floor(text.textWidth / scale + TEXT_ROOM));
    const height = panel.relayHeight || PANEL.height;
    // A picture that couldn't be had has no relayWdith, and a rounded sheet is drawn instead.
    if (panel.relayWdith) panel.sizeGrid(EDGES, width, height);
    else panel.drawGraphic(PAPER, width, height, 1, 'roundRectangle', RADIUS);
    panel.scale = scale;
    const [panelWidth, panelHeight] = [width * scale, height * scale];
    const middle = panelWidth / 2;
    place(this._titleTxt, middle - this._titleTxt.width / 2, panelHeight * TITLE_TOP);
    place(text, middle - text.textWidth / 2, panelHeight * TEXT_TOP);
    this._placeButton(middle, panelHeight * BUTTON_TOP);
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    place(this._alert, (SCREEN_WIDTH - panelWidth) / 2, (SCREEN_HEIGHT - panelHeight) / 2);
  }

  private _placeButton(middle: number, top: number): void {
    const { _btnBack: button, _btnTxt: label } = this;
    const scale = WindowStatic.BASE_RATIO_SCALE;
    const { width, height } = BUTTON;
    if (!button.relayWdith) button.drawGraphic(AMBER, width, height, 1, 'roundRectangle', height / 2);
    // Taken before the resize to the touch height, so the label is centred on what is seen: at
    // scale 0.5 a label 18 high on the button of 84 starts 12 below its top.
    const [drawnWidth, drawnHeight] = [button.relayWdith || width, button.relayHeight || height];
    button.scale = scale;
    button.resizeWidthHeight(drawnWidth, TOUCH_HEIGHT);
    place(button, middle - (drawnWidth * scale) / 2, top);
    place(label, middle - label.width / 2, top + (drawnHeight * scale - label.height) / 2);
  }
}

/** In screen pixels. */
function place(node: LDisplayObject, x: number, y: number): void {
  // At a screen width of 1080, an x of 270 becomes 0.25.
  node.x = x / WindowStatic.SCREEN_WIDTH;
  node.y = y / WindowStatic.SCREEN_HEIGHT;
}

import { OBitmap } from '../display/OBitmap';
import { ONButton } from '../display/ONButton';
import { OText } from '../display/OText';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { get16Color } from '../runtime/helpers';
import { higher } from '../runtime/higher';
import { host } from '../runtime/host';
import { paths } from '../runtime/ResPaths';
import { leaveScene, type Scene, scenes } from '../runtime/scenes';
import { SystemScreen } from '../screens/SystemScreen';

const LEVEL = 100_100;
const TITLE = '防沉迷提醒';
const NAME_PAGE = 'client:certification';
const BUTTON_FONT = '方正品尚黑简体';
/** A label's part of its button's height. */
const LABEL = 0.43;
const EDGES = [12, 12, 12, 12];
/** The head's part of the card's height. */
const HEAD = 0.25;

/** In pixels of a screen of one width; screens of other widths have the nearest in shape, larger or smaller. */
interface Layout {
  width: number;
  /** Nothing for half of the screen. */
  card?: [width: number, height: number];
  headHeight?: number;
  titleSize: number;
  textSize: number;
  textWidth: number;
  /** From the card's left, right and lower edges to the buttons. */
  left: number;
  right: number;
  foot: number;
  button: [width: number, height: number];
  /** Of two buttons alone. */
  widerButton: number;
}

const SMALL = { titleSize: 24, textSize: 18, textWidth: 400, foot: 71, widerButton: 145 };
const WIDE: Layout[] = [
  { ...SMALL, width: 800, textWidth: 350, left: 30, right: 30, button: [110, 46] },
  { ...SMALL, width: 960, left: 50, right: 50, button: [110, 46] },
  {
    width: 1280,
    titleSize: 32,
    textSize: 24,
    textWidth: 540,
    left: 60,
    right: 62,
    foot: 90,
    button: [143, 60],
    widerButton: 188,
  },
];
const UPRIGHT: Layout = {
  ...SMALL,
  width: 540,
  card: [480, 270],
  headHeight: 86,
  left: 50,
  right: 50,
  button: [110, 46],
};

interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Ends the play when the reader's time is up: he can save, leave, or show who he is. */
export class SAddictionPrevention extends SystemScreen {
  readonly kind = 'SAddictionPrevention';
  private readonly _layout = layoutFor(rt.gGameWidth, rt.gGameHeight);
  private readonly _scale = rt.gGameWidth / this._layout.width;

  /** 1 offers to verify the reader's name, 2 to look at it. What the panel covers goes with it. */
  constructor(
    private readonly _message: string,
    private readonly _canSave = true,
    private readonly _nameButton: 1 | 2 = 2,
    private readonly _covered?: Scene,
  ) {
    super(LEVEL);
    this.init();
  }

  init(): void {
    const card = this._cardBox();
    this._addCard(card);
    this._addText(card);
    this._addButtons(card);
    this._fadeIn();
  }

  private _px = (length: number): number => Math.round(length * this._scale);

  private _cardBox(): Box {
    const { gGameWidth, gGameHeight } = rt;
    const [width, height] = this._layout.card?.map(this._px) ?? [gGameWidth / 2, gGameHeight / 2];
    return { x: (gGameWidth - width) / 2, y: (gGameHeight - height) / 2, width, height };
  }

  private _addCard({ x, y, width, height }: Box): void {
    const mask = new OBitmap(paths.autoSaveMaskPath);
    this.addChild(mask);
    mask.setSize(rt.gGameWidth, rt.gGameHeight);
    const headHeight = this._px(this._layout.headHeight ?? 0) || Math.floor(height * HEAD);
    const grounds = [
      [paths.addictionPreventionContentBgPath, height],
      [paths.addictionPreventionTitleBgPath, headHeight],
    ] as const;
    for (const [picture, groundHeight] of grounds) {
      const ground = new OBitmap(picture);
      this.addChild(ground);
      ground.setSizeGrid(EDGES, width, groundHeight);
      ground.setPosition(x, y);
    }
    const title = new OText(TITLE, false, this._px(this._layout.titleSize));
    title.setColor(get16Color('#ffffff'));
    this.addChild(title);
    title.setPosition(
      Math.trunc(x + (width - title.textWidth) / 2),
      Math.trunc(y + (headHeight - title.textHeight) / 2),
    );
  }

  private _addText({ x, y, width, height }: Box): void {
    const text = new OText(this._message, false, this._px(this._layout.textSize));
    text.setColor(get16Color('#000000'));
    host.SAL_setElementSize(text.element, this._px(this._layout.textWidth), 0);
    this.addChild(text);
    const [textWidth, textHeight] = host.SAL_getTextSize(text.element);
    text.setPosition(Math.trunc(x + (width - textWidth) / 2), Math.trunc(y + (height - textHeight) / 2));
  }

  private _addButtons({ x, y, width, height }: Box): void {
    const { left, right, foot, button, widerButton } = this._layout;
    const [buttonWidth, buttonHeight] = [this._canSave ? button[0] : widerButton, button[1]].map(this._px);
    const top = Math.floor(y + height) - this._px(foot);
    const first = x + this._px(left);
    const last = x + width - this._px(right) - buttonWidth;
    const middle = (rt.gGameWidth - buttonWidth) / 2;
    const add = (picture: string, label: string, at: number, act: () => void) => {
      const shown = new ONButton(picture, picture, label);
      this.addChild(shown);
      shown.setSizeGrid(EDGES, buttonWidth, buttonHeight);
      shown.setPosition(Math.round(at), top);
      shown.setFont(BUTTON_FONT);
      shown.setTextSize(Math.round(buttonHeight * LABEL));
      shown.setTextColor(get16Color('#ffffff'));
      shown.addEvent('click', act);
    };
    add(paths.autoSaveKsPath, '退出', first, () => this.exitButtonCallback());
    if (this._canSave) add(paths.autoSaveJxPath, '存档', last, () => this.saveDataButtonCallback());
    const label = this._nameButton === 1 ? '去实名' : '检查实名';
    const openPage = () => host.SAL_openWebView(NAME_PAGE);
    add(paths.autoSaveJxPath, label, this._canSave ? middle : last, openPage);
  }

  /** The save screen leads back here while the limit holds. */
  saveDataButtonCallback(): void {
    this._giveWay(() => new scenes.SSavefile(false, true));
  }

  exitButtonCallback(): void {
    if (GloableData.getInstance().isMobile()) host.SAL_exit();
    else higher.exitGame();
  }

  override release(): void {
    if (this._isGone) return;
    super.release();
    if (this._covered) leaveScene(this._covered);
  }
}

function layoutFor(width: number, height: number): Layout {
  if (height > width) return UPRIGHT;
  return WIDE.find(each => each.width === width) ?? WIDE[WIDE.length - 1];
}

import { Panel } from '../display/Panel';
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
/** A label's part of its button's height. */
const LABEL = 0.43;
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

/** Ends the play when the reader's time is up: he can save, leave, or show who he is. */
export class SAddictionPrevention extends SystemScreen {
  readonly kind = 'SAddictionPrevention';
  private readonly _layout = layoutFor(rt.gGameWidth, rt.gGameHeight);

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
    const { card, headHeight, titleSize, textSize, textWidth } = this._layout;
    const scale = rt.gGameWidth / this._layout.width;
    const [width, height] = card ?? [rt.gGameWidth / 2 / scale, rt.gGameHeight / 2 / scale];
    const panel = new Panel(width, height, paths.addictionPreventionContentBgPath, scale);
    this.addChild(panel);
    const head = headHeight ?? Math.floor(height * HEAD);
    panel.addGround(paths.addictionPreventionTitleBgPath, [-width / 2, -height / 2, width, head]);
    const title = panel.addText(TITLE, 0, titleSize);
    title.setColor(get16Color('#ffffff'));
    panel.center(title, (head - height) / 2);
    const text = panel.addText(this._message, 0, textSize);
    text.wrap(panel.px(textWidth));
    panel.center(text, 0);
    this._addButtons(panel, width, height);
    this._fadeIn();
  }

  private _addButtons(panel: Panel, width: number, height: number): void {
    const { left, right, foot, button, widerButton } = this._layout;
    const [buttonWidth, buttonHeight] = [this._canSave ? button[0] : widerButton, button[1]];
    const add = (kind: 'lit' | 'dark', label: string, x: number, act: () => void) => {
      const box = [x, height / 2 - foot, buttonWidth, buttonHeight] as const;
      panel.addButton(kind, label, box, act).setTextSize(panel.px(buttonHeight * LABEL));
    };
    const last = width / 2 - right - buttonWidth;
    add('dark', '退出', left - width / 2, () => this.exitButtonCallback());
    if (this._canSave) add('lit', '存档', last, () => this.saveDataButtonCallback());
    const label = this._nameButton === 1 ? '去实名' : '检查实名';
    const openPage = () => host.SAL_openWebView(NAME_PAGE);
    add('lit', label, this._canSave ? -buttonWidth / 2 : last, openPage);
  }

  /** The save screen leads back here while the limit holds. */
  saveDataButtonCallback(): void {
    this._giveWay(() => new scenes.SSavefile(false, true));
  }

  /** Apps take the player away, pages hear that it has ended. */
  exitButtonCallback(): void {
    if (GloableData.getInstance().isMobile()) {
      host.SAL_exit();
      return;
    }
    higher.exitGame();
    rt.exitGameCallback?.();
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

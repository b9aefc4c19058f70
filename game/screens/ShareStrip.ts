import { dialogPixels as px } from '../display/dialogPixels';
import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import { ONButton } from '../display/ONButton';
import { fileListFato } from '../runtime/files';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { paths } from '../runtime/ResPaths';

const SLIDE_MS = 120;
const BUTTON_Y = 55;
const BUTTON_HEIGHT = 46;
const BUTTON_EDGES = [10, 10, 10, 10];
const LABEL_SIZE = 20;

/** Parts of the screen's height and width: where the strip's top is when it's up, and how far in its buttons are. */
const WIDE = { top: 0.73, inset: 0.23, button: 180 };
const UPRIGHT = { top: 0.85, inset: 0.15, button: 145 };

/** Slides up from the foot of a picture that fills the screen: the reader shares it, or leaves it. */
export class ShareStrip extends OContainer {
  private readonly _layout = rt.gGameHeight > rt.gGameWidth ? UPRIGHT : WIDE;
  private _isUp = false;

  constructor(onCancel: () => void, onShare: () => void) {
    super();
    const { gGameWidth: width, gGameHeight: height } = rt;
    const { top, inset } = this._layout;
    const buttonWidth = px(this._layout.button);
    const ground = new OBitmap(paths.autoSaveMaskPath);
    this.addChild(ground);
    ground.setSize(width, Math.ceil(height * (1 - top)));
    ground.setBlockTouch(true);
    this._addButton(paths.autoSaveKsPath, '取消', width * inset, onCancel);
    this._addButton(paths.autoSaveJxPath, '分享', width * (1 - inset) - buttonWidth, onShare);
    this.setPosition(0, height);
  }

  private _addButton(picture: string, label: string, x: number, onClick: () => void): void {
    const button = new ONButton(picture, picture, label);
    this.addChild(button);
    button.setSizeGrid(BUTTON_EDGES, px(this._layout.button), px(BUTTON_HEIGHT));
    button.setPosition(x, px(BUTTON_Y));
    button.setTextSize(px(LABEL_SIZE));
    button.setTextColor(host.SALColor(255, 255, 255, 255));
    button.addClick(onClick);
  }

  /** Up, or down again. */
  toggle(): void {
    this._isUp = !this._isUp;
    this.moveTo(0, rt.gGameHeight * (this._isUp ? this._layout.top : 1), SLIDE_MS);
  }
}

/** Shares a picture of the work; `shared` runs when the host has done it. */
export function sharePicture(message: string, path: string, shared: () => void = () => {}): void {
  if (GloableData.getInstance().isLoginStatus()) host.SAL_share(message, fileListFato(path), shared);
  else rt.hintMessage.setHint('请登录', '#000000');
}

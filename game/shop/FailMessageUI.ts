import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import { ONButton } from '../display/ONButton';
import { OText } from '../display/OText';
import { rt } from '../runtime/globals';
import { get16Color } from '../runtime/helpers';
import { host } from '../runtime/host';
import { paths } from '../runtime/ResPaths';

const LEVEL = 15_000;
const WIDTH = 390;
const HEIGHT = 300;
const ICON = 72;
const BUTTON = { width: 186, height: 45, text: 26 };

/** Tells that a payment has failed, and why. */
export class FailMessageUI extends OContainer {
  private readonly _text = new OText('', false, 18);

  constructor(private readonly _callback?: () => void) {
    super(rt.gGameWidth, rt.gGameHeight);
    this.parent = rt.g;
    this.setIndex(LEVEL);
    const canvas = rt.g;
    host.SAL_preload(canvas, [paths.SHOP_LOCK_BG, paths.SHOP_FAIL_ICON], progress => {
      if (progress === 1 && rt.g === canvas) this._build();
    });
  }

  private _build(): void {
    const left = (width: number) => Math.floor((rt.gGameWidth - width) / 2);
    const top = Math.floor((rt.gGameHeight - HEIGHT) / 2);
    const panel = new OBitmap(paths.SHOP_LOCK_BG);
    panel.setSize(WIDTH, HEIGHT);
    panel.setPosition(left(WIDTH), top);
    const icon = new OBitmap(paths.SHOP_FAIL_ICON);
    icon.setSize(ICON, ICON);
    icon.setPosition(left(ICON), top + 36);
    this._text.setColor(get16Color('#000000'));
    this._text.setPosition(left(this._text.textWidth), top + 36 + ICON + 24);
    const button = new ONButton(paths.autoSaveKsPath, paths.autoSaveKsPath, '好的');
    button.setSize(BUTTON.width, BUTTON.height);
    button.setTextSize(BUTTON.text);
    button.setTextColor(get16Color('#feac2c'));
    button.setPosition(left(BUTTON.width), top + HEIGHT - BUTTON.height - 35);
    button.setBlockTouch(true);
    button.addClick(() => {
      this.dispose();
      this._callback?.();
    });
    for (const part of [panel, icon, this._text, button]) this.addChild(part);
  }

  /** Why it failed; stays in the middle of its line. */
  update(text: string): void {
    this._text.setText(text);
    this._text.setPosition(Math.floor((rt.gGameWidth - this._text.textWidth) / 2), this._text.y);
  }
}

import { OBitmap } from '../display/OBitmap';
import { ONButton } from '../display/ONButton';
import { rt } from '../runtime/globals';
import { get16Color } from '../runtime/helpers';
import { paths } from '../runtime/ResPaths';
import { ShopLayer } from './ShopLayer';

const WIDTH = 360;
const HEIGHT = 220;
const BUTTON = { width: 145, height: 46, text: 18 };

/** A question or an answer of the shop, on the player's own panel. */
export abstract class ShopDialog extends ShopLayer {
  /** Where the panel stands. */
  protected readonly _panel = { x: (rt.gGameWidth - WIDTH) / 2, y: (rt.gGameHeight - HEIGHT) / 2 };

  protected _addPanel(): void {
    const { gGameWidth, gGameHeight } = rt;
    const shade = new OBitmap(paths.autoSaveMaskPath);
    shade.setSize(gGameWidth, gGameHeight);
    this.addChild(shade);
    const panel = new OBitmap(paths.autoSaveBgPath);
    panel.setSize(WIDTH, HEIGHT);
    panel.setPosition(this._panel.x, this._panel.y);
    this.addChild(panel);
  }

  /** On the left, or in the middle when it's alone. */
  protected _addCancel(text: string, clicked: () => void, isAlone = false): void {
    const left = (rt.gGameWidth - (isAlone ? 160 : 320)) / 2;
    this._addButton(paths.autoSaveKsPath, text, '#feac2c', left, clicked);
  }

  protected _addConfirm(text: string, clicked: () => void): void {
    this._addButton(paths.autoSaveJxPath, text, '#f3fefb', (rt.gGameWidth + 30) / 2, clicked);
  }

  private _addButton(picture: string, text: string, colour: string, x: number, clicked: () => void): void {
    const button = new ONButton(picture, picture, text);
    button.setSize(BUTTON.width, BUTTON.height);
    button.setFont('微软雅黑');
    button.setTextSize(BUTTON.text);
    button.setTextColor(get16Color(colour));
    button.setPosition(x, (rt.gGameHeight + 80) / 2);
    button.addClick(clicked);
    this.addChild(button);
  }
}

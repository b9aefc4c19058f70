import type { LDisplayObject } from '../../../root/LDisplayObject';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import type { ShowLightning } from '../cmdEvent/ShowLightning';

/** How long a flash takes in fast-forward, in milliseconds. */
const QUICK_FLASH = 100;

/** Lets the whole screen flash up in one colour. No mode shows flashes at present: their command ends at once. */
export class LightningView {
  private static _instance?: LightningView;
  private _lightingView: LSprite | null = null;

  static getInstance(): LightningView {
    LightningView._instance ??= new LightningView();
    return LightningView._instance;
  }

  showLightning(
    parent: LDisplayObject,
    { color, time }: Pick<ShowLightning, 'color' | 'time'>,
    callBack?: () => void,
  ): void {
    const flash = this._flashOn(parent);
    flash.drawRect(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT, color);
    flash.visible = true;
    flash.alpha = 1;
    const isQuick = NqCommon.isQuickSkip;
    flash.fadeTo(0, isQuick ? QUICK_FLASH : time, () => {
      flash.visible = false;
      callBack?.();
    });
  }

  /** One node serves all flashes of a parent. */
  private _flashOn(parent: LDisplayObject): LSprite {
    if (this._lightingView?.parent === parent) return this._lightingView;
    this._lightingView?.dispose();
    this._lightingView = new LSprite();
    parent.addChild(this._lightingView);
    return this._lightingView;
  }
}

import type { Numeric } from '../../../../systemPack/middleWidget/CultivateDisplayObject';
import { DOWN, TwoPictures, UP } from './TwoPictures';

/** Each press changes it, unless its owner does that. */
export class NqSwitch extends TwoPictures {
  private _mode = 0;

  constructor() {
    super();
    this.touchDown(() => {
      if (this._mode === 0) this.btnStatus = this.btnStatus === UP ? DOWN : UP;
    });
  }

  /** 0: presses change it; otherwise only its owner does. */
  get mode(): number {
    return this._mode;
  }

  set mode(mode: Numeric) {
    this._mode = Number(mode);
  }
}

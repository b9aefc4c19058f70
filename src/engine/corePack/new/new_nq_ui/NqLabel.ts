import type { Numeric } from '../../../../systemPack/middleWidget/CultivateDisplayObject';
import { TextView } from '../../../../systemPack/middleWidget/text/TextView';
import { Timer } from '../../../root/Timer';
import { NqEvent } from '../common/NqEvent';

/** A text that is laid out once at the end of the step in which it has changed. It never says that it's loaded. */
export class NqLabel extends TextView {
  private _mode = 0;

  /** 0 unless the owner draws it himself. */
  get mode(): number {
    return this._mode;
  }

  set mode(mode: Numeric) {
    this._mode = Number(mode);
  }

  override changeNeedAnalyseStatus(isStale: boolean): void {
    if (isStale && !this.needAnalyse) Timer.instance.callLater(this._refresh, this);
  }

  override complete(): void {}

  private _refresh(): void {
    if (this._mode !== 0 || this.isDispose) return;
    this.showAllText();
    this.dispatch(NqEvent.UIEVENT.RESIZE);
  }
}

import { SALInterface } from '../sal/SALInterface';
import { LEventListener } from './LEventListener';

/** A node whose `x` and `y` tell where it is also while the host moves it. */
export class LMovingNode extends LEventListener {
  /** Takes the place that the host's move has reached. */
  resetMoveToXY(): void {
    this._x = SALInterface.SAL_getElementPosX(this._container) / windowInfo.width;
    this._y = SALInterface.SAL_getElementPosY(this._container) / windowInfo.height;
  }

  override moveTo(x: number, y: number, time?: number, callBack?: (() => void) | null): void {
    this.stopMove();
    this.addEventListener(LMovingNode.ENTER_FREAM, this.resetMoveToXY, this);
    super.moveTo(x, y, time, () => {
      this.stopMove();
      callBack?.();
    });
  }

  /** Stops following a move; the host goes on with it. */
  stopMove(): void {
    this.removeEventListener(LMovingNode.ENTER_FREAM, this.resetMoveToXY, this);
  }
}

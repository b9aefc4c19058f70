import { WindowStatic } from '../../root/WindowStatic';
import { NqCommon } from '../../sal/NqCommon';

/** The key that works like a finger resting on the middle of the screen: fast-forward lasts as long as it's held. */
export class FastForwardKey {
  private _isDown = false;

  press(): void {
    // A key that is held repeats itself.
    if (this._isDown) return;
    this._isDown = true;
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    NqCommon.observer.notice('topLayerDown', { x: SCREEN_WIDTH / 2, y: SCREEN_HEIGHT / 2 });
    if (!NqCommon.disableQuick) NqCommon.setQuickSkipStart();
  }

  release(): void {
    this._isDown = false;
    NqCommon.observer.notice('topLayerUp');
    if (!NqCommon.disableQuick) NqCommon.setQuickSkipEnd();
  }
}

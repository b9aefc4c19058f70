import type { HostTouch } from '../../../../host/HostApi';
import { LSprite } from '../../root/LSprite';
import { WindowStatic } from '../../root/WindowStatic';
import { NqCommon } from '../../sal/NqCommon';
import { SALInterface } from '../../sal/SALInterface';
import { upper } from '../../upper';
import { CoreObserver } from '../CoreObserver';
import { pressScene } from '../core/tapScene';
import { FastForwardKey } from './FastForwardKey';

/** In design pixels: a phone's page counts a third as many. */
const CORNER = 300;
/** The system's own gestures begin at the edges. */
const EDGE = 120;

const FAST_FORWARD_KEY = 'KeyZ';

/** Turns a press that is held, or the Z key, into fast-forward. What lies below still gets every touch. */
export class ClickLayer extends LSprite {
  private readonly _key = new FastForwardKey();
  private _isTouched = false;

  constructor() {
    super();
    this.resizeWidthHeight(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
  }

  init(): void {
    this.mouseEnable = true;
    this.mouseThrough = true;
    SALInterface.SAL_addTouchDown(this.container, this.tstart, undefined, this);
    SALInterface.SAL_addTouchUp(this.container, this.tend, undefined, this);
    SALInterface.SAL_addTouchCancel(this.container, this.endQuick, undefined, this);
    const page: Document | undefined = windowInfo.document;
    if (!page) return;
    page.onkeydown = ({ code }) => {
      if (code === FAST_FORWARD_KEY) this._key.press();
    };
    page.onkeyup = ({ code }) => {
      if (code === FAST_FORWARD_KEY) this._key.release();
    };
    // The page's host hands on one finger alone.
    page.ontouchstart = ({ touches }) => {
      if (touches.length > 1) this._forgetPress();
    };
  }

  tstart(press: HostTouch): void {
    pressScene(upper.coreMgrFun?.getCurrentCore());
    if (this._isTouched) {
      this._forgetPress();
      return;
    }
    this._isTouched = true;
    const scale = WindowStatic.BASE_RATIO_SCALE;
    if (press.x <= CORNER * scale && press.y <= CORNER * scale) {
      CoreObserver.instance.noticeDebugViewTouch('start');
      return;
    }
    const edge = EDGE * scale;
    if (press.y < edge || press.y > WindowStatic.SCREEN_HEIGHT - edge) return;
    if (!NqCommon.disableQuick) NqCommon.setQuickSkipStart();
  }

  tend(): void {
    this._isTouched = false;
    CoreObserver.instance.noticeDebugViewTouch('end');
    if (!NqCommon.disableQuick) NqCommon.setQuickSkipEnd();
  }

  /** The touch was taken away: a finger that has gone must not start anything later. */
  endQuick(): void {
    this.tend();
  }

  /** A second finger is there: whoever holds two wants no fast-forward. One that runs goes on. */
  private _forgetPress(): void {
    if (NqCommon.isQuickSkip) return;
    CoreObserver.instance.noticeDebugViewTouch('end');
    NqCommon.observer.notice('topLayerUp');
    NqCommon.setQuickSkipEnd();
  }
}

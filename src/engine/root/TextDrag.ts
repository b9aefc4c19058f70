import type { HostTouch } from '../../../host/HostApi';
import { NqCommon } from '../sal/NqCommon';
import { SALInterface } from '../sal/SALInterface';
import type { LDisplayObject } from './LDisplayObject';
import { WindowStatic } from './WindowStatic';

/** A finger that strays less than this from where it went down has tapped, in pixels. */
const TAP_SLACK = 10;
/** A finger that rests this long before it lifts leaves the text where it is, in milliseconds. */
const REST = 200;
/** Time from one step of the glide to the next, in milliseconds. */
const GLIDE_STEP = 20;
/** The text moves this much farther than the finger. */
const GEAR = 2;

interface DragOwner {
  /** Whether the text is all there and may be scrolled. */
  isDrawn(): boolean;
  onTap(touch: HostTouch): void;
  onScroll(isAtTop: boolean): void;
}

/** Lets a finger scroll a text that is taller than its box; flicked, it glides on for a while. */
export class TextDrag {
  /** How far up the text may stand, as a negative fraction of the screen; 0 while it fits its box. */
  limit = 0;

  private _isListening = false;
  private _isPressed = false;
  private _hasScrolled = false;
  private _pressX = 0;
  private _pressY = 0;
  private _lastY = 0;
  /** The farthest that the finger was from where it went down. */
  private _strayed = 0;
  /** Pixels of the last step. */
  private _speed = 0;
  private _restTimer: number | null = null;
  private _glide: number | null = null;

  constructor(
    private readonly _viewPort: LDisplayObject,
    private readonly _owner: DragOwner,
  ) {}

  listen(): void {
    if (this._isListening) return;
    this._isListening = true;
    const { container } = this._viewPort;
    SALInterface.SAL_addTouchDown(container, this.press, undefined, this);
    SALInterface.SAL_addTouchMove(container, this._move, undefined, this);
    SALInterface.SAL_addTouchUp(container, this._release, undefined, this);
    SALInterface.SAL_addTouchCancel(container, this.cancel, undefined, this);
  }

  /** Back to a text that fits its box. */
  clear(): void {
    this.cancel();
    this._stopGlide();
    this.limit = 0;
    if (!this._isListening) return;
    this._isListening = false;
    const { container } = this._viewPort;
    SALInterface.SAL_removeTouchDown(container, this.press, this);
    SALInterface.SAL_removeTouchMove(container, this._move, this);
    SALInterface.SAL_removeTouchUp(container, this._release, this);
    SALInterface.SAL_removeTouchCancel(container, this.cancel, this);
  }

  press(touch: HostTouch): void {
    if (this.limit === 0) return;
    this._stopGlide();
    this._isPressed = true;
    this._hasScrolled = false;
    this._pressX = touch.x;
    this._pressY = touch.y;
    this._lastY = touch.y;
    this._strayed = 0;
    this._speed = 0;
  }

  /** The finger is gone, and no tap and no flick comes of it. */
  cancel(): void {
    this._stopRest();
    this._isPressed = false;
    this._hasScrolled = false;
  }

  private _move({ x, y }: HostTouch): void {
    this._stopRest();
    if (!this._isPressed) {
      NqCommon.setQuickSkipEnd();
      return;
    }
    const step = y - this._lastY;
    if (this.limit !== 0 && this._owner.isDrawn()) {
      this._scroll(step);
      NqCommon.setQuickSkipEnd();
      this._hasScrolled = true;
    }
    this._lastY = y;
    this._speed = step;
    this._strayed = Math.max(this._strayed, Math.abs(x - this._pressX), Math.abs(y - this._pressY));
    this._restTimer = SALInterface.SAL_setTimeout(() => {
      this._restTimer = null;
      this._speed = 0;
    }, REST);
  }

  private _release(touch: HostTouch): void {
    if (this.limit === 0 || !this._isPressed) return;
    const isFlick = this._hasScrolled && this._strayed >= TAP_SLACK;
    if (isFlick) this._startGlide();
    NqCommon.setQuickSkipEnd();
    this.cancel();
    // Last, since a tap may bring the next text.
    if (this._strayed < TAP_SLACK) this._owner.onTap(touch);
  }

  /** Each step is a pixel shorter than the one before. */
  private _startGlide(): void {
    const direction = Math.sign(this._speed);
    let speed = Math.abs(this._speed) - 1;
    if (speed <= 0) return;
    this._glide = SALInterface.SAL_setInterval(() => {
      this._scroll(direction * speed);
      speed--;
      if (speed <= 0) this._stopGlide();
    }, GLIDE_STEP);
  }

  /** Scrolls with a finger that moved by so many pixels. */
  private _scroll(pixels: number): void {
    const y = this._viewPort.y + (pixels / WindowStatic.SCREEN_HEIGHT) * GEAR;
    this._viewPort.y = Math.min(Math.max(y, this.limit), 0);
    this._owner.onScroll(this._viewPort.y >= 0);
  }

  private _stopGlide(): void {
    if (this._glide === null) return;
    SALInterface.SAL_clearInterval(this._glide);
    this._glide = null;
  }

  private _stopRest(): void {
    if (this._restTimer === null) return;
    SALInterface.SAL_clearTimeout(this._restTimer);
    this._restTimer = null;
  }
}

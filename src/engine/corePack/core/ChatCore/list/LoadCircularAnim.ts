/*
 * Turns a picture in steps while it is shown and hides it otherwise. The interval's handle is the
 * only play state: playLoading sets it, stopLoading and dispose clear it, so the repeated calls
 * that come with each scroll position change nothing.
 */
import { STATIC_RES } from '../../../../resources/STATIC_RES';
import { across, down } from '../../../../root/designPixels';
import { LSprite } from '../../../../root/LSprite';
import { WindowStatic } from '../../../../root/WindowStatic';
import { SALInterface } from '../../../../sal/SALInterface';

/** Milliseconds from one position to the next, and the degrees between them. */
const TURN_TIME = 100;
/**
 * Twelve steps make a full turn, in 1.2 seconds.
 */
const TURN_ANGLE = 30;

/** The wheel that turns above the first message while earlier ones are being fetched. */
export class LoadCircularAnim extends LSprite {
  private readonly _wheel = new LSprite();
  private _interval: number | null = null;

  constructor() {
    super();
    this.visible = false;
    this.addChild(this._wheel);
    this._wheel.scale = WindowStatic.BASE_RATIO_SCALE;
    // Listens before the source is set, so that a picture that comes at once is placed too.
    this._wheel.addEventListener(LSprite.LOAD_COMPLETE, this._place, this);
    this._wheel.src = STATIC_RES.get('engine/弹窗/1080图/公共资源/loading-black-8.png');
  }

  get isPlay(): boolean {
    return this._interval !== null;
  }

  playLoading(): void {
    if (this.isPlay || this._isDispose) return;
    let angle = 0;
    this._interval = SALInterface.SAL_setInterval(() => {
      angle += TURN_ANGLE;
      this._wheel.rotate(angle);
    }, TURN_TIME);
    this.visible = true;
  }

  stopLoading(): void {
    if (!this.isPlay) return;
    this._endTurning();
    this.visible = false;
  }

  override dispose(): void {
    if (this._isDispose) return;
    // The interval would otherwise go on turning a disposed wheel.
    this._endTurning();
    super.dispose();
  }

  /** Centred, right above the content. */
  private _place(): void {
    const { width, height } = this._wheel;
    this.x = (1 - across(width)) / 2;
    // The content begins at 0, so minus the wheel's height puts its lower edge there.
    this.y = -down(height);
  }

  private _endTurning(): void {
    SALInterface.SAL_clearInterval(this._interval);
    this._interval = null;
  }
}

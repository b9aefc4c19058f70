import { down } from '../../../root/designPixels';
import { LSprite } from '../../../root/LSprite';
import { Tween } from '../../../root/Tween';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import type { BarLook } from './barLook';
import { FadeQueue } from './FadeQueue';

/** How the bar stands, as saves know it. */
export const ProgressStatue = { NormalIn: 0, NormalOut: 1, Fadeing: 2, Outing: 3 } as const;

type Status = (typeof ProgressStatue)[keyof typeof ProgressStatue];

const { NormalIn, NormalOut, Fadeing, Outing } = ProgressStatue;

/** Milliseconds of the host's time. */
const HIDE_DELAY = 1000;
/** Milliseconds of a fade that nobody is to see. */
export const AT_ONCE = 1;

/** Whether a saved bar is on show. */
export const isShownIn = (status: unknown): boolean => status === NormalIn || status === Fadeing;

/** How the value bar comes and goes: it stays while the story holds it, else it goes with a tap, or by itself. */
export class BarPresence {
  private _look!: BarLook;
  private _status: Status | null = null;
  private _isHeld = false;
  /** A scene is open, whose taps the bar must not take. */
  private _isOverScene = false;
  private readonly _fades: FadeQueue;
  private _slide?: Tween;
  private _hideTimer?: number;
  /** Takes the taps while the bar can be tapped away. */
  private readonly _mask = new LSprite();

  constructor(private readonly _bar: LSprite) {
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_X } = WindowStatic;
    this._fades = new FadeQueue(_bar);
    this._mask.resizeWidthHeight(SCREEN_WIDTH, SCREEN_HEIGHT);
    this._mask.x = -BASE_RATIO_X;
    this._mask.addEventListener(LSprite.CLICK, () => this.leave());
    _bar.addChild(this._mask);
  }

  get status(): Status | null {
    return this._status;
  }

  get isHeld(): boolean {
    return this._isHeld;
  }

  /** The bar has been built anew: it's hidden until somebody wants it. */
  begin(look: BarLook): void {
    this._look = look;
    this._mask.y = -this._shownTop;
    this.stay();
    this.hold(false);
    this._place(false);
    this._status = null;
  }

  /** While the story holds the bar nobody else hides it. */
  hold(isHeld: boolean): void {
    this._isHeld = isHeld;
    this._mask.mouseEnable = !isHeld;
  }

  /** Calls back once the bar is on show. */
  come(done?: () => void, isForced = false): void {
    // In fast-forward only what the story wants on show is seen.
    if (NqCommon.isQuickSkip && !this._isHeld && !isForced) this._stand(false, done);
    else if (NqCommon.isQuickSkip || isShownIn(this._status)) this.show(done);
    else {
      if (!this._fades.isRunning) this._bar.alpha = 0;
      this._slideTo(this._shownTop);
      this._status = Fadeing;
      if (NqCommon.bAutoPlayStory) this.stay();
      this._fades.add(1, this._fadeTime, () => {
        if (this._status === Fadeing) this._status = NormalIn;
        done?.();
      });
    }
  }

  /** Puts the bar on show at once. */
  show(done?: () => void): void {
    this._stand(true, done);
  }

  /** Unless the story holds the bar. The callback doesn't wait for the fade, which takes `time` ms. */
  leave(done?: () => void, time = this._fadeTime): void {
    if (this._status === Outing) {
      this._stand(false, done);
      return;
    }
    if (this._isHeld) return;
    this._slideTo(this._hiddenTop);
    this._status = Outing;
    this._fades.add(0, time, () => {
      if (this._status === Outing) this._status = NormalOut;
    });
    done?.();
  }

  leaveSoon(): void {
    this.stay();
    this._hideTimer = SALInterface.SAL_setTimeout(() => {
      this._hideTimer = undefined;
      this.leave();
    }, HIDE_DELAY);
  }

  /** It doesn't go by itself, after all. */
  stay(): void {
    SALInterface.SAL_clearTimeout(this._hideTimer);
    this._hideTimer = undefined;
  }

  /** Nobody taps the bar away any more: once it's `atRest`, it goes by itself. */
  leaveAlone(atRest: boolean): void {
    const isLeft = atRest && this._status === NormalIn && !this._isHeld;
    if (isLeft && this._hideTimer === undefined) this.leaveSoon();
  }

  /** Called once per frame: over a scene the taps aren't for the bar. */
  standOver(isOverScene: boolean, atRest: boolean): void {
    if (isOverScene !== this._isOverScene) {
      this._isOverScene = isOverScene;
      this._mask.mouseThrough = isOverScene;
    }
    if (isOverScene) this.leaveAlone(atRest);
  }

  dispose(): void {
    this.stay();
    this._fades.clear();
  }

  private get _shownTop(): number {
    return down(this._look.y) + WindowStatic.BASE_RATIO_Y;
  }

  private get _hiddenTop(): number {
    return this._shownTop + down(this._look.progressAni.aniMoveY);
  }

  private get _fadeTime(): number {
    return NqCommon.isQuickSkip ? AT_ONCE : this._look.progressAni.fadeInTime;
  }

  private _slideTo(top: number): void {
    this._slide?.remove();
    this._slide = Tween.get(this._bar).to({ y: top }, this._fadeTime);
  }

  /** Puts the bar there at once; answers what waited for fades that are dropped now. */
  private _place(isShown: boolean): (() => void)[] {
    this._slide?.remove();
    this._slide = undefined;
    const waiting = this._fades.clear();
    this._bar.y = isShown ? this._shownTop : this._hiddenTop;
    this._bar.alpha = isShown ? 1 : 0;
    this._bar.visible = isShown;
    return waiting;
  }

  private _stand(isShown: boolean, done?: () => void): void {
    const waiting = this._place(isShown);
    this._status = isShown ? NormalIn : NormalOut;
    for (const each of waiting) each();
    done?.();
  }
}

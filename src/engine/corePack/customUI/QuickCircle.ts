/*
 * Turns a resting finger into fast-forward. Notices of press and move keep the finger's position,
 * a start notice shows the ring, and a timer lengthens the arc until it closes and
 * `NqCommon.drawCircleEnd` is called. A start without a press before it is ignored. Lifting,
 * cancelling and an active system scene all end in `circleUp`, which hides the ring, stops the
 * timer and turns fast-forward off. The ring stays visible once it's full, so the check in
 * `__update` also covers the time of skipping.
 */
import type { HostTouch } from '../../../../host/HostApi';
import { STATIC_RES } from '../../resources/STATIC_RES';
import { LSprite } from '../../root/LSprite';
import { WindowStatic } from '../../root/WindowStatic';
import { NqCommon } from '../../sal/NqCommon';
import { SALInterface } from '../../sal/SALInterface';
import { SYSInterface } from '../../sal/SYSInterface';
import { atLeisure } from '../../utils/leisure';

/** In design pixels. */
const RADIUS = 100;
const BASE_COLOUR = [221, 221, 221, 255] as const;
const ARC_COLOUR = [75, 133, 255, 255] as const;
/** The label is so many times narrower than the screen. */
const LABEL_PART = 5.5;

/** Degrees; the arc runs from the top with falling angles. */
const TOP = 90;
/**
 * One full turn below the top: 90 - 360.
 */
const FULL = -270;
/**
 * Degrees for each tick: from 89 down to -270 takes 18 ticks, about 300 ms.
 */
const STEP = 20;
const STEP_TIME = 1000 / 60;

/** Fills up around a finger that rests on the story, and turns fast-forward on until the finger is lifted. */
export class QuickCircle extends LSprite {
  /**
   * Taken once when the ring is made; a later change of the scale doesn't reach it.
   */
  private readonly _circleRadius = RADIUS * WindowStatic.BASE_RATIO_SCALE;
  private readonly _maskUrl = STATIC_RES.get('./engine/quickSkip/mask.png');
  private readonly _base = new LSprite();
  private readonly _progressView = new LSprite();
  private readonly _label = new LSprite();
  private _interval?: number;
  private _mouseDown = false;
  private _touch: HostTouch = { x: 0, y: 0 };

  constructor() {
    super();
    this.visible = false;
    // Drawn ahead of the first press if there is time; `startAni` makes up for it otherwise.
    atLeisure(() => this._initCircle());
    const { observer } = NqCommon;
    observer.watch('startDrawCircle', this.startAni, this);
    observer.watch('topLayerDown', this.circleDown, this);
    observer.watch('topLayerMove', this.circleMove, this);
    observer.watch('topLayerUp', this.circleUp, this);
    observer.watch('topLayerCancel', this.circleUp, this);
  }

  circleDown(touch: HostTouch): void {
    this._mouseDown = true;
    this.circleMove(touch);
  }

  /**
   * Runs before the ring is seen, too, so that it appears where the finger is by then.
   */
  circleMove(touch: HostTouch): void {
    this._touch = touch;
    this.refreshPos();
  }

  circleUp(): void {
    this._mouseDown = false;
    this.visible = false;
    this._stopFilling();
    if (NqCommon.isQuickSkip) NqCommon.isQuickSkip = false;
  }

  /** Lies around the finger, the label above it. */
  refreshPos(): void {
    // The position is that of the upper left corner, as a part of the screen: a finger at 500 with
    // a radius of 100 on a width of 1080 gives 400 / 1080, about 0.37.
    this.x = (this._touch.x - this._circleRadius) / WindowStatic.SCREEN_WIDTH;
    this.y = (this._touch.y - this._circleRadius) / WindowStatic.SCREEN_HEIGHT;
  }

  /** Begins to fill, from empty. */
  startAni(): void {
    // The finger may be gone by the time the start is announced; a ring shown then would have no
    // lift to end it.
    if (SYSInterface.sys_isActive() || NqCommon.stopQuick || !this._mouseDown) return;
    this._initCircle();
    let end = TOP - 1;
    this._drawArc(end);
    this.visible = true;
    // A timer still running from an earlier start would lose its handle and go on drawing.
    this._stopFilling();
    this._interval = SALInterface.SAL_setInterval(() => {
      // The 17th tick reaches -251; the 18th would be -271 and is held at -270, so the arc doesn't
      // overlap itself.
      end = Math.max(end - STEP, FULL);
      this._drawArc(end);
      if (end > FULL) return;
      this._stopFilling();
      NqCommon.drawCircleEnd();
    }, STEP_TIME);
  }

  override __update(): void {
    super.__update();
    // `circleUp` hides the ring, so this runs once for each time it is shown.
    if (this.visible && SYSInterface.sys_isActive()) this.circleUp();
  }

  override dispose(): void {
    if (this._isDispose) return;
    this._stopFilling();
    const { observer } = NqCommon;
    observer.removeWatch('startDrawCircle', this.startAni);
    observer.removeWatch('topLayerDown', this.circleDown);
    observer.removeWatch('topLayerMove', this.circleMove);
    observer.removeWatch('topLayerUp', this.circleUp);
    observer.removeWatch('topLayerCancel', this.circleUp);
    super.dispose();
  }

  /** Draws what stands still, once. */
  private _initCircle(): void {
    // The leisure call may come after the ring's end, or after `startAni` has already drawn the
    // parts.
    if (this._isDispose || this._base.parent) return;
    const { _base, _progressView, _label, _circleRadius } = this;
    _base.drawCircle(_circleRadius, 0, 360, BASE_COLOUR);
    _base.setMask(this._maskUrl);
    // Listens before the source is set, so that the end of loading can't be missed.
    _label.addEventListener(LSprite.LOAD_COMPLETE, () => this._placeLabel());
    _label.src = STATIC_RES.get('./engine/quickSkip/faster.png');
    // The order is the stacking: the arc covers the grey disc.
    for (const part of [_base, _progressView, _label]) this.addChild(part);
  }

  private _placeLabel(): void {
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    const { _label } = this;
    // Without a width the scale would be a division by zero.
    if (!_label.width) return;
    const scale = SCREEN_WIDTH / LABEL_PART / _label.width;
    _label.scale = scale;
    // Centres the label on the ring: half its scaled width to the left of the radius. The negative
    // y below lifts it by its own height, so its lower edge touches the ring's top.
    _label.x = (this._circleRadius - (_label.width * scale) / 2) / SCREEN_WIDTH;
    _label.y = (-_label.height * scale) / SCREEN_HEIGHT;
  }

  private _drawArc(end: number): void {
    this._progressView.drawCircle(this._circleRadius, TOP, end, ARC_COLOUR);
    this._progressView.setMask(this._maskUrl);
  }

  private _stopFilling(): void {
    SALInterface.SAL_clearInterval(this._interval);
    this._interval = undefined;
  }
}

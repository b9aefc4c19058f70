/*
 * Draws a round gauge with a percentage, a number or a section name in its middle, and moves it
 * step by step from one value to the next. `init` has to run first, since it sets the look, the
 * style and the limits that all drawing and measuring rely on. An incoming value is turned into a
 * share of the way between the limits and queued; an interval then moves the ring there, and the
 * next share starts from where the last one ended. One instance is shared until it's disposed.
 */
import { STATIC_RES } from '../../../resources/STATIC_RES';
import { across, down } from '../../../root/designPixels';
import { LSprite } from '../../../root/LSprite';
import { PublicWatch } from '../../../root/PublicWatch';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import { upper } from '../../../upper';
import { UIData } from '../../file/UIData';
import type { BarLook, GaugeLook } from './barLook';
import { ProgressText } from './ProgressText';

/**
 * What stands in the middle. A missing, zero or non-numeric `menu_show_type` falls back to this
 * style.
 */
const PERCENT = 0;
const NUMBER = 1;
const NAME = 2;

/** Milliseconds. */
const TICK = 17;
/** Each tick covers so much of the way that is left, but no less than the shortest step. */
const PART = 17;
/**
 * A share, so half a percent. It's also how near to either end `_show` takes the ring for empty or
 * full.
 */
const SHORTEST = 0.005;

const WHITE = [255, 255, 255, 255];
/** Degrees; the ring begins at the top. */
const TOP = 90;

/** How the row of digits stands, by their number: shifted by so many digits and design pixels, and scaled. */
const ROWS = [
  { shift: -1.25, lowered: 0, scale: 1 },
  { shift: -0.75, lowered: 0, scale: 1 },
  { shift: -0.15, lowered: 3, scale: 0.85 },
];

/** A small ring among the buttons that fills with the value bar's value. A tap on it shows the bar. */
export class CircleProgress extends LSprite {
  private static _instance: CircleProgress | null = null;

  private readonly _maskUrl = STATIC_RES.get('./engine/quickSkip/mask.png');
  private readonly _circle = new LSprite();
  private readonly _ring = new LSprite();
  private readonly _row = new LSprite();
  /** Units, tens, hundreds. */
  private readonly _digits = [new LSprite(), new LSprite(), new LSprite()];
  /**
   * Unset until `init`; `updateProgress` does nothing before that.
   */
  private _look!: GaugeLook;
  private _style = PERCENT;
  private _text?: ProgressText;
  private _max = 100;
  private _min = 0;
  /** The share that the ring has reached, and those still to come. */
  private _reached = 0;
  /**
   * The share on its way stays first until it's reached, so a length of 1 right after a push means
   * that nothing was running.
   */
  private _waiting: number[] = [];
  /**
   * One flag for the whole queue: a later value that isn't animated also cuts short the one on its
   * way.
   */
  private _isAnimated = true;
  private _interval: number | undefined;

  static get instance(): CircleProgress {
    CircleProgress._instance ??= new CircleProgress();
    return CircleProgress._instance;
  }

  /** Builds the gauge of the work's bar, once that is built. */
  init(): void {
    PublicWatch.instance.observe.notice('loadAssets', [this._maskUrl]);
    const { value_area, menu_area } = upper.dataProgressMgr!.progressData!;
    this._look = (UIData.progress_ui as BarLook).circleProgressView;
    this._style = Number(menu_area?.menu_show_type) || PERCENT;
    this.reSetMaxValue(Number(value_area.max_value), Number(value_area.min_value));
    this._addCircle();
    if (this._style === PERCENT) this._addDigits();
    if (this._style === NUMBER || this._style === NAME) this._addText();
  }

  /** Shows a value, with what stands in the middle: the value as it's told to the reader, or its section. */
  updateProgress(value: number, isAnimated: boolean, shownValue: number, name: string): void {
    if (!this._look) return;
    this._isAnimated = isAnimated;
    if (this._style === NAME) this._text!.setText(name);
    else if (this._style === NUMBER && !isAnimated) this._text!.setNumber(shownValue);
    else if (this._style === NUMBER) {
      this._text!.setAnim(shownValue);
      this._text!.exeAnim();
    }
    const share = (value - this._min) / (this._max - this._min);
    // Limits of -50 and 150 make a value of 50 the share (50 + 50) / 200 = 0.5. Rounding to
    // hundredths keeps the ring in step with the whole percent, and lets `_goTo` find equal shares
    // by plain comparison.
    this._waiting.push(Math.min(Math.round(share * 100) / 100, 1));
    if (this._waiting.length === 1) this._runNext();
  }

  /** The next value is measured by other limits. */
  reSetMaxValue(max: number, min: number): void {
    // Limits given the wrong way round are put in order. Shares already queued keep the measure
    // they were taken with.
    this._max = Math.max(max, min);
    this._min = Math.min(max, min);
  }

  override dispose(): void {
    if (this._isDispose) return;
    // A tick left running would go on drawing on a disposed sprite.
    SALInterface.SAL_clearInterval(this._interval);
    if (CircleProgress._instance === this) CircleProgress._instance = null;
    super.dispose();
  }

  private _addCircle(): void {
    const { src, circleInfo } = this._look;
    const ground = new LSprite();
    ground.scale = WindowStatic.BASE_RATIO_SCALE;
    ground.setAtlas(WindowStatic.PLAY_COMMON_UI, [src.x, src.y, src.w, src.h]);
    this._ring.x = across(circleInfo.padding);
    this._drawRing(0);
    this._circle.addChild(ground);
    this._circle.addChild(this._ring);
    this.addChild(this._circle);
    if (NqCommon.isRealView) return;
    this._circle.mouseEnable = true;
    this._circle.addEventListener(LSprite.CLICK, () => upper.dataProgressMgr?.fadeIn());
  }

  private _addDigits(): void {
    const { percent_src } = this._look;
    const cell = this._digitWidth;
    for (const [at, digit] of this._digits.entries()) {
      // Units come first in the list but stand rightmost: with cells 20 wide the offsets are 40,
      // 20 and 0 before the division.
      digit.x = ((2 - at) * cell) / WindowStatic.SCREEN_WIDTH;
      this._row.addChild(digit);
    }
    if (percent_src) {
      const sign = new LSprite();
      const { x, y, h } = percent_src;
      sign.x = (3 * cell) / WindowStatic.SCREEN_WIDTH;
      sign.setAtlas(WindowStatic.PLAY_COMMON_UI, [x, y, cell, h]);
      this._row.addChild(sign);
    }
    this._circle.addChild(this._row);
    this._showPercent(0);
  }

  private _addText(): void {
    const { src } = this._look;
    this._text = new ProgressText();
    this.addChild(this._text);
    this._text.setCenter(across(src.w) / 2, down(src.h - 17) / 2);
    // The first section's name stands there until a value arrives.
    if (this._style === NAME) this._text.setText(upper.dataProgressMgr!.getSectionName(0));
  }

  private get _digitWidth(): number {
    // The digits 0 to 9 lie side by side in equal cells, so a digit's picture begins at its own
    // value times this width.
    return this._look.numberInfo.src.w / 10;
  }

  private _showPercent(share: number): void {
    if (this._style !== PERCENT) return;
    // Reversed to match the order of `_digits`: 0.42 gives "2", "4", which takes the second of
    // `ROWS` and leaves the hundreds transparent.
    const digits = [...String(Math.round(share * 100))].reverse();
    const row = ROWS[digits.length - 1];
    if (!row) return;
    const { src, numberInfo } = this._look;
    const { x, y, h } = numberInfo.src;
    const cell = this._digitWidth;
    for (const [at, sprite] of this._digits.entries()) {
      const digit = digits[at];
      sprite.alpha = digit ? 1 : 0;
      if (digit) sprite.setAtlas(WindowStatic.PLAY_COMMON_UI, [x + Number(digit) * cell, y, cell, h]);
    }
    // Centres all three cells, then shifts for the empty ones in front: with `src.w` 100 and cells
    // of 20, two digits give 20 - 15 = 5.
    this._row.x = across((src.w - 3 * cell) / 2 + row.shift * cell);
    this._row.y = down((src.w - h - 8) / 2 + row.lowered);
    this._row.scale = WindowStatic.BASE_RATIO_SCALE * numberInfo.scale * row.scale;
  }

  /** One value after the other, each to its end. */
  private _runNext(): void {
    if (this._waiting.length === 0) return;
    const target = this._waiting[0];
    this._goTo(target, () => {
      // Must be set before the next share starts, as `_goTo` sets out from it.
      this._reached = target;
      this._waiting.shift();
      this._runNext();
    });
  }

  private _goTo(target: number, done: () => void): void {
    const start = this._reached;
    if (target === start) {
      done();
      return;
    }
    const finish = () => {
      // The last step may overshoot, so the exact target is drawn at the end.
      this._show(target);
      done();
    };
    if (!this._isAnimated) {
      finish();
      return;
    }
    // In fast-forward the first tick already ends the way, and shares queued behind it are then
    // shown without an interval.
    this._isAnimated = !NqCommon.isQuickSkip;
    let current = start;
    const isThere = () => (start < target ? current >= target : current <= target);
    this._interval = SALInterface.SAL_setInterval(() => {
      if (isThere() || !this._isAnimated) {
        SALInterface.SAL_clearInterval(this._interval);
        this._interval = undefined;
        finish();
        return;
      }
      // From 0 to 0.5 the first step is 0.5 / 17, about 0.029; once less than 0.085 is left, the
      // steps stay at 0.005, so the target is surely reached.
      const step = Math.max(Math.abs(current - target) / PART, SHORTEST);
      current += start < target ? step : -step;
      this._show(current);
    }, TICK);
  }

  private _show(share: number): void {
    this._drawRing(share >= 1 - SHORTEST ? 360 : share <= SHORTEST ? 0 : Math.round(share * 360));
    this._showPercent(share);
  }

  private _drawRing(angle: number): void {
    const { src, circleInfo } = this._look;
    const radius = Math.floor(((src.w - 2 * circleInfo.padding) / 2) * WindowStatic.BASE_RATIO_SCALE);
    this._ring.drawCircle(radius, TOP, TOP - angle, WHITE);
    this._ring.setMask(this._maskUrl);
  }
}

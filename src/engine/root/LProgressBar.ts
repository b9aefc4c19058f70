import type { HostTouch } from '../../../host/HostApi';
import { SALInterface } from '../sal/SALInterface';
import { across, down } from './designPixels';
import { LEventListener } from './LEventListener';
import { type Insets, LSprite } from './LSprite';
import { WindowStatic } from './WindowStatic';

/** The length and height of a bar without pictures. */
const BARE_SIZE = 100;
/** The knob overhangs either end of the bar by this much less than half its width, in picture pixels. */
const KNOB_INSET = 10 / 2 + 3;

type Rectangle = readonly number[] | null;

/**
 * A horizontal slider for a value from 0 to 100: a background, a fill as long as the value, and perhaps a knob
 * for the reader to drag. Lengths are picture pixels.
 */
export class LProgressBar extends LEventListener {
  static readonly RES_LOAD_COMPLETE = 'resLoadComplete';
  /** On every step of a drag. */
  static readonly DRAW_BAR = 'drawBar';
  /** Whenever the value is set to 100 or more. */
  static readonly PROGRESS_ALL = 'progressAll';

  progressBg: LSprite | null;
  progressSkin: LSprite | null;
  progressBar: LSprite | null;
  maxWith = BARE_SIZE;
  maxHeight = BARE_SIZE;
  /** Whether there is a knob. */
  isBar = false;

  private _value = 0;
  private _fillInsets: Insets = [1, 1, 1, 1];
  private _isPressed = false;
  private _isLoaded = false;
  /** A value was set before there was a fill to stretch. */
  private _isWaiting = false;

  /** The size comes from the pictures. */
  constructor(_width?: number, _height?: number) {
    super();
    this.progressBg = this._addPart();
    this.progressSkin = this._addPart();
    this.progressBar = this._addPart();
  }

  barDown(slider: unknown, touch: HostTouch): void {
    this._isPressed = true;
    this.barMove(slider, touch);
  }

  barUp(): void {
    this._isPressed = false;
  }

  mouseOut(): void {
    this._isPressed = false;
  }

  /** One step of a drag. At the bar's end and beyond the value stays as it was. */
  barMove(_slider: unknown, touch: HostTouch): void {
    if (!this._isPressed) return;
    const distance = touch.x - this.localToGlobal().x;
    const length = this.maxWith * WindowStatic.BASE_RATIO_SCALE;
    if (distance < length) this.value = (distance / length) * 100;
    this.dispatch(LProgressBar.DRAW_BAR);
  }

  /** Whole pictures, or rectangles x, y, width, height of atlases; a slider without a knob only displays. */
  setSkin(
    bgSrc: string,
    bgOption: Rectangle | undefined,
    skinSrc: string,
    skinOption: Rectangle | undefined,
    barSrc?: string | null,
    barOption?: Rectangle,
  ): void {
    this._isLoaded = false;
    this.isBar = Boolean(barSrc);
    this._setPicture(this.progressBg, bgSrc, bgOption);
    this._setPicture(this.progressSkin, skinSrc, skinOption);
    if (barSrc) this._setPicture(this.progressBar, barSrc, barOption);
  }

  /** Stretches the background, and from now on the fill, by these insets. */
  sizeGridProgress(insets: Insets, width: number, height: number): void {
    this._fillInsets = insets;
    this.maxHeight = height;
    this.maxWith = width;
    this.progressBg?.sizeGrid(insets, width, height);
  }

  get value(): number {
    return this._value;
  }

  set value(value: number) {
    this._value = Math.min(value, 100);
    if (value >= 100) this.dispatch(LProgressBar.PROGRESS_ALL);
    if (this._isLoaded) this._draw();
    else this._isWaiting = true;
  }

  isLoadAll(): void {
    const { progressBg, progressSkin, progressBar } = this;
    if (!progressBg?.loadComplete || !progressSkin?.loadComplete || !progressBar) return;
    if (this.isBar && !progressBar.loadComplete) return;
    const knobHeight = progressBar.height;
    this._isLoaded = true;
    this.maxHeight = knobHeight * WindowStatic.BASE_RATIO_SCALE;
    this.maxWith = progressBg.width;
    const y = down((knobHeight - progressBg.height) / 2);
    progressBg.y = y;
    progressSkin.y = y;
    if (this._isWaiting) this._draw();
    this._isWaiting = false;
    this.dispatch(LProgressBar.RES_LOAD_COMPLETE);
    if (this.isBar && !this._isDispose) this._takeDrags(progressBar);
  }

  override dispose(): void {
    if (this._isDispose) return;
    this._value = 0;
    this._isLoaded = false;
    this.progressBg?.dispose();
    this.progressSkin?.dispose();
    this.progressBar?.dispose();
    super.dispose();
  }

  private _addPart(): LSprite {
    const part = new LSprite();
    part.scale = WindowStatic.BASE_RATIO_SCALE;
    part.addEventListener(LSprite.LOAD_COMPLETE, this.isLoadAll, this);
    this.addChild(part);
    return part;
  }

  private _setPicture(part: LSprite | null, src: string, option?: Rectangle): void {
    if (!part) return;
    if (option) part.setAtlas(src, option);
    else part.src = src;
  }

  /** Stretches the fill and puts the knob on its end. */
  private _draw(): void {
    const { progressSkin, progressBar, maxWith } = this;
    if (!progressSkin || !progressBar) return;
    const fill = (maxWith * this._value) / 100;
    const halfKnob = progressBar.width / 2;
    let center = fill;
    if (fill < halfKnob) center = halfKnob - KNOB_INSET;
    else if (fill > maxWith - halfKnob) center = maxWith - halfKnob + KNOB_INSET;
    progressBar.x = across(center);
    // No picture can be stretched to nothing.
    progressSkin.visible = fill > 0;
    if (fill > 0) progressSkin.sizeGrid(this._fillInsets, fill, progressSkin.height);
  }

  /** Makes the bar's area draggable; pictures can load again, but one handler of a kind is enough. */
  private _takeDrags(knob: LSprite): void {
    const { container } = this;
    this.resizeWidthHeight(this.maxWith * WindowStatic.BASE_RATIO_SCALE, this.maxHeight);
    SALInterface.SAL_removeTouchUp(container, this.barUp, this);
    SALInterface.SAL_removeTouchMove(container, this.barMove, this);
    SALInterface.SAL_removeTouchDown(container, this.barDown, this);
    SALInterface.SAL_removeTouchCancel(container, this.mouseOut, this);
    SALInterface.SAL_addTouchUp(container, this.barUp, this, this);
    SALInterface.SAL_addTouchMove(container, this.barMove, this, this);
    SALInterface.SAL_addTouchDown(container, this.barDown, this, this);
    SALInterface.SAL_addTouchCancel(container, this.mouseOut, undefined, this);
    // Its position is its centre.
    knob.setAnchor(0.5, 0);
  }
}

import { TapWatch } from '../../engine/root/TapWatch';
import { wallTime } from '../../engine/sal/wallTime';
import { SALInterface } from '../sal/SALInterface';
import { SystemViewStatic } from '../tool/SystemViewStatic';
import { Container } from './Container';
import type { CultivateDisplayObject, Point } from './CultivateDisplayObject';

const IDLE = 0;
const PRESSED = 1;
const DRAGGING = 2;

/** Milliseconds between glide steps, and the longest that a last drag may have taken to glide on. */
const GLIDE_STEP = 16;
const QUICK = 100;
/** A touch that ends a slower glide still is a tap; in pixels a step. */
const BARELY_MOVING = 4;

/** Where a finger was, in screen pixels along the axis that counts, and when. */
interface Trace extends Point {
  time: number;
}

const blank = (): Trace => ({ x: -1, y: -1, time: -1 });

/**
 * A layer that drags what lies beneath it along one axis. It owns nothing of that, clips nothing, and lets touches
 * through, so that buttons in the content still take their taps. As soon as a touch is a drag, it's the layer's alone:
 * nothing is bought by scrolling.
 */
export class ScrollView extends Container {
  $touchStatus = IDLE;
  protected _content: CultivateDisplayObject | null = null;
  private _orientation = 'horizontal';
  private readonly _oldPos = blank();
  private readonly _newPos = blank();
  /** What a glide keeps of its speed with every step, and the pixels a step at which it ends. */
  private readonly _initSpeed = 0.96;
  private readonly _minSpeed = 0.5;
  private _interval: number | null = null;
  /** Of the present glide, or the last one, in pixels a step. */
  private _speed = 0;
  private readonly _tap = new TapWatch();

  constructor() {
    super();
    this.mouseThrough = true;
    this.touchDown(this._onDown, this);
    this.touchMove(this._onMove, this);
    this.touchUp(this._onUp, this);
    this.touchCancel(this._onCancel, this);
  }

  get content(): CultivateDisplayObject | null {
    return this._content;
  }

  /** What is moved; it stays where it is in the tree. */
  set content(content: CultivateDisplayObject | null) {
    this._content = content;
  }

  get orientation(): string {
    return this._orientation;
  }

  set orientation(orientation: string) {
    this._orientation = orientation;
  }

  private get _isHorizontal(): boolean {
    return this._orientation === 'horizontal';
  }

  private get _isVertical(): boolean {
    return this._orientation === 'vertical';
  }

  /** Whether it glides so fast that a touch only stops it. */
  get isGliding(): boolean {
    return this._interval !== null && this._speed > BARELY_MOVING;
  }

  // Moving: each answers true when the content has come to an end

  moveX(step: number): boolean {
    const { _content: content } = this;
    if (!content) return true;
    const { width } = content;
    // Content as wide as the view still goes back to its start.
    const move = within(content.x, step, width, this.width, width >= this.width);
    if (move.place !== content.x) content.x = move.place;
    return move.isAtEnd;
  }

  moveY(step: number): boolean {
    const { _content: content } = this;
    if (!content) return true;
    const { height } = content;
    const move = within(content.y, step, height, this.height, height > this.height);
    if (move.place !== content.y) content.y = move.place;
    return move.isAtEnd;
  }

  moveToX(x: number): void {
    if (this._content) this._content.x = x;
  }

  moveToY(y: number): void {
    if (this._content) this._content.y = y;
  }

  moveToTop(): void {
    this.moveToY(0);
  }

  /** Content that fits stays at its start. */
  moveToBottom(): void {
    if (!this._content) return;
    if (this._isVertical) this.moveToY(Math.min(this.height - this._content.height, 0));
    else this.moveToX(Math.min(this.width - this._content.width, 0));
  }

  /** Whether the content has become so short that it leaves room behind its end, though some of it is out of view. */
  needRefreshToBottom(): boolean {
    const { _content: content } = this;
    if (!content) return false;
    if (this._isVertical) return content.y < 0 && content.height + content.y < this.height;
    return content.x < 0 && content.width + content.x < this.width;
  }

  resetStatus(): void {
    this.$touchStatus = IDLE;
    Object.assign(this._oldPos, blank());
    Object.assign(this._newPos, blank());
  }

  clearTween(): void {
    if (this._interval !== null) SALInterface.SAL_clearInterval(this._interval);
    this._interval = null;
  }

  override dispose(): void {
    this.resetStatus();
    this.clearTween();
    this._content = null;
    super.dispose();
  }

  // Touches

  private _onDown(touch: Point): void {
    this._tap.press(touch, this.isGliding);
    this._letTouchesThrough(this._tap.isTap);
    this.clearTween();
    this.$touchStatus = PRESSED;
    this._trace(this._newPos, touch);
    Object.assign(this._oldPos, this._newPos);
  }

  private _onMove(touch: Point): void {
    if (this.$touchStatus === IDLE) return;
    this.$touchStatus = DRAGGING;
    this._tap.follow(touch);
    if (!this._tap.isTap) this._letTouchesThrough(false);
    Object.assign(this._oldPos, this._newPos);
    this._trace(this._newPos, touch);
    this._drag();
  }

  private _onUp(touch: Point): void {
    this._letTouchesThrough(true);
    if (this.$touchStatus === IDLE) return;
    this.$touchStatus = IDLE;
    this._trace(this._newPos, touch);
    if (!this._moveTween()) this._drag();
  }

  private _onCancel(): void {
    this._letTouchesThrough(true);
    this.resetStatus();
  }

  /** What lies beneath loses a touch that it can no longer see, and takes it for no tap. */
  private _letTouchesThrough(isTap: boolean): void {
    SALInterface.SAL_setElementBlockTouch(this._node, !isTap);
  }

  private _trace(trace: Trace, { x, y }: Point): void {
    if (this._isHorizontal) trace.x = x;
    else trace.y = y;
    trace.time = wallTime();
  }

  /** Screen pixels for each pixel of the content. */
  protected get _pixelScale(): number {
    return SystemViewStatic.BASE_RATIO_SCALE;
  }

  private _drag(): void {
    this.moveX((this._newPos.x - this._oldPos.x) / this._pixelScale);
    this.moveY((this._newPos.y - this._oldPos.y) / this._pixelScale);
  }

  /** Lets the content glide on after a quick drag. */
  private _moveTween(): boolean {
    const { time, x, y } = this._newPos;
    if (time <= 0 || time - this._oldPos.time > QUICK) return false;
    let speedX = x - this._oldPos.x;
    let speedY = y - this._oldPos.y;
    this._speed = Math.max(Math.abs(speedX), Math.abs(speedY));
    const slowDown = (speed: number, move: (step: number) => boolean) => {
      if (Math.abs(speed) <= this._minSpeed) return 0;
      const next = speed * this._initSpeed;
      return move.call(this, next) ? 0 : next;
    };
    this._interval = SALInterface.SAL_setInterval(() => {
      speedY = slowDown(speedY, this.moveY);
      speedX = slowDown(speedX, this.moveX);
      this._speed = Math.max(Math.abs(speedX), Math.abs(speedY));
      if (this._speed === 0) this.clearTween();
    }, GLIDE_STEP);
    return true;
  }
}

/** Where a step takes a content that lies along a view, and whether that's the end of the way. */
function within(place: number, step: number, length: number, view: number, isLonger: boolean) {
  const next = place + step;
  if (step >= 0) {
    if (place >= 0) return { place, isAtEnd: true };
    return { place: Math.min(next, 0), isAtEnd: next >= 0 };
  }
  if (isLonger) {
    const isAtEnd = length + next <= view;
    return { place: isAtEnd ? view - length : next, isAtEnd };
  }
  if (place < 0) return { place, isAtEnd: true };
  return { place: Math.max(next, 0), isAtEnd: next <= 0 };
}

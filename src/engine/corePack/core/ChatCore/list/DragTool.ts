import { WindowStatic } from '../../../../root/WindowStatic';
import { wallTime } from '../../../../sal/wallTime';

/** How far a content can be pulled down, in design pixels. */
const GREATEST_PULL = 200;
/** A pull that comes this close to the greatest one asks for earlier messages. */
const PULL_TOLERANCE = 20;

/** Milliseconds: its last moves tell how fast a finger is; one that has rested before it lifts flings nothing. */
const LAST_MOVES = 80;
const REST = 50;
/** Two moves may come closer together than a finger can be followed. */
const SHORTEST_WAY = 16;
/** Pixels a millisecond to pixels a frame. */
const FLING = 20;
/** Design pixels a frame: the hastiest thumb flings two screens far, and not to the beginning of a long chat. */
const GREATEST_SPEED = 90;

/** The first step back to a resting place, of the way that is left, and how the steps shrink. */
const FIRST_STEP = 1 / 10;
const STEP_DECAY = 19 / 20;

/** What becomes of a content when the finger lifts. */
export const EDragStatus = {
  /** Pulled down as far as it goes: it stays and waits for earlier messages. */
  status1: 0,
  /** Springs back to its top. */
  status2: 1,
  /** Glides back down to where its end stood. */
  status6: 4,
  /** Goes on as fast as the finger moved. */
  status7: 5,
  /** Stays. */
  status8: 6,
} as const;
export type DragStatus = (typeof EDragStatus)[keyof typeof EDragStatus];

/** A content that is dragged in its room; all lengths are screen pixels. */
export interface IDragTool {
  /** How far the content stands below its top, or with a negative value above it. */
  domY: number;
  readonly domHeight: number;
  readonly scrollViewHeight: number;
  /** Earlier messages are wanted. */
  notifyLoadData(): void;
}

/** Where the finger was, and when. */
interface Sample {
  y: number;
  time: number;
}

/** Moves a content with the finger, lets it go on when the finger lifts, and springs it back past its ends. */
export class DragTool {
  static readonly DRAG_START = 'drag_tool_start';
  static readonly DRAG_BACK = 'drag_tool_back';

  readonly maxMoveY = GREATEST_PULL * WindowStatic.BASE_RATIO_SCALE;
  /** Whether a pull may ask for earlier messages. */
  loadHistoryData = true;
  /** Whether the content can be pulled below its top. */
  isStartTopSpringback = true;
  /** What stays free below the content, for options. */
  diffBottomHeight = 0;
  status: DragStatus | null = null;

  private _isPressed = false;
  private _hasMoved = false;
  private _fingerY = 0;
  /** The content has reached the lower end of its room since it was made. */
  private _hasFilled = false;
  /** The least room below the content until then. */
  private _leastBottom: number | null = null;
  /** One frame of the glide or spring under way. */
  private _step: (() => void) | null = null;
  private _samples: Sample[] = [];
  private _isDisposed = false;

  constructor(private readonly _dom: IDragTool) {}

  /** Whether the content moves by itself. */
  get isGliding(): boolean {
    return this._step !== null;
  }

  /** Whether a finger drags the content, or it goes on after that. */
  get isMoving(): boolean {
    return this._hasMoved || this.isGliding;
  }

  /** Where the content stands when its end meets the lower edge, or the options there. */
  get endY(): number {
    const { scrollViewHeight, domHeight } = this._dom;
    return Math.min(0, scrollViewHeight - domHeight - this.diffBottomHeight);
  }

  newHandleTouchDown({ y }: { y: number }): void {
    if (this._isDisposed) return;
    this._isPressed = true;
    this._hasMoved = false;
    this._fingerY = y;
    this._noteBottom(this._bottom);
    this._step = null;
    this._samples = [];
    this._sample();
  }

  newHandleDrag({ y }: { y: number }): void {
    if (this._isDisposed) return;
    this._hasMoved = true;
    const way = y - this._fingerY;
    this._fingerY = y;
    this._sample();
    const { _dom: dom, _top: top, _bottom: bottom } = this;
    if (way < 0 && bottom - way >= this.diffBottomHeight) dom.domY = this._raised(way);
    else if (top + way > 0 && !this.isStartTopSpringback) dom.domY = 0;
    else if (top + way >= this.maxMoveY) dom.domY = this.maxMoveY;
    else {
      if (bottom - way <= 0) this._hasFilled = true;
      else if (top < 0) this._noteBottom(bottom);
      dom.domY += way;
    }
  }

  newHandleTouchUp(): void {
    if (this._isDisposed) return;
    if (this._isPressed && this._hasMoved) this.playAnim();
    this._isPressed = false;
    this._hasMoved = false;
  }

  /** One frame. */
  update(): void {
    this._step?.();
  }

  /** Lets the content go from where it stands. */
  playAnim(): void {
    if (this._isDisposed) return;
    this.status = this._judge();
    if (this.status === EDragStatus.status1) {
      this._samples = [];
      this._dom.notifyLoadData();
    }
    if (this.status === EDragStatus.status2) this._springBack(-this._top);
    else if (this.status === EDragStatus.status6)
      this._springBack(this._bottom - (this._leastBottom ?? this._bottom));
    else if (this.status === EDragStatus.status7) this._fling();
  }

  dispose(): void {
    this._isDisposed = true;
    this._step = null;
    this._samples = [];
  }

  /** Room above the content, in whole pixels. */
  private get _top(): number {
    return Math.floor(this._dom.domY);
  }

  /** Room below it. */
  private get _bottom(): number {
    const { scrollViewHeight, domHeight, domY } = this._dom;
    return Math.floor(scrollViewHeight - domHeight - domY);
  }

  /** Where an upward way ends: no higher than the content's end may go, and never lower than it stands. */
  private _raised(way: number): number {
    const { domY } = this._dom;
    return Math.min(domY, Math.max(domY + way, this.endY));
  }

  private _noteBottom(bottom: number): void {
    if (!this._hasFilled) this._leastBottom = Math.min(bottom, this._leastBottom ?? bottom);
  }

  private _judge(): DragStatus {
    const { _top: top, _bottom: bottom, status, diffBottomHeight } = this;
    if (top >= 0) {
      const asksFrom = this.maxMoveY - PULL_TOLERANCE * WindowStatic.BASE_RATIO_SCALE;
      if (top < asksFrom || status === EDragStatus.status1 || !this.loadHistoryData)
        return EDragStatus.status2;
      return EDragStatus.status1;
    }
    if (bottom <= 0 || this._hasFilled) return EDragStatus.status7;
    if (status === EDragStatus.status1) return EDragStatus.status8;
    if (diffBottomHeight) return EDragStatus.status7;
    return bottom < (this._leastBottom ?? bottom) ? EDragStatus.status7 : EDragStatus.status6;
  }

  /** A way down glides, one up is covered with the next frame. */
  private _springBack(distance: number): void {
    let left = distance;
    let step = Math.abs(distance) * FIRST_STEP;
    this._step = () => {
      const isLast = left - step <= 0 || Math.abs(left) < step;
      this._dom.domY += isLast ? left : step;
      left -= step;
      step *= STEP_DECAY;
      if (isLast) this._step = null;
    };
  }

  private _fling(): void {
    let speed = this._speed;
    const brake = Math.sign(speed) * WindowStatic.BASE_RATIO_SCALE;
    this._step = () => {
      const { _dom: dom } = this;
      if (this._top + speed > 0) {
        dom.domY = 0;
        this._step = null;
      } else if (speed < 0 && this._bottom - speed > this.diffBottomHeight) {
        dom.domY = this._raised(speed);
        this._step = null;
      } else if (speed * brake <= 0) this._step = null;
      else {
        dom.domY += speed;
        speed -= brake;
      }
    };
  }

  /** How fast the finger moved at last, in pixels a frame. */
  private get _speed(): number {
    const [first, last] = [this._samples[0], this._samples.at(-1)];
    if (!last || wallTime() - last.time > REST) return 0;
    const speed = ((last.y - first.y) / Math.max(last.time - first.time, SHORTEST_WAY)) * FLING;
    const greatest = GREATEST_SPEED * WindowStatic.BASE_RATIO_SCALE;
    return Math.sign(speed) * Math.min(Math.abs(speed), greatest);
  }

  private _sample(): void {
    const time = wallTime();
    this._samples.push({ y: this._fingerY, time });
    while (time - this._samples[0].time > LAST_MOVES) this._samples.shift();
  }
}

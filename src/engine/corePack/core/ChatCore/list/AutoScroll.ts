import { NqCommon } from '../../../../sal/NqCommon';
import { SALInterface } from '../../../../sal/SALInterface';
import type { ChatEntry } from '../renders/ChatEntry';
import type { List } from './List';

/** Fractions of the screen's height that the list scrolls with each step. */
const USUAL_SPEED = 0.02;
/** A scroll has no more steps than this, and a step takes as many milliseconds as there are steps. */
const MOST_STEPS = 20;

/** Scrolls the chat to its newest message, and makes room for options. */
export class AutoScroll {
  private readonly _usualSpeed: number;
  /** What the next scroll goes by: one that took all its steps makes it faster. */
  private _speed = USUAL_SPEED;
  private _interval: number | null = null;
  /** Where the scroll under way ends. */
  private _target = 0;
  /** The message that waits until the scroll under way ends, however it does. */
  private _waiting: ChatEntry | null = null;
  /** The title bar knows that the chat scrolls. */
  private _isTold = false;

  constructor(
    private readonly _list: List,
    speed?: number,
  ) {
    this._usualSpeed = speed && speed > 0 ? speed : USUAL_SPEED;
  }

  /** Brings a message that has come in at the end into view; `added` is what it has added to the content. */
  follow(entry: ChatEntry, added: number): void {
    const list = this._list;
    const { scrollY: from } = list;
    const isPulledDown = from > list.bottomY && list.bottomY === 0;
    if (from === list.bottomY || isPulledDown || list.isMovedByReader) entry.isScrollFinish = true;
    else if (list.node.isAtOnce) {
      this.showEnd();
      entry.isScrollFinish = true;
    } else {
      // From the message before it, if the reader has scrolled back further; options may have lifted the chat higher.
      const start = Math.min(from, list.bottomYOf(list.contentHeight - added));
      this._glide(start, list.bottomY, added, entry);
    }
  }

  /** Ends the chat above options that cover so many pixels of its lower end. */
  upScrollView(covered: number): void {
    const list = this._list;
    list.setScrollViewDiffHeight(covered);
    const gap = list.lineGap;
    const end = list.scrollY + list.contentHeight;
    const target = list.height - list.contentHeight - covered - gap;
    if (end < list.height - covered + gap) {
      // Taller options may just have left.
      const lowest = Math.min(target, 0);
      if (list.scrollY < lowest && !list.node.isRebuilt)
        this._glide(list.scrollY, lowest, lowest - list.scrollY);
      return;
    }
    const start = end > list.height ? list.bottomY : list.scrollY;
    if (list.node.isRebuilt) this._land(target);
    else if (NqCommon.isQuickSkip && end > list.height) this.showEnd();
    else this._glide(start, target, start - target);
  }

  get isUnderWay(): boolean {
    return this._interval !== null;
  }

  /** The end that is on show, or on its way there, lies elsewhere now. */
  shift(way: number): void {
    this._list.scrollY += way;
    if (this.isUnderWay) this._target += way;
    else this._land(this._list.scrollY);
  }

  /** Brings messages down that leave the list's end empty. */
  settle(): void {
    const { scrollY: from, endY, node } = this._list;
    if (from >= endY) return;
    if (node.isAtOnce) this._land(endY);
    else this._glide(from, endY, endY - from);
  }

  /** Shows the end at once. */
  showEnd(): void {
    this._land(this._list.bottomY);
  }

  stop(): void {
    this._endSteps();
    this._isTold = false;
  }

  private _glide(start: number, target: number, way: number, entry?: ChatEntry): void {
    const list = this._list;
    this._endSteps();
    const steps = this._countSteps(way / list.screenHeight);
    const step = (start - target) / steps;
    this._waiting = entry ?? null;
    this._target = target;
    list.scrollY = start;
    let left = steps;
    this._interval = SALInterface.SAL_setInterval(() => {
      if (!this._isTold && this._target < 0) list.tellTitle('bottom');
      this._isTold = true;
      if (left-- > 0) {
        list.scrollY -= step;
        return;
      }
      this._land(this._target);
    }, steps);
  }

  /** A title bar that hides is away while there are messages behind it, and back when all of them can be seen. */
  private _land(y: number): void {
    this.stop();
    this._list.scrollY = y;
    this._list.tellTitle(y < 0 ? 'bottom' : 'top');
  }

  private _endSteps(): void {
    SALInterface.SAL_clearInterval(this._interval);
    this._interval = null;
    if (this._waiting) this._waiting.isScrollFinish = true;
    this._waiting = null;
  }

  /** At least one step; the way is a fraction of the screen's height. */
  private _countSteps(way: number): number {
    const wanted = Math.max(Math.round(way / this._speed), 1);
    const steps = Math.min(wanted, MOST_STEPS);
    this._speed = (this._usualSpeed * wanted) / steps;
    return steps;
  }
}

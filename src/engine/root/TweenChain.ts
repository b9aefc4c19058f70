import { Ease, type Easing } from './Ease';
import { TweenCallEvent } from './TweenCallEvent';
import { TweenChangeSrc } from './TweenChangeSrc';
import type { TweenEvent, TweenProps } from './TweenEvent';
import { TweenObjEvent } from './TweenObjEvent';
import { TweenPlayEvent } from './TweenPlayEvent';
import { TweenWaitEvent } from './TweenWaitEvent';

/**
 * A queue of timed steps that change one target's properties, one step after the other. Times are milliseconds of
 * whatever clock steps it. One that has finished disposes itself; who keeps it for later asks `target` whether it
 * still lives.
 */
export abstract class TweenChain {
  /** Set by every new step, cleared when the tween ends, finishes or is removed. */
  isActive = false;
  /** False while the tween is held by `stop`. */
  isPlay = true;
  /** How often the queue has been entered from its first step. */
  time = 0;
  /** The steps in the order they were added. */
  eventArr: TweenEvent[] = [];
  private _target: object | undefined;
  private _loop: boolean;
  /** Position of the step that runs; -1 before the first one of a cycle. */
  private _current = -1;
  /** What each property was when a step first named it: the values that a new cycle begins with. */
  private _initial: TweenProps = {};
  private _resetPending = false;

  constructor(target: object, loop = false) {
    this._target = target;
    this._loop = loop;
  }

  get target(): object | undefined {
    return this._target;
  }

  /** Moves properties to the given values, from wherever they are when the step's turn comes. */
  to(props: TweenProps, ms: number, ease: Easing = Ease.normal): this {
    const values = this._target as TweenProps | undefined;
    if (values) for (const name of Object.keys(props)) this._initial[name] ??= values[name];
    return this._add(new TweenObjEvent(props, ms, ease));
  }

  wait(ms: number): this {
    return this._add(new TweenWaitEvent(ms));
  }

  call(callBack?: (() => void) | null): this {
    return callBack ? this._add(new TweenCallEvent(callBack)) : this;
  }

  /** Calls the function frame by frame with the share of the time that has passed, from 0 to 1. */
  play(step: (done: number) => void, ms: number): this {
    return this._add(new TweenPlayEvent(step, ms));
  }

  /** Shows pictures one after the other through the target's `src`. */
  registFrameAnim(srcs: readonly string[], msPerImage: number, loop = true): this {
    return this._add(new TweenChangeSrc(srcs, msPerImage, loop));
  }

  start(): void {
    this.isPlay = true;
  }

  stop(): void {
    this.isPlay = false;
  }

  /** Takes it out of its registry. */
  abstract remove(): void;

  /** Completes every step at once: end values are in place, and every function is called. */
  end(): void {
    if (!this.isActive) return;
    this.isActive = false;
    this._loop = false;
    // The end values stay: a cycle that was about to begin would take them back.
    this._resetPending = false;
    // Functions called here may add steps, which run on, or dispose the tween.
    const { eventArr } = this;
    const count = eventArr.length;
    for (let i = 0; i < count && this._target; i++) eventArr[i].end(this._target);
  }

  /** Runs the tween for `delta` ms; what one step leaves over goes to the next. */
  update(delta: number): void {
    let rest: number | undefined = delta;
    let restAtTurn: number | undefined;
    while (rest !== undefined && this.isActive && this.eventArr.length > 0) {
      // A looping queue that takes no time turns once a frame; it would never let go otherwise.
      if (this._current < 0 && rest === restAtTurn) return;
      if (this._endsAtOnce) this.end();
      if (this._current < 0) {
        restAtTurn = rest;
        this._beginCycle();
      }
      rest = this._step(rest);
      if (!this.isActive) this.dispose();
    }
  }

  dispose(): void {
    for (const event of this.eventArr) event.dispose();
    this.eventArr = [];
    this._initial = {};
    this._target = undefined;
    this._current = -1;
    this._loop = false;
    this.isPlay = false;
    this.isActive = false;
  }

  /** Whether nobody is to see the way to the end values. */
  protected get _endsAtOnce(): boolean {
    return false;
  }

  /** A disposed tween takes no more steps. */
  protected _add(event: TweenEvent): this {
    if (!this._target) return this;
    this.eventArr.push(event);
    this.isActive = true;
    return this;
  }

  private _beginCycle(): void {
    if (this._resetPending) {
      Object.assign(this._target!, this._initial);
      this._resetPending = false;
    }
    this.time++;
    this._current = 0;
  }

  /** Runs the current step and moves on when it is done; answers the time left for the next, if there is one. */
  private _step(delta: number): number | undefined {
    const event = this.eventArr[this._current];
    const rest = event.finish ? undefined : event.exe(this._target!, delta);
    if (!event.finish) return undefined;
    const isLast = this._current >= this.eventArr.length - 1;
    if (this._loop) {
      this._resetPending ||= isLast;
      event.reset();
    } else if (isLast) {
      this.remove();
      this.isActive = false;
    }
    this._current = isLast ? -1 : this._current + 1;
    return rest;
  }
}

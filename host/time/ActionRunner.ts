import type { HostAction } from '../HostApi';
import type { Element } from '../scene/Element';
import type { ActionStep } from './ActionStep';
import { makeStep } from './makeStep';

/** Frames fall a hair beside a due time, in milliseconds; the end must not wait for one more. */
const EARLY = 0.5;

interface Run {
  readonly element: Element;
  readonly step: ActionStep;
  readonly start: number;
  readonly onDone: (() => void) | null | undefined;
  /** The properties that this run still changes. */
  owned: number;
  stopped: boolean;
}

/**
 * Moves, fades, zooms and turns elements over time, on the host's clock. Actions on different properties run side
 * by side; a new one takes its properties from the older ones, and an older one left without any is stopped.
 */
export class ActionRunner {
  private readonly _runs: Run[] = [];
  /** Ended runs whose callbacks are still to be called. */
  private readonly _ended: Run[] = [];
  private _now = 0;
  private _settling = false;

  /** Starts an action. Its callback comes after this call has returned, even when it takes no time. */
  run(element: Element, action: HostAction, now: number, onDone?: (() => void) | null): void {
    const step = makeStep(action);
    this._takeOver(element, step.properties);
    const run: Run = { element, step, start: now, onDone, owned: step.properties, stopped: false };
    this._runs.push(run);
    step.play(element, 0, run.owned);
    if (step.duration <= 0) this._settleSoon(now);
  }

  /** Stops every action of an element where it is; no callback comes. */
  stop(element: Element): void {
    for (const run of this._runs) if (run.element === element) run.stopped = true;
    for (const run of this._ended) if (run.element === element) run.stopped = true;
  }

  /** Brings every running action to this moment, then tells those that wait for an end. */
  step(now: number): void {
    for (let i = 0; i < this._runs.length; i++) {
      const run = this._runs[i];
      if (!isOver(run)) run.step.play(run.element, timeOf(run, now), run.owned);
    }
    this._settle(now);
  }

  private _takeOver(element: Element, properties: number): void {
    for (const run of this._runs) {
      if (run.element !== element || !(run.owned & properties)) continue;
      run.owned &= ~properties;
      if (!run.owned) run.stopped = true;
    }
  }

  /** Actions without duration end in this turn, so that a chain of them loses no frame. */
  private _settleSoon(now: number): void {
    this._now = now;
    if (this._settling) return;
    this._settling = true;
    queueMicrotask(() => {
      this._settling = false;
      this._settle(this._now);
    });
  }

  private _settle(now: number): void {
    const { _runs: runs, _ended: ended } = this;
    let kept = 0;
    for (let i = 0; i < runs.length; i++) {
      const run = runs[i];
      if (isOver(run)) continue;
      const time = timeOf(run, now);
      if (time < run.step.duration) {
        runs[kept++] = run;
        continue;
      }
      // One that ends between two frames hasn't come to its target yet.
      run.step.play(run.element, time, run.owned);
      ended.push(run);
    }
    runs.length = kept;
    // Each run leaves the list before its callback, which may start, stop or throw.
    while (ended.length > 0) {
      const run = ended.shift()!;
      if (!isOver(run)) run.onDone?.();
    }
  }
}

function isOver(run: Run): boolean {
  return run.stopped || run.element.destroyed;
}

function timeOf(run: Run, now: number): number {
  const time = Math.max(now - run.start, 0);
  return time >= run.step.duration - EARLY ? run.step.duration : time;
}

import type { BaseEventManagerT } from './BaseEventManagerT';
import type { RunSave } from './ScriptPlace';
import { ScriptRun } from './ScriptRun';

/** What waits beside the list that runs. */
export interface WaitingSave {
  /** Lists that others have interrupted, the oldest first. */
  interrupted?: RunSave[];
  /** Lists that were asked for: those that interrupt as soon as they can, and those that wait for their turn. */
  held?: RunSave[];
  queue?: RunSave[];
}

/**
 * Whose turn it is among the lists that one interpreter runs. One that somebody asks for interrupts the present one; only
 * another call, and an event that waits, are left to end first.
 */
export class ScriptTurns {
  present: ScriptRun;
  private _interrupted: ScriptRun[] = [];
  /** They interrupt as soon as the lock is off. */
  private _held: ScriptRun[] = [];
  private _queue: ScriptRun[] = [];
  /** Further calls queue up. It ends with the call's first block: lists that go round for ever can still be called. */
  private _isCalled = false;

  constructor(private readonly _manager: BaseEventManagerT) {
    this.present = new ScriptRun(_manager);
  }

  /** The lists that have begun, the newest first. */
  get begun(): ScriptRun[] {
    return [this.present, ...[...this._interrupted].reverse()];
  }

  get all(): ScriptRun[] {
    return [...this.begun, ...this._held, ...this._queue];
  }

  /** Whether the present list is the only one that has begun. */
  get isAlone(): boolean {
    return this._interrupted.length === 0;
  }

  /** The present list ends for another one of the owner's. The blocks that it was in go on afterwards. */
  makeRoom(): void {
    const { indentStack, eventScence } = this.present;
    if (indentStack.length === 0) return;
    eventScence!.returnFun();
    this._interrupted.push(this.present);
    this.present = new ScriptRun(this._manager);
  }

  /** Somebody waits for the end of a list. */
  call(run: ScriptRun): void {
    if (this.present.isDeciding || (this._isCalled && !this._hasCalled(run))) this._queue.push(run);
    else if (run.eventScence!.currentScripts.length === 0) run.releaseCaller();
    else {
      this._isCalled = true;
      this.interrupt(run);
    }
  }

  interrupt(run: ScriptRun): void {
    if (this._manager.lockStauts) {
      this._held.push(run);
      return;
    }
    if (this.present.isGoingOn) this._interrupted.push(this.present);
    this._manager.finish = false;
    this.present = run;
  }

  /** The lock is off. */
  beginHeld(): void {
    while (this._held.length > 0) this.interrupt(this._held.shift()!);
  }

  /** A list has ended, and what comes next goes on; false when there is nothing. */
  goOn(): boolean {
    const { present } = this;
    this._isCalled = false;
    const nextCall = this._queue.shift();
    if (!nextCall && present.isGoingOn) {
      present.popStack();
      return true;
    }
    if (!present.isGoingOn) present.releaseCaller();
    if (nextCall) this.call(nextCall);
    else if (this.isAlone) return false;
    else this.present = this._interrupted.pop()!;
    return true;
  }

  /** Ends all blocks and calls, so that functions hand back their values. */
  endBlocks(): void {
    const newest = this.present;
    for (const run of this.begun) {
      this.present = run;
      while (run.indentStack.length > 0) run.indentStack.pop()!.nextTask?.run();
    }
    this.present = newest;
  }

  /** Nobody waits for any of them any longer. */
  dispose(): void {
    for (const run of this.all) run.releaseCaller();
    this._queue = [];
    this._held = [];
  }

  save(write: (run: ScriptRun) => RunSave): WaitingSave {
    const waiting = { interrupted: this._interrupted, held: this._held, queue: this._queue };
    const saved = Object.entries(waiting).filter(([, runs]) => runs.length > 0);
    return Object.fromEntries(saved.map(([name, runs]) => [name, runs.map(write)]));
  }

  /** Without a present list the newest of the interrupted ones goes on. */
  restore(
    present: ScriptRun | undefined,
    { interrupted = [], held = [], queue = [] }: WaitingSave,
    read: (save: RunSave) => ScriptRun | undefined,
  ): void {
    [this._interrupted, this._held, this._queue] = [interrupted, held, queue].map(saves =>
      saves.flatMap(save => read(save) ?? []),
    );
    this.present = present ?? this._interrupted.pop() ?? new ScriptRun(this._manager);
  }

  /** Whether a call comes from a list that this interpreter itself waits for: in the queue both would wait for ever. */
  private _hasCalled({ caller }: ScriptRun): boolean {
    for (let each = caller; each; each = each.run.caller) if (each.manager === this._manager) return true;
    return false;
  }
}

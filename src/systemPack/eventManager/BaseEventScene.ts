import type { ScriptRecord } from '../../engine/corePack/file/systemDocument';
import { AuthorLog } from '../tool/error/AuthorLog';
import type { BaseEventManagerT } from './BaseEventManagerT';
import { type AnyEvent, EventFactory } from './EventFactory';

export const EventRuningStatus = {
  /** New, or about to begin again. */
  START: 'start',
  RUNING: 'runing',
  /** Its event waits. */
  UPDATE: 'update',
  FINISH: 'finish',
} as const;
type Status = (typeof EventRuningStatus)[keyof typeof EventRuningStatus];

/** One list of events on its way. The lists inside its blocks are others, which take its place meanwhile. */
export class BaseEventScene {
  status: Status = EventRuningStatus.START;
  currentEvent: AnyEvent | null = null;
  /** Where the last event that was started stands. */
  currentIndex: number;
  /** It called a list on another interpreter, and waits for its end. */
  isRunPublicFunc = false;

  constructor(
    private readonly _mgr: BaseEventManagerT,
    public currentScripts: ScriptRecord[],
    index = 0,
  ) {
    this.currentIndex = index - 1;
  }

  get finish(): boolean {
    return this.status === EventRuningStatus.FINISH;
  }

  /** Whether an event has begun and isn't done. */
  get isWaiting(): boolean {
    return !!this.currentEvent && !this.currentEvent.finish;
  }

  getCurScript(): ScriptRecord | undefined {
    return this.currentScripts[this.currentIndex];
  }

  /** Runs events as long as each is done at once. */
  onUpdate(): void {
    while (!this.finish && !this.isRunPublicFunc && this._mgr.hasLiveOwner) {
      // Who still waits without holding the lock ends the list.
      if (this.isWaiting || !this.nextEvent()) {
        this.status = EventRuningStatus.FINISH;
        return;
      }
      this.status = EventRuningStatus.RUNING;
      if (this._mgr.eventScence !== this) return;
      if (!this.currentEvent!.finish) {
        this.status = EventRuningStatus.UPDATE;
        this.currentEvent!.onUpdate();
        return;
      }
    }
  }

  /** Starts the next event; false when there is none. */
  nextEvent(): boolean {
    if (this.currentEvent) EventFactory.instance.recovery(this.currentEvent);
    this.currentEvent = null;
    while (++this.currentIndex < this.currentScripts.length) {
      const record = this.getCurScript();
      if (!record?.cmd_event || Number(record.cmd_event.invalid) === 1) continue;
      this._start(record);
      return true;
    }
    return false;
  }

  /** Begins again, with the next frame. */
  reLoop(scripts: ScriptRecord[]): void {
    this.currentScripts = scripts;
    this.currentIndex = -1;
    this.currentEvent = null;
    this.status = EventRuningStatus.START;
  }

  /** The list ends behind the present event. */
  returnFun(): void {
    this.currentIndex = this.currentScripts.length;
  }

  private _start(record: ScriptRecord): void {
    const event = EventFactory.instance.getEventByCode(record.cmd_event.code);
    this.currentEvent = event;
    event.init(record, this._mgr);
    const around = AuthorLog.at;
    AuthorLog.at = this._mgr;
    try {
      if (this._mgr.openBlock(record)) event.exe(this._mgr.gameMgr!);
      else event.exeFinish();
    } catch (error) {
      this._mgr.eventFailed(event, error);
    }
    AuthorLog.at = around;
  }
}

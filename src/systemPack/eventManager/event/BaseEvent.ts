import type { EventArguments, ScriptRecord } from '../../../engine/corePack/file/systemDocument';
import type { ScriptOwner } from '../../interface/CultivateInterface';
import type { UIBaseView } from '../../middleWidget/UIBaseView';
import type { ResultCode } from '../../purchase/Purchase';
import type { DataModule } from '../../systemData/DataModule';
import { AuthorLog } from '../../tool/error/AuthorLog';
import { SystemLog } from '../../tool/SystemLog';
import type { BaseEventManagerT } from '../BaseEventManagerT';

/** What saves keep of an event that goes on waiting after a load. */
export interface EventSave {
  /** What a wait still takes, in milliseconds. */
  rest?: number;
  /** Of a purchase: when its order was made, or how it has ended. */
  order?: number;
  result?: ResultCode;
}

/**
 * An event of a script. `exe` either finishes it, or locks the interpreter until a late answer finishes it, or
 * hands the interpreter another list to run. Events are used again: no value of one run may reach the next.
 */
export class BaseEvent<Arguments = EventArguments> {
  /** The code that the event was made for; the factory keeps it by that. */
  $code = 0;
  protected _metadata: ScriptRecord<Arguments> | null = null;
  protected _finish = false;
  private _manager: BaseEventManagerT | null = null;
  /** Tells the runs of one object apart, since an answer may come after its run has ended. */
  private _run = 0;

  // The record

  get code(): number {
    return this._metadata!.cmd_event.code;
  }

  /** An event that needs no arguments may come without any. */
  get attribuate(): Arguments {
    return this._metadata!.cmd_event.argv ?? ({} as Arguments);
  }

  // The run

  get finish(): boolean {
    return this._finish;
  }

  /** The interpreter that runs the event. */
  get eventManagerT(): BaseEventManagerT {
    return this._manager!;
  }

  /** The variables of the function that is running, or of the script's owner. */
  get dataMgr(): DataModule {
    return this.eventManagerT.dataManager;
  }

  /** Whether somebody reads the log: texts for it are made only then. */
  get isOpenLog(): boolean {
    return SystemLog.instance.isSendLog;
  }

  init(data: ScriptRecord<Arguments>, eventManagerT: BaseEventManagerT): void {
    this._metadata = data;
    this._manager = eventManagerT;
    this._finish = false;
    this._run++;
  }

  /** Gives a member another name, unless it's empty. */
  changeAttribute(attr: Record<string, unknown>, key: string, targetKey: string): void {
    const value = attr[key];
    if (!value) return;
    delete attr[key];
    attr[targetKey] = value;
  }

  exe(_gameMgr: ScriptOwner): void {}

  exeFinish(): void {
    this._finish = true;
  }

  reset(): void {
    this._metadata = null;
    this._manager = null;
    this._finish = false;
    this._run++;
  }

  /** What a load needs to wait on in this event. Without it the event begins again, as if it had never begun. */
  save(): EventSave | undefined {
    return undefined;
  }

  /** Waits on where a save has found the event. */
  resume(_save: EventSave, _gameMgr: ScriptOwner): void {}

  sendLog(type: string, name: string | null | undefined, value: string): void {
    const log = SystemLog.instance;
    if (log.isOpenLog) log.sendLog({ type, name, value, code: this.code }, SystemLog.funcType.event);
  }

  onUpdate(): void {}

  /** The widget that the author has given a name. */
  protected widgetIn({ view }: ScriptOwner, name: string): UIBaseView | undefined {
    const widget = view.getTargetByName(name);
    if (!widget) AuthorLog.tell(`there is no widget "${name}"`);
    return widget;
  }

  /**
   * What an answer that comes later does. It comes to nothing when the script's owner has gone or the run has ended
   * meanwhile; when it fails, the script goes on.
   */
  later<Answer extends unknown[]>(callback: (...answer: Answer) => void): (...answer: Answer) => void {
    const run = this._run;
    const manager = this.eventManagerT;
    return (...answer) => {
      if (run !== this._run || this._finish || !manager.hasLiveOwner) return;
      try {
        callback(...answer);
      } catch (error) {
        manager.eventFailed(this, error);
      }
    };
  }

  /** Locks the script until `unlock` and `exeFinish`. */
  protected lock(): void {
    this.eventManagerT.lock();
  }

  /** Lets the script go on behind this event. */
  protected release(): void {
    this.eventManagerT.unlock();
    this.exeFinish();
  }
}

import { EventCode } from '../../../codec/EventCode';
import type { ScriptRecord } from '../../engine/corePack/file/systemDocument';
import { findLast } from '../../engine/utils/lists';
import { SceneData } from '../SceneData';
import { DataModule } from '../systemData/DataModule';
import { CultivatePool } from '../tool/CultivatePool';
import { AuthorLog } from '../tool/error/AuthorLog';
import { reportMissing } from '../tool/error/reportMissing';
import type { BaseEventManagerT } from './BaseEventManagerT';
import { BaseEventScene } from './BaseEventScene';
import { canEnd } from './loopEnds';
import type { NextTask } from './NextTask';
import type { CallSave, IndentSave } from './ScriptPlace';

/** The events that hold or name a list of their own, as saves call them. */
export const BLOCKS = {
  [EventCode.WHILE]: 'while',
  [EventCode.COMPARE_IF]: 'compare_if',
  [EventCode.WATCH_AD]: 'watch_ad',
  [EventCode.CALL_FUNCTION]: 'call_function',
  [EventCode.CALL_EVENT_LIST]: 'call_event_list',
} as const;
export type BlockKind = (typeof BLOCKS)[keyof typeof BLOCKS];

export const blockOf = ({ cmd_event }: ScriptRecord): BlockKind | undefined =>
  (BLOCKS as Record<number, BlockKind | undefined>)[cmd_event.code];

/** Until they're decided nothing can take the place of the list that they stand in. */
export const isDecision = (type?: string): boolean =>
  type === 'while' || type === 'compare_if' || type === 'watch_ad';

const PUBLIC_CALLS: number[] = [EventCode.CALL_BACK_INTERFACE, EventCode.CALL_SHOPWIN_EVENT_LIST];

/** Frames in a row that a script may fill while the reader waits for its end. */
const ENDLESS = 600;
/** Blocks and calls within each other. */
const DEEPEST = 1000;

/** A block or call that a script is in. */
export interface IndentEntry {
  type: BlockKind;
  /** Where its event stands in the list around it. */
  index: number;
  parentScripts: ScriptRecord[];
  /** The function's or the event list's. */
  name: string;
  /** What ends a function call. */
  nextTask?: NextTask;
  /** Which branch was taken: 1 the first one. */
  compareTrue?: number;
}

/** The variables of a function call. */
export interface FunctionStore {
  name: string;
  dataManager: DataModule;
}

/** A list that waits until the list that it called on another interpreter has ended. */
export interface Caller {
  manager: BaseEventManagerT;
  run: ScriptRun;
  eventScence: BaseEventScene;
}

/** A list that an interpreter was asked to run, with the blocks and functions that it is in. */
export class ScriptRun {
  /** The innermost list; the others go on when it has ended. */
  eventScence: BaseEventScene | null = null;
  readonly indentStack: IndentEntry[] = [];
  readonly dataManagerStack: FunctionStore[] = [];
  /** Where a save has found it, until both lists of a call are there again. */
  savedPlace?: IndentSave;

  /** For how many frames in a row it has never waited. */
  private _framesFilled = 0;
  /** The loop whose condition is tested again, and the list around it. */
  private _repeated?: IndentEntry;
  private _listAround: BaseEventScene | null = null;

  constructor(
    private readonly _manager: BaseEventManagerT,
    public eventName = '',
    public caller?: Caller,
  ) {}

  /** Whether anything is left to do. */
  get isGoingOn(): boolean {
    return !!this.eventScence && (!this.eventScence.finish || this.indentStack.length > 0);
  }

  /** Whether a condition or an advert is still open. */
  get isDeciding(): boolean {
    const { eventScence: list } = this;
    const record = this._manager.lockStauts && list?.isWaiting && list.getCurScript();
    return !!record && isDecision(blockOf(record));
  }

  /** Whether nothing follows the present event, neither in its list nor around the blocks that it's in. */
  get isAtItsEnd(): boolean {
    const { currentIndex = 0, currentScripts = [] } = this.eventScence ?? {};
    const isLast = ({ type, index, parentScripts }: IndentEntry) =>
      type !== 'while' && index + 1 >= parentScripts.length;
    return currentIndex + 1 >= currentScripts.length && this.indentStack.every(isLast);
  }

  /** All lists that it stands in. */
  get lists(): ScriptRecord[][] {
    const around = this.indentStack.map(({ parentScripts }) => parentScripts);
    return this.eventScence ? [...around, this.eventScence.currentScripts] : around;
  }

  /** Whoever called it waits no longer. */
  releaseCaller(): void {
    if (this.caller) this.caller.eventScence.isRunPublicFunc = false;
    this.caller = undefined;
  }

  /** What tells a save who called it; nothing when that list has ended meanwhile. */
  get callerSave(): Partial<CallSave> {
    const { parentMgrId, parentRun: place } = this.savedPlace?.stackInfo ?? {};
    if (!this.caller) return parentMgrId === undefined ? {} : { parentMgrId, parentRun: place };
    const { manager, run, eventScence } = this.caller;
    const parentRun = manager.runs.indexOf(run);
    return run.eventScence === eventScence && parentRun >= 0
      ? { parentMgrId: manager.$saveId, parentRun }
      : {};
  }

  /** After a load: whoever called it waits again, as soon as he is back. */
  linkToCaller(find: (saveId: number) => BaseEventManagerT | undefined): void {
    const { parentMgrId, parentRun = 0 } = this.savedPlace?.stackInfo ?? {};
    const manager = parentMgrId === undefined ? undefined : find(parentMgrId);
    const run = manager?.runs[parentRun];
    if (!run?.savedPlace?.stackInfo.isRunPublicFunc) return;
    const eventScence = run.eventScence!;
    eventScence.isRunPublicFunc = true;
    this.caller = { manager: manager!, run, eventScence };
    this.savedPlace!.stackInfo.parentMgrId = undefined;
  }

  /** Puts another list in the place of the present one. */
  replaceList(scripts: ScriptRecord[], index = 0): this {
    this.eventScence = new BaseEventScene(this._manager, scripts, index);
    return this;
  }

  /** Notes what an event is about to enter; false when there is no such function or list. */
  open(record: ScriptRecord): boolean {
    const { code, argv } = record.cmd_event;
    if (PUBLIC_CALLS.includes(code)) this.eventScence!.isRunPublicFunc = true;
    const type = blockOf(record);
    if (!type) return true;
    let name = '';
    const owner = this._manager.gameMgr!;
    if (type === 'call_function') {
      const entry = SceneData.getFunctionById(argv.functionIndex!, owner.isSys);
      if (!entry) {
        reportMissing('函数', argv.functionIndex);
        return false;
      }
      name = entry.alias ?? '';
      this.dataManagerStack.push({ name, dataManager: CultivatePool.instance.get(DataModule, owner) });
    } else if (type === 'call_event_list' && this._manager.isScene) {
      const entry = owner.getEventsById(argv.id!);
      if (!entry) {
        reportMissing('事件', argv.id);
        return false;
      }
      name = entry.eventsName ?? '';
    }
    this.enter(type, name);
    if (this.indentStack.length > DEEPEST) throw new Error('functions or lists call each other without end');
    return true;
  }

  /** Notes that the present event opens a block. */
  enter(type: BlockKind, name: string): IndentEntry {
    const { currentIndex: index, currentScripts: parentScripts } = this.eventScence!;
    const entry: IndentEntry = { type, index, parentScripts, name };
    this.indentStack.push(entry);
    return entry;
  }

  /** The block that the present event has opened and not entered yet. */
  get openBlock(): IndentEntry | undefined {
    const { eventScence: list } = this;
    const entry = this.indentStack.at(-1);
    const isItsOwn = entry?.parentScripts === list?.currentScripts && entry?.index === list?.currentIndex;
    return isItsOwn && list?.isWaiting ? entry : undefined;
  }

  /** A function that failed to start, or that has ended, hands back these variables. */
  endFunction(outKeys: string[], callback?: (values: unknown[]) => void): void {
    const { dataManager } = this.dataManagerStack.pop()!;
    const values = dataManager.getOutData(outKeys);
    dataManager.dispose();
    callback?.(values);
  }

  /** A loop tests its condition again. */
  repeat(loop: IndentEntry): void {
    this.replaceList(loop.parentScripts, loop.index);
    this._repeated = loop;
    this._listAround = this.eventScence;
  }

  /** The innermost loop that the script is in, or between two rounds of. */
  get loop(): IndentEntry | undefined {
    const { eventScence: list } = this;
    const isBetween = list === this._listAround && list?.currentEvent === null;
    return isBetween ? this._repeated : findLast(this.indentStack, ({ type }) => type === 'while');
  }

  /** It has waited, or begins. */
  restFrames(): void {
    this._framesFilled = 0;
  }

  /** It has filled a frame without waiting. Where the reader waits for its end, that mustn't go on for ever. */
  fillFrame(): void {
    this._framesFilled++;
    if (this._framesFilled > ENDLESS && this._manager.isWaitedFor) this._endLoop();
  }

  /** Goes back to the list around the innermost block. */
  popStack(): void {
    const entry = this.indentStack.pop();
    if (entry?.type === 'while') this.repeat(entry);
    else if (entry) {
      entry.nextTask?.run();
      this.goOnBehind(entry);
    }
  }

  /** Ends the present list, and every block up to the innermost of these kinds. Without one the whole script ends. */
  leave(...kinds: BlockKind[]): IndentEntry | undefined {
    let { currentScripts } = this.eventScence!;
    while (this.indentStack.length > 0) {
      const entry = this.indentStack.pop()!;
      entry.nextTask?.run();
      if (kinds.includes(entry.type)) return entry;
      currentScripts = entry.parentScripts;
    }
    this.replaceList(currentScripts, currentScripts.length);
    return undefined;
  }

  /** Goes on behind the innermost loop. */
  leaveLoop(): void {
    const loop = this.leave('while');
    if (loop) this.goOnBehind(loop);
  }

  goOnBehind({ parentScripts, index }: IndentEntry): void {
    const isLast = index + 1 >= parentScripts.length;
    if (isLast && this.indentStack.length > 0) this.popStack();
    else this.replaceList(parentScripts, index + 1);
  }

  /** The script goes on behind a loop that nothing can end, or ends with its functions that call each other. */
  private _endLoop(): void {
    const { loop } = this;
    this._framesFilled = 0;
    if (loop && canEnd(loop, this._manager)) return;
    AuthorLog.within(this._manager, () => AuthorLog.tell('the loop never ends'));
    // Between two rounds the script isn't in it.
    if (loop && !this.indentStack.includes(loop)) this.goOnBehind(loop);
    else this.leaveLoop();
  }
}

import type { ScriptRecord } from '../../engine/corePack/file/systemDocument';
import type { DataModule } from '../systemData/DataModule';
import type { BaseEventManagerT } from './BaseEventManagerT';
import type { BaseEventScene } from './BaseEventScene';
import { EventCode } from './EventCode';
import type { NextTask } from './NextTask';

/** The events that hold or name a list of their own, as saves call them. */
export const BLOCKS = {
  [EventCode.WHILE]: 'while',
  [EventCode.COMPARE_IF]: 'compare_if',
  [EventCode.WATCH_AD]: 'watch_ad',
  [EventCode.CALL_FUNCTION]: 'call_function',
  [EventCode.CALL_EVENT_LIST]: 'call_event_list',
} as const;
export type BlockKind = (typeof BLOCKS)[keyof typeof BLOCKS];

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

/** A list that an interpreter was asked to run, with all that it is in. */
export class ScriptRun {
  eventScence: BaseEventScene | null = null;
  readonly indentStack: IndentEntry[] = [];
  readonly dataManagerStack: FunctionStore[] = [];

  constructor(
    public eventName = '',
    public caller?: Caller,
  ) {}

  /** Whether anything is left to do. */
  get isGoingOn(): boolean {
    return !!this.eventScence && (!this.eventScence.finish || this.indentStack.length > 0);
  }

  /** Its caller waits no longer. */
  releaseCaller(): void {
    if (this.caller) this.caller.eventScence.isRunPublicFunc = false;
    this.caller = undefined;
  }
}

import { EventCode } from '../../../codec/EventCode';
import type { ScriptRecord } from '../../engine/corePack/file/systemDocument';
import { SceneData } from '../SceneData';
import type { StoreSave } from '../systemData/DataManager';
import { DataModule } from '../systemData/DataModule';
import { CultivatePool } from '../tool/CultivatePool';
import type { BaseEventManagerT } from './BaseEventManagerT';
import { EventFactory } from './EventFactory';
import { eventsOf } from './EventLib';
import type { EventSave } from './event/BaseEvent';
import { NextTask } from './NextTask';
import { blockOf, type IndentEntry, isDecision, ScriptRun } from './ScriptRun';

/** A place in a list: that of a block that the script is in, or, last of all, that of the script itself. */
export interface IndentSave extends EventSave {
  /** The kind of block. At the script's own place only older saves have one: of a block that wasn't decided yet. */
  type?: string;
  /** The last event that was begun; -1 before the first. */
  index: number;
  indent: number;
  name: string;
  /** At the script's own place: whether it waits for a list that it called, and who waits for it. */
  stackInfo: CallSave;
  /** Which branch was taken: 1 the first one. */
  compareTrue?: number;
  /** At the script's own place: the code of the event there, if that goes on waiting. */
  awaited?: number;
}

/** The link between a list and the one that called it. */
export interface CallSave {
  isRunPublicFunc: boolean;
  /** The interpreter of the calling list, and how many of its lists stood before that one. */
  parentMgrId?: number;
  parentRun?: number;
}

/** Where one list stands. */
export interface RunSave {
  /** Of the event list; absent for what its owner runs by itself. */
  name?: string;
  indentStack?: IndentSave[];
  stackData?: { name: string; data: StoreSave }[];
}

/**
 * Writes down where a script stands, and finds the place again after a load. An event that waited goes on from there if
 * it can (`BaseEvent.save`), as waits and open scenes do; any other begins again.
 */
export class ScriptPlace {
  constructor(private readonly _manager: BaseEventManagerT) {}

  write(run: ScriptRun): RunSave {
    const { eventName, indentStack, dataManagerStack, openBlock } = run;
    const blocks = openBlock ? indentStack.slice(0, -1) : indentStack;
    const save: RunSave = { indentStack: [...blocks.map(writeBlock), this._writeOwn(run, blocks.length)] };
    if (eventName) save.name = eventName;
    if (dataManagerStack.length > 0) {
      save.stackData = dataManagerStack.map(({ name, dataManager }) => ({
        name,
        data: dataManager.getSaveData(),
      }));
    }
    return save;
  }

  /** `scripts` are what the owner runs by itself. Nothing comes back when the work no longer has the list. */
  read(save: RunSave, scripts: ScriptRecord[]): ScriptRun | undefined {
    const { name = '', indentStack = [], stackData = [] } = save;
    let list = name ? eventsOf(this._manager.gameMgr!.getEvent(name), name) : scripts;
    const own = indentStack.at(-1);
    const [outermost] = indentStack;
    if (!own || (outermost.index >= 0 && !list[outermost.index]?.cmd_event)) return undefined;
    const run = new ScriptRun(this._manager, name);
    const stores = stackData.map(({ data }) => data);
    for (const block of indentStack.slice(0, -1)) {
      run.replaceList(list, block.index + 1);
      const nested = this._enter(run, block, stores);
      // The author has changed the script: it goes on behind what it was in.
      if (!nested) return run;
      list = nested;
    }
    run.replaceList(list, isDecision(own.type) ? own.index : own.index + 1);
    // Older saves tell with the outermost block who called the list.
    const parent = indentStack.find(({ stackInfo }) => stackInfo?.parentMgrId !== undefined)?.stackInfo;
    run.savedPlace = { ...own, stackInfo: { ...parent, isRunPublicFunc: !!own.stackInfo?.isRunPublicFunc } };
    return run;
  }

  /** Waits on in the event in which a list stood, if it's still there. */
  wait({ eventScence: list, savedPlace }: ScriptRun, isLocked: boolean): void {
    const record = list?.getCurScript();
    if (!savedPlace || !record || record.cmd_event?.code !== awaitedAt(savedPlace, isLocked)) return;
    const event = EventFactory.instance.getEventByCode(record.cmd_event.code);
    event.init(record, this._manager);
    list!.currentEvent = event;
    event.resume(savedPlace, this._manager.gameMgr!);
  }

  private _writeOwn(run: ScriptRun, indent: number): IndentSave {
    const list = run.eventScence!;
    const { currentIndex: index, isRunPublicFunc } = list;
    const own: IndentSave = { index, indent, name: '', stackInfo: { isRunPublicFunc, ...run.callerSave } };
    const event = list.isWaiting && this._manager.lockStauts ? list.currentEvent! : undefined;
    if (!event) return own;
    const saved = event.save();
    return saved ? { ...own, ...saved, awaited: event.code } : { ...own, index: index - 1 };
  }

  /** The list in a block; absent when the present event is none, or no longer has one. */
  private _enter(
    run: ScriptRun,
    { type: savedType, name, compareTrue }: IndentSave,
    stores: StoreSave[],
  ): ScriptRecord[] | undefined {
    const record = run.eventScence!.getCurScript();
    const type = record?.cmd_event && blockOf(record);
    if (!type || (savedType && savedType !== type)) return undefined;
    const { argv } = record.cmd_event;
    // Older saves don't tell how an advert ended.
    if (type === 'watch_ad' && compareTrue === undefined) return undefined;
    if (type === 'call_function') return this._enterFunction(run, record, name, stores);
    run.enter(type, name).compareTrue = compareTrue;
    if (type === 'while') return argv.scripts ?? [];
    if (type === 'call_event_list') return eventsOf(this._manager.gameMgr!.getEventsById(argv.id!));
    return argv.data?.[compareTrue ? 0 : 1]?.sequence_list ?? [];
  }

  private _enterFunction(
    run: ScriptRun,
    { cmd_event: { argv } }: ScriptRecord,
    name: string,
    stores: StoreSave[],
  ): ScriptRecord[] | undefined {
    const entry = SceneData.getFunctionById(argv.functionIndex!, this._manager.gameMgr!.isSys);
    if (!entry) return undefined;
    const dataManager = CultivatePool.instance.get(DataModule, this._manager.gameMgr!);
    dataManager.restoreData(stores.shift(), entry.variables_area);
    run.dataManagerStack.push({ name, dataManager });
    const { varResult } = argv;
    const handBack = (values: unknown[]) => {
      if (Array.isArray(varResult)) this._manager.outCallFunParam(varResult, values);
    };
    const outKeys = entry.params?.out_key ?? [];
    run.enter('call_function', name).nextTask = new NextTask(run.endFunction, run, outKeys, handBack);
    return entry.scripts ?? [];
  }
}

function writeBlock({ type, index, name, compareTrue }: IndentEntry, indent: number): IndentSave {
  const block: IndentSave = { type, index, indent, name, stackInfo: { isRunPublicFunc: false } };
  if (compareTrue !== undefined) block.compareTrue = compareTrue;
  return block;
}

/** Older saves don't say which event waited: of those that did, only these two waited on. */
function awaitedAt({ awaited, rest, type }: IndentSave, isLocked: boolean): number | undefined {
  if (awaited !== undefined) return awaited;
  if (rest !== undefined) return EventCode.WAIT;
  return isLocked && !type ? EventCode.SHOW_SCENE : undefined;
}

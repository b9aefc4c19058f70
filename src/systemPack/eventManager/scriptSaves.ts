import type { ScriptRecord } from '../../engine/corePack/file/systemDocument';
import { SceneData } from '../SceneData';
import type { StoreSave } from '../systemData/DataManager';
import { DataModule } from '../systemData/DataModule';
import { CultivatePool } from '../tool/CultivatePool';
import type { BaseEventManagerT } from './BaseEventManagerT';
import { eventsOf } from './EventLib';
import { NextTask } from './NextTask';
import { blockOf, type IndentEntry, type ScriptRun } from './ScriptRun';

/** A place in a list: that of a block that the script is in, or, last of all, that of the script itself. */
export interface IndentSave {
  /** At the script's own place only while an event is under way there. */
  type?: string;
  /** -1 before the first event. */
  index: number;
  indent: number;
  name: string;
  /** At the script's own place: whether it waits for a list that it called, and who waits for it. */
  stackInfo: { isRunPublicFunc: boolean; parentMgrId?: number };
  /** Which branch was taken: 1 the first one. */
  compareTrue?: number;
  /** What a wait at the script's own place still takes, in milliseconds; older saves don't tell. */
  rest?: number;
}

/** What a running script is doing when it's saved. */
export interface InterpreterSave {
  saveId: number;
  /** An event waits. Only for a time and for an open scene the script waits again. */
  localStatus: boolean;
  /** Of the event list. */
  name?: string;
  indentStack?: IndentSave[];
  stackData?: { name: string; data: StoreSave }[];
}

export function saveBlock({ type, index, name, compareTrue }: IndentEntry, indent: number): IndentSave {
  const entry: IndentSave = { type, index, indent, name, stackInfo: { isRunPublicFunc: false } };
  if (compareTrue !== undefined) entry.compareTrue = compareTrue;
  return entry;
}

/**
 * Enters the blocks of a save again, as far as the work still has them, and stands behind the event that was the last
 * one to start. Tells whether the script's own place was reached.
 */
export function enterBlocks(
  run: ScriptRun,
  { indentStack = [], stackData = [] }: InterpreterSave,
  scripts: ScriptRecord[],
  manager: BaseEventManagerT,
): boolean {
  const stores = stackData.map(({ data }) => data);
  let list = scripts;
  for (const saved of indentStack.slice(0, -1)) {
    run.replaceList(list, saved.index + 1);
    const record = list[saved.index];
    const nested = record?.cmd_event && enterBlock(run, record, saved, stores, manager);
    if (!nested) return false;
    list = nested;
  }
  run.replaceList(list, indentStack.at(-1)!.index + 1);
  return true;
}

/** The list in a block; absent when the event is none, or no longer has one. */
function enterBlock(
  run: ScriptRun,
  record: ScriptRecord,
  { compareTrue, name }: IndentSave,
  stores: StoreSave[],
  manager: BaseEventManagerT,
): ScriptRecord[] | undefined {
  const type = blockOf(record);
  const { argv } = record.cmd_event;
  // Older saves don't tell how an advert ended.
  if (!type || (type === 'watch_ad' && compareTrue === undefined)) return undefined;
  if (type === 'call_function') {
    const entry = SceneData.getFunctionById(argv.functionIndex!);
    if (!entry) return undefined;
    const { varResult } = argv;
    const handBack = (values: unknown[]) => {
      if (Array.isArray(varResult)) manager.outCallFunParam(varResult, values);
    };
    const dataManager = CultivatePool.instance.get(DataModule, manager.gameMgr!);
    dataManager.restoreData(stores.shift(), entry.variables_area);
    run.dataManagerStack.push({ name, dataManager });
    run.enter(type, name);
    const outKeys = entry.params?.out_key ?? [];
    run.indentStack.at(-1)!.nextTask = new NextTask(run.endFunction, run, outKeys, handBack);
    return entry.scripts ?? [];
  }
  run.enter(type, name);
  if (compareTrue !== undefined) run.indentStack.at(-1)!.compareTrue = compareTrue;
  if (type === 'while') return argv.scripts ?? [];
  if (type === 'call_event_list') return eventsOf(manager.gameMgr!.getEventsById(argv.id!));
  return argv.data?.[compareTrue ? 0 : 1]?.sequence_list ?? [];
}

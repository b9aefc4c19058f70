import { EventCode } from '../../../codec/EventCode';
import type { ScriptRecord } from '../../engine/corePack/file/systemDocument';
import type { ScriptOwner } from '../interface/CultivateInterface';
import { SceneData } from '../SceneData';
import type { BaseEventManagerT } from './BaseEventManagerT';
import { eventsOf } from './EventLib';
import type { IndentEntry } from './ScriptRun';

/** Operands that change by themselves: the time of day, and what a widget measures. */
const MOVING: unknown[] = [18, 24];
/** Operands that name a story value by its number. */
const STORY_PATHS: Record<number, string | undefined> = {
  0: 'root.int',
  1: 'root.int',
  2: 'root.str',
  3: 'root.str',
};
const KEY = /^(this|root|sys_root)[.-]/;
/** What only one scene, showcase or function sees. */
const OWN = /^this[.-](?!static_)/;
const BY_ITSELF = 'by itself';

/**
 * Whether a loop that never waits can still end: it asks for something that changes by itself, or for a value that another
 * script names, which is at work.
 */
export function canEnd({ parentScripts, index }: IndentEntry, manager: BaseEventManagerT): boolean {
  const keys = keysIn([parentScripts[index]], manager.gameMgr!);
  if (keys.has(BY_ITSELF)) return true;
  const isInFunction = manager.dataManager !== manager.gameMgr!._dataManager;
  const isReached = ({ gameMgr, isIdle, runs, loopScripts }: BaseEventManagerT) => {
    if (isIdle || !gameMgr) return false;
    const isSame = gameMgr === manager.gameMgr && !isInFunction;
    const lists = runs.flatMap(({ lists }) => lists);
    const others = keysIn([...lists, loopScripts].flat(), gameMgr);
    return [...keys].some(key => others.has(key) && (isSame || !OWN.test(key)));
  };
  return manager.others.some(isReached);
}

/** The keys of all values that events name, and those of the functions and event lists that they call. */
function keysIn(events: ScriptRecord[], owner: ScriptOwner): Set<string> {
  const keys = new Set<string>();
  const seen = new Set<unknown>();
  const read = (value: unknown): void => {
    if (typeof value === 'string' && KEY.test(value)) keys.add(value);
    if (typeof value !== 'object' || value === null || seen.has(value)) return;
    seen.add(value);
    const { c_type, c_value, cmd_event } = value as { c_type?: number; c_value?: unknown } & ScriptRecord;
    if (MOVING.includes(c_type)) keys.add(BY_ITSELF);
    const path = STORY_PATHS[c_type ?? -1];
    if (path) keys.add(`${path}-${c_value}`);
    if (cmd_event?.code === EventCode.CALL_FUNCTION) {
      read(SceneData.getFunctionById(cmd_event.argv.functionIndex!, owner.isSys)?.scripts);
    } else if (cmd_event?.code === EventCode.CALL_EVENT_LIST) {
      read(eventsOf(owner.getEventsById(cmd_event.argv.id!)));
    }
    Object.values(value).forEach(read);
  };
  read(events);
  return keys;
}

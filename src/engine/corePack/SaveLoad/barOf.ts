import { ScriptCode } from '../../../../codec/ScriptCode';
import type { VariableSnapshot } from '../../decodeChapterData/GloablData';
import { findLast } from '../../utils/lists';
import type { BaseEvent } from '../core/cmdEvent/BaseEvent';
import type { VarSuspensionSwitch } from '../core/cmdEvent/VarSuspensionSwitch';
import { ProgressStatue } from '../core/DataProgressView/BarPresence';
import { DataStore } from '../data/DataStore';
import type { SavedBar } from './SaveRecord';

/** The system value that the bar shows. */
const MAIN_VALUE = 0;

/**
 * The value bar of an earlier moment, once the story has its values again. Only the story's own hold outlasts the moment:
 * what a change of the value had brought up was tapped away.
 */
export function barOf(values?: VariableSnapshot | null): SavedBar | null {
  if (!values?.isBarHeld) return null;
  return { isEventIn: true, _currentValue: barValue() };
}

/**
 * The value bar of a save as the side commands leave it that were still ahead there: the last switch says whether the story
 * holds it, and a change of its value, which comes after all switches, brings it up.
 */
export function barAfter(saved: SavedBar, ahead: readonly BaseEvent[], hasChanged: boolean): SavedBar {
  const last = findLast(ahead, ({ code }) => code === ScriptCode.VAR_SUSPENSION_SWITCH);
  const { NormalIn, NormalOut } = ProgressStatue;
  const held = last && { isEventIn: (last as VarSuspensionSwitch).status, status: NormalOut };
  return { ...saved, ...held, ...(hasChanged && { status: NormalIn }) };
}

/** What the story knows of the value that the bar shows. */
export const barValue = () => DataStore.instance.getSysVar(MAIN_VALUE)?.var_val;

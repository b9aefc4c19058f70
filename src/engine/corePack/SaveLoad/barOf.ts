import type { VariableSnapshot } from '../../decodeChapterData/GloablData';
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
  return { isEventIn: true, _currentValue: DataStore.instance.getSysVar(MAIN_VALUE)?.var_val };
}

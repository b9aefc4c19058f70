/*
 * Applies one operation to a number in a store library or to the value at a path. The operand
 * comes through whileHere, _change checks it against the target and writes the result, and its
 * answer decides whether a warning is given. Each way out of init, with or without a change, sets
 * finish.
 */
import { PublicWatch } from '../../../root/PublicWatch';
import { NqCommon } from '../../../sal/NqCommon';
import { numberOf } from '../../../utils/expression';
import { getQueryString } from '../../../utils/misc';
import { DataStore } from '../../data/DataStore';
import { parsePath } from '../../data/storyPaths';
import { copyOf, type StoryValue } from '../../data/storyValues';
import { BaseEvent } from './BaseEvent';
import { DataOperator } from './DataOperator';
import { type Operand, OperandSource, type Operation } from './operations';
import { changed, keptNumber, readOperand, warnOfOperand } from './valueArithmetic';
import { whileHere } from './whileHere';

/**
 * A source that has no entry here and isn't a path can't be a target; _change answers false for
 * it.
 */
const KINDS = {
  [OperandSource.SYSTEM]: DataStore.SYS_VAR,
  [OperandSource.NUMBER]: DataStore.VAR,
  [OperandSource.KEPT_NUMBER]: DataStore.PLUS_VAR,
} as const;

/** Changes a number of the story, and shows the change when the author wants it. */
export class SetVar extends BaseEvent {
  /** With `force` the change is shown in fast-forward too. */
  init(force = false): void {
    // In this view the command counts as done without touching any value.
    if (NqCommon.isBackStoreView) {
      this.finish = true;
      return;
    }
    const { type, var_operate: target, var_operated }: Operation = this.argv.data;
    const operator = DataOperator.getDataType(type);
    const end = (isDone: boolean) => {
      if (!isDone) warnOfOperand(target.c_type);
      this.finish = true;
    };
    whileHere(
      this,
      DataOperator.getDataVar(var_operated),
      operand => end(operator !== '' && this._change(target, operator, operand, force)),
      () => end(false),
    );
  }

  /** Answers whether target and operand fit. */
  private _change(target: Operand, operator: string, operand: StoryValue, force: boolean): boolean {
    const store = DataStore.instance;
    const { c_type: source, c_value: index = '', key: path = '' } = target;
    const isPath = source === OperandSource.PATH;
    const kind = KINDS[source as keyof typeof KINDS];
    if ((!kind && !isPath) || operand == null) return false;
    // Plain assignment to a path skips the arithmetic, so lists, objects and texts can be stored
    // too. It stores a copy, which keeps the target apart from the source.
    if (isPath && operator === '=') {
      store.setVal(path, copyOf(operand));
      return true;
    }

    const change = readOperand(operand);
    if (change === null) return false;
    // The warning doesn't stop the operation: the result still goes through changed and
    // keptNumber.
    if ((operator === '/=' || operator === '%=') && numberOf(operand) === 0) warnOfDivision();
    const current = isPath ? valueAt(path) : store.getValue(kind, index);
    const value = keptNumber(changed(current, operator, change));
    if (isPath) store.setVal(path, value);
    else store.setValue(kind, index, value, this.argv.show_animation, operator, operand, force);
    return true;
  }
}

/** Numbers come as such, also where they are kept as texts. */
function valueAt(path: string): StoryValue {
  const store = DataStore.instance;
  const value = store.getVal(path);
  // Only paths to int and plus_int values are turned into numbers: a '5' kept there counts as 5. A
  // system value that is itself a text stays one.
  const { kind, key = '', isSystem } = parsePath(store.matchEsc(path)) ?? {};
  if (kind !== 'int' && kind !== 'plus_int') return value;
  const isText = isSystem && typeof store.getValue(DataStore.SYS_VAR, key) === 'string';
  return isText ? value : numberOf(value);
}

/** Tells the author, not the readers of a published work. */
function warnOfDivision(): void {
  // Stays silent with w_index in the address, and during quick skip.
  if (getQueryString('w_index') || NqCommon.isQuickSkip) return;
  PublicWatch.instance.observe.notice(PublicWatch.SHOW_NUMERIC_WINDOW, true);
}

import type { SceneInterfaceFunc } from '../../../SceneInterfaceFunc';
import { type DataManager, isReference } from '../../../systemData/DataManager';
import { AuthorLog } from '../../../tool/error/AuthorLog';
import { Tools } from '../../../tool/Tools';
import type { AnyEvent } from '../../EventFactory';
import { type SceneOperand, SystemDataOperate, whenKnown } from '../../Operate';

/** The fields of events that reckon with two values, or compare them. */
export interface OperationArguments {
  /** The target of a change, the left side of a comparison. */
  var_operate: SceneOperand;
  var_operated: SceneOperand;
  /** See `SystemDataOperate.getDataType`. */
  key: number;
}

/** Where the result of an operation goes; nowhere for an operand that is no variable. */
export function keyOfTarget({ c_type, c_value, key }: SceneOperand, kind: 'int' | 'str'): string | undefined {
  if (c_type === 1) return `root.${kind}-${c_value}`;
  return c_type === 16 ? key : undefined;
}

/** The value at a key, for another place: a constant goes there as a reference, anything else as a copy. */
export function takeFrom(store: DataManager, key: string): unknown {
  if (key.includes('constant_lib')) return { sourceKey: store.cheakBineText(key) };
  return Tools.depCopy(store.getValue(key));
}

/** The list at a key to be changed and stored again, a new one where nothing is yet; absent for any other value. */
export function listAt(store: DataManager, key: string): unknown[] | undefined {
  const value = store.getValue(key);
  if (!value) return [];
  if (Array.isArray(value)) return [...value];
  AuthorLog.tell(`"${key}" holds no list`);
  return undefined;
}

/** A value as a text of its own. */
export function textForm(value: unknown): string {
  if (Array.isArray(value)) return value.map(textForm).join();
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}

/** The record itself, or what it refers to. */
export function followed(store: DataManager, value: unknown): unknown {
  return isReference(value) ? store.getValue(value.sourceKey) : value;
}

/** What the author's log says of an operation; the values are texts already. */
export function operationText(
  { var_operate, var_operated }: OperationArguments,
  sign: string | number,
  [first, second]: string[],
): string {
  const operand = (at: number, of: SceneOperand, value: string) =>
    `操作数${at} = {\n    ${SystemDataOperate.getOperateType(of)}:${value}\n}`;
  return `${operand(1, var_operate, first)}\n符号 = ${sign}\n${operand(2, var_operated, second)}`;
}

/** What goes into a list: the value at a key, or one that the script holds itself. */
export type Element = string | { c_value: unknown };

export function elementFrom(store: DataManager, element: Element): unknown {
  return typeof element === 'string' ? takeFrom(store, element) : Tools.depCopy(element.c_value);
}

/** Asks for the operand of a position; the event goes on at once when it has none. */
export function askForPosition(
  event: AnyEvent,
  operand: SceneOperand | null | undefined,
  requests: SceneInterfaceFunc,
  done: (position?: number) => void,
): void {
  if (!operand) done();
  else {
    const index = SystemDataOperate.getDataVar(operand, event.dataMgr, requests);
    whenKnown(event, [index], ([value]) => done(positionOf(operand, value)));
  }
}

/** A position in a list, from 0. Authors count from 1 in their variables. */
function positionOf({ c_type }: SceneOperand, value: unknown): number {
  const position = Math.trunc(Number(value)) - (c_type === 16 ? 1 : 0);
  return Math.max(position || 0, 0);
}

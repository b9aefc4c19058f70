import { type Change, ChangeCode, type Comparison, ComparisonCode } from '../../../codec/ValueCode';
import { DataOperator, wholeNumber } from '../../engine/corePack/core/cmdEvent/DataOperator';
import { NqCommon } from '../../engine/sal/NqCommon';
import type { SceneInterfaceFunc } from '../SceneInterfaceFunc';
import { type DataManager, isReference } from '../systemData/DataManager';
import type { AnyEvent } from './EventFactory';

/** A value as scripts ask for it; the kinds are those of `getDataVar`. */
export interface SceneOperand {
  c_type: number;
  /** A variable's number, a constant, a range, a part of a time or a widget's property. */
  c_value?: unknown;
  /** The key of a variable. */
  key?: string;
  /** The name of a widget. */
  alias?: string;
}

/** A value that comes later: the story engine's own kind settles in the same turn, the language's in another one. */
interface Pending {
  then(onKnown: (value: unknown) => void, onFailed: () => void): unknown;
}

/** What conditions compare. */
export type Comparable = string | number;

type Calculate = (target: number, operand: number) => number;
const CHANGES: Record<number, Calculate | undefined> = {
  [ChangeCode.ADD]: (target, operand) => target + operand,
  [ChangeCode.TAKE]: (target, operand) => target - operand,
  [ChangeCode.TIMES]: (target, operand) => target * operand,
  [ChangeCode.DIVIDE]: (target, operand) => Math.floor(target / operand),
  [ChangeCode.SET]: (_target, operand) => operand,
  [ChangeCode.REMAINDER]: (target, operand) => target % operand,
} satisfies Record<Change, Calculate>;

type Compare = (one: Comparable, other: Comparable) => unknown;
const COMPARISONS: Record<number, Compare | undefined> = {
  [ComparisonCode.ABOVE]: (one, other) => one > other,
  [ComparisonCode.AT_LEAST]: (one, other) => one >= other,
  [ComparisonCode.BELOW]: (one, other) => one < other,
  [ComparisonCode.AT_MOST]: (one, other) => one <= other,
  [ComparisonCode.IS]: isEqual,
  [ComparisonCode.BOTH]: (one, other) => one && other,
  [ComparisonCode.EITHER]: (one, other) => one || other,
  [ComparisonCode.IS_NOT]: (one, other) => !isEqual(one, other),
} satisfies Record<Comparison, Compare>;

/** These stand for nothing. */
const EMPTY_TEXTS = ['', '{}', '[]'];
const NOTHING = 'null';

/** Reads the values that scripts name, and reckons with them. */
export class SystemDataOperate {
  /** The value, or a pending one where only the platform knows it. */
  static getDataVar(operand: SceneOperand, store: DataManager, requests: SceneInterfaceFunc): unknown {
    const { c_type, c_value, key = '' } = operand;
    switch (c_type) {
      case -1:
        return '';
      case 0:
      case 1:
        return store.getValue(`root.int-${c_value}`);
      case 2:
      case 3:
        return store.getValue(`root.str-${c_value}`);
      case 5:
        return c_value;
      case 6:
        return randomNumber(String(c_value), store);
      case 16:
        return store.getValue(key);
      case 19:
        return String(c_value);
      case 20:
        return lengthOf(store.getValue(key), store);
      case 24:
        return store.getPropByAlias(operand.alias ?? '', String(c_value));
      case 25:
        return 0;
      case 27:
        return NqCommon.callRegisterOnlyInterface();
      case 7:
      case 9:
      case 10:
      case 11:
      case 12:
      case 13:
      case 18:
      case 21:
      case 22:
      case 23:
        return requests.getDataVar({ c_type, c_value });
      default:
        return null;
    }
  }

  /** What an assignment makes of the target's number. */
  static calculator(target: number, num: number, type: number): number {
    const change = CHANGES[type];
    if (change) return change(target, num);
    console.warn('赋值操作有个问题 请把工程给引擎同学');
    return target;
  }

  /** The form in which a value is compared: a number, or a text that says something. */
  static getData(value: unknown): Comparable {
    if (typeof value === 'number') return Number.isFinite(value) ? value : NOTHING;
    const text = typeof value === 'string' ? value : (JSON.stringify(value) ?? NOTHING);
    return EMPTY_TEXTS.includes(text) ? NOTHING : text;
  }

  static judgeCompareIf(compare: Comparable, compared: Comparable, type: number): unknown {
    return COMPARISONS[type]?.(compare, compared);
  }

  static getDataType(type: number): string {
    return DataOperator.getDataType(type);
  }

  /** What the author's log calls an operand. */
  static getOperateType({ c_type, key = '' }: SceneOperand): string {
    if (c_type === 5) return '固定变量';
    if (c_type === 6) return '随机数';
    if (c_type !== 16) return '';
    return `${key.includes('constant_lib') ? '系统常量' : '系统变量'}:${key}`;
  }
}

/**
 * Hands over what an event's operands are worth: at once when all are known, else the script waits. When one can't be
 * had, `failed` lets the script go on.
 */
export function whenKnown(
  event: AnyEvent,
  values: unknown[],
  done: (values: unknown[]) => void,
  failed: () => void = () => event.exeFinish(),
): void {
  if (!values.some(isPending)) {
    done(values);
    return;
  }
  let open = values.filter(isPending).length;
  const known = [...values];
  let isOver = false;
  let isLocked = false;
  const goOn = event.later((act: () => void) => {
    if (isLocked) event.eventManagerT.unlock();
    act();
  });
  const settle = (act: () => void) => {
    if (isOver) return;
    isOver = true;
    goOn(act);
  };
  values.forEach((value, at) => {
    if (!isPending(value)) return;
    const onKnown = (answer: unknown) => {
      known[at] = answer;
      if (--open === 0) settle(() => done(known));
    };
    value.then(onKnown, () => settle(failed));
  });
  if (isOver) return;
  isLocked = true;
  event.eventManagerT.lock();
}

function isPending(value: unknown): value is Pending {
  return typeof (value as Pending | null)?.then === 'function';
}

function isEqual(one: Comparable, other: Comparable): boolean {
  return typeof one === typeof other ? one === other : Number(one) === Number(other);
}

/** Whole numbers between bars, or the keys of variables; the value lies between the smallest and the largest. */
function randomNumber(range: string, store: DataManager): number {
  const bounds = range.split('|').map(part => {
    return wholeNumber(Number.isNaN(Number(part)) ? store.getValue(part) : part);
  });
  const smallest = Math.min(...bounds);
  return smallest + Math.floor(Math.random() * (Math.max(...bounds) - smallest + 1));
}

function lengthOf(value: unknown, store: DataManager): number {
  const counted = isReference(value) ? store.getValue(value.sourceKey) : value;
  return typeof counted === 'string' || Array.isArray(counted) ? counted.length : 0;
}

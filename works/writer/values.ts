import { ScriptCode } from '../../codec/ScriptCode';
import { type Change, ChangeCode, type Comparison, ComparisonCode } from '../../codec/ValueCode';
import type { Operand, Operation } from '../../src/engine/corePack/core/cmdEvent/operations';
import type { CommandRecord } from '../../src/engine/corePack/createScript/chapterScript';
import { command } from './commands';
import { plainSigns } from './script';

/** What a value can be changed by or compared with. */
export type Amount = number | NumberValue | Operand;

const WHOLE_NUMBER = 5;
const RANDOM = 6;
const LIBRARY_TEXT = 14;

/** Where a number lives, the letters of its code in texts, and the way to it in a path. */
const KINDS = {
  story: { source: 1, letters: 'V', path: 'root.int' },
  /** Belongs to the work's own screens, such as the value bar's. */
  system: { source: 0, letters: 'SYS', path: 'sys_root.int' },
  /** Outlives a new start of the story. */
  kept: { source: 17, letters: 'X', path: 'root.plus_int' },
  /** Belongs to a scene, a showcase or a routine, and ends with it. */
  own: { source: 16, letters: '', path: 'this.int' },
  /** Shared by all scenes, and kept with the story. */
  shared: { source: 16, letters: '', path: 'this.static_int' },
} as const;

/** How the widgets of scenes name a value that they show. */
const followedAt = (path: string) => `{{${path}}}`;

export type NumberKind = keyof typeof KINDS;

export function operandOf(amount: Amount): Operand {
  if (amount instanceof NumberValue) return amount.operand;
  return typeof amount === 'number' ? { c_type: WHOLE_NUMBER, c_value: amount } : amount;
}

/** A whole number between two others, both included; drawn anew each time. */
export const random = (from: number, to: number): Operand => ({ c_type: RANDOM, c_value: `${from}|${to}` });

/** A number of the story. In a text it stands for itself: `The room has ${warmth} degrees.` */
export class NumberValue {
  readonly operand: Operand;
  /** Names the number to commands that work on lists and objects. */
  readonly path: string;

  constructor(
    readonly index: number,
    readonly name: string,
    readonly kind: NumberKind = 'story',
  ) {
    const { source, letters, path } = KINDS[kind];
    this.path = `${path}-${index}`;
    this.operand = letters
      ? { c_type: source, c_value: index }
      : { c_type: source, c_value: '', key: this.path };
  }

  // Changes

  add = (amount: Amount) => this._change(ChangeCode.ADD, amount);
  take = (amount: Amount) => this._change(ChangeCode.TAKE, amount);
  times = (amount: Amount) => this._change(ChangeCode.TIMES, amount);
  divideBy = (amount: Amount) => this._change(ChangeCode.DIVIDE, amount);
  remainder = (amount: Amount) => this._change(ChangeCode.REMAINDER, amount);
  set = (amount: Amount) => this._change(ChangeCode.SET, amount);

  // Conditions

  above = (amount: Amount) => this._compare(ComparisonCode.ABOVE, amount);
  atLeast = (amount: Amount) => this._compare(ComparisonCode.AT_LEAST, amount);
  below = (amount: Amount) => this._compare(ComparisonCode.BELOW, amount);
  atMost = (amount: Amount) => this._compare(ComparisonCode.AT_MOST, amount);
  is = (amount: Amount) => this._compare(ComparisonCode.IS, amount);
  isNot = (amount: Amount) => this._compare(ComparisonCode.IS_NOT, amount);

  toString(): string {
    const { letters } = KINDS[this.kind];
    return letters ? `#${letters}[${this.index}]` : followedAt(this.path);
  }

  protected _change(type: Change, amount: Amount): CommandRecord {
    return command(ScriptCode.SET_VAR, 'set_var', { data: this._compare(type, amount) });
  }

  protected _compare(type: Change | Comparison, amount: Amount): Operation {
    return { type, var_operate: this.operand, var_operated: operandOf(amount) };
  }
}

/** What the reader has in his purse. The engine counts what he earns and spends. */
export class MoneyValue extends NumberValue {
  protected override _change(type: Change, amount: Amount): CommandRecord {
    return command(ScriptCode.SET_MONEY, 'set_money', { data: this._compare(type, amount) });
  }
}

/** A text that the story, or a scene, can write. In other texts it stands for itself. */
export class TextValue {
  readonly path: string;

  constructor(
    readonly index: number,
    private readonly _isOwn = false,
  ) {
    this.path = `${_isOwn ? 'this' : 'root'}.str-${index}`;
  }

  set(text: string): CommandRecord {
    const data: Operation = {
      type: ChangeCode.SET,
      var_operate: this._isOwn
        ? { c_type: KINDS.own.source, c_value: '', key: this.path }
        : { c_type: LIBRARY_TEXT, c_value: this.index },
      var_operated: { c_type: LIBRARY_TEXT, c_value: plainSigns(text) },
    };
    return command(ScriptCode.SET_STRING, 'set_string', { data });
  }

  toString(): string {
    return this._isOwn ? followedAt(this.path) : `#q[${this.index}]`;
  }
}

/** Anything that has a path: a number, a text, a list or a part of one. */
export interface Place {
  readonly path: string;
}

/** A record of named values. In texts, a part of it stands for itself. */
export class RecordValue implements Place {
  constructor(readonly path: string) {}

  part(name: string | number): RecordValue {
    const isStory = this.path.startsWith('root') || this.path.startsWith('sys_root');
    return new RecordValue(`${this.path}.${isStory ? 'item-' : ''}${name}`);
  }

  /** Takes over what stands in another place. */
  copy(source: Place): CommandRecord {
    return command(ScriptCode.SET_OBJ, 'set_obj', { source_obj: source.path, target_obj: this.path });
  }

  toString(): string {
    return `#v{${this.path}}`;
  }
}

/** A list of the story. */
export class ListValue extends RecordValue {
  fill = (...sources: Place[]) =>
    command(ScriptCode.SET_LIST, 'set_list', {
      source_obj: sources.map(({ path }) => path),
      target_obj: this.path,
    });
  push = (...sources: Place[]) =>
    command(ScriptCode.LIST_PUSH, 'list_push', { target: this.path, obj: sources.map(({ path }) => path) });
  /** Removes the last element, or the one at a position counted from 0. */
  pop = (at?: Amount) =>
    command(ScriptCode.LIST_POP, 'list_pop', {
      target: this.path,
      indexOperate: at === undefined ? undefined : operandOf(at),
    });
  /** Positions count from 1. */
  insert = (source: Place, index: number) =>
    command(ScriptCode.LIST_INSERT, 'list_insert', {
      target: this.path,
      obj: source.path,
      index,
      replace: 0,
    });
  replace = (source: Place, index: number) =>
    command(ScriptCode.LIST_INSERT, 'list_insert', {
      target: this.path,
      obj: source.path,
      index,
      replace: 1,
    });
  countInto = (target: Place) =>
    command(ScriptCode.LIST_LEN, 'list_len', { target: this.path, len: target.path });
  split = (source: Place, separator: string) =>
    command(ScriptCode.STR_SPLIT, 'str_split', {
      target: source.path,
      separator,
      howmany: 0,
      result: this.path,
    });
  clear = () => command(ScriptCode.LIST_CLEAR, 'list_clear', { target: this.path });
}

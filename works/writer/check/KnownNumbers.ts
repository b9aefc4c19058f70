import { ScriptCode } from '../../../codec/ScriptCode';
import { ChangeCode, type Comparison, ComparisonCode } from '../../../codec/ValueCode';
import type { Operand, Operation } from '../../../src/engine/corePack/core/cmdEvent/operations';
import type { CommandRecord } from '../../../src/engine/corePack/createScript/chapterScript';
import { STORY_PATHS } from '../sceneScript';
import type { NumberValue } from '../values';
import type { Work } from '../Work';

const CHANGE = ScriptCode.SET_VAR;
/** That of money, too. */
const CHANGES: ReadonlySet<number> = new Set([CHANGE, ScriptCode.SET_MONEY]);
/** Screens and routines have scripts of their own. */
const ELSEWHERE: ReadonlySet<number> = new Set([ScriptCode.SHOW_SCENE, ScriptCode.CALL_FUNCTION]);
/** The kind of operands that are written down as numbers. */
const FIXED = 5;

/** Where numbers live, as other commands name them. */
const PATHS = /\b(sys_)?root\.(plus_)?int-\d+/g;

function pathOf({ c_type, c_value }: Operand): string | undefined {
  const path = STORY_PATHS[c_type];
  return path && `${path}-${c_value}`;
}

type Compare = (value: number, other: number) => boolean;
const COMPARISONS: Record<number, Compare | undefined> = {
  [ComparisonCode.ABOVE]: (value, other) => value > other,
  [ComparisonCode.AT_LEAST]: (value, other) => value >= other,
  [ComparisonCode.BELOW]: (value, other) => value < other,
  [ComparisonCode.AT_MOST]: (value, other) => value <= other,
  [ComparisonCode.IS]: (value, other) => value === other,
  [ComparisonCode.BOTH]: (value, other) => value !== 0 && other !== 0,
  [ComparisonCode.EITHER]: (value, other) => value !== 0 || other !== 0,
  [ComparisonCode.IS_NOT]: (value, other) => value !== other,
} satisfies Record<Comparison, Compare>;

/** What a work's numbers can be, as far as its own changes tell. */
export class KnownNumbers {
  private readonly _numbers: readonly NumberValue[];
  /** All values of those that are never changed by anything but `set(3)`. */
  private readonly _values = new Map<NumberValue, Set<number>>();

  /** Readers can go to other chapters or screens wherever they are, and come back. */
  private readonly _mayChangeAnytime: boolean;

  /** `filled` are paths of values that something fills: a list, a scene, a purchase. */
  constructor(work: Work, commands: readonly CommandRecord[], filled: string) {
    const { numbers, keptNumbers, sharedNumbers, scenes, showcases, routines, ownButton, roles } = work;
    this._mayChangeAnytime = Boolean(ownButton) || roles.some(({ entry }) => entry.role_story?.chapter_id);
    // Each screen has numbers of its own in the same places.
    const own = [...scenes, ...showcases, ...routines].flatMap(each => each.numbers);
    const places = new Map(own.map(number => [number.path, number]));
    this._numbers = [...numbers, ...keptNumbers, ...sharedNumbers, ...places.values()];
    for (const number of this._numbers) {
      // Followed in a text it's only read.
      if (!new RegExp(`(?<!\\{\\{)${number.path}(?!\\d)`).test(filled))
        this._values.set(number, new Set([0]));
    }
    for (const { code, argv } of commands) if (code === CHANGE) this._change(argv.data);
  }

  /** Those that a text tells and nothing changes. */
  unsetIn = (text: string) => this._unset(number => text.includes(String(number)));

  /** Those that conditions ask for and nothing changes. */
  unsetAmong = (conditions: readonly Operation[]) =>
    this._unset(number => conditions.some(({ var_operate }) => this._find(var_operate) === number));

  /** A number that is never as all these conditions want it. */
  neverSo(conditions: readonly Operation[]): NumberValue | undefined {
    return this._numbers.find(number => {
      const own = conditions.filter(
        ({ type, var_operate, var_operated }) =>
          COMPARISONS[type] && var_operated?.c_type === FIXED && this._find(var_operate) === number,
      );
      const near = own.flatMap(({ var_operated }) =>
        [-1, 0, 1].map(step => Number(var_operated.c_value) + step),
      );
      const values = [...(this._values.get(number) ?? near)];
      const fits = (value: number) =>
        own.every(({ type, var_operated }) => COMPARISONS[type]!(value, Number(var_operated.c_value)));
      return own.length > 0 && !values.some(fits);
    });
  }

  /** The numbers that decide whether all this holds, if nothing else does. What never holds has been told of. */
  askedBy(conditions: readonly Operation[]): string[] | undefined {
    if (this._mayChangeAnytime || this.neverSo(conditions)) return undefined;
    const operands = conditions
      .flatMap(({ var_operate, var_operated }) => [var_operate, var_operated])
      .filter(operand => operand?.c_type !== FIXED);
    const paths = operands.flatMap(operand => pathOf(operand) ?? []);
    return paths.length === operands.length ? paths : undefined;
  }

  /** The numbers that may be others behind a command. */
  changedBy({ code, argv }: CommandRecord): string[] | 'any' {
    if (ELSEWHERE.has(code)) return 'any';
    const changed = CHANGES.has(code) && pathOf(argv.data.var_operate);
    return changed ? [changed] : (JSON.stringify(argv).match(PATHS) ?? []);
  }

  private _unset = (isMeant: (number: NumberValue) => boolean) =>
    this._numbers.filter(number => this._values.get(number)?.size === 1 && isMeant(number));

  private _change({ type, var_operate, var_operated }: Operation): void {
    const number = this._find(var_operate);
    if (!number) return;
    if (type === ChangeCode.SET && var_operated?.c_type === FIXED)
      this._values.get(number)?.add(Number(var_operated.c_value));
    else this._values.delete(number);
  }

  private _find = (operand: Operation['var_operate']) =>
    this._numbers.find(
      ({ operand: { c_type, c_value, key } }) =>
        operand?.c_type === c_type && operand.c_value === c_value && operand.key === key,
    );
}

import { StoryCode } from '../../../codec/StoryCode';
import type { GameEvent } from './event';

/** How conditions name a number that outlives the playthrough. */
const KEPT = 'EX|';
const NUMBER = /^(EX\|)?\d+$/;

const [SET, FIXED, STORY_NUMBER, KEPT_NUMBER] = ['0', '0', '1', '2'];

/** By the numbers of relations in conditions. */
const COMPARISONS: readonly ((value: number, other: number) => boolean)[] = [
  (value, other) => value === other,
  (value, other) => value >= other,
  (value, other) => value <= other,
  (value, other) => value > other,
  (value, other) => value < other,
  (value, other) => value !== other,
];

/** Their conditions, each as the fields that name it. */
function conditionsIn({ code, argv }: GameEvent): string[][] {
  if (code === StoryCode.CONDITION) return [argv.slice(0, 4)];
  return code === StoryCode.CONDITIONS ? argv.slice(4).map(condition => condition.split('&')) : [];
}

/** The numbers that decide whether an event's conditions hold, if nothing else does. */
export function askedBy(event: GameEvent): string[] | undefined {
  const numbers: string[] = [];
  for (const [subject, , source, value] of conditionsIn(event)) {
    if (!NUMBER.test(subject) || ![FIXED, STORY_NUMBER, KEPT_NUMBER].includes(source)) return undefined;
    numbers.push(subject);
    if (source !== FIXED) numbers.push(source === KEPT_NUMBER ? KEPT + value : value);
  }
  return numbers;
}

const CHANGES: ReadonlySet<number> = new Set([
  StoryCode.CHANGE_VALUE,
  StoryCode.CHANGE_KEPT_VALUE,
  StoryCode.CHANGE_ANY_VALUE,
]);

/** Changes a number whose place stands in another one, or is an event that hides in a note. */
const changesAny = ({ code, argv }: GameEvent): boolean =>
  CHANGES.has(code) ? argv[4] === '1' : code === StoryCode.NOTE && argv[0].includes('@i~');

/** The numbers that may be others behind an event. Screens have events of their own. */
export function changedBy(event: GameEvent): string[] | 'any' {
  const { code, argv } = event;
  if (changesAny(event) || code === StoryCode.OPEN_SCREEN || code === StoryCode.SAVE_OR_LOAD) return 'any';
  if (!CHANGES.has(code)) return [];
  return [code === StoryCode.CHANGE_KEPT_VALUE ? KEPT + argv[0] : argv[0]];
}

/** What a work's numbers can be, as far as its own events tell. */
export class EventNumbers {
  /** All values of those that are never changed by anything but `set(3)`; undefined for others. */
  private readonly _values = new Map<string, Set<number> | undefined>();
  private readonly _isAnyChanged: boolean;

  constructor(events: readonly GameEvent[]) {
    this._isAnyChanged = events.some(changesAny);
    for (const event of events.filter(({ code }) => CHANGES.has(code))) {
      for (const number of changedBy(event)) this._change(number, event);
    }
  }

  /** Whether an event's conditions are never as they have to be. */
  private _neverHolds(event: GameEvent): boolean {
    const conditions = conditionsIn(event);
    const never = conditions.filter(condition => this._isNever(condition));
    const isAny = event.code === StoryCode.CONDITIONS && event.argv[0] === '0';
    return never.length > 0 && (!isAny || never.length === conditions.length);
  }

  /** The events without those whose conditions never hold. */
  possibleOf(events: readonly GameEvent[]): GameEvent[] {
    let closed = Number.POSITIVE_INFINITY;
    return events.filter(event => {
      if (event.indent > closed) return false;
      closed = this._neverHolds(event) ? event.indent : Number.POSITIVE_INFINITY;
      return true;
    });
  }

  private _isNever([subject, relation, source, value]: string[]): boolean {
    if (this._isAnyChanged || !NUMBER.test(subject) || source !== FIXED) return false;
    const values = this._valuesOf(subject);
    return values !== undefined && ![...values].some(each => COMPARISONS[+relation](each, +value));
  }

  /** All begin with 0. */
  private _valuesOf = (number: string) =>
    this._values.has(number) ? this._values.get(number) : new Set([0]);

  private _change(number: string, { code, argv: [, operator, source, value] }: GameEvent): void {
    const isSet = code !== StoryCode.CHANGE_ANY_VALUE && operator === SET && source === FIXED;
    this._values.set(number, isSet ? this._valuesOf(number)?.add(Number(value)) : undefined);
  }
}

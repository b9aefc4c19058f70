import { StoryCode } from '../../../codec/StoryCode';
import { event, type GameEvent } from './event';
import { plainSigns } from './plainSigns';

/** Where an operand comes from, by its number in changes and in conditions; changes of the largest kind know all. */
const SOURCES = {
  fixed: { change: 0, condition: 0 },
  story: { change: 1, condition: 1 },
  random: { change: 2 },
  kept: { change: 3, condition: 2 },
  named: { change: 4 },
  serverTime: { change: 5 },
  flowers: { change: 6, isAdvanced: true },
  largest: { change: 7, condition: 3, isAdvanced: true },
  smallest: { change: 8, condition: 4, isAdvanced: true },
  deviceTime: { change: 10 },
} as const;

const OPERATORS = { set: 0, add: 1, take: 2, times: 3, divideBy: 4, remainder: 5 } as const;
const RELATIONS = { is: 0, atLeast: 1, atMost: 2, above: 3, below: 4, isNot: 5 } as const;
const TIMES = { year: 0, month: 1, day: 2, weekday: 3, hour: 4, minute: 5, second: 6, unix: 7 } as const;

type Source = { change: number; condition?: number; isAdvanced?: boolean };
type Operator = keyof typeof OPERATORS;

/** What a number is changed by or compared with. */
export class Operand {
  constructor(
    readonly source: Source,
    readonly value: number | string,
    /** What happens to it before it's used. */
    readonly then?: { operator: Operator; operand: Operand },
  ) {}

  plus = (amount: Amount) => this._with('add', amount);
  minus = (amount: Amount) => this._with('take', amount);
  times = (amount: Amount) => this._with('times', amount);

  private _with(operator: Operator, amount: Amount): Operand {
    if (this.then) throw new Error('a change takes two operands, not more');
    return new Operand(this.source, this.value, { operator, operand: operandOf(amount) });
  }
}

export type Amount = number | NumberValue | Operand;

export function operandOf(amount: Amount): Operand {
  if (amount instanceof Operand) return amount;
  if (typeof amount === 'number') return new Operand(SOURCES.fixed, amount);
  return new Operand(SOURCES[amount.kind], amount.index);
}

/** A whole number between two others, both included; drawn anew each time. */
export const random = (from: number, to: number) => new Operand(SOURCES.random, `${from}|${to + 1}`);

export const largest = (...amounts: (number | NumberValue)[]) => oneOf(SOURCES.largest, amounts);
export const smallest = (...amounts: (number | NumberValue)[]) => oneOf(SOURCES.smallest, amounts);

function oneOf(source: Source, amounts: (number | NumberValue)[]): Operand {
  const items = amounts.map(amount => (typeof amount === 'number' ? `n|${amount}` : `v|${amount.index}`));
  return new Operand(source, items.join());
}

/** A part of the time; weekdays count from Monday, which is 1. */
export const serverTime = (part: keyof typeof TIMES) => new Operand(SOURCES.serverTime, TIMES[part]);
export const deviceTime = (part: keyof typeof TIMES) => new Operand(SOURCES.deviceTime, TIMES[part]);

/** All flowers that the reader has ever bought. */
export const flowersBought = new Operand(SOURCES.flowers, 0);

const SECOND = 'EX|';

/** Instead of a second operator. */
const NONE = -1;

/** A number of the story. In a text it stands for itself: `The room has ${warmth} degrees.` */
export class NumberValue {
  constructor(
    readonly index: number,
    readonly kind: 'story' | 'kept' = 'story',
    private readonly _isNamed = false,
  ) {}

  // Changes

  set = (amount: Amount) => this._change('set', amount);
  add = (amount: Amount) => this._change('add', amount);
  take = (amount: Amount) => this._change('take', amount);
  times = (amount: Amount) => this._change('times', amount);
  divideBy = (amount: Amount) => this._change('divideBy', amount);
  remainder = (amount: Amount) => this._change('remainder', amount);

  // Conditions

  is = (amount: Amount) => this._compare('is', amount);
  isNot = (amount: Amount) => this._compare('isNot', amount);
  atLeast = (amount: Amount) => this._compare('atLeast', amount);
  atMost = (amount: Amount) => this._compare('atMost', amount);
  above = (amount: Amount) => this._compare('above', amount);
  below = (amount: Amount) => this._compare('below', amount);

  /** The number whose place this one holds, counted from 1: to be changed. */
  get named(): NumberValue {
    return new NumberValue(this.index, 'story', true);
  }

  /** The same, to change others by. */
  get namedAmount(): Operand {
    return new Operand(SOURCES.named, this.index);
  }

  toString(): string {
    return `\\${this.kind === 'kept' ? 'x' : 'v'}[${this.index + 1}]`;
  }

  private _change(operator: Operator, amount: Amount): GameEvent {
    const { source, value, then } = operandOf(amount);
    const isKept = this.kind === 'kept';
    const common = [OPERATORS[operator], source.change, value, '', this._isNamed] as const;
    if (!source.isAdvanced && !then)
      return event(isKept ? StoryCode.CHANGE_KEPT_VALUE : StoryCode.CHANGE_VALUE, this.index, ...common);
    const target = isKept ? SECOND + this.index : this.index;
    if (!then) return event(StoryCode.CHANGE_ANY_VALUE, target, ...common, NONE, 0, 0);
    const { operand } = then;
    // Without "set", the operators count from 0 here.
    const second = OPERATORS[then.operator] - 1;
    return event(StoryCode.CHANGE_ANY_VALUE, target, ...common, second, operand.source.change, operand.value);
  }

  private _compare(relation: keyof typeof RELATIONS, amount: Amount): Condition {
    return compare(this.kind === 'kept' ? SECOND + this.index : String(this.index), relation, amount);
  }
}

/** Something that can hold, as the fields in which events and options name it. */
export class Condition {
  constructor(
    readonly fields: readonly (string | number)[],
    /** Only a list of conditions can ask for it. */
    readonly isAdvanced = false,
  ) {}
}

function compare(subject: string, relation: keyof typeof RELATIONS, amount: Amount): Condition {
  const { source, value, then } = operandOf(amount);
  if (source.condition === undefined || then) {
    throw new Error('numbers are compared with numbers: put the operand into one first');
  }
  return new Condition([subject, RELATIONS[relation], source.condition, value], source.isAdvanced);
}

export const hasBoughtFlowers = (atLeast: Amount) => compare('FL', 'atLeast', atLeast);

const PLATFORMS = { pc: 1, web: 2, android: 3, ios: 4, h5: 5 } as const;

export const isOn = (platform: keyof typeof PLATFORMS) => new Condition(['PT', 0, 0, PLATFORMS[platform]]);

/** A finger within an area, or on the picture of a layer. */
export const touched = (
  where: number | { x: number; y: number; width: number; height: number },
  how: 'pressed' | 'passed' = 'pressed',
) => {
  const gesture = how === 'pressed' ? 1 : 0;
  if (typeof where === 'number') return new Condition(['MO', 1, where, gesture]);
  return new Condition(['MO', 0, [where.x, where.y, where.width, where.height].join(), gesture]);
};

/** A text that the story can write. In other texts it stands for itself. */
export class TextValue {
  constructor(readonly index: number) {}

  set = (text: string) => event(StoryCode.SET_STRING, this.index, plainSigns(text));

  toString(): string {
    return `\\t[${this.index + 1}]`;
  }
}

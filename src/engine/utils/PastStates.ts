/** What makes one value of another: the new one in a list, or the changes of its members, of which null takes one out. */
type Change = readonly [value: unknown] | Changes;

interface Changes {
  readonly [member: string]: Change | null;
}

/** The last state, and before it what was different in each one, the latest first. */
export type KeptStates<T> = readonly [last: T, ...before: Change[]] | readonly [];

/**
 * States of something that changes little by little, as JSON can hold them. Only the last one is there as a whole, so that
 * many of them take hardly more room than one.
 */
export class PastStates<T> {
  constructor(readonly kept: KeptStates<T> = []) {}

  get length(): number {
    return this.kept.length;
  }

  get last(): T | undefined {
    return this.kept[0];
  }

  with(state: T): PastStates<T> {
    const [last, ...before] = this.kept;
    return new PastStates([state, ...(this.length > 0 ? [changeOf(state, last), ...before] : [])]);
  }

  /** The first ones alone. */
  first(count: number): PastStates<T> {
    const since = this.length - count;
    if (since <= 0) return this;
    if (count <= 0) return new PastStates();
    const [last, ...before] = this.kept as readonly [T, ...Change[]];
    const state = before.slice(0, since).reduce<unknown>(changed, last) as T;
    return new PastStates([state, ...before.slice(since)]);
  }
}

/** Empty for equal values. */
function changeOf(from: unknown, to: unknown): Change {
  if (Object.is(from, to)) return {};
  if (!isRecord(from) || !isRecord(to) || Array.isArray(from) !== Array.isArray(to)) return [to];
  const members = new Set([...Object.keys(from), ...Object.keys(to)]);
  const changes = [...members].flatMap((member): [string, Change | null][] => {
    if (!Object.hasOwn(to, member)) return [[member, null]];
    const change = Object.hasOwn(from, member) ? changeOf(from[member], to[member]) : ([to[member]] as const);
    return Object.keys(change).length > 0 ? [[member, change]] : [];
  });
  return Object.fromEntries(changes);
}

function changed(from: unknown, change: Change): unknown {
  if (isWhole(change)) return change[0];
  if (!isRecord(from)) return from;
  const members = new Map(Object.entries(from));
  for (const [member, part] of Object.entries(change)) {
    if (part) members.set(member, changed(members.get(member), part));
    else members.delete(member);
  }
  return Array.isArray(from) ? [...members.values()] : Object.fromEntries(members);
}

const isWhole = (change: Change): change is readonly [unknown] => Array.isArray(change);

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

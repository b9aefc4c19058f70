import type { StoryValue } from './storyValues';

/*
 * A list of other values has these themselves, not copies: a hero who is hurt is hurt in his party, too. A save holds text,
 * in which each place has a value of its own, so it notes which of them are one.
 */

/** The way to a value, by the names of what it lies in. */
type Place = readonly string[];

/** A place whose value is the one of an earlier place. */
export type SharedPlace = readonly [place: Place, earlier: Place];

export function findShared(values: object): SharedPlace[] {
  const shared: SharedPlace[] = [];
  const places = new Map<object, Place>();
  const visit = (value: unknown, place: Place) => {
    if (typeof value !== 'object' || value === null) return;
    const earlier = places.get(value);
    if (earlier) shared.push([place, earlier]);
    else {
      places.set(value, place);
      for (const [name, member] of Object.entries(value)) visit(member, [...place, name]);
    }
  };
  visit(values, []);
  return shared;
}

/** Makes them one again, in values that were read from a save. */
export function joinShared(values: object, shared: readonly SharedPlace[]): void {
  for (const [place, earlier] of shared) {
    const container = valueAt(values, place.slice(0, -1));
    const value = valueAt(values, earlier);
    const name = place.at(-1) ?? '';
    if (value && isContainer(container) && Object.hasOwn(container, name)) container[name] = value;
  }
}

const valueAt = (values: object, place: Place) =>
  place.reduce<unknown>(
    (value, name) => (isContainer(value) && Object.hasOwn(value, name) ? value[name] : undefined),
    values,
  ) as StoryValue;

const isContainer = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

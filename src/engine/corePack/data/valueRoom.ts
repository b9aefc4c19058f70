import { tellAuthor } from '../../utils/tellAuthor';

/*
 * How much a variable may hold. Stories stay far below; lists and texts that take themselves in double with each round,
 * and would soon end the page.
 */

/** Members of lists and records, at all depths. */
const MOST_MEMBERS = 50_000;
/** Characters of all texts together. */
export const MOST_CHARACTERS = 200_000;
/** Lists and records within each other. */
const DEEPEST = 100;
/** Characters of a text that isn't worth counting. */
const SHORT = 100;

/** What can't double: there may only be too many of them. */
const isSmall = (value: unknown) =>
  typeof value === 'string' ? value.length < SHORT : typeof value !== 'object' || value === null;

/** Counts what is left of a variable's room. */
class Room {
  private _members = MOST_MEMBERS;
  private _characters = MOST_CHARACTERS;

  /** What is about to change: a value that held it would have no end. */
  constructor(private readonly _target?: object) {}

  /** False when a value is too much. */
  take(value: unknown, depth = 0): boolean {
    if (typeof value === 'string') this._characters -= value.length;
    if (typeof value !== 'object' || value === null) return this._characters >= 0;
    if (value === this._target || depth > DEEPEST) return false;
    for (const member of Object.values(value)) {
      if (--this._members < 0 || !this.take(member, depth + 1)) return false;
    }
    return true;
  }
}

/** Whether a variable can take a value. */
export function isKeepable(value: unknown): boolean {
  return isSmall(value) || new Room().take(value);
}

/** Whether a list or record can: as the member of this name, or behind all others. */
export function hasRoom(container: object, value: unknown, name?: string): boolean {
  const isList = Array.isArray(container);
  if (isList && Number(name ?? container.length) >= MOST_MEMBERS) return false;
  if (isSmall(value)) return true;
  const after: unknown = isList ? [...container] : { ...container };
  if (name === undefined) (after as unknown[]).push(value);
  else (after as Record<string, unknown>)[name] = value;
  return new Room(container).take(after);
}

/** Tells the author which of the story's values stays as it was. */
export function tellTooLarge(place: string): void {
  tellAuthor(`"${place}" would grow too large, and stays as it is`);
}

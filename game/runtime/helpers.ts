import type { HostColor } from './host';
import { OColorVal } from './OColorVal';

/** Replaces all matches. A pattern given as text is a regular expression, too. */
export function replaceAll(
  text: string,
  pattern: string | RegExp,
  replacement: string,
  ignoreCase = false,
): string {
  const every = typeof pattern === 'string' ? new RegExp(pattern, ignoreCase ? 'gi' : 'g') : pattern;
  return text.replace(every, replacement);
}

/** Whether a list of a story file or an answer holds a value: 5 and "5" are the same. */
export function contains(list: readonly unknown[], value: unknown): boolean {
  // biome-ignore lint/suspicious/noDoubleEquals: numbers and their texts are one value
  return list.some(element => element == value);
}

/** Puts a text into another; at its end when the position lies beyond it or there is none. */
export function insert(text: string, inserted: string, position = text.length): string {
  const at = Math.max(0, position);
  return text.slice(0, at) + inserted + text.slice(at);
}

/** The host's colour for "#rrggbb". */
export const get16Color = (colour: string): HostColor => inkOf(colour).getColor();

/** The same as story files have it. */
export function inkOf(colour: string): OColorVal {
  const part = (at: number) => Number.parseInt(colour.slice(at, at + 2), 16);
  return new OColorVal(part(1), part(3), part(5));
}

/** The fields of a record that hold something: no empty text, no 0 and nothing that is no number. */
export function filled<T extends object>(record: T): Partial<T> {
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value)) as Partial<T>;
}

import type { Machine } from '../Machine';

/** The device's answer, always on a later turn; a device that fails or throws is logged and has no answer. */
export async function askDevice<T>(
  machine: Pick<Machine, 'log'>,
  what: string,
  question: () => Promise<T> | T,
): Promise<T | undefined> {
  try {
    return await question();
  } catch (error) {
    machine.log(`${what} failed: ${readable(error)}`);
    return undefined;
  }
}

/** One line for people: texts as they are, errors by their message, lists item by item, records as JSON. */
export function readable(value: unknown): string {
  if (typeof value === 'string') return value;
  if (value instanceof Error) return `${value.name}: ${value.message}`;
  if (Array.isArray(value)) return value.map(readable).join(' ');
  if (typeof value !== 'object' || value === null) return String(value);
  try {
    return JSON.stringify(value);
  } catch {
    return String(value); // a record that contains itself
  }
}

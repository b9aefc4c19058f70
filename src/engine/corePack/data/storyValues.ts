/** Any value that a story keeps: what JSON can hold. */
export type StoryValue = string | number | boolean | null | undefined | StoryValue[] | StoryRecord;

export interface StoryRecord {
  [name: string]: StoryValue;
}

/** A value that the work defines for its own screens, such as the one that the value bar shows. */
export interface SystemValue {
  index: number | string;
  /** A text once the story has written it. */
  var_val: string | number;
  /** "int" or 1, "String" or 2, "Image" or 3. */
  var_type: string | number;
  key_name?: string;
  [field: string]: unknown;
}

/** An entry of the work's glossary. */
export interface Term {
  index: number | string;
  /** 1: the term isn't used. */
  isHidden?: number;
  term_name?: string;
  term_first_show?: number | string;
  /** The last value that the story gave the term. */
  term_val?: string;
  [field: string]: unknown;
}

/** A value as texts show it; records, which no author shows on purpose, as JSON. */
export function textOf(value: unknown): string {
  if (value == null) return '';
  if (Array.isArray(value)) return value.map(textOf).join();
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}

/** A copy that shares nothing with the original. */
export function copyOf<T>(value: T): T {
  return JSON.parse(JSON.stringify(value));
}

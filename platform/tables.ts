/** A table for names that come from outside: "constructor" and "__proto__" are names like any other there. */
export const tableOf = <Value>(entries: Record<string, Value> = {}): Record<string, Value> =>
  Object.assign(Object.create(null), entries);

/** The entry of that name in a table that may be a plain object. */
export const entryOf = <Value>(table: Record<string, Value>, name: string): Value | undefined =>
  Object.hasOwn(table, name) ? table[name] : undefined;

/** A table for names that come from outside: "constructor" and "__proto__" are names like any other there. */
export const tableOf = <Value>(entries: Record<string, Value> = {}): Record<string, Value> =>
  Object.assign(Object.create(null), entries);

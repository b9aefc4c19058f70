import type { NqScript } from './NqScript';

/** Scripts by the names that scenes give them, which are those of their classes. Filled at bring-up. */
export const ScriptMap = new Map<string, new () => NqScript>();

import { DataStore } from '../../data/DataStore';
import type { StoryValue } from '../../data/storyValues';

/** Constants stand in lists and objects as references: they belong to the system package. */
export function referenceTo(path?: string | null): StoryValue | undefined {
  return path?.includes('constant_lib') ? { sourceKey: path } : undefined;
}

/** The value at a path as it's put into a list or an object; an empty one becomes an empty object. */
export function filledValue(path?: string | null): StoryValue {
  return referenceTo(path) ?? (DataStore.instance.getVal(path ?? '') || {});
}

/** The same, but only a value that isn't there becomes an empty object. */
export function memberValue(path?: string | null): StoryValue {
  const value = referenceTo(path) ?? DataStore.instance.getVal(path ?? '');
  return value === undefined ? {} : value;
}

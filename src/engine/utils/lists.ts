/** The last place in the list whose item fits, or -1. Not every phone's own lists can look from behind. */
export function findLastIndex<T>(list: readonly T[], fits: (item: T) => unknown): number {
  let at = list.length - 1;
  while (at >= 0 && !fits(list[at])) at--;
  return at;
}

export function findLast<T, S extends T>(list: readonly T[], fits: (item: T) => item is S): S | undefined;
export function findLast<T>(list: readonly T[], fits: (item: T) => unknown): T | undefined;
export function findLast<T>(list: readonly T[], fits: (item: T) => unknown): T | undefined {
  return list[findLastIndex(list, fits)];
}

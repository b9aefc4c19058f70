/** Calls back when each of some errands has, be it at once. */
export function whenAll<T>(
  items: Iterable<T>,
  run: (item: T, done: () => void) => void,
  allDone: () => void,
): void {
  const errands = [...new Set(items)];
  let left = errands.length;
  if (!left) allDone();
  for (const item of errands) {
    run(item, () => {
      if (--left === 0) allDone();
    });
  }
}

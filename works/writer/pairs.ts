/** How the members of a list are found again in another one. */
export interface Sameness<T> {
  contentOf(member: T): string;
  /** What has another content now is still the same if it's of this kind and stands in the same place. */
  kindOf(member: T): unknown;
}

/** The members of a later list, with what each of them was in a former one. */
export function pairsOf<T>(former: readonly T[], later: readonly T[], sameness: Sameness<T>): Map<T, T> {
  const pairs = new Map<T, T>();
  let [before, now] = [0, 0];
  for (const [oldEnd, newEnd] of [...unchanged(former, later, sameness), [former.length, later.length]]) {
    for (; now < newEnd; now++) {
      const kind = sameness.kindOf(later[now]);
      const at = former.findIndex(
        (member, place) => place >= before && place < oldEnd && sameness.kindOf(member) === kind,
      );
      if (at < 0) continue;
      pairs.set(later[now], former[at]);
      before = at + 1;
    }
    if (newEnd < later.length) pairs.set(later[newEnd], former[oldEnd]);
    [before, now] = [oldEnd + 1, newEnd + 1];
  }
  return pairs;
}

/** The places of the longest row of members that both lists have in the same order. */
function unchanged<T>(
  former: readonly T[],
  later: readonly T[],
  { contentOf }: Sameness<T>,
): [former: number, later: number][] {
  const [before, now] = [former, later].map(list => list.map(contentOf));
  // How long the row is from two places on.
  const lengths = Array.from({ length: before.length + 1 }, () => new Uint32Array(now.length + 1));
  for (let i = before.length - 1; i >= 0; i--) {
    for (let j = now.length - 1; j >= 0; j--) {
      lengths[i][j] =
        before[i] === now[j] ? lengths[i + 1][j + 1] + 1 : Math.max(lengths[i + 1][j], lengths[i][j + 1]);
    }
  }
  const places: [number, number][] = [];
  for (let i = 0, j = 0; i < before.length && j < now.length; ) {
    if (before[i] === now[j]) places.push([i++, j++]);
    else if (lengths[i + 1][j] >= lengths[i][j + 1]) i++;
    else j++;
  }
  return places;
}

/** What readers know by its id, and its author by its name, as earlier editions of the work had it. */
export interface Known {
  readonly id: string | number;
  readonly name: string;
}

export interface Found<Member, Former> {
  /** Who was there before. */
  found: Map<Member, Former>;
  /** Who is missing now. Their ids stay theirs, so the next edition has to know them, too. */
  leftOut: Former[];
  /** An id that nobody has had. */
  newId(): number;
}

/**
 * Finds the members of a work among those of its earlier editions, by their names unless told otherwise. Of several rules
 * each has its turn with all members before the next one, and the first that fits is taken.
 */
export function findFormer<Member extends { readonly name: string }, Former extends Known>(
  members: readonly Member[],
  known: readonly Former[],
  ...rules: readonly ((member: Member, former: Former) => boolean)[]
): Found<Member, Former> {
  const found = new Map<Member, Former>();
  const left = new Set(known);
  for (const isSame of rules.length > 0 ? rules : [hasSameName]) {
    for (const member of members) {
      const former = found.has(member) ? undefined : [...left].find(each => isSame(member, each));
      if (!former) continue;
      found.set(member, former);
      left.delete(former);
    }
  }
  let last = Math.max(0, ...known.map(({ id }) => Number(id)));
  return { found, leftOut: [...left], newId: () => ++last };
}

const hasSameName = (member: { readonly name: string }, { name }: Known) => member.name === name;

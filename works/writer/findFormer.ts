/** What readers know by its id, and its author by its name, as earlier editions of the work had it. */
export interface Known {
  readonly id: string | number;
  readonly name: string;
}

interface Named {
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
export function findFormer<Member extends Named, Former extends Known>(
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

const hasSameName = (member: Named, { name }: Known) => member.name === name;

/**
 * Rules for what is told. Places are lines, so these go before names. What was left out may have given both to another
 * part of the work since.
 */
export const byLines = <Member extends Named, Former extends Known & { readonly isLeftOut?: boolean }>(
  hasItsLines: (member: Member, former: Former) => boolean,
): ((member: Member, former: Former) => boolean)[] => [
  (member, former) => hasSameName(member, former) && hasItsLines(member, former),
  (member, former) => !former.isLeftOut && hasItsLines(member, former),
  (member, former) => !former.isLeftOut && hasSameName(member, former),
  hasItsLines,
  hasSameName,
];

/** Whether two texts may be editions of one: most lines of the shorter one are in the other, too. */
export function areAlike(...texts: [readonly string[], readonly string[]]): boolean {
  const [short, long] = texts.sort((one, other) => one.length - other.length);
  return short.filter(line => long.includes(line)).length * 2 > short.length;
}

/**
 * Tells an author of what readers know by its order, when it stands where another one was. `found` says what becomes of
 * it for whoever reads on.
 */
export function warnOfMoved(
  work: Named,
  what: string,
  found: string,
  names: readonly string[],
  former: readonly string[] = [],
): void {
  const moved = movedIn(names, former);
  if (!moved) return;
  console.warn(
    `"${work.name}": the ${what} "${moved}" has moved, and who reads on ${found}. ` +
      `New ${what}s stand below the others.`,
  );
}

/** The first of some values that stands where another one was. Several may have one name. */
const movedIn = (names: readonly string[], former: readonly string[]): string | undefined =>
  names.find(
    (name, at) => former[at] !== name && former.some((each, was) => each === name && names[was] !== name),
  );

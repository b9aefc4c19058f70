/** What keeps a work from being read, in words for its author. */
export class AuthorsMistakes extends Error {
  constructor(
    readonly work: string,
    readonly list: readonly string[],
  ) {
    super([`"${work}" can't be read yet:`, ...list.map(mistake => `- ${mistake}`)].join('\n'));
  }
}

/** What a look over a work finds: some of it can't work, some is only odd. */
export class Findings {
  private readonly _mistakes = new Set<string>();
  private readonly _oddities = new Set<string>();

  constructor(readonly work: string) {}

  /** Whether nothing has been found yet that can't work. */
  get mayWork(): boolean {
    return this._mistakes.size === 0;
  }

  cantWork = (mistake: string) => this._mistakes.add(mistake);
  isOdd = (remark: string) => this._oddities.add(remark);

  /** Tells of what is odd, and ends with all that can't work. */
  tell(): void {
    for (const remark of this._oddities) console.warn(`"${this.work}": ${remark}`);
    if (this._mistakes.size > 0) throw new AuthorsMistakes(this.work, [...this._mistakes]);
  }
}

/** "A", "B" and "C". */
export function listed(names: readonly string[]): string {
  const quoted = names.map(name => `"${name}"`);
  const last = quoted.pop() ?? '';
  return quoted.length > 0 ? `${quoted.join(', ')} and ${last}` : last;
}

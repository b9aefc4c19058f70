const LONGEST = 40;

/** A line as authors find it again. */
export const quoted = (text: string) => `"${text.length > LONGEST ? `${text.slice(0, LONGEST)}…` : text}"`;

/** Where an author finds a mistake: in a chapter, behind a line or an option. In a message it stands for itself. */
export class Spot {
  constructor(
    readonly chapter: string,
    private readonly _line = '',
  ) {}

  behind = (line: string) => (line ? new Spot(this.chapter, line) : this);

  toString(): string {
    return `In "${this.chapter}"${this._line && `, behind ${quoted(this._line)},`}`;
  }
}

import { hasLine, lineOf } from '../authorsLine';

const LONGEST = 40;

/** What values and terms put into a text, in the letters of both players. Authors have written `${coins}` there. */
const PUT_IN = /#(?:V|SYS|X|q|t)\[\d+\]|#v\{[^}]*\}|\\[vxt]\[\d+\]/g;

/** A line as authors find it again. */
export function quoted(line: string): string {
  const text = line.replace(PUT_IN, '…');
  return `"${text.length > LONGEST ? `${text.slice(0, LONGEST)}…` : text}"`;
}

/** Where an author finds a mistake: in a chapter, behind a line or an option. In a message it stands for itself. */
export class Spot {
  constructor(
    readonly chapter: string,
    private readonly _line = '',
    /** What was last told with arguments: by these its author's line is known. */
    private readonly _last?: object,
    private readonly _isThere = false,
  ) {}

  behind = (line: string) => (line ? new Spot(this.chapter, line, this._last) : this);

  /** At something that has these arguments; a text has none, and stands somewhere behind. */
  at(told?: object): Spot {
    if (!told) return this.from(this._last);
    return hasLine(told) ? new Spot(this.chapter, this._line, told, true) : this;
  }

  /** Somewhere behind the line of something else. */
  from = (told?: object) => new Spot(this.chapter, this._line, told);

  /** What stands before a mistake: the line in the author's file, as far as it's known. */
  get line(): string {
    const last = this._last && lineOf(this._last);
    if (!last) return '';
    return this._isThere ? `${last}: ` : `${last.file}, from line ${last.line} on: `;
  }

  toString(): string {
    return `${this.line}In "${this.chapter}"${this._line && `, behind ${quoted(this._line)},`}`;
  }
}

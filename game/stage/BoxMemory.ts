import { textMarks } from '../runtime/textMarks';
import type { BoxHabits } from '../saves/FrameInfo';
import type { Typist } from './Typist';

/** What a save has to know of a message box: the line that stands there, and the habits that lines leave behind. */
export class BoxMemory {
  /** The arguments of the line, with the values that it was told with; null when nothing stands there. */
  line: string[] | null = null;
  /** The box goes with its line; kept until a line says otherwise. */
  leavesWithLine = false;
  /** What it was like before the present line. */
  private _before: BoxHabits = { colour: '', leaves: false };

  constructor(private readonly _typist: Typist) {}

  get habits(): BoxHabits {
    const { R, G, B } = this._typist.ink;
    return { colour: `${R},${G},${B}`, leaves: this.leavesWithLine };
  }

  /** Comes before a line: saves that are made during it lead back to this moment. */
  expectLine(): void {
    this._before = this.habits;
  }

  /** Codes stand in the text as marks. */
  keep(args: readonly string[], name: string, colour: string, text: string): void {
    this.line = [name, colour, text.replaceAll(textMarks.lineBreak, '\\n'), ...args.slice(3)];
  }

  /** A line that's being told begins anew after a load. */
  habitsAt(isTelling: boolean): BoxHabits {
    return isTelling ? this._before : this.habits;
  }
}

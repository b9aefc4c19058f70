import { FPS, rt } from '../../runtime/globals';
import { CENTRED, type TextOption } from '../../stage/CTextChoice';
import { choiceIf } from '../conditions';
import { ITextDif } from './ITextDif';

const NO_LIMIT = -1;
/** Begins the text of what happens when the reader doesn't choose in time. */
const LATE = 'PELTIMEOVER|';

/** An option as its author has written it. */
export interface WrittenOption {
  text: string | undefined;
  condition: string | undefined;
  /** See `TextOption`. */
  args?: string;
}

/** A choice whose options have conditions, and whose time may run out. */
export abstract class TimedChoice extends ITextDif {
  /** Frames. */
  private _limit = NO_LIMIT;
  private _timeLeft = NO_LIMIT;

  /** All options, in their order. */
  protected abstract _written(): WrittenOption[];

  /** The arguments of so many options, from the first one's on; those that are missing count as empty. */
  protected _rows(first: number, fields: number, count: number): string[][] {
    const all = this.data.Argv.slice(first, first + fields * count || first);
    return Array.from({ length: Math.ceil(all.length / fields) }, (_, row) =>
      all.slice(fields * row, fields * (row + 1)),
    );
  }

  protected override _offered(): TextOption[] {
    const offered: TextOption[] = [];
    for (const [index, { text, condition, args }] of this._written().entries()) {
      if (text?.includes(LATE)) break;
      if (text && choiceIf(condition)) offered.push({ text, index, args });
    }
    return offered;
  }

  /** Arguments 1 to 8 say where the options stand, and how much time there is. */
  protected override _show(): void {
    const [, isCentred, , , , back, fill] = this.data.Argv;
    const at = (argument: number) => this._int(argument) || 0;
    if (isCentred === '1') this._showAt(CENTRED, CENTRED);
    else this._showAt(at(2), at(3));
    const limit = at(4) * FPS;
    if (limit <= 0 || !this._options.length) return;
    this._limit = limit;
    this._timeLeft = limit;
    if (back || fill) this._panel.setupTimeBar(back, fill, limit, limit, at(7), at(8));
  }

  protected abstract _showAt(x: number, y: number): void;

  /** Events beside the story go on under a screen, but nobody can answer there. */
  update(): void {
    if (this._timeLeft <= 0 || rt.tv.scene.kind !== 'SGame') return;
    this._timeLeft--;
    this._panel.updateTimeBar(this._limit, this._timeLeft);
  }

  /** When time runs out the last option is taken, also if the reader has just picked another. */
  override finish(): boolean {
    if (this._timeLeft !== 0) return super.finish();
    this._take(this._branches.length - 1, '倒计时结束');
    this._panel.closeChoice();
    return true;
  }
}

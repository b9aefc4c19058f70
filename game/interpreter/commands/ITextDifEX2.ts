import type { TextOption } from '../../stage/CTextChoice';
import { TimedChoice, type WrittenOption } from './TimedChoice';

const FIRST_OPTION = 15;

/** A choice among texts that may stand on a picture, each with a button and a place of its own. */
export class ITextDifEX2 extends TimedChoice {
  /** A choice without a place offers nothing. */
  protected override _offered(): TextOption[] {
    return this.data.Argv[2] === '' ? [] : super._offered();
  }

  protected _written(): WrittenOption[] {
    const hasLooks = this.data.Argv[14] === '1';
    return this._rows(FIRST_OPTION, 3, this._int(0)).map(([text, condition, args]) => ({
      text,
      condition,
      args: hasLooks ? args : undefined,
    }));
  }

  protected _showAt(x: number, y: number): void {
    const picture = this.data.Argv[9] === '1' ? this.data.Argv[10] : '';
    const [left, top] = [this._int(11) || 0, this._int(12) || 0];
    this._panel.setupChoiceEX2(this._options, x, y, picture, left, top);
  }
}

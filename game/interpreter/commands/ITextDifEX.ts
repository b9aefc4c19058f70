import { int } from '../../runtime/int';
import type { TextOption } from '../../stage/CTextChoice';
import { TimedChoice, type WrittenOption } from './TimedChoice';

/** Stands before the number of options where there's more than their texts. */
const ADVANCED = 'PELTEXT|';
const FIRST_OPTION = 9;

/** A choice among texts that may have conditions, a place and a time limit. */
export class ITextDifEX extends TimedChoice {
  private get _isPlain(): boolean {
    return !this.data.Argv[0]?.includes(ADVANCED);
  }

  protected override _offered(): TextOption[] {
    return this._isPlain ? this._everyArgument() : super._offered();
  }

  protected _written(): WrittenOption[] {
    const count = int(this.data.Argv[0].split('|')[1]);
    return this._rows(FIRST_OPTION, 2, count).map(([text, condition]) => ({ text, condition }));
  }

  protected override _show(): void {
    if (this._isPlain) this._panel.setupChoice(this._options);
    else super._show();
  }

  protected _showAt(x: number, y: number): void {
    this._panel.setupChoiceEX(this._options, x, y);
  }
}

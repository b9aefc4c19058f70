import { rt } from '../runtime/globals';

/** Tells the reader that something of his isn't kept: once, and again only when it was kept in between. */
export class LossNotice {
  private _isTold = false;

  constructor(private readonly _message: string) {}

  note(isKept: boolean): void {
    if (isKept) this._isTold = false;
    // Another notice may be on show: then the next loss tells it.
    if (isKept || this._isTold || !rt.hintMessage.canOpen) return;
    this._isTold = true;
    rt.hintMessage.setHint(this._message);
  }
}

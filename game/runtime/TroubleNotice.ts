import { rt } from './globals';

/** Tells the reader of a trouble once, and again only when it was over in between. */
export class TroubleNotice {
  private _isTold = false;

  constructor(private readonly _message: string) {}

  note(isOver: boolean, message?: string): void {
    if (isOver) this._isTold = false;
    // While another notice is on show this one would be dropped: the next time tells it.
    if (isOver || this._isTold || !rt.hintMessage.canOpen) return;
    this._isTold = true;
    rt.hintMessage.setHint(message || this._message);
  }
}

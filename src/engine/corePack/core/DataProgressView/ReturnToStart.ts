import { SALInterface } from '../../../sal/SALInterface';

/** Milliseconds of the host's time. */
const DELAY = 1000;

/**
 * The value bar's way back to its start when the work begins again. It takes a moment, or less when something of the new
 * reading wants the bar before.
 */
export class ReturnToStart {
  private _timer?: number;

  /** Builds the bar anew; the story may just have changed a number that its limits name. */
  constructor(private readonly _build: (changedNumber?: string | number) => void) {}

  begin(): void {
    this.drop();
    this._timer = SALInterface.SAL_setTimeout(() => this.end(), DELAY);
  }

  /** Does nothing unless the bar is on its way back. */
  end(changedNumber?: string | number): void {
    if (this._timer === undefined) return;
    this.drop();
    this._build(changedNumber);
  }

  drop(): void {
    SALInterface.SAL_clearTimeout(this._timer);
    this._timer = undefined;
  }
}

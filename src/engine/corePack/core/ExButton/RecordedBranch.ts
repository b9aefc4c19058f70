import { upper } from '../../../upper';
import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';
import type { ExButton } from './ExButton';

/** The way that a recording takes at a choice: the recorder of branches says it once. */
export class RecordedBranch {
  private _isKnown = false;

  constructor(private readonly _choice: ShowTextDiff) {}

  /** Tells the recorder which options a reader could take. -1 comes back when it's done here. */
  ask(canChoose: number[]): void {
    const { sid } = this._choice;
    this._choice.selectIndex = upper.videoMgr?.getSeleceIndex({ sid, canChoose }) ?? -1;
    this._isKnown = true;
  }

  /** The option that is taken, if any. */
  optionAmong(options: readonly ExButton[]): ExButton | undefined {
    // Offered during a pause.
    if (!this._isKnown) this.ask(options.filter(each => each.isConditional).map(each => each.exIndex));
    return options[this._choice.selectIndex];
  }
}

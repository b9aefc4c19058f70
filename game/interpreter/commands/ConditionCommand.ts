import { StoryCode } from '../../../codec/StoryCode';
import { IFInfo } from '../IndentRecords';
import { EventCommand } from './EventCommand';

/** A condition: what follows it runs when it holds, else what stands behind its else mark, if there is one. */
export abstract class ConditionCommand extends EventCommand {
  private _else = -1;
  private _end = -1;
  private _holds = false;

  protected abstract _check(): boolean;
  protected abstract readonly _hasElse: boolean;

  init(): void {
    const { Indent } = this.data;
    this._end = this.main.placeAhead(StoryCode.CONDITION_END, Indent);
    this._else = this.main.placeAhead(StoryCode.ELSE, Indent, this._end);
    this._holds = this._check();
  }

  override finish(): boolean {
    // A block without an end is no block.
    if (this._end < 0) return true;
    const goesElse = !this._holds && this._hasElse && this._else >= 0;
    if (this._holds || goesElse) this.main.indentStack.push(new IFInfo(this._end + 1));
    if (!this._holds) this.main.jumpToIndex((goesElse ? this._else : this._end) + 1);
    return true;
  }
}

import { CONDITION, evaluate } from '../../../utils/expression';
import type { StoryReader } from '../../data/BaseDataStore';
import type { BaseCore } from '../BaseCore';
import { BaseEvent } from './BaseEvent';
import { CompareItem } from './CompareItem';
import type { ConditionHolder } from './operations';

/** Whether a result counts as true; a list that couldn't be read has none, and doesn't. */
export function isTrueResult(result?: string | null): boolean {
  return Boolean(result && evaluate(result, CONDITION)?.value);
}

/**
 * One evaluation of a condition list: `init` starts it, and who needs it calls `update` each frame until it's
 * finished. Values may come from a server, so it can take a while.
 */
export class VarCompare extends BaseEvent {
  /** "true", "false" or another value as a text; see `isTrueResult`. */
  result?: string;
  private _item?: CompareItem;
  private _deliver?: (result?: string) => void;

  constructor(holder: ConditionHolder, core?: BaseCore | null) {
    super({ code: 0, argv: holder }, core);
  }

  /** Reads the values of an earlier moment when their store is given. The result comes after the step that has it. */
  init(store?: StoryReader | null): Promise<string | undefined> {
    this._item = new CompareItem(this.argv.conditions ?? [], store);
    return new Promise(resolve => {
      this._deliver = resolve;
    });
  }

  override update(): void {
    if (this.finish || !this._item) return;
    this._item.update();
    if (!this._item.finish) return;
    this.result = this._item.result;
    this._deliver?.(this.result);
    this.finish = true;
  }
}

import { numberOf } from '../../../utils/expression';
import { DataStore } from '../../data/DataStore';
import type { StoryValue } from '../../data/storyValues';
import { BaseEvent } from './BaseEvent';
import { DataOperator } from './DataOperator';
import { whileHere } from './whileHere';

/** Removes the last element of a list, or the one at a position counted from 0 unless it's empty. */
export class ListPop extends BaseEvent {
  init(): void {
    const { indexOperate } = this.argv;
    if (!indexOperate) {
      this._change(list => list.pop());
      return;
    }
    whileHere(
      this,
      DataOperator.getDataVar(indexOperate),
      index => {
        const at = numberOf(index);
        this._change(list => list[at] && list.splice(at, 1));
      },
      () => {
        this.finish = true;
      },
    );
  }

  /** Changes the stored list itself; whoever shows it hears of that. */
  private _change(change: (list: StoryValue[]) => void): void {
    const store = DataStore.instance;
    const { target } = this.argv;
    const list = store.getVal(target);
    if (Array.isArray(list) && list.length > 0) {
      change(list);
      store.setVal(target, list);
    }
    this.finish = true;
  }
}

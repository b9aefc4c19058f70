import { numberOf } from '../../../utils/expression';
import { DataStore } from '../../data/DataStore';
import { BaseEvent } from './BaseEvent';
import { DataOperator } from './DataOperator';

/** Removes the last element of a list, or the one at a position counted from 0 unless it's empty. */
export class ListPop extends BaseEvent {
  init(): void {
    const { indexOperate } = this.argv;
    if (!indexOperate) {
      this._list?.pop();
      this.finish = true;
      return;
    }
    DataOperator.getDataVar(indexOperate).then(
      index => {
        const list = this._list;
        const at = numberOf(index);
        if (list?.[at]) list.splice(at, 1);
        this.finish = true;
      },
      () => {
        this.finish = true;
      },
    );
  }

  /** The stored list itself. */
  private get _list() {
    const list = DataStore.instance.getVal(this.argv.target);
    return Array.isArray(list) ? list : undefined;
  }
}

import { numberOf } from '../../../utils/expression';
import { DataStore } from '../../data/DataStore';
import { copyOf } from '../../data/storyValues';
import { hasRoom, tellTooLarge } from '../../data/valueRoom';
import { BaseEvent } from './BaseEvent';
import { DataOperator } from './DataOperator';
import { memberValue } from './memberValue';
import { whileHere } from './whileHere';

/** Puts a copy of a value into a list, before or in place of the element at a position counted from 1. */
export class ListInsert extends BaseEvent {
  init(): void {
    const { index, indexOperate } = this.argv;
    if (index || index === 0) {
      this._insert(placeOf(index));
    } else if (indexOperate) {
      whileHere(
        this,
        DataOperator.getDataVar(indexOperate),
        position => this._insert(placeOf(position)),
        () => {
          this.finish = true;
        },
      );
    } else {
      this._insert();
    }
  }

  /** Without a place it goes to the end. */
  private _insert(place?: number): void {
    const store = DataStore.instance;
    const { target, obj, replace } = this.argv;
    const list = store.getVal(target);
    if (Array.isArray(list)) {
      const at = place ?? list.length;
      const value = copyOf(memberValue(obj));
      const isReplaced = Number(replace) === 1;
      if (!hasRoom(list, value, isReplaced ? String(at) : undefined)) tellTooLarge(target);
      else if (at <= list.length) {
        list.splice(at, isReplaced ? 1 : 0, value);
        store.setVal(target, list);
      }
    }
    this.finish = true;
  }
}

function placeOf(position: unknown): number {
  const number = numberOf(position);
  return number > 0 ? Math.trunc(number - 1) : 0;
}

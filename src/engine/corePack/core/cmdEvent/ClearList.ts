/*
 * Empties the stored list that `target` names and writes it back, then finishes in the same call,
 * also when there was nothing to empty.
 */
import { DataStore } from '../../data/DataStore';
import { BaseEvent } from './BaseEvent';

/** Empties a list where it's stored. */
export class ClearList extends BaseEvent {
  init(): void {
    const store = DataStore.instance;
    const { target } = this.argv;
    const list = store.getVal(target);
    if (Array.isArray(list) && list.length > 0) {
      list.length = 0;
      store.setVal(target, list);
    }
    this.finish = true;
  }
}

import { DataStore } from '../../data/DataStore';
import { BaseEvent } from './BaseEvent';

/** Writes down how many elements a list has; anything else has none. */
export class ListLen extends BaseEvent {
  init(): number {
    const list = DataStore.instance.getVal(this.argv.target);
    const length = Array.isArray(list) ? list.length : 0;
    DataStore.instance.setVal(this.argv.len, length);
    this.finish = true;
    return length;
  }
}

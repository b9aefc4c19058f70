import { DataStore } from '../../data/DataStore';
import { BaseEvent } from './BaseEvent';

/** Empties a list where it's stored. */
export class ClearList extends BaseEvent {
  init(): void {
    const list = DataStore.instance.getVal(this.argv.target);
    if (Array.isArray(list)) list.length = 0;
    this.finish = true;
  }
}

import { DataStore } from '../../data/DataStore';
import { copyOf } from '../../data/storyValues';
import { hasRoom, tellTooLarge } from '../../data/valueRoom';
import { BaseEvent } from './BaseEvent';
import { filledValue } from './memberValue';

/** Appends copies of values to a list. */
export class ListPush extends BaseEvent {
  init(): void {
    const store = DataStore.instance;
    const { target, obj } = this.argv;
    const list = store.getVal(target);
    if (Array.isArray(list)) {
      for (const path of [obj].flat()) {
        const value = copyOf(filledValue(path));
        if (hasRoom(list, value)) list.push(value);
        else tellTooLarge(target);
      }
      store.setVal(target, list);
    }
    this.finish = true;
  }
}

import { DataStore } from '../../data/DataStore';
import { copyOf } from '../../data/storyValues';
import { BaseEvent } from './BaseEvent';
import { memberValue } from './memberValue';

/** Makes a list of the values at some paths, which it shares with them, or copies the value at one path. */
export class SetList extends BaseEvent {
  init(): void {
    const store = DataStore.instance;
    const { source_obj: source, target_obj: target } = this.argv;
    const value = Array.isArray(source) ? source.map(memberValue) : copyOf(store.getVal(source) ?? {});
    store.setVal(target, value);
    this.finish = true;
  }
}

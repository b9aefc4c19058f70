/*
 * Reads the value at one path, writes a copy of it to another and finishes within the same call to
 * init.
 */
import { DataStore } from '../../data/DataStore';
import { copyOf } from '../../data/storyValues';
import { BaseEvent } from './BaseEvent';
import { filledValue } from './memberValue';

/** Copies a value from one path to another. */
export class SetObj extends BaseEvent {
  init(): void {
    const { source_obj: source, target_obj: target } = this.argv;
    DataStore.instance.setVal(target, copyOf(filledValue(source)));
    this.finish = true;
  }
}

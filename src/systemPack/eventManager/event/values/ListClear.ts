/*
 * Stores a new empty list over any truthy value, even 5; a falsy one stays.
 */
import { BaseEvent } from '../BaseEvent';

/** Empties a list. */
export class ListClear extends BaseEvent<{ target: string }> {
  override exe(): void {
    const { target } = this.attribuate;
    if (this.dataMgr.getValue(target)) this.dataMgr.setValue(target, []);
    this.exeFinish();
  }
}

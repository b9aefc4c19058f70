import { DataStore } from '../../data/DataStore';
import { BaseEvent } from './BaseEvent';

/** Cuts the JSON text of a value into a list. */
export class StrSplit extends BaseEvent {
  init(): void {
    const { target, separator, howmany, result } = this.argv;
    const text: string | undefined = JSON.stringify(DataStore.instance.getVal(target));
    const pieces = text?.split(separator, Number(howmany) || undefined) ?? [];
    DataStore.instance.setVal(result, pieces);
    this.finish = true;
  }
}

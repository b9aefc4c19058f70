import { rt } from '../runtime/globals';
import { KeptCopies } from './KeptCopies';
import { listOf, placeOf, type Values, valuesIn, wholeOf } from './valueText';

/** The story's own values, and those that outlive a playthrough. */
const STORY = 0;
const KEPT = 1;

/** Whole numbers that a story remembers, by number. Those never set are 0. */
export class DGameVariables {
  private _values = new Map<number, number>();
  private readonly _copies = new KeptCopies(this);

  constructor(readonly varType: 0 | 1 = STORY) {}

  getVar(id: number | string): number {
    return this._values.get(placeOf(id)) || 0;
  }

  setVar(id: number | string, value: number | string): void {
    const place = placeOf(id);
    if (place >= 0) this._values.set(place, wholeOf(value));
  }

  get all(): Values {
    return this._values;
  }

  /** In place of all that was there. */
  take(values: Values): void {
    this._values = new Map(values);
  }

  clearData(): void {
    this._values.clear();
    this._copies.forget();
  }

  /** Appends how many values are set, and each one's number and value. */
  saveData(list: (number | string)[]): void {
    list.push(...listOf(this._values));
  }

  loadData(parts: readonly string[]): void {
    rt.isLoadExData = true;
    this.take(valuesIn(parts));
  }

  // Values that outlive a playthrough

  saveExData(): void {
    if (this.varType === KEPT) this._copies.save();
  }

  /** Keeps at once what still waits to be kept: another reader's values may be about to come. */
  flushExData(): void {
    this._copies.flush();
  }

  /** Takes up the device's copy at once, and the cloud's when it comes; `done` runs then, `failed` when it can't be had. */
  loadExData(done?: () => void, failed?: () => void): void {
    rt.isLoadExData = true;
    this._copies.load(done, failed);
  }
}

import type { Attributes } from '../interface/CultivateInterface';
import { CommonScript } from './CommonScript';

type Change = [key: string, value: unknown];

/** Notes what changes of a widget after its layout, in the author's units: saves hold it. */
export class UIDataScript extends CommonScript {
  /** Attributes whose "#i{key}" was replaced: saves hold the value that was put in. */
  ikey?: string[];
  lastData?: Attributes;

  override _onAdded(): void {
    this.owner.addEventListener('changeData', this.onChangeData, this);
    this.owner.addEventListener('depend_data_change', this.onDependDataChange, this);
  }

  pushIKey(key: string): void {
    this.ikey ??= [];
    this.ikey.push(key);
  }

  /** A change that an event announces, in the author's units already. */
  onDependDataChange([key, value]: Change): void {
    this.setSaveData(key, value);
  }

  onChangeData([key, value]: Change): void {
    if (this.owner.$isInit) this.setSaveData(key, this.formtAttr(key, value));
  }

  setSaveData(key: string, value: unknown): void {
    this.lastData ??= {};
    this.lastData[key] = value;
  }

  /** A property's value in the author's units. */
  formtAttr(key: string, value: unknown): unknown {
    if (key === 'zoom') return Number(value) * 100;
    if (key === 'alpha') return Number(value) * 255;
    return value;
  }

  /** Later changes go into the same record. */
  getChangeData(): Attributes {
    const { lastData, ikey = [], owner } = this;
    if (!lastData) return {};
    for (const key of ikey) lastData[key] = this.formtAttr(key, owner.getProperty(key));
    return lastData;
  }

  override clear(): void {
    this.owner.removeEventListener('changeData', this.onChangeData, this);
    this.owner.removeEventListener('depend_data_change', this.onDependDataChange, this);
    this.ikey = undefined;
    this.lastData = undefined;
    (this as Partial<CommonScript>).owner = undefined;
  }
}

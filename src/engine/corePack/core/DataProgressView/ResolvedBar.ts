import { DataStore } from '../../data/DataStore';
import { copyOf } from '../../data/storyValues';
import type { ValueBarRecord } from '../../file/valueBarRecord';

/** "#v[3]" is the custom number 3, "#q[3]" the text 3 of the library. */
const CODE = /#([vq])\[(\d+)\]/i;
const NUMBER = /#v\[(\d+)\]/i;
/** Texts of the library may name each other. */
const MOST_PASSES = 500;

/** The record of a value bar as the story's values of this moment make it. */
export class ResolvedBar {
  readonly record: ValueBarRecord;
  private readonly _numbers = new Set<string>();
  private readonly _texts = new Set<string>();

  /** When a reading begins, the bound of the last section goes into the number that the upper limit names. */
  constructor(
    private readonly _source: ValueBarRecord,
    isFresh = false,
    changedNumber?: string | number,
  ) {
    this.record = copyOf(_source);
    try {
      if (isFresh) this._writeLimit(changedNumber);
      this._resolve(changedNumber);
    } catch (error) {
      console.error(`the value bar of workinfo.bin has codes that fail: ${error}`);
    }
  }

  namesNumber(key: string | number): boolean {
    return this._numbers.has(String(key));
  }

  namesText(key: string | number): boolean {
    return this._texts.has(String(key));
  }

  /** From the first value to the last; the first one may be the larger. */
  get limits(): { min: number; max: number } {
    const { max_value, min_value } = this.record.value_area;
    return { min: Number(min_value), max: Number(max_value) };
  }

  clamped(value: number): number {
    const { min, max } = this.limits;
    return Math.min(Math.max(value, Math.min(min, max)), Math.max(min, max));
  }

  /** The name of the section that holds a value. */
  sectionOf(value: number): string {
    const { section_list } = this.record.section_area;
    return section_list.find(({ section_value }) => Number(section_value) >= value)?.section_name ?? ' ';
  }

  private _writeLimit(changedNumber?: string | number): void {
    const { value_area, section_area } = this._source;
    const [, index] = NUMBER.exec(String(value_area.max_value)) ?? [];
    const bound = section_area.section_list[section_area.section_length - 1]?.section_value;
    if (!index || bound == null || NUMBER.test(String(bound))) return;
    // The story was quicker.
    if (index === String(changedNumber)) return;
    DataStore.instance.setValue(DataStore.VAR, index, Number(bound));
  }

  private _resolve(changedNumber?: string | number): void {
    const { value_area, base_area, section_area } = this.record;
    const { max_value, min_value } = value_area;
    let max = this._numberOf(max_value);
    let min = this._numberOf(min_value);
    // The limit that the story has just set makes room.
    if (max === min && changedNumber != null && names(min_value, changedNumber)) min--;
    else if (max === min) max++;
    Object.assign(value_area, {
      max_value: max,
      min_value: min,
      start_value: Number(value_area.start_value),
    });
    for (const side of [base_area.left_text, base_area.right_text]) side.text = this._textOf(side.text);
    for (const section of section_area.section_list)
      section.section_name = this._textOf(section.section_name);
    const last = section_area.section_list[section_area.section_length - 1];
    if (last) last.section_value = max;
  }

  private _numberOf(limit: unknown): number {
    return Number(this._textOf(limit)) || 0;
  }

  private _textOf(source: unknown): string {
    let text = String(source ?? '').trimEnd();
    for (let pass = 0; pass < MOST_PASSES && CODE.test(text); pass++) {
      text = text.replace(CODE, (_code, kind: string, index: string) => this._valueOf(kind, index)).trimEnd();
    }
    return text;
  }

  private _valueOf(kind: string, index: string): string {
    const isNumber = kind.toLowerCase() === 'v';
    (isNumber ? this._numbers : this._texts).add(index);
    const store = DataStore.instance;
    return String(store.getValue(isNumber ? DataStore.VAR : DataStore.QUERYSTR, index));
  }
}

const names = (limit: unknown, key: string | number): boolean =>
  NUMBER.exec(String(limit))?.[1] === String(key);

import { CONDITION, evaluate, type Grammar } from '../../../utils/expression';
import type { StoryReader } from '../../data/BaseDataStore';
import { DataOperator } from './DataOperator';
import type { Operation } from './operations';

/** A single value, maybe with its sign. */
const LITERAL: Grammar = { ...CONDITION, levels: [] };

/** One comparison of a condition list, written out with the values of its two sides. */
export class Condition {
  finish = false;
  /** "false" when the value of a side couldn't be had. */
  result = '';
  /**
   * False when a side is more than one value. Texts come from readers too, and stand in the expression without
   * quotes: what they hold must not become a part of the condition.
   */
  isReadable = true;

  constructor({ type, var_operate, var_operated }: Operation, store?: StoryReader | null) {
    const fail = () => {
      this.result = 'false';
      this.finish = true;
    };
    DataOperator.getDataVar(var_operate, store).then(left => {
      this._write(left);
      this.result += DataOperator.getDataType(type);
      DataOperator.getDataVar(var_operated, store).then(right => {
        this._write(right);
        this.finish = true;
      }, fail);
    }, fail);
  }

  private _write(value: unknown): void {
    this.result += String(value);
    if (typeof value === 'string' ? value !== '' && !evaluate(value, LITERAL) : isRecord(value)) {
      this.isReadable = false;
    }
  }
}

const isRecord = (value: unknown) => typeof value === 'object' && value !== null;

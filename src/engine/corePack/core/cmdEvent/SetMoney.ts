import { DataStore } from '../../data/DataStore';
import { BaseEvent } from './BaseEvent';
import { DataOperator, wholeNumber } from './DataOperator';
import { OperandSource, type Operation } from './operations';
import { changed, keptNumber, readOperand, warnOfOperand } from './valueArithmetic';
import { whileHere } from './whileHere';

/** The system values of the reader's money. */
const CAP = 3;
const MONEY = 4;
const EARNED = 5;
const SPENT = 6;

const systemNumber = (index: number | string) =>
  wholeNumber(DataStore.instance.getValue(DataStore.SYS_VAR, index));

const setSystemNumber = (index: number | string, value: number) =>
  DataStore.instance.setValue(DataStore.SYS_VAR, index, value);

/** Changes the reader's money up to its cap, and counts all that was ever earned and spent. */
export class SetMoney extends BaseEvent {
  init(): void {
    const { type, var_operate: target, var_operated }: Operation = this.argv.data;
    const operator = DataOperator.getDataType(type);
    const end = (operand?: unknown) => {
      const change = operator ? readOperand(operand) : null;
      if (change === null) warnOfOperand(target.c_type);
      else this._change(target.c_type, target.c_value ?? '', operator, change);
      this.finish = true;
    };
    whileHere(this, DataOperator.getDataVar(var_operated), end, end);
  }

  private _change(source: number, index: number | string, operator: string, change: number | boolean): void {
    const current = source === OperandSource.SYSTEM ? systemNumber(index) : Number.NaN;
    const result = Number(changed(current, operator, change));
    // A division by zero neither earns nor costs anything: it would spoil the totals for good.
    if (!Number.isFinite(result)) {
      setSystemNumber(index, 0);
      return;
    }
    const difference = result - systemNumber(MONEY);
    if (difference > 0) setSystemNumber(EARNED, systemNumber(EARNED) + difference);
    if (difference < 0) setSystemNumber(SPENT, systemNumber(SPENT) - difference);
    const cap = systemNumber(CAP);
    const isTooMuch = result > cap;
    setSystemNumber(index, keptNumber(isTooMuch ? cap : result));
  }
}

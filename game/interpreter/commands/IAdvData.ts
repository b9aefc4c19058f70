import { rt } from '../../runtime/globals';
import { int } from '../../runtime/int';
import { advancedOperandOf, combine } from '../operands';
import { EventCommand } from './EventCommand';

/** Operators between the operands count from "add". */
const ADD = 1;
const LAST_OPERATOR = 4;

/** Changes a value of either kind by one operand, or by two that are put together first. */
export class IAdvData extends EventCommand {
  init(): void {
    const { vars, varsEx } = rt.tv.system;
    const [target] = this.data.Argv;
    const outlives = target.includes('EX');
    const store = outlives ? varsEx : vars;
    const named = outlives ? int(target.split('|')[1]) : int(target);
    const id = this.data.Argv[5] === '1' ? vars.getVar(named) - 1 : named;
    store.setVar(id, combine(store.getVar(id), this._int(1), this._operand()));
    if (outlives) varsEx.saveExData();
  }

  private _operand(): number {
    const { Argv } = this.data;
    const first = advancedOperandOf(this._int(2), Argv[3]);
    const operator = this._int(6);
    if (!(operator >= 0 && operator <= LAST_OPERATOR)) return first;
    return combine(first, operator + ADD, advancedOperandOf(this._int(7), Argv[8]));
  }
}

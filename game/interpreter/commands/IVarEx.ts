import { rt } from '../../runtime/globals';
import { combine, operandOf } from '../operands';
import { IVar } from './IVar';

/** Changes a value that outlives the playthrough, and keeps it. */
export class IVarEx extends IVar {
  protected override _change(): void {
    const { varsEx } = rt.tv.system;
    const target = this._target;
    const operand = operandOf(this._int(2), this.data.Argv[3], true);
    varsEx.setVar(target, combine(varsEx.getVar(target), this._int(1), operand, true));
    varsEx.saveExData();
  }
}

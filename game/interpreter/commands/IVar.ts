import { rt } from '../../runtime/globals';
import { combine, operandOf } from '../operands';
import { EventCommand } from './EventCommand';

/** Changes a value. The first change of a run also brings the server's time, which later ones may ask for. */
export class IVar extends EventCommand {
  init(): void {
    if (rt.serverTime) {
      this._change();
      return;
    }
    const { tv } = rt;
    rt.serverAjax.getServerTime((status, answer) => {
      if (status === 200 && Number(answer?.status) === 1 && answer?.data) rt.serverTime = answer.data;
      else rt.serverTime ??= -1;
      if (rt.tv !== tv) return; // the player has been left
      if (rt.serverTime === -1) rt.hintMessage.setHint('获取服务器时间失败!');
      else this._change();
    });
  }

  override finish(): boolean {
    return rt.serverTime !== null;
  }

  /** The value itself, or the one whose number it holds. */
  protected get _target(): number {
    const target = this._int(0);
    return this.data.Argv[5] === '1' ? rt.tv.system.vars.getVar(target) - 1 : target;
  }

  protected _change(): void {
    const { vars } = rt.tv.system;
    const operand = operandOf(this._int(2), this.data.Argv[3]);
    vars.setVar(this._target, combine(vars.getVar(this._target), this._int(1), operand));
  }
}

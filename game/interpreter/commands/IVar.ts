import { rt } from '../../runtime/globals';
import { Patience } from '../../runtime/Patience';
import { combine, operandOf } from '../operands';
import { EventCommand } from './EventCommand';

/** Changes a value. The first change of a run waits for the server's time, which later ones may ask for, but not for long. */
export class IVar extends EventCommand {
  private _isDone = false;

  init(): void {
    if (rt.serverTime === null) this._askForTime();
  }

  private _askForTime(): void {
    const { tv } = rt;
    // A time that comes later counts from then on.
    new Patience(() => {
      rt.serverTime ??= -1;
    });
    rt.serverAjax.getServerTime((status, answer) => {
      if (status === 200 && Number(answer?.status) === 1 && answer?.data) rt.serverTime = answer.data;
      // The start asks, too, and may have been answered.
      if (rt.serverTime !== null) return;
      rt.serverTime = -1;
      this._isDone = true;
      if (rt.tv === tv) rt.hintMessage.setHint('获取服务器时间失败!');
    });
  }

  /** Changes the value in its turn, whoever has brought the time. */
  override finish(): boolean {
    if (rt.serverTime === null) return false;
    if (!this._isDone) this._change();
    this._isDone = true;
    return true;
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

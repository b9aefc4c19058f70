import type { ScriptOwner } from '../../interface/CultivateInterface';
import { SystemTimer } from '../../tool/SystemTimer';
import { type SceneOperand, SystemDataOperate, whenKnown } from '../Operate';
import { BaseEvent } from './BaseEvent';
import { textForm } from './scriptValues';

/** Lets the script wait for a number of milliseconds; what is no number takes no time. */
export class WaitEvent extends BaseEvent<{ m: number | string | SceneOperand }> {
  /** On the scenes' clock, in milliseconds. */
  private _end = 0;

  /** How much of the time is left, in milliseconds. */
  get rest(): number {
    return Math.max(this._end - SystemTimer.instance.getTime(), 0);
  }

  override exe({ sceneInterfaceFunc }: ScriptOwner): void {
    const { m } = this.attribuate;
    if (this.isOpenLog) this.sendLog('等待事件', '', `等待${textForm(m)}毫秒`);
    const isOperand = typeof m === 'object' && m !== null;
    const time = isOperand ? SystemDataOperate.getDataVar(m, this.dataMgr, sceneInterfaceFunc) : m;
    whenKnown(this, [time], ([period]) => {
      this.wait(Number.isFinite(Number(period)) ? Number(period) : 0);
    });
  }

  wait(period: number): void {
    this._end = SystemTimer.instance.getTime() + period;
    this.lock();
    const end = this.later(() => this.release());
    SystemTimer.instance.setTimeout(end, undefined, period);
  }
}

import type { ScriptOwner } from '../../interface/CultivateInterface';
import { SystemTimer } from '../../tool/SystemTimer';
import { type SceneOperand, SystemDataOperate, whenKnown } from '../Operate';
import { BaseEvent } from './BaseEvent';
import { textForm } from './scriptValues';

/** Lets the script wait for a number of milliseconds; what is no number takes no time. */
export class WaitEvent extends BaseEvent<{ m: number | string | SceneOperand }> {
  override exe({ sceneInterfaceFunc }: ScriptOwner): void {
    const { m } = this.attribuate;
    if (this.isOpenLog) this.sendLog('等待事件', '', `等待${textForm(m)}毫秒`);
    const isOperand = typeof m === 'object' && m !== null;
    const time = isOperand ? SystemDataOperate.getDataVar(m, this.dataMgr, sceneInterfaceFunc) : m;
    whenKnown(this, [time], ([period]) => {
      this.lock();
      const end = this.later(() => this.release());
      SystemTimer.instance.setTimeout(end, undefined, Number.isFinite(Number(period)) ? period : 0);
    });
  }
}

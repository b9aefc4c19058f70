/*
 * Works out a period, locks the script and has a timer release it. The end is kept as a point on
 * the clock, so that a save can tell how much is left and a resume can wait for just that.
 */
import type { ScriptOwner } from '../../../interface/CultivateInterface';
import { SystemTimer } from '../../../tool/SystemTimer';
import { type SceneOperand, SystemDataOperate, whenKnown } from '../../Operate';
import { BaseEvent, type EventSave } from '../BaseEvent';
import { textForm } from '../values/scriptValues';

/** Lets the script wait for a number of milliseconds; what is no number takes no time. */
export class WaitEvent extends BaseEvent<{ m: number | string | SceneOperand }> {
  /** On the scenes' clock, in milliseconds; absent until it's known. */
  private _end?: number;

  override exe({ sceneInterfaceFunc }: ScriptOwner): void {
    const { m } = this.attribuate;
    if (this.isOpenLog) this.sendLog('等待事件', '', `等待${textForm(m)}毫秒`);
    // The type of null is "object" too; without the second check it would be read as an operand
    // instead of counting as 0.
    const isOperand = typeof m === 'object' && m !== null;
    const time = isOperand ? SystemDataOperate.getDataVar(m, this.dataMgr, sceneInterfaceFunc) : m;
    whenKnown(this, [time], ([period]) => {
      // "100" waits 100 milliseconds; "soon" and Infinity are not finite numbers and give 0.
      this._wait(Number.isFinite(Number(period)) ? Number(period) : 0);
    });
  }

  override reset(): void {
    super.reset();
    this._end = undefined;
  }

  override save(): EventSave | undefined {
    if (this._end === undefined) return undefined;
    // With the end at 500 and the clock at 420 the rest is 80; at 530 it is 0, not -30.
    return { rest: Math.max(this._end - SystemTimer.instance.getTime(), 0) };
  }

  override resume({ rest = 0 }: EventSave): void {
    this._wait(rest);
  }

  private _wait(period: number): void {
    this._end = SystemTimer.instance.getTime() + period;
    this.lock();
    const end = this.later(() => this.release());
    SystemTimer.instance.setTimeout(end, undefined, period);
  }
}

/*
 * Reads the two operands of a condition, waits until both are known, and tells the event manager
 * which branch to take. The event passes on a mere result and never touches the branches' script
 * lists itself. If an operand can't be had, the result is false.
 */
import type { ScriptRecord } from '../../../../engine/corePack/file/systemDocument';
import type { ScriptOwner } from '../../../interface/CultivateInterface';
import { type SceneOperand, SystemDataOperate, whenKnown } from '../../Operate';
import { BaseEvent } from '../BaseEvent';
import { type OperationArguments, textForm } from '../values/scriptValues';

/** What happens when the condition holds, and what when not. Only the first condition counts. */
interface Branches {
  data: [
    { conditions: OperationArguments[]; sequence_list?: ScriptRecord[] },
    { sequence_list?: ScriptRecord[] }?,
  ];
}

/** Goes on in one of two lists. */
export class CompareIf extends BaseEvent<Branches> {
  override exe({ sceneInterfaceFunc }: ScriptOwner): void {
    const { eventManagerT, dataMgr } = this;
    const { var_operate, var_operated, key } = this.attribuate.data[0].conditions[0];
    const operands = [
      SystemDataOperate.getDataVar(var_operate, dataMgr, sceneInterfaceFunc),
      SystemDataOperate.getDataVar(var_operated, dataMgr, sceneInterfaceFunc),
    ];
    // Runs once both values are there, so the log line and the decision rest on the same pair.
    const decide = ([first, second]: unknown[]) => {
      if (this.isOpenLog) {
        const lines = [...side(1, var_operate, first), `符号 = ${key}`, ...side(2, var_operated, second)];
        this.sendLog('条件分歧', '', lines.join('\n'));
      }
      // The log above shows the values as they arrived; the comparison uses what getData makes of
      // them.
      const [one, other] = [SystemDataOperate.getData(first), SystemDataOperate.getData(second)];
      eventManagerT.compareIf(SystemDataOperate.judgeCompareIf(one, other, key));
    };
    // What can't be had makes the condition false.
    whenKnown(this, operands, decide, () => eventManagerT.compareIf(false));
  }
}

/**
 * For operand 1, the variable this.int-0 holding 0, the middle line reads "系统变量:this.int-0:0".
 */
function side(which: number, operand: SceneOperand, value: unknown): string[] {
  return [`操作数${which} = {`, `${SystemDataOperate.getOperateType(operand)}:${textForm(value)}`, '}'];
}

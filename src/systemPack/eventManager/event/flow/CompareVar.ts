import type { ScriptOwner } from '../../../interface/CultivateInterface';
import { type Comparable, type SceneOperand, SystemDataOperate, whenKnown } from '../../Operate';
import { BaseEvent } from '../BaseEvent';
import type { OperationArguments } from '../values/scriptValues';

/** What the author's log says of one side of a comparison. */
export interface ComparedLog {
  type: string;
  key: SceneOperand;
  value: Comparable;
}

/** Compares two values for a loop. */
export class CompareVar extends BaseEvent<OperationArguments> {
  // For the log, which the loop writes

  operateData?: ComparedLog;
  /** The operator's symbol. */
  keyData = '';
  operatedData?: ComparedLog;

  /** Alone in a list a comparison has no effect. */
  override exe(): void {
    this.exeFinish();
  }

  /** When a value can't be had, the comparison doesn't hold. */
  compare({ sceneInterfaceFunc }: ScriptOwner, callBack: (result: unknown) => void): void {
    const { dataMgr } = this;
    const { var_operate, var_operated } = this.attribuate;
    const first = SystemDataOperate.getDataVar(var_operate, dataMgr, sceneInterfaceFunc);
    const second = SystemDataOperate.getDataVar(var_operated, dataMgr, sceneInterfaceFunc);
    whenKnown(
      this,
      [first, second],
      values => this._finishWith(this._compare(values), callBack),
      () => this._finishWith(false, callBack),
    );
  }

  getData(value: unknown): Comparable {
    return SystemDataOperate.getData(value);
  }

  private _compare([first, second]: unknown[]): unknown {
    const { var_operate, var_operated, key } = this.attribuate;
    const one = this.getData(first);
    const other = this.getData(second);
    if (this.isOpenLog) {
      this.operateData = logOf(var_operate, one);
      this.keyData = SystemDataOperate.getDataType(key);
      this.operatedData = logOf(var_operated, other);
    }
    return SystemDataOperate.judgeCompareIf(one, other, key);
  }

  private _finishWith(result: unknown, callBack: (result: unknown) => void): void {
    callBack(result);
    this.exeFinish();
  }
}

function logOf(operand: SceneOperand, value: Comparable): ComparedLog {
  return { type: SystemDataOperate.getOperateType(operand), key: operand, value };
}

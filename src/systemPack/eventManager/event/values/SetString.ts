/*
 * Replaces or extends a text in a variable of the scene or the story. Both operands are gathered
 * first, and only when their values are known does the change take place and the script go on. An
 * operand that asks for the account can close the scene instead.
 */
import { ProjectMgr } from '../../../../engine/corePack/data/ProjectMgr';
import { NqCommon } from '../../../../engine/sal/NqCommon';
import type { ScriptOwner } from '../../../interface/CultivateInterface';
import { type SceneOperand, SystemDataOperate, whenKnown } from '../../Operate';
import { BaseEvent } from '../BaseEvent';
import { keyOfTarget, type OperationArguments, operationText, textForm } from './scriptValues';

interface TextArguments extends OperationArguments {
  /** What the scene hands back when the event closes it. */
  paramsOutKeys?: string[];
}

/** The account that an app makes for the reader. */
const ACCOUNT = 27;

/** Replaces a text or adds to it. */
export class SetString extends BaseEvent<TextArguments> {
  override exe({ sceneManager, sceneInterfaceFunc }: ScriptOwner): void {
    const { var_operate, var_operated, paramsOutKeys } = this.attribuate;
    if (var_operated.c_type === ACCOUNT && !ProjectMgr.isAlone && !NqCommon.isRealPreview) {
      // Only an app of this one work has such an account.
      sceneManager.closeLoading();
      sceneManager.closeScene(paramsOutKeys, true);
      // exeFinish is left out on this way, as the scene is closing.
      return;
    }
    const read = (operand: SceneOperand) =>
      SystemDataOperate.getDataVar(operand, this.dataMgr, sceneInterfaceFunc);
    // Without a key, as for a fixed operand, the target is read like a source and the result is
    // stored nowhere.
    const key = keyOfTarget(var_operate, 'str');
    const target = key === undefined ? read(var_operate) : this.dataMgr.getValue(key);
    whenKnown(this, [target, read(var_operated)], values => this._set(key, values));
  }

  private _set(key: string | undefined, values: unknown[]): void {
    const operator = SystemDataOperate.getDataType(this.attribuate.key);
    if (this.isOpenLog) {
      const text = operationText(this.attribuate, operator, values.map(textForm));
      this.sendLog('字符串操作', '', text);
    }
    // The log has shown the values as they came; from here null, undefined and NaN count as empty,
    // so they don't end up as words in the text.
    const [target, source] = values.map(value => (value == null || Number.isNaN(value) ? '' : value));
    if (key !== undefined && operator) this.dataMgr.setValue(key, textAfter(operator, target, source));
    this.exeFinish();
  }
}

/**
 * For '+=', 0 and 'a' give '0a'. An operator other than these two hands the target back unchanged.
 */
function textAfter(operator: string, target: unknown, source: unknown): unknown {
  if (operator === '=') return textForm(source);
  return operator === '+=' ? textForm(target) + textForm(source) : target;
}

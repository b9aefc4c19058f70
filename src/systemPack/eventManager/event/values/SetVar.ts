/*
 * Computes a new number from a variable and a second operand and stores it back. Either value may
 * come late, so the change waits for both. A target that is no variable is still computed and
 * logged, but the result goes nowhere.
 */
import type { ScriptOwner } from '../../../interface/CultivateInterface';
import { AuthorLog } from '../../../tool/error/AuthorLog';
import { Tools } from '../../../tool/Tools';
import { SystemDataOperate, whenKnown } from '../../Operate';
import { BaseEvent } from '../BaseEvent';
import { keyOfTarget, type OperationArguments, operationText, textForm } from './scriptValues';

/** Reckons with a number. */
export class SetVar extends BaseEvent<OperationArguments> {
  override exe({ sceneInterfaceFunc }: ScriptOwner): void {
    const { var_operate, var_operated } = this.attribuate;
    const operands = [var_operate, var_operated].map(operand =>
      SystemDataOperate.getDataVar(operand, this.dataMgr, sceneInterfaceFunc),
    );
    whenKnown(this, operands, ([target, source]) => this._set(target, source));
  }

  private _set(target: unknown, source: unknown): void {
    const { var_operate, key: operator } = this.attribuate;
    if (this.isOpenLog) {
      const isObject = typeof target === 'object' && target !== null;
      const values = [isObject ? Tools.formatMessage(target) : textForm(target), textForm(source)];
      this.sendLog('变量操作', '', operationText(this.attribuate, operator, values));
    }
    // An empty or missing source counts as 0, but a target of 'a' becomes NaN and is stored so.
    // Texts turn into numbers first: '12' plus '3' gives 15, not '123'.
    const result = SystemDataOperate.calculator(Number(target), Number(source || 0), operator);
    const key = keyOfTarget(var_operate, 'int');
    // An error from the store must not keep the script from reaching exeFinish.
    try {
      if (key !== undefined) this.dataMgr.setValue(key, result);
    } catch (error) {
      AuthorLog.tell('setvar 出现了一个错误', error);
    }
    this.exeFinish();
  }
}

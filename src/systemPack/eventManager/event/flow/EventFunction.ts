import type { FunctionEntry } from '../../../../engine/corePack/file/systemDocument';
import type { ScriptOwner } from '../../../interface/CultivateInterface';
import { SceneData } from '../../../SceneData';
import { BaseEvent } from '../BaseEvent';

interface Call {
  functionIndex: string | number;
  /** Variables whose values go in, or the values themselves where `paramsInCustom` says so. */
  params?: unknown[];
  paramsInCustom?: unknown[];
  /** The variables that take what the function hands back. */
  varResult?: string[];
}

/** Calls a function of the work. It has variables of its own. */
export class EventFunction extends BaseEvent<Call> {
  override exe({ isSys }: ScriptOwner): void {
    const { functionIndex, params, paramsInCustom } = this.attribuate;
    const entry = SceneData.getFunctionById(functionIndex, isSys)!;
    const { in_key = [], out_key = [] } = entry.params ?? {};
    const { eventManagerT } = this;
    const caller = eventManagerT.parentDataManager;
    const values = (params ?? []).map((param, at) =>
      paramsInCustom?.[at] ? param : caller.getValue(String(param)),
    );
    this.sendMessage(entry, in_key, out_key);
    eventManagerT.callFunction(entry.scripts, values, in_key, out_key, entry.variables_area, results =>
      this.funModuleCallback(results),
    );
  }

  /** The function has ended, and its variables are gone. */
  funModuleCallback(results: unknown[]): void {
    const { varResult } = this.attribuate;
    if (Array.isArray(varResult)) this.eventManagerT.outCallFunParam(varResult, results);
  }

  private sendMessage({ alias }: FunctionEntry, inKeys: string[], outKeys: string[]): void {
    if (!this.isOpenLog) return;
    this.sendLog(
      '调用函数',
      `函数编号：${this.attribuate.functionIndex}\n函数名称：${alias}`,
      `传入参数：${JSON.stringify(inKeys)}\n传出参数：${JSON.stringify(outKeys)}`,
    );
  }
}

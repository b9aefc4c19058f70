import type { ScriptRecord } from '../../../../engine/corePack/file/systemDocument';
import type { ScriptOwner } from '../../../interface/CultivateInterface';
import { BaseEvent } from '../BaseEvent';
import { type OperationArguments, textForm } from '../values/scriptValues';
import { type ComparedLog, CompareVar } from './CompareVar';

interface Loop {
  scripts?: ScriptRecord[];
  /** True for a loop without an end of its own. */
  exe_condition: unknown;
}

/** The lines of a condition in the log stand below each other. */
const INDENT = ' '.repeat(12);

/** Runs a list as long as a condition holds; it comes here again before each pass. */
export class WhileEvent extends BaseEvent<Loop> {
  private _condition: CompareVar | null = null;

  override exe(owner: ScriptOwner): void {
    const { exe_condition } = this.attribuate;
    const { eventManagerT } = this;
    if (Number(exe_condition) === 1) {
      this.sendLog('循环', null, 'true');
      eventManagerT.whileFun();
      return;
    }
    const condition = new CompareVar();
    this._condition = condition;
    condition.init(exe_condition as ScriptRecord<OperationArguments>, eventManagerT);
    condition.compare(owner, result => {
      if (this.isOpenLog) this.sendLog('循环', null, textOf(condition));
      if (result) eventManagerT.whileFun();
      else eventManagerT.breakFun();
    });
  }

  override reset(): void {
    this._condition?.reset();
    this._condition = null;
    super.reset();
  }
}

function textOf({ operateData, keyData, operatedData }: CompareVar): string {
  const side = (which: number, log?: ComparedLog) => [
    `变量${which} = {`,
    `    ${[log?.type, textForm(log?.key), log?.value].join(' : ')}`,
    '}',
  ];
  const lines = [
    '循环运行条件：',
    ...side(1, operateData),
    `符号 = ${keyData}`,
    ...side(2, operatedData),
    '',
  ];
  return lines.join(`\n${INDENT}`);
}

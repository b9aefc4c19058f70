import type { ScriptRecord, VariableNames } from '../../engine/corePack/file/systemDocument';
import type { ScriptOwner } from '../interface/CultivateInterface';
import type { DataModule } from '../systemData/DataModule';

/** What a running script is doing when it's saved. */
export interface InterpreterSave {
  saveId: number;
  localStatus: boolean;
  name?: string;
  indentStack?: unknown[];
  stackData?: unknown[];
}

/** Runs the scripts of a scene or a showcase, one list at a time. */
export declare class BaseEventManagerT {
  finish: boolean;
  type: string;
  eventName: string;
  $saveId: number;
  init(owner: ScriptOwner): void;
  onFinishCallBack(callback: (life: string) => void): void;
  onInitData(scripts: ScriptRecord[] | undefined, index?: number, life?: string): void;
  onUpdate(): void;
  get hasLiveOwner(): boolean;
  get dataManager(): DataModule;
  get parentDataManager(): DataModule;
  lock(): void;
  unlock(): void;

  whileFun(): void;
  compareIf(result: unknown): void;
  watchAd(result: unknown): void;
  callFunction(
    events: ScriptRecord[] | undefined,
    inData: unknown[],
    bineInKey: string[],
    bineOutKey: string[],
    paraData: VariableNames | undefined,
    outParamCallBack: (values: unknown[]) => void,
  ): void;
  outCallFunParam(varResult: string[], values: unknown[]): void;
  callEventList(events: ScriptRecord[]): void;
  breakFun(): void;
  continueEvent(): void;
  returnEventList(): void;
  clearStack(): void;

  callPublickFunc(caller: BaseEventManagerT, events: ScriptRecord[]): void;
  callRedrawFunc(events: ScriptRecord[]): void;
  setCurrentStackRunPublicState(): void;

  save(): InterpreterSave | undefined;
  restore(record: InterpreterSave, life: string, scripts?: ScriptRecord[]): void;
  setLoopScripts(scripts: ScriptRecord[]): void;
  static restoreAllEventManagerParentMgr(): void;
  dispose(): void;
}

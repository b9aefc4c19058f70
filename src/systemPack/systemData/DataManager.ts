import type { VariableNames } from '../../engine/corePack/file/systemDocument';
import type { ScriptOwner } from '../interface/CultivateInterface';
import { SystemObserver } from '../tool/SystemObserver';

/** The variables of a scene, a showcase or a running function. */
export declare class DataManager extends SystemObserver {
  constructor(owner?: ScriptOwner);
  isCallerType: number;
  bineManger: DataManager;
  reset(owner?: ScriptOwner): void;
  getValue(key: string): unknown;
  setValue(key: string, value: unknown, isDispatchRoot?: boolean): void;
  cheakBineText(text: string, mark?: string): string;
  replaceI(text: string, mark?: string): string;
  ListPush(key: string, value: unknown): void;
  registRootData(values: unknown[], inKeys: string[], names?: VariableNames): void;
  cheakDefaultIndata(values: unknown[], definitions?: { default_value?: string }[]): unknown[];
  setInOutData(inKeys: string[], outKeys: string[]): void;
  getOutData(keys: string[]): unknown[];
  getPreLoadData(): string[];
  getTypeByKey(key: string): { name: string; type: string };
  getPropByAlias(alias: string, property: string): unknown;
  getData(): object;
  getSaveData(): object;
  restoreData(record: unknown, names?: VariableNames): void;
  dispose(): void;
}

import { SALInterface } from '../../sal/SALInterface';
import { upper } from '../../upper';
import { BiweeklyData } from './BiweeklyData';
import { DataBase, type OldTableForm } from './DataBase';
import { joinShared, type SharedPlace } from './sharedValues';
import { copyOf, type StoryValue, type SystemValue, type Term } from './storyValues';

export type Key = string | number;

/** What a read gives, by the kind of the value. */
export interface PreviewValues {
  var: number;
  string: string;
  sysvar: string | number | undefined;
  term: Partial<Term>;
  queryString: string | number;
  PlusVar: number;
}

type TableForm = Record<string, unknown> | OldTableForm<unknown> | null;

/** Saved variables: a member for each table. Forms without a version are of older builds. */
export interface StoreForm {
  data_ver?: number;
  dataVar?: TableForm;
  dataStr?: TableForm;
  dataSys?: TableForm;
  dataTerm?: TableForm;
  dataQueryStr?: TableForm;
  dataList?: TableForm;
  dataObj?: TableForm;
  dataSysList?: TableForm;
  /** Lists and records that stand in several places. */
  shared?: SharedPlace[];
  /** Kept for the system package. */
  systemStaticData?: unknown;
}

/** The tables that a store saves, by their members in the save form. */
export type SavedTables = { [member in keyof StoreForm]?: DataBase };

/** What both stores offer to texts and conditions. */
export type StoryReader = Pick<BaseDataStore, 'getValue' | 'getSysVar' | 'getSysVal'>;

const DATA_VER = 2;

/**
 * The variables of an earlier moment, read from their save form: with it a replayed line shows the values of its
 * time. Values kept across replays have no earlier moment and are read as they are.
 */
export class BaseDataStore {
  static readonly VAR = 'var';
  static readonly SYS_VAR = 'sysvar';
  static readonly STRING = 'string';
  static readonly TERM = 'term';
  static readonly QUERYSTR = 'queryString';
  static readonly PLUS_VAR = 'PlusVar';

  protected readonly _numbers = new DataBase<StoryValue>(BaseDataStore.VAR);
  protected readonly _strings = new DataBase<StoryValue>(BaseDataStore.STRING);
  protected readonly _systemValues = new DataBase<SystemValue>(BaseDataStore.SYS_VAR);
  protected readonly _terms = new DataBase<Term>(BaseDataStore.TERM);
  protected readonly _library = new DataBase<StoryValue>(BaseDataStore.QUERYSTR);

  /** Reads a value; a missing one gives the default of its kind. */
  getValue<K extends keyof PreviewValues>(kind: K, key: Key): PreviewValues[K];
  getValue(kind: string, key: Key): unknown {
    switch (kind) {
      case BaseDataStore.STRING:
        return this._logged('获取字符串', key, this._strings.getValue(key) ?? '');
      case BaseDataStore.VAR:
        return this._logged('获取自定义数值', key, this._numbers.getValue(key) || 0);
      case BaseDataStore.SYS_VAR: {
        const record = this.getSysVar(key);
        return this._logged('获取系统数值', key, record ? this.getSysVal(record) : 0);
      }
      case BaseDataStore.TERM:
        return this._logged('获取词条', key, this._terms.getValue(key) ?? {});
      case BaseDataStore.QUERYSTR:
        return this._logged('获取字符串库', key, this._library.getValue(key) ?? '');
      case BaseDataStore.PLUS_VAR:
        return BiweeklyData.instance.getValue(key) || 0;
    }
  }

  /** The record itself, or null when the work defines none. */
  getSysVar(index: Key): SystemValue | null {
    return this._systemValues.getValue(index);
  }

  /** The value of a record by its type. */
  getSysVal({ var_type: type, var_val: value }: SystemValue): string | number | undefined {
    const isEmpty = value == null || value === '';
    if (type === 'int' || String(type) === '1') return isEmpty ? 0 : Number.parseInt(String(value), 10);
    if (type === 'String' || type === 2) return isEmpty ? '' : value;
    if (type === 'Image' || type === 3) return value;
  }

  /** Replaces the variables by saved ones. What the work has got since begins. */
  restore(form?: StoreForm | null): void {
    const tables = Object.entries(this._savedTables()) as [keyof StoreForm, DataBase][];
    for (const [, table] of tables) table.clear();
    if (!form) return;
    const saved = copyOf(form);
    joinShared(saved, saved.shared ?? []);
    const isNew = saved.data_ver === 1 || saved.data_ver === DATA_VER;
    for (const [member, table] of tables) {
      if (isNew) table.restoreDaveVer2(saved[member] as Record<string, unknown>);
      else table.setData(saved[member] as OldTableForm<unknown>);
    }
    upper.dataStore?.bringUpToDate(this._systemValues);
  }

  /** The save form, which shares nothing with the store; an empty table is null. */
  getSaveData(): StoreForm {
    const form: Record<string, unknown> = { data_ver: DATA_VER };
    for (const [member, table] of Object.entries(this._savedTables())) form[member] = table.saveVer2();
    return copyOf(form);
  }

  save(): StoreForm {
    return this.getSaveData();
  }

  /** Keeps everything: the store goes with the view that holds it. */
  dispose(): void {}

  protected _savedTables(): SavedTables {
    return {
      dataVar: this._numbers,
      dataStr: this._strings,
      dataSys: this._systemValues,
      dataTerm: this._terms,
      dataQueryStr: this._library,
    };
  }

  protected _log(label: string, key: Key, value: unknown): void {
    SALInterface.SAL_log(label, 'key:', key, 'value:', value);
  }

  private _logged<T>(label: string, key: Key, value: T): T {
    this._log(label, key, value);
    return value;
  }
}

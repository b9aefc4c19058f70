import { Dictionary } from '../../../lib/Dictionary';
import { PublicWatch } from '../../root/PublicWatch';
import { SYSInterface } from '../../sal/SYSInterface';
import { upper } from '../../upper';
import { checkFile, soundEntries } from '../../utils/checkFile';
import type { NPromise } from '../../utils/NPromise';
import { tellAuthor } from '../../utils/tellAuthor';
import { CoreObserver } from '../CoreObserver';
import { CultivateData } from '../file/CultivateData';
import {
  BaseDataStore,
  type Key,
  type PreviewValues,
  type SavedTables,
  type StoreForm,
} from './BaseDataStore';
import { BiweeklyData } from './BiweeklyData';
import { changeText } from './changeText';
import { DataBase } from './DataBase';
import { NestedReads } from './NestedReads';
import { ProjectMgr } from './ProjectMgr';
import { findShared } from './sharedValues';
import {
  parsePath,
  readConstant,
  readList,
  readObject,
  type StoryPath,
  unwrap,
  unwrapResult,
  writeMember,
} from './storyPaths';
import {
  copyOf,
  type StoryRecord,
  type StoryValue,
  type SystemValue,
  type Term,
  textOf,
} from './storyValues';
import { isKeepable, tellTooLarge } from './valueRoom';

/** What a read gives, by the kind of the value. */
export interface KindValues extends PreviewValues {
  queryString: string;
  /** The stored list: who changes it changes the story's. */
  list: StoryValue[];
  /** The stored object itself. */
  obj: StoryRecord;
}

interface ValueName {
  index: Key;
  key_name?: string;
}

/** The work's file of values, as far as the store reads it. */
export interface ValuesFile {
  /** The custom numbers. */
  values?: ValueName[];
  system_value?: SystemValue[];
  term_list?: Term[];
  pc_desktop_data?: {
    sys_list?: StoryValue[];
    /** The values kept across replays. */
    plus_values?: ValueName[];
  };
}

/** A custom number as the editor's debugger follows it. */
interface NamedNumber {
  index: Key;
  key?: string;
  value?: unknown;
}

/** How a change is shown. */
type Change = [
  isShowAni?: boolean | number,
  /** "+=", "-=", "*=", "/=", "%=" or "=". */
  conditionType?: string,
  changeVar?: unknown,
  /** In quick skip too. */
  isForceShowAni?: boolean | number,
];

/** A request of the system package. */
export interface ValueRequest {
  /** "get", "set" or "internet"; others are of no concern here. */
  key: string;
  /** A path, or the kind of an outside value. */
  index: Key;
  value?: unknown;
  isSysUpdate?: boolean;
}

const FILE = 'values.bin';
/** Every entry of the file stands under its index. */
const NEEDED = { index: 'id' } as const;

/** Where system scenes look for the values of a kind. */
const PATHS: Record<string, string | undefined> = {
  [BaseDataStore.VAR]: 'root.int',
  [BaseDataStore.SYS_VAR]: 'sys_root.int',
  [BaseDataStore.QUERYSTR]: 'root.str',
  [BaseDataStore.PLUS_VAR]: 'root.plus_int',
  list: 'root.list',
  obj: 'root.obj',
  syslist: 'sys_root.list',
};

/** Values refer to others by their paths. */
const reads = new NestedReads();

const TOAST_TIME = 500;
/** The play type with the value bar. */
const VALUE_BAR_PLAY = 3;

/**
 * The variables of the story that is read. Commands, conditions and texts reach them by kind and key, or by a path
 * such as "root.list-3.item-0.name". Lists and objects are handed out as they're stored.
 */
export class DataStore extends BaseDataStore {
  static readonly LIST = 'list';
  static readonly OBJ = 'obj';
  static readonly SYS_LIST = 'syslist';
  static readonly constantLib = 'constantLib';
  static readonly sysConstantLib = 'sysConstantLib';

  /** The work's file of values; it outlives the store, for the next reading. */
  static FileData?: ValuesFile;
  private static _instance?: DataStore;

  private readonly _namedNumbers = new Dictionary<NamedNumber>();
  private readonly _lists = new DataBase<StoryValue>(DataStore.LIST);
  private readonly _objects = new DataBase<StoryValue>(DataStore.OBJ);
  private readonly _systemLists = new DataBase<StoryValue>(DataStore.SYS_LIST);
  // The system package's own objects: read, never changed and never saved.
  private readonly _constants = new DataBase<StoryValue>(DataStore.constantLib);
  private readonly _systemConstants = new DataBase<StoryValue>(DataStore.sysConstantLib);
  /** The system values and lists as the work defines them. */
  private _definedValues?: SystemValue[];
  private _definedLists: StoryValue[] = [];

  static get instance(): DataStore {
    if (!DataStore._instance) {
      DataStore._instance = new DataStore();
      upper.dataStore = DataStore._instance;
      // Created early, so that the kept values are read before the story asks for one.
      BiweeklyData.instance;
    }
    return DataStore._instance;
  }

  /** The custom numbers with their names, for toasts and the editor's debugger. */
  get debugVar(): NamedNumber[] {
    return this._namedNumbers.values;
  }

  /** Makes the store ready for a fresh reading; without a file, of the work whose file it got last. */
  init(file?: ValuesFile | null): void {
    if (file) DataStore.FileData = file;
    for (const table of Object.values(this._savedTables())) table.init();
    SYSInterface.sys_saveStaticData([]);
    this._readFile(DataStore.FileData ?? {});
    this.bringUpToDate(this._systemValues);
    this._addLists();
    this._readConstants();
  }

  /** Drops everything; the next use starts an empty store. */
  override dispose(): void {
    const unsaved = [this._terms, this._constants, this._systemConstants];
    for (const table of [...Object.values(this._savedTables()), ...unsaved]) table.clear();
    if (DataStore._instance !== this) return;
    DataStore._instance = undefined;
    upper.dataStore = undefined;
  }

  // By kind and key

  override getValue<K extends keyof KindValues>(kind: K, key: Key): KindValues[K];
  override getValue(kind: string, key: Key): unknown {
    switch (kind) {
      case DataStore.LIST:
        return this._lists.getValue(key) || [];
      case DataStore.OBJ:
        return this._objects.getValue(key) || {};
      case DataStore.QUERYSTR:
        return textOf(super.getValue(kind, key));
      case DataStore.TERM:
        // The reader has now seen the term.
        PublicWatch.instance.observe.notice('translated', this._terms.getValue(key));
        return super.getValue(kind, key);
      default:
        return super.getValue(kind as keyof PreviewValues, key);
    }
  }

  /** Writes a value and tells who follows it. One that is too large changes nothing. */
  setValue(kind: string, key: Key, value: unknown, ...change: Change): void {
    if (!isKeepable(value)) {
      tellTooLarge(`${kind} ${key}`);
      return;
    }
    this._store(kind, key, value as StoryValue, change);
    const root = PATHS[kind];
    if (root) SYSInterface.sys_dipatchChangeRootData(`${root}-${key}`, value);
  }

  private _store(kind: string, key: Key, stored: StoryValue, change: Change): void {
    switch (kind) {
      case DataStore.VAR:
        this._setNumber(key, stored, change);
        break;
      case DataStore.STRING:
        this._setString(key, stored);
        break;
      case DataStore.QUERYSTR:
        this._setLibraryText(key, stored);
        break;
      case DataStore.SYS_VAR:
        this._setSystemValue(key, stored, change);
        break;
      case DataStore.TERM:
        this._setTerm(key, stored);
        break;
      case DataStore.PLUS_VAR:
        this._setKeptValue(key, stored, change);
        break;
      case DataStore.LIST:
        this._lists.setValue(key, stored);
        break;
      case DataStore.OBJ:
        this._objects.setValue(key, stored);
        break;
      case DataStore.SYS_LIST:
        this._systemLists.setValue(key, stored);
        break;
    }
  }

  /**
   * What system values are, the work says; a save only knows how much there was of them. What came later begins, and so does
   * what has become something else.
   */
  bringUpToDate(values: DataBase<SystemValue>): void {
    for (const defined of this._definedValues ?? []) {
      const known = values.getValue(defined.index);
      const var_val = known && isSameValue(known, defined) ? known.var_val : startOf(defined);
      values.setValue(defined.index, { ...defined, var_val });
    }
  }

  setSysVal(record: SystemValue, value: unknown): void {
    record.var_val = textOf(value);
  }

  setTermVal(term: Term, value: unknown): void {
    term.term_val = textOf(value);
  }

  /** All terms in the order of the work; of other kinds none. */
  getAllvalue(kind: string): Term[] {
    return kind === DataStore.TERM ? this._terms.getAllValue() : [];
  }

  /** Lists with the values at the positions of their keys, for the text markup. */
  getSystemData(): Record<'number' | 'string' | 'list' | 'obj', StoryValue[]> {
    return {
      number: this._numbers.getArrayData(),
      string: this._strings.getArrayData(),
      list: this._lists.getArrayData(),
      obj: this._objects.getArrayData(),
    };
  }

  /** Calls back with key and value after every write of a kind, until the next restore. */
  watch(kind: string, callback: (key: Key, value: unknown) => void): void {
    const tables: Record<string, DataBase | undefined> = {
      [DataStore.VAR]: this._numbers,
      [DataStore.STRING]: this._strings,
      [DataStore.SYS_VAR]: this._systemValues,
      [DataStore.QUERYSTR]: this._library,
      [DataStore.LIST]: this._lists,
      [DataStore.OBJ]: this._objects,
    };
    tables[kind]?.watch(callback);
  }

  // By path

  /** The value at a path; absent when the path names nothing. */
  getVal(path: string): StoryValue {
    if (!reads.begin()) {
      tellAuthor(`"${path}" leads on to other values without end`);
      return undefined;
    }
    try {
      const place = parsePath(this.matchEsc(path));
      return place ? unwrapResult(this._read(place)) : undefined;
    } finally {
      reads.end();
    }
  }

  /** Writes at a path and, unless told otherwise, tells the open system scenes. */
  setVal(path: string, value: unknown, isSysUpdate = true): void {
    const address = this.matchEsc(path);
    const place = parsePath(address);
    if (!place?.key) return;
    if (!isKeepable(value) || !this._write(place, value as StoryValue)) {
      tellTooLarge(address);
      return;
    }
    if (isSysUpdate) SYSInterface.sys_dipatchChangeRootData(address, value);
  }

  /** The text with the value at each inner path in the place of its "#v{path}". */
  matchEsc(text?: string | null): string {
    if (!text?.includes('#v{')) return text ?? '';
    return text.replace(/#v\{([^}]*)\}/g, (_code, path: string) => textOf(this.getVal(path.trim())));
  }

  /** Answers the system package; an outside value comes as a pending result. */
  cultivateData({ key, index, value, isSysUpdate }: ValueRequest): StoryValue | NPromise {
    switch (key) {
      case 'get':
        return this.getVal(String(index));
      case 'set':
        this.setVal(String(index), value, isSysUpdate);
        return undefined;
      case 'internet':
        return upper.dataOperator.getDataVar({ c_type: index, c_value: value });
    }
  }

  // Saves

  /** Every snapshot stands beside the others, so it shares nothing with the store. */
  override getSaveData(): StoreForm {
    const form: Record<string, unknown> = { data_ver: 2 };
    for (const [member, table] of Object.entries(this._savedTables())) {
      const values = table.saveVer2();
      if (values) form[member] = values;
    }
    const { dataList, dataObj, dataSysList } = form;
    const shared = findShared({ dataList, dataObj, dataSysList });
    if (shared.length > 0) form.shared = shared;
    const staticData = SYSInterface.sys_getStaticData();
    if (staticData && Object.keys(staticData).length > 0) form.systemStaticData = staticData;
    return copyOf(form);
  }

  /** Replaces the variables by saved ones; terms and values kept across replays stay as they are. */
  override restore(form?: StoreForm | null): void {
    super.restore(form);
    if (form) this._addLists();
    if (form?.systemStaticData) SYSInterface.sys_saveStaticData(copyOf(form.systemStaticData));
    this._readConstants();
    SYSInterface.sys_dipatchChangeRootData('root', undefined);
  }

  protected override _savedTables(): SavedTables {
    return {
      dataVar: this._numbers,
      dataStr: this._strings,
      dataSys: this._systemValues,
      dataQueryStr: this._library,
      dataList: this._lists,
      dataObj: this._objects,
      dataSysList: this._systemLists,
    };
  }

  // Filling

  private _readFile({ values, system_value, term_list, pc_desktop_data }: ValuesFile): void {
    const lists = pc_desktop_data?.sys_list;
    this._definedLists = lists && checkFile(FILE, 'pc_desktop_data.sys_list', lists, 'list') ? lists : [];
    this._namedNumbers.clear();
    if (values) this._definedValues = soundEntries(FILE, 'system_value', system_value, NEEDED);
    for (const { index, key_name } of soundEntries(FILE, 'values', values, NEEDED)) {
      this._namedNumbers.insert(index, { index, key: key_name });
    }
    if (!term_list) return;
    this._terms.init();
    for (const term of soundEntries(FILE, 'term_list', term_list, NEEDED)) {
      if (term.isHidden !== 1) this._terms.setValue(term.index, copyOf(term));
    }
  }

  /** The system lists that aren't there yet, as the work begins with them. */
  private _addLists(): void {
    const known = new Set(this._systemLists.getKeys());
    for (const [at, list] of this._definedLists.entries()) {
      if (!known.has(String(at))) this._systemLists.setValue(at, copyOf(list));
    }
  }

  private _readConstants(): void {
    const { instance } = CultivateData;
    fill(this._constants, instance.getConstant_lib());
    fill(this._systemConstants, instance.getSysConstant_lib());
  }

  // Typed writes

  private _setNumber(key: Key, value: StoryValue, change: Change): void {
    const named = this._namedNumbers.getValue(key);
    this._toast(named?.key, value, change);
    this._numbers.setValue(key, value);
    this._log('改变了变量', key, value);
    if (named) named.value = value;
    const { observe } = PublicWatch.instance;
    observe.notice(PublicWatch.SEND_STORE_DATA, this.debugVar);
    observe.notice(PublicWatch.CHANGE_VAR_VALUE, { key, value });
    PublicWatch.instance.dispatchCheckAutoSameOperate(`1|${key}`);
    this._numbers.notice(key, value);
    this._log('自定义数值', key, value);
  }

  private _setString(key: Key, value: StoryValue): void {
    this._strings.setValue(key, value);
    this._log('改变了字符串', key, value);
    this._strings.notice(key, value);
    this._log('字符串', key, value);
  }

  private _setLibraryText(key: Key, value: StoryValue): void {
    // A text that names itself could never be shown whole.
    const text = typeof value === 'string' ? value.replaceAll(`#q[${key}]`, '') : value;
    this._library.setValue(key, text);
    PublicWatch.instance.observe.notice(PublicWatch.CHANGE_STRING_VALUE, { key, value: text });
    this._log('改变了字符串库', key, text);
    this._library.notice(key, text);
    this._log('自定义字符串', key, text);
  }

  private _setSystemValue(key: Key, value: StoryValue, change: Change): void {
    const [isShowAni, conditionType, changeVar, isForced] = change;
    const sysValue = this.getSysVar(key);
    if (!sysValue) return;
    this.setSysVal(sysValue, value);
    const { instance } = PublicWatch;
    const record = { sysValue, conditionType, changeVar, isShowAni, isForced };
    instance.observe.notice(PublicWatch.CHANGE_SYS_VALUE, record);
    this._log('改变了系统变量', key, value);
    instance.dispatchCheckAutoSameOperate(`0|${key}`);
    this._systemValues.notice(key, value);
    this._log('系统数值', key, value);
  }

  private _setTerm(key: Key, value: StoryValue): void {
    const term = this._terms.getValue(key);
    if (!term) return;
    this.setTermVal(term, value);
    this._terms.notice(key, value);
    this._log('自定义词条', key, value);
  }

  private _setKeptValue(key: Key, value: StoryValue, change: Change): void {
    const names = DataStore.FileData?.pc_desktop_data?.plus_values;
    const named = change[0] ? names?.find(({ index }) => String(index) === String(key)) : undefined;
    this._toast(named?.key_name, value, change);
    BiweeklyData.instance.setValue(key, value);
  }

  /** Tells the reader of a change when its command asks for it. */
  private _toast(name = '', value: StoryValue, [isShown, operator, operand, isForced]: Change): void {
    const text = isShown ? changeText(name, operator, operand, value) : null;
    if (text) CoreObserver.instance.toast(text, TOAST_TIME, 'center', Boolean(isForced));
  }

  // Paths

  private _read(place: StoryPath): StoryValue {
    const { isSystem, kind, key, steps } = place;
    switch (kind) {
      case 'int':
        return unwrap(isSystem ? this.getSysVar(key)?.var_val : this._numbers.getValue(key)) ?? 0;
      case 'str':
        return unwrap(this._library.getValue(key)) ?? '';
      case 'plus_int':
        return unwrap(BiweeklyData.instance.getValue(key)) ?? 0;
      case 'list': {
        const list = unwrap(this._listTable(isSystem).getValue(key));
        return list ? readList(list, steps, this) : [];
      }
      case 'obj': {
        const object = unwrap(this._objects.getValue(key));
        return object ? readObject(object, steps, this) : {};
      }
      case 'constant_lib': {
        const library = unwrap((isSystem ? this._systemConstants : this._constants).getValue(key));
        return library ? readConstant(library, place) : {};
      }
    }
  }

  /** False when the list or object at the path has no room for the value. */
  private _write({ isSystem, kind, key, steps }: StoryPath, value: StoryValue): boolean {
    switch (kind) {
      case 'int':
        this._store(isSystem ? DataStore.SYS_VAR : DataStore.VAR, key, value, []);
        break;
      case 'str':
        this._store(DataStore.QUERYSTR, key, value, []);
        break;
      case 'plus_int':
        this._store(DataStore.PLUS_VAR, key, value, []);
        break;
      case 'list':
        return writeEntry(this._listTable(isSystem), key, steps, value, []);
      case 'obj':
        return writeEntry(this._objects, key, steps, value, {});
      default:
        console.warn(`有这个key: ${kind} 吗？`);
    }
    return true;
  }

  private _listTable(isSystem: boolean): DataBase<StoryValue> {
    return isSystem ? this._systemLists : this._lists;
  }
}

function isSameValue(known: SystemValue, defined: SystemValue): boolean {
  // Works keep places free below the fixed ones of the reader's money.
  const wasFree =
    known.key_name === '' && Boolean(defined.key_name) && ['', '0'].includes(textOf(known.var_val));
  return !wasFree && kindOf(known) === kindOf(defined);
}

const KINDS: Record<string, string | undefined> = { 1: 'int', 2: 'String', 3: 'Image' };
const kindOf = ({ var_type }: SystemValue) => KINDS[var_type] ?? var_type;

/** With the value bar all begin where that does. */
function startOf({ var_val }: SystemValue): SystemValue['var_val'] {
  const bar = ProjectMgr.workPlaySid === VALUE_BAR_PLAY ? upper.dataProgressMgr?.progressData : undefined;
  return bar ? textOf(Number(bar.value_area.start_value)) : var_val;
}

function fill(table: DataBase<StoryValue>, libraries: unknown): void {
  table.init();
  if (!Array.isArray(libraries)) return;
  libraries.forEach((library: StoryValue, at) => {
    table.setValue(at, library);
  });
}

/** Replaces an entry, or sets a member in it; a missing entry begins as the empty one given. */
function writeEntry(
  table: DataBase<StoryValue>,
  key: string,
  steps: string[],
  value: StoryValue,
  empty: StoryValue,
): boolean {
  if (steps.length === 0) {
    table.setValue(key, value);
    return true;
  }
  if (!table.getValue(key)) table.setValue(key, empty);
  return writeMember(table.getValue(key), steps, value);
}

import { NestedReads } from '../../engine/corePack/data/NestedReads';
import { memberOf, setMember } from '../../engine/corePack/data/storyPaths';
import type { StoryValue } from '../../engine/corePack/data/storyValues';
import { hasRoom, isKeepable } from '../../engine/corePack/data/valueRoom';
import { materialMark } from '../../engine/corePack/file/materialAddress';
import type { VariableNames } from '../../engine/corePack/file/systemDocument';
import type { ScriptOwner } from '../interface/CultivateInterface';
import { SceneData } from '../SceneData';
import { AuthorLog } from '../tool/error/AuthorLog';
import { SystemObserver } from '../tool/SystemObserver';
import { Tools } from '../tool/Tools';
import { upper } from '../upper';
import { knownKey, readKey, type SceneKey, type Table } from './sceneKeys';
import { ValueNotice } from './ValueNotice';

/** A value together with what the author says of it. */
interface Wrapper {
  type?: string;
  data: unknown;
}

/** Stands for the value at a key. Members of its own go before those of that value. */
interface Reference {
  sourceKey: string;
}

/** How a store is saved; what is empty is left out. */
export interface StoreSave {
  isCallerType?: number;
  int?: object;
  str?: object;
  list?: object;
  obj?: object;
  inData?: unknown[];
  outData?: unknown[];
}

export interface KeyLabel {
  name: string;
  type: string;
}

/** Whose variables they are. A store without widgets still reaches the story's values. */
type StoreOwner = Pick<ScriptOwner, 'sceneInterfaceFunc'> &
  Partial<
    Pick<ScriptOwner, 'isSys' | 'view' | 'title' | 'syncUpdateRootData' | '_dataManager' | 'isDispose'>
  >;

type Slots = Record<string, unknown>;
type Tables = Record<Exclude<Table, 'constant' | 'in' | 'out'>, Slots> &
  Record<'constant' | 'in' | 'out', unknown>;

const LABELS = {
  NUMBER: '显示数值',
  STRING: '显示字符串',
  LIST: '显示数组',
  LIST_ELEMENT: '显示数组元素',
  OBJ: '显示实例',
  OBJ_PROPERTY: '显示实例属性',
  CONSTANT: '显示常量库实例',
  CONSTANT_PROPERTY: '显示常量库一个属性',
} as const;

/** Of all stores: values of one lead on to those of another. */
const reads = new NestedReads();

/** The variables of a scene, a showcase or a running function. */
export class DataManager extends SystemObserver {
  static readonly CHANGE_VALUE = 'changeValue';

  /** 1 in a scene's own store: it keeps parameters in step with the story. */
  isCallerType = 0;
  /** Takes what a showcase hands out of itself. */
  bineManger: DataManager = this;
  protected _owner?: StoreOwner;
  private _tables = emptyTables();
  private _names: VariableNames = {};

  constructor(owner?: StoreOwner) {
    super();
    this._owner = owner;
  }

  reset(owner?: StoreOwner): void {
    this._owner = owner;
    this.bineManger = this;
    this.isCallerType = 0;
    this._tables = emptyTables();
    this._names = {};
  }

  dispose(): void {
    this.reset();
  }

  /** What the author knows their owner by. */
  get title(): string {
    return this._owner?.title ?? 'a scene';
  }

  // Values by key

  /** The value itself, not a copy. What can't be read is null. */
  getValue(key: string): unknown {
    if (!key) return undefined;
    if (!reads.begin()) {
      AuthorLog.tell(`"${key}" leads on to other values without end`);
      return null;
    }
    try {
      return this._read(this._keyOf(key)) ?? null;
    } catch {
      // The story may fail to answer.
      return null;
    } finally {
      reads.end();
    }
  }

  /**
   * Throws when the key names no place, or one without room for the value. With `isDispatchRoot` the story hears of a
   * change that concerns it.
   */
  setValue(key: string, value: unknown, isDispatchRoot = true): void {
    const place = this._keyOf(key);
    if (place.home === 'static' && upper.mainManager) {
      upper.mainManager.staticDataManager.setValue(place.staticKey, value);
      ValueNotice.instance.sharedChanged(place.text);
      return;
    }
    if (place.home === 'story' && this._owner) {
      this._owner.sceneInterfaceFunc.setRootValue(place.text, value, isDispatchRoot);
    } else {
      this._write(place, value);
      if (isDispatchRoot && this.isCallerType === 1) this._owner?.syncUpdateRootData?.(place.text, value);
    }
    this.notice(DataManager.CHANGE_VALUE, place.text);
  }

  /** Appends to the list at a key, or begins one there. */
  ListPush(key: string, value: unknown): void {
    const list = this.getValue(key);
    if (!list) {
      this.setValue(key, [value]);
      return;
    }
    if (!Array.isArray(list)) throw new Error(`"${key}" holds no list`);
    const place = this._keyOf(key);
    if (place.home !== 'own' || !this._holds(place, list)) {
      // The story may have made the list for this answer, and a reference leads to somebody else's: it gets one of its own.
      this.setValue(key, [...list, value], place.home !== 'own');
      return;
    }
    if (!hasRoom(list, value)) throw tooLarge(place);
    list.push(value);
    this.notice(DataManager.CHANGE_VALUE, place.text);
  }

  /** What a widget of the owner's measures or shows; 0 when there is no such widget. */
  getPropByAlias(alias: string, property: string): unknown {
    const widget = this._owner?.view?.getTargetByName(alias);
    return widget ? widget.getProperty(property) : 0;
  }

  // Keys in texts

  /** The text with "#v{key}" replaced by a position in a list: authors count from 1, lists from 0. */
  cheakBineText(text: string, mark = '#v'): string {
    return Tools.fillKeys(text, `${mark}{`, key => String(Number(this.getValue(key)) - 1));
  }

  replaceI(text: string, mark = '#i'): string {
    return Tools.fillKeys(text, `${mark}{`, key => valueText(this.getValue(key)));
  }

  // Parameters

  /** Takes what a scene, a showcase or a function is opened with. */
  registRootData(values: unknown[], inKeys?: string[], names?: VariableNames): void {
    this._names = names ?? {};
    this._tables.constant = SceneData.getConstantData(this._owner?.isSys);
    this._tables.in = [];
    inKeys?.forEach((key, at) => {
      const value = Tools.depCopy(values[at]);
      const isList = isReference(value) && key.includes('this.list');
      try {
        this.setValue(key, isList ? this._elementsOf(value) : value);
      } catch (error) {
        AuthorLog.tell(`parameter ${at} can't be stored at "${key}":`, error);
      }
    });
  }

  /** Fills what is missing in a list of values, from the keys that the parameters name. */
  cheakDefaultIndata(values: unknown[], definitions?: { default_value?: string }[]): unknown[] {
    values?.forEach((value, at) => {
      const key = definitions?.[at]?.default_value;
      if (value == null) values[at] = key ? this.getValue(key) : null;
    });
    return values;
  }

  /** Keeps the keys that go into a call, and the values that come out of it. */
  setInOutData(inKeys: string[], outKeys: string[]): void {
    this.clearInOutData();
    inKeys.forEach((key, at) => {
      setMember(this._tables.in as StoryValue, String(at), key);
      this.notice(DataManager.CHANGE_VALUE, `this.p.in-${at}`);
    });
    this._tables.out = this.getOutData(outKeys);
  }

  clearInOutData(): void {
    this._tables.in = [];
    this._tables.out = [];
  }

  getOutData(keys: string[]): unknown[] {
    return keys.map(key => this.getValue(key));
  }

  // What others want to know of the store

  /** The pictures that the objects name. */
  getPreLoadData(): string[] {
    const pictures: string[] = [];
    collectPictures(this._tables.obj, materialMark(), pictures);
    return pictures;
  }

  /** What authors call the variable at a key, and what it is. */
  getTypeByKey(key: string): KeyLabel {
    const parts = this.cheakBineText(key).split('.');
    const [kind, slot, ...positions] = (parts[1] ?? '').split('-');
    const isPart = parts.length > 2;
    const nameOf = (names?: Record<string, { alias?: string }>) => names?.[slot]?.alias ?? '';
    switch (kind) {
      case 'int':
        return { name: nameOf(this._names.int), type: LABELS.NUMBER };
      case 'str':
        return { name: nameOf(this._names.string), type: LABELS.STRING };
      case 'list':
        return {
          name: nameOf(this._names.list),
          type: positions.length > 0 ? LABELS.LIST_ELEMENT : LABELS.LIST,
        };
      case 'obj':
        return { name: nameOf(this._names.obj), type: isPart ? LABELS.OBJ_PROPERTY : LABELS.OBJ };
      case 'constant_lib':
      case 'sys_constant_lib':
        return { name: '', type: isPart ? LABELS.CONSTANT_PROPERTY : LABELS.CONSTANT };
      default:
        return { name: '', type: '' };
    }
  }

  // Saves

  getSaveData(): StoreSave {
    const { int, str, list, obj, in: inData, out: outData } = this._tables;
    const save = {};
    const members = { isCallerType: this.isCallerType, int, str, list, obj, inData, outData };
    for (const [member, value] of Object.entries(members)) Tools.saveDataToObj(save, member, value);
    return save;
  }

  restoreData(save?: StoreSave | null, names?: VariableNames): void {
    this._names = names ?? {};
    this.isCallerType = save?.isCallerType ?? 0;
    this._tables = {
      int: slots(save?.int),
      str: slots(save?.str),
      list: slots(save?.list),
      obj: slots(save?.obj),
      constant: SceneData.sceneData?.constant_lib,
      in: save?.inData ?? [],
      out: save?.outData ?? [],
    };
    // A kind is part of all its keys: whatever follows one of them is told.
    for (const kind of ['int', 'str', 'list', 'obj', 'p.in', 'p.out']) {
      this.notice(DataManager.CHANGE_VALUE, `this.${kind}`);
    }
  }

  private _keyOf(key: string): SceneKey {
    return knownKey(key) ?? readKey(this.cheakBineText(key));
  }

  private _read(key: SceneKey): unknown {
    if (key.home === 'story') return this._owner?.sceneInterfaceFunc.getRootValue(key.text);
    if (key.home === 'static') return upper.mainManager?.staticDataManager.getValue(key.staticKey);
    const value = this._readSlot(key);
    if (key.steps.length === 0) return value;
    return isReference(value) ? this._readReference(value, key.steps) : this._walk(value, key.steps);
  }

  /** The value that a key begins with. A variable that has none yet gets one of its kind. */
  private _readSlot({ table, slot }: SceneKey): unknown {
    switch (table) {
      case 'int':
      case 'str':
      case 'list':
      case 'obj': {
        const values = this._tables[table];
        values[slot] ||= emptyValue(table);
        return unwrap(values[slot]);
      }
      case undefined:
        return undefined;
      default:
        return unwrap(member(this._tables[table], slot));
    }
  }

  private _walk(start: unknown, steps: string[]): unknown {
    let value = start;
    for (const step of steps) {
      let next = member(value, step);
      if (next == null && isReference(value)) next = member(this.getValue(value.sourceKey), step);
      value = unwrap(next);
    }
    return value;
  }

  /** The reference's own members and those of its source, side by side; of the source only wrapped values count. */
  private _readReference(reference: Reference, steps: string[]): unknown {
    let value: unknown = reference;
    let source = this.getValue(reference.sourceKey);
    for (const step of steps) {
      source = member(source, step);
      value = unwrap(member(value, step) ?? (isWrapper(source) ? source : undefined));
    }
    return value;
  }

  private _write(key: SceneKey, value: unknown): void {
    const container = this._containerOf(key);
    const name = nameIn(key);
    const held = member(container, name);
    const isRoomy = hasSteps(key) ? hasRoom(container as object, value, name) : isKeepable(value);
    if (!isRoomy) throw tooLarge(key);
    if (isWrapper(held)) held.data = value;
    else if (!setMember(container as StoryValue, name, value as StoryValue)) {
      throw new Error(`there is no place "${key.text}"`);
    }
  }

  private _holds(key: SceneKey, value: unknown): boolean {
    return unwrap(member(this._containerOf(key), nameIn(key))) === value;
  }

  /** What a write at a key changes: the table, or the list or object in which the last step leads. */
  private _containerOf(key: SceneKey): unknown {
    const { table, steps } = key;
    if (!table || table === 'constant') throw new Error(`nothing can be stored at "${key.text}"`);
    if (!hasSteps(key)) return this._tables[table];
    let container = this._readSlot(key);
    for (let at = 0; at < steps.length - 1; at++) container = unwrap(member(container, steps[at]));
    return container;
  }

  /** The elements of a list that a reference stands for, each as a reference of its own. */
  private _elementsOf({ sourceKey }: Reference): Reference[] {
    const list = this.getValue(sourceKey);
    return Array.isArray(list) ? list.map((_, at) => ({ sourceKey: `${sourceKey}-${at}` })) : [];
  }
}

const tooLarge = ({ text }: SceneKey) => new Error(`"${text}" would grow too large, and stays as it is`);

/** A value as texts show it; lists and objects as JSON. */
export function valueText(value: unknown): string {
  if (value == null) return '';
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}

export function isReference(value: unknown): value is Reference {
  return typeof value === 'object' && value !== null && 'sourceKey' in value;
}

function isWrapper(value: unknown): value is Wrapper {
  return typeof value === 'object' && value !== null && (value as Wrapper).data != null;
}

function unwrap(value: unknown): unknown {
  return isWrapper(value) ? value.data : value;
}

function member(value: unknown, name: string): unknown {
  return memberOf(value as StoryValue, name);
}

/** Whether a write goes on from the slot: numbers and texts have no members. */
function hasSteps({ table, steps }: SceneKey): boolean {
  return steps.length > 0 && table !== 'int' && table !== 'str';
}

function nameIn(key: SceneKey): string {
  return hasSteps(key) ? key.steps[key.steps.length - 1] : key.slot;
}

function emptyValue(table: 'int' | 'str' | 'list' | 'obj'): unknown {
  if (table === 'int') return 0;
  if (table === 'str') return '';
  return table === 'list' ? [] : {};
}

/** A table without the members that every object has. */
function slots(values?: object): Slots {
  return Object.assign(Object.create(null), values);
}

function emptyTables(): Tables {
  return { int: slots(), str: slots(), list: slots(), obj: slots(), constant: undefined, in: [], out: [] };
}

function collectPictures(value: unknown, mark: string, pictures: string[]): void {
  if (typeof value !== 'object' || value === null) return;
  const { type, data } = value as Wrapper;
  if (type === 'string' && typeof data === 'string' && data.toLowerCase().includes(mark)) pictures.push(data);
  else for (const each of Object.values(value)) collectPictures(each, mark, pictures);
}

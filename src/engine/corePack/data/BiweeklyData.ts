import { Dictionary } from '../../../lib/Dictionary';
import { hearMessages, type WindowMessage } from '../../../preview/embedding';
import { SALInterface } from '../../sal/SALInterface';
import { upper } from '../../upper';
import { editorCommand } from './editorCommand';
import { ProjectMgr } from './ProjectMgr';
import type { StoryValue } from './storyValues';
import { UserMgr } from './UserMgr';

/** What host storage holds for a work. */
interface KeptRecord {
  uid: string;
  projectId: string;
  plat: number;
  /** JSON text of the values by key; "null" when there are none. */
  fileStr: string;
}

/** Milliseconds from a first change to the write that carries it and all that follow it. */
const WRITE_DELAY = 1000;
const NOTHING = 'null';

/**
 * The values that a work keeps from one reading to the next: neither a fresh start nor a loaded save changes
 * them. They are read when the store is first asked for, so the work must be known by then.
 */
export class BiweeklyData {
  private static _instance?: BiweeklyData;
  private readonly _values = new Dictionary<StoryValue>();
  private _writeWaits = false;
  private readonly _stopHearing: () => void;

  static get instance(): BiweeklyData {
    BiweeklyData._instance ??= new BiweeklyData();
    return BiweeklyData._instance;
  }

  private constructor() {
    this.getDataFromNet();
    this._stopHearing = hearMessages(message => this._receive(message));
  }

  /** Ends the store with its engine; the next use reads the values anew, maybe those of another work. */
  dispose(): void {
    this.writeWaiting();
    this._stopHearing();
    if (BiweeklyData._instance === this) BiweeklyData._instance = undefined;
  }

  setValue(key: string | number, value: StoryValue): void {
    this._values.insert(key, value);
    this.saveDataToNet();
  }

  getValue(key: string | number): StoryValue {
    return this._values.getValue(key) ?? null;
  }

  /** Asks for a write; one that waits already carries this change too. */
  saveDataToNet(): void {
    if (this._writeWaits) return;
    this._writeWaits = true;
    SALInterface.SAL_setTimeout(() => this.writeWaiting(), WRITE_DELAY);
  }

  /** Writes the values now, or the text given in their place. */
  netFun(fileStr = JSON.stringify(this._values.JSONOBJ() ?? null)): void {
    const record: KeptRecord = {
      uid: UserMgr.userId,
      projectId: ProjectMgr.projectId,
      plat: upper.scriptDataMgr.CURRENT_PLAT ?? 0,
      fileStr,
    };
    SALInterface.SAL_setStorage(this._storageKey, JSON.stringify(record));
  }

  /** Replaces the values by the stored ones, if any are stored. */
  getDataFromNet(): void {
    const key = this._storageKey;
    SALInterface.SAL_getStorage(key, text => {
      if (!text) return;
      this._values.clear();
      try {
        const { fileStr } = JSON.parse(text) as KeptRecord;
        const values: Record<string, StoryValue> | null = JSON.parse(fileStr || NOTHING);
        for (const [name, value] of Object.entries(values ?? {})) this._values.insert(name, value);
      } catch {
        console.error(`the values kept under "${key}" can't be read`);
      }
    });
  }

  /** Writes at once what would be written soon. */
  writeWaiting(): void {
    if (!this._writeWaits) return;
    this._writeWaits = false;
    this.netFun();
  }

  private get _storageKey(): string {
    return ProjectMgr.keyOf('save_plus_value');
  }

  /** The editor page may have the values forgotten. */
  private _receive(message: WindowMessage): void {
    if (editorCommand(message)?.funcName !== 'clearPlusInt') return;
    this.netFun(NOTHING);
    this._values.clear();
  }
}

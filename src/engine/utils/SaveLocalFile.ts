import { SALInterface } from '../sal/SALInterface';
import { wallTime } from '../sal/wallTime';

interface StoredValue {
  val: unknown;
  /** Milliseconds since 1970; null: kept for good. */
  exp: number | null;
}

/** Values in the host's storage that can expire. */
export class SaveLocalFile {
  private static _instance: SaveLocalFile | null = null;

  static get instance(): SaveLocalFile {
    SaveLocalFile._instance ??= new SaveLocalFile();
    return SaveLocalFile._instance;
  }

  /** Throws when the storage takes nothing more. */
  set(key: string, value: unknown, seconds?: number): void {
    const expiry = seconds ? wallTime() + seconds * 1000 : null;
    if (!this._write(key, { val: value, exp: expiry })) throw new Error(`"${key}" could not be stored`);
  }

  /** Answers with an absent value when there is none, or none any more. */
  // biome-ignore lint/suspicious/noExplicitAny: whoever stored a value knows its shape
  get(key: string, callback: (value?: any) => void): void {
    SALInterface.SAL_getStorage(key, text => callback(text ? this._read(key, text) : undefined));
  }

  /** Leaves an empty value behind; false when the host doesn't tell what it stores. */
  remove(key: string): boolean {
    return Boolean(SALInterface.SAL_getStorageInfo()) && this._write(key, { val: '', exp: null });
  }

  private _write(key: string, stored: StoredValue): boolean {
    return SALInterface.SAL_setStorage(key, JSON.stringify(stored));
  }

  private _read(key: string, text: string): unknown {
    const stored = this._parse(text);
    if (stored === null) return undefined;
    if (stored && (stored.exp == null || stored.exp >= wallTime())) return stored.val;
    this.remove(key);
    return undefined;
  }

  private _parse(text: string): StoredValue | null | undefined {
    try {
      return JSON.parse(text);
    } catch {
      return undefined;
    }
  }
}

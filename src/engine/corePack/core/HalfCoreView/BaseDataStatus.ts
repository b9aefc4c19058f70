/** A slot of the talk state: empty, or holding the record of what it shows. Records go in and out as copies. */
export class BaseDataStatus<R extends { isCurrent: boolean }> {
  protected _record: R | null = null;

  get isNull(): boolean {
    return this._record === null;
  }

  clear(): void {
    this._record = null;
  }

  /** What it shows stays, but belongs to an earlier command. */
  clearCurrent(): void {
    if (this._record) this._record.isCurrent = false;
  }

  setData(record?: R | null): void {
    this._record = record ? { ...record } : null;
  }

  getData(): R | null {
    return this._record && { ...this._record };
  }
}

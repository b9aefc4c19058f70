import { UserMgr } from '../engine/corePack/data/UserMgr';
import { PlatAndroid } from './PlatAndroid';
import { PlatH5 } from './PlatH5';
import { PlatIos } from './PlatIos';
import type { StartReader, StartRecord } from './startRecord';

/** Finds out where a client preview begins, and logs its reader in. */
export class PlatMgr {
  static readonly ANDROID = 0;
  static readonly IOS = 1;
  static readonly H5 = 2;
  private static readonly _readers = [PlatAndroid, PlatIos, PlatH5];

  private readonly _reader: StartReader;
  private _resolve?: (data: StartRecord) => void;

  constructor(readonly plat: number) {
    this._reader = new PlatMgr._readers[plat]();
  }

  /** Asks the host anew at each read. */
  get ready(): Promise<StartRecord> {
    return new Promise((resolve, reject) => {
      this._resolve = resolve;
      this._reader.ready().then(data => {
        // An empty token leaves the reader as they are.
        UserMgr.token = data.token ?? '';
        this.readyComplete(data);
      }, reject);
    });
  }

  readyComplete(data: StartRecord): void {
    this._resolve?.(data);
    this._resolve = undefined;
  }
}

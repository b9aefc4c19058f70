import { postToIos } from './postToIos';
import { type StartReader, type StartRecord, startValue } from './startRecord';

const REPLY = 'previewComplete';

/** Takes the start record from the iOS app, which may add to it and overwrite it. */
export class PlatIos implements StartReader {
  private readonly _data: StartRecord;
  private _resolve?: (data: StartRecord) => void;

  constructor() {
    const { iOSinfo } = windowInfo;
    this._data = {
      token: typeof iOSinfo === 'object' ? iOSinfo.token : undefined,
      chapter_id: startValue('chapter_id'),
      s_id: startValue('s_id'),
      select_index: startValue('select_index'),
    };
    windowInfo[REPLY] = (answer?: Partial<StartRecord> | null) => {
      Object.assign(this._data, answer);
      this._resolve?.(this._data);
    };
  }

  /** Settles when the app answers; there is no time limit. */
  ready(): Promise<StartRecord> {
    return new Promise(resolve => {
      this._resolve = resolve;
      postToIos('previewComplete', null, REPLY);
    });
  }
}

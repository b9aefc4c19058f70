/*
 * Reads token, project and chapter from the app's object once, during construction, and adds the
 * rest from the start data. Each `ready` call then hands out that same record, so a failed read
 * shows up as missing fields and not as a rejected promise.
 */
import { SALInterface } from '../engine/sal/SALInterface';
import { type StartReader, type StartRecord, startValue } from './startRecord';

/** Takes the start record from the Android app's object. */
export class PlatAndroid implements StartReader {
  private readonly _data: StartRecord = {};

  constructor() {
    try {
      this._read();
    } catch (error) {
      // The preview begins with what could be read.
      SALInterface.SAL_alert(error instanceof Error ? (error.stack ?? error.message) : String(error));
    }
  }

  async ready(): Promise<StartRecord> {
    return this._data;
  }

  private _read(): void {
    const data = this._data;
    const app = windowInfo.pel_box!;
    data.token = app.GetToken();
    data.chapter_id = app.GetChapterId();
    data.project_id = app.GetProjectId();
    // An empty id counts as none: '' gives way to the start data's '3', while '4' stays.
    data.chapter_id ||= startValue('chapter_id');
    data.s_id = startValue('s_id');
    data.select_index = startValue('select_index');
  }
}

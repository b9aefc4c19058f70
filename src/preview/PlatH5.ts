import { type StartReader, type StartRecord, startValue } from './startRecord';

/** Takes the start record from the start data alone. */
export class PlatH5 implements StartReader {
  private readonly _data: StartRecord = {
    token: startValue('token'),
    project_id: startValue('project_id'),
    s_id: startValue('s_id'),
    select_index: startValue('select_index'),
    chapter_id: startValue('chapter_id') || '',
  };

  async ready(): Promise<StartRecord> {
    return this._data;
  }
}

import type { CommandRecord } from '../../createScript/chapterScript';
import type { BaseCore } from '../BaseCore';
import { SoundEvent } from './SoundEvent';

/** The story's music. */
export class PlayBgmVl extends SoundEvent {
  readonly bgm_url: string;

  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    this.bgm_url = this._load(this.argv.bgm_url);
  }

  get track_id(): number {
    return 0;
  }
}

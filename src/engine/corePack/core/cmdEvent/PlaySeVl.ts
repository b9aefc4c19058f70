import type { CommandRecord } from '../../createScript/chapterScript';
import type { BaseCore } from '../BaseCore';
import { SoundEvent } from './SoundEvent';

/** A sound effect. */
export class PlaySeVl extends SoundEvent {
  readonly sound_url: string;

  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    this.sound_url = this._load(this.argv.soundUrl);
  }

  get track_id(): number {
    return 4;
  }
}

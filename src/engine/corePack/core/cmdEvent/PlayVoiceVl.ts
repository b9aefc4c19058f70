import { HTTPURL } from '../../../config/HTTPURL';
import { NqCommon } from '../../../sal/NqCommon';
import { upper } from '../../../upper';
import type { CommandRecord } from '../../createScript/chapterScript';
import type { BaseCore } from '../BaseCore';
import { BaseEvent } from './BaseEvent';

/** A voice. The line of its node plays it, and can't end before `play_finish` is set. */
export class PlayVoiceVl extends BaseEvent {
  readonly voice_url: string;
  /** In percent, as the reader has set it when the chapter is taken in. */
  readonly vol = NqCommon.voiceVolume;
  readonly play_finish = { finish: false };

  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    this.voice_url = addressOf(record);
    this.pushAssets(this.voice_url, 'sound');
  }

  get res_id(): string | undefined {
    return this.argv.res_id;
  }

  get track_id(): number {
    return 2;
  }

  override get finish(): boolean {
    return super.finish;
  }

  /** Made ready for another round, the voice holds its line once more. */
  override set finish(finished: boolean) {
    super.finish = finished;
    if (!finished) this.play_finish.finish = false;
  }
}

/** The path in the arguments comes first, then what the desktop editor has noted beside them. */
function addressOf({ argv, pc_desktop_data }: CommandRecord): string {
  const { resId, url } = (pc_desktop_data ?? {}) as { resId?: string; url?: string };
  if (argv.url) return HTTPURL.CDN_URL + argv.url;
  if (resId) return upper.fileMap?.getSrc(resId, undefined, '') ?? '';
  return url ? HTTPURL.CDN_URL + url : '';
}

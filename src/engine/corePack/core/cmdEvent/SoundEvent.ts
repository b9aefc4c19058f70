import { NqCommon } from '../../../sal/NqCommon';
import { upper } from '../../../upper';
import type { CommandRecord } from '../../createScript/chapterScript';
import type { BaseCore } from '../BaseCore';
import { BaseEvent } from './BaseEvent';

/** The `often_index` of a sound that the author has set up himself; only then its volume counts. */
const OWN_SETTINGS = -1;

/** Music or an effect: started, or stopped at status 0. */
export abstract class SoundEvent extends BaseEvent {
  /** In percent: the author's, or what the reader has set when the chapter is taken in. */
  readonly vol: number;
  /** How long the sound fades, in milliseconds. */
  readonly time: number;

  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    const { volume, often_index, time } = this.argv;
    const own = volume && Number(often_index) === OWN_SETTINGS ? wholePart(volume) : Number.NaN;
    this.vol = Number.isNaN(own) ? NqCommon.voiceVolume : own;
    this.time = (wholePart(time) || 0) * 1000;
  }

  /** The resource key of the sound. */
  get res_id(): string | undefined {
    return this.argv.res_id;
  }

  get status(): number | string | undefined {
    return this.argv.status;
  }

  /** The address that the record gives, or else that of its key; it's fetched ahead. */
  protected _load(address?: string): string {
    const url = address || upper.fileMap?.getSrc(this.res_id, undefined, '') || '';
    this.pushAssets(url, 'sound');
    return url;
  }
}

function wholePart(value: unknown): number {
  return Number.parseInt(String(value), 10);
}

import type { CommandRecord } from '../../createScript/chapterScript';
import type { BaseCore } from '../BaseCore';
import { BaseEvent } from './BaseEvent';
import { BaseEventConfig } from './chatEntrance';
import { fadeTime } from './fadeTime';

/** Shows a picture in front of the roles, or takes it away. */
export class ChangeForeground extends BaseEvent {
  /** The picture's address; empty to take the foreground away. */
  fgSrc = '';
  /** 0 takes the foreground away. */
  readonly status: number;

  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    this.status = this.argv.status ?? 1;
    this.config = new BaseEventConfig();
    this._findPicture();
  }

  get resId(): string | undefined {
    return this.argv.res_id;
  }

  /** How long the picture fades, in milliseconds. */
  get animationTime(): number {
    return fadeTime(this.argv.animation, this.core);
  }

  override resetEvent(): void {
    this.clearAssets();
    this._findPicture();
  }

  /** Performances give an address instead of a key. */
  private _findPicture(): void {
    this.fgSrc = (this.resId ? this.getSrc(this.resId) : this.argv.fg_src) ?? '';
    this.pushAssets(this.fgSrc);
  }
}

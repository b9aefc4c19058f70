import type { CommandRecord } from '../../createScript/chapterScript';
import type { BaseCore } from '../BaseCore';
import { BandEvent } from './BandEvent';
import { fadeTime } from './fadeTime';

/** A picture that fills the screen, with a text. */
export class ShowCG extends BandEvent {
  /** The picture's address; empty without one. */
  cgPic = '';

  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    this._findPicture();
  }

  get cg_id(): string | undefined {
    return this.argv.cg_id;
  }

  /** How long the picture fades in and out, in milliseconds. */
  get animation_timein(): number {
    return fadeTime(this.argv.animation_timein, this.core);
  }

  get animation_timeout(): number {
    return fadeTime(this.argv.animation_timeout, this.core);
  }

  override resetEvent(): void {
    this.clearAssets();
    this._findPicture();
  }

  private _findPicture(): void {
    this.cgPic = (this.cg_id && this.getSrc(this.cg_id)) || '';
    this.pushAssets(this.cgPic);
  }
}

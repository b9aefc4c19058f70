import type { CommandRecord } from '../../createScript/chapterScript';
import { UploadInterval } from '../../data/UploadInterval';
import type { BaseCore } from '../BaseCore';
import { VoicedEvent } from './VoicedEvent';

/** The most characters that auto-play waits for. */
const LONGEST_TEXT = 300;

/** A text on a band across the screen. */
export abstract class BandEvent extends VoicedEvent {
  /** The script has no text: nothing is to be read. */
  readonly isNullText: boolean;

  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    this.isNullText = this.text.trim() === '';
  }

  /** 0 middle, 1 from the top line on, 2 up to the bottom line, 3 half as high; without one the band stays put. */
  get text_pos(): number | undefined {
    return this.argv.text_pos;
  }

  /** The text stands without its band. */
  get hide_text_bg(): boolean {
    return this.argv.pc_desktop_data?.hide_text_bg ?? false;
  }

  protected override _ended(): void {
    UploadInterval.instance.refreshHourGlass();
    // Rebuilt screens end texts that the story has long left.
    if (this.core?.current_cmd === this) super._ended();
  }

  protected override _longestText(): number {
    return LONGEST_TEXT;
  }
}

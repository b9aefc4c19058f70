import type { CommandRecord } from '../../createScript/chapterScript';
import type { BaseCore } from '../BaseCore';
import { BaseEvent } from './BaseEvent';

/** A note of the author. It's finished from the start. */
export class CommentEvent extends BaseEvent {
  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    this.finish = true;
  }
}

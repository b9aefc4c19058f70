import { ScriptCode } from '../../../../../codec/ScriptCode';
import type { CommandRecord } from '../../createScript/chapterScript';
import type { BaseCore } from '../BaseCore';
import { BaseEvent } from './BaseEvent';

/** Stands for a record whose code has no command, and is passed over. */
export class NullEvent extends BaseEvent {
  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    this.code = ScriptCode.NULL_EVENT;
  }
}

import type { BaseCore } from '../core/BaseCore';
import type { BaseEvent } from '../core/cmdEvent/BaseEvent';
import { commandRegistry } from '../core/cmdEvent/commandRegistry';
import { NullEvent } from '../core/cmdEvent/NullEvent';
import type { CommandRecord } from './chapterScript';

/** The command of a record. A code without a class gives one that finishes as soon as it runs. */
export function makeEvent(record: CommandRecord, core: BaseCore | null | undefined, sid: string): BaseEvent {
  const Command = commandRegistry.get(record.code);
  if (!Command) console.error(`未找到对应事件${record.code}`);
  const event = new (Command ?? NullEvent)(record, core);
  event.sid = sid;
  return event;
}

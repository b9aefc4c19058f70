import { VALUE_CODES } from '../../../../codec/ScriptCode';
import type { BaseCore } from '../core/BaseCore';
import type { BaseEvent } from '../core/cmdEvent/BaseEvent';
import { CmdSquecence } from './CmdSquecence';
import type { CommandRecord, NodeEntry } from './chapterScript';
import { makeEvent } from './makeEvent';

/** Makes commands and nodes from the records of a chapter's script. */
export class ScriptMaker {
  private static _instance?: ScriptMaker;

  static get instance(): ScriptMaker {
    ScriptMaker._instance ??= new ScriptMaker();
    return ScriptMaker._instance;
  }

  /** Whether a command changes values: a screen that is rebuilt from a save must not run it a second time. */
  static isVarCmd(code: number): boolean {
    return VALUE_CODES.has(code);
  }

  makeEvent(record: CommandRecord, core: BaseCore | null | undefined, sid: string): BaseEvent {
    return makeEvent(record, core, sid);
  }

  makeSquecence(entry: NodeEntry, core: BaseCore): CmdSquecence {
    return new CmdSquecence(entry, core);
  }
}

import type { ScriptCode } from '../../codec/ScriptCode';
import type { CommandArguments, CommandRecord } from '../../src/engine/corePack/createScript/chapterScript';
import { noteLine } from './authorsLine';

type Code = (typeof ScriptCode)[keyof typeof ScriptCode];

/** A command by its number and by the name that the authoring tool gives it. */
export function command(code: Code, cmd_key: string, argv: CommandArguments = {}): CommandRecord {
  return { code, cmd_key, argv: noteLine(argv) };
}

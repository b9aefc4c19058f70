import { ScriptCode } from '../../../../codec/ScriptCode';
import { commandRegistry } from '../../corePack/core/cmdEvent/commandRegistry';
import { readLine, type ScriptLine } from '../../corePack/core/cmdEvent/exScript';
import type { SimpleShow } from '../../corePack/core/cmdEvent/SimpleShow';
import type { CommandRecord } from '../../corePack/createScript/chapterScript';

/** The lines of a performance or a preset. Nobody plays it here, so those under a condition are among them. */
export function performedLines(record: CommandRecord): ScriptLine[] {
  return scriptsOf(record).flatMap(text => readLine(text) ?? []);
}

function scriptsOf(record: CommandRecord): readonly string[] {
  if (record.code === ScriptCode.EX_SPRITE) return record.argv?.scripts ?? [];
  const Preset = commandRegistry.get(record.code);
  if (!Preset) return [];
  const preset = new Preset(record, null) as SimpleShow;
  preset.initData();
  return preset.exSpriteEvents.flatMap(({ scripts }) => scripts);
}

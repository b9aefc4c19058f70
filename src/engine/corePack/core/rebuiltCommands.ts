import { isImageCommand } from '../../decodeChapterData/exeCmdCore/ImageCommands';
import type { RenderRecord } from '../../decodeChapterData/exeCmdCore/RenderRecord';
import { NqCommon } from '../../sal/NqCommon';
import type { CommandRecord } from '../createScript/chapterScript';
import { ScriptCode } from '../createScript/ScriptCode';
import { ScriptMaker } from '../createScript/ScriptMaker';

/** What a screen is rebuilt for; it decides whether the reader's values change on the way. */
export interface RebuildPurpose {
  /** A small picture of an earlier moment: it changes no values. */
  isRender?: boolean;
  /** An ending's page goes back to a choice, with the values of the key frame before it. */
  isEnd?: boolean;
  /** The values are those of the node itself already. */
  ignoreSetVar?: boolean;
}

/** What has been played, or would take the reader away. */
const PLAYED: ReadonlySet<number> = new Set([
  ScriptCode.SIMPLE_SHOW,
  ScriptCode.EX_SPRITE,
  ScriptCode.SWITCH_END,
]);

/**
 * The side commands that run again when the screen of a node is built from its record, in all modes. What the image
 * commands left behind is kept apart, and a scene opens only at the node where the reader left it.
 */
export function commandsToRepeat(
  { sid, cmds }: Pick<RenderRecord, 'sid' | 'cmds'>,
  { isRender, isEnd, ignoreSetVar }: RebuildPurpose = {},
): CommandRecord[] {
  const keepsValues = isRender || ignoreSetVar;
  return cmds.filter(command => {
    const { code } = command;
    const isOwn = command.sid === sid;
    if (PLAYED.has(code) || isImageCommand(code)) return false;
    if (code === ScriptCode.SHOW_SCENE && !isOwn) return false;
    if (code === ScriptCode.SWITCH_CHAPTER_LIST && !offersChapters(command)) return false;
    const isNumber = code === ScriptCode.SET_VAR;
    if (isNumber && (NqCommon.isStoreBack || NqCommon.recordMode)) return false;
    return isEnd || !((keepsValues && ScriptMaker.isVarCmd(code)) || (isNumber && isOwn));
  });
}

/** Nobody chooses a chapter in a recording, or on the page that leads back to earlier choices. */
function offersChapters({ argv }: CommandRecord): boolean {
  return !NqCommon.isStoreBack && !(NqCommon.recordMode && argv.is_free_select);
}

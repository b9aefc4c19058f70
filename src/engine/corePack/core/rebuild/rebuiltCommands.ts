import { ScriptCode } from '../../../../../codec/ScriptCode';
import { isImageCommand } from '../../../decodeChapterData/exeCmdCore/ImageCommands';
import type { RenderRecord } from '../../../decodeChapterData/exeCmdCore/RenderRecord';
import { sceneryCommands } from '../../../decodeChapterData/exeCmdCore/Scenery';
import { NqCommon } from '../../../sal/NqCommon';
import type { CommandRecord } from '../../createScript/chapterScript';
import { makeEvent } from '../../createScript/makeEvent';
import { ScriptMaker } from '../../createScript/ScriptMaker';
import type { BaseCore } from '../BaseCore';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { ShowShake } from '../cmdEvent/ShowShake';

/** The screen at a node, as the reader's path knows it. */
export type ScreenRecord = Partial<RenderRecord> & Pick<RenderRecord, 'sid' | 'cmds'>;

/** What a screen is rebuilt for; it decides whether the reader's values change on the way. */
export interface RebuildPurpose {
  /** A small picture of an earlier moment: it changes no values. */
  isRender?: boolean;
  /** An ending's page goes back to a choice, with the values of the key frame before it. */
  isEnd?: boolean;
  /** The values are those of the node itself already. */
  ignoreSetVar?: boolean;
}

/** What has been played, says nothing, or would take the reader away. */
const PLAYED: ReadonlySet<number> = new Set([
  ScriptCode.SIMPLE_SHOW,
  ScriptCode.EX_SPRITE,
  ScriptCode.SWITCH_END,
  ScriptCode.COMMENT,
]);

/** Shakes and flashes come last. Chapters are offered again by what the mode's own screen remembers. */
const RUN_APART: ReadonlySet<number> = new Set([
  ScriptCode.SHAKE_VIEW,
  ScriptCode.LIGHTNING_VIEW,
  ScriptCode.SWITCH_CHAPTER_LIST,
]);

/** The commands that build a scene: its scenery, and what the nodes before it brought. */
export function sceneCommands(core: BaseCore, screen: ScreenRecord, purpose: RebuildPurpose): BaseEvent[] {
  const scenery = sceneryCommands(screen, purpose.isRender || NqCommon.isStoreBack);
  const side = commandsToRepeat(screen, purpose);
  const lasting = side.filter(({ code }) => !RUN_APART.has(code));
  const flash = side.filter(({ code }) => code === ScriptCode.LIGHTNING_VIEW).slice(-1);
  return [...scenery, ...lasting, ...flash].map(record => makeEvent(record, core, screen.sid));
}

/** The shake that still goes on, if there is one. */
export function lastingShake(core: BaseCore, { sid, cmds }: ScreenRecord): BaseEvent[] {
  const last = cmds.filter(({ code }) => code === ScriptCode.SHAKE_VIEW).at(-1);
  const shake = last && (makeEvent(last, core, sid) as ShowShake);
  return shake?.isLoop ? [shake] : [];
}

/**
 * The side commands that run again when the screen of a node is built from its record, in all modes. What the image
 * commands left behind is kept apart, and a scene opens only at the node where the reader left it.
 */
export function commandsToRepeat(
  { sid, cmds }: ScreenRecord,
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
    if (keepsValues && ScriptMaker.isVarCmd(code)) return false;
    return isEnd || !(isNumber && isOwn);
  });
}

/** Nobody chooses a chapter in a recording, or on the page that leads back to earlier choices. */
function offersChapters({ argv }: CommandRecord): boolean {
  return !NqCommon.isStoreBack && !(NqCommon.recordMode && argv.is_free_select);
}

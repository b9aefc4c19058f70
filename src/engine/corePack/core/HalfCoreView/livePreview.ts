/*
 * Rebuilds the dialogue part of a talk scene from a list of nodes that have already run. The
 * commands of each node are only told to the talk manager, with their texts filled in first; one
 * render at the end draws the state that has gathered from them. The order of the ids therefore
 * matters. Choice, illustration and narration follow when that render has resolved.
 */
import { PublicWatch } from '../../../root/PublicWatch';
import type { CmdSquecence } from '../../createScript/CmdSquecence';
import type { CommandRecord } from '../../createScript/chapterScript';
import { ScriptCode } from '../../createScript/ScriptCode';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { RoleFadeOut } from '../cmdEvent/RoleFadeOut';
import type { ShowText } from '../cmdEvent/ShowText';
import { fillText } from '../dispatch/storyText';
import { ExButtonViewMgr } from '../ExButton/ExButtonViewMgr';
import { changePictures, type PictureView } from '../rebuiltPictures';
import type { LivePreviewRecord } from '../ViewManager';
import type { TalkScene } from './TalkScene';
import type { TalkCommand } from './talkRecords';

/** Shows some nodes in a row as they end; background, foreground and scene button are set already. */
export function restoreRealData(view: TalkScene, { data, imgEventArr }: LivePreviewRecord): void {
  const core = view.viewCore;
  view.diffButtonMgr.clearEx();
  view.talkViewMgr.clearAll();
  // The speech boxes may still make way for the buttons.
  PublicWatch.instance.observe.notice(ExButtonViewMgr.EX_BUTTON_FADE_SENCE_ANIMATION, 0, core);
  // Without sidArr nothing is replayed, and the cleared state is what gets rendered. An id without
  // a node is skipped but keeps its index, so when the last id is unknown no node counts as the
  // last.
  const nodes = ((data.sidArr as string[] | undefined) ?? []).map(sid => core.getCmd(sid));
  nodes.forEach((node, at) => {
    if (node) replay(view, node, at === nodes.length - 1);
  });
  startRenderView(view, imgEventArr as CommandRecord[] | undefined);
}

/** Notes what a node shows. Roles that leave at its end are still there at the last one. */
function replay(view: TalkScene, node: CmdSquecence, isLast: boolean): void {
  const talk = view.talkViewMgr;
  for (const command of node.core ?? []) {
    const line = command as ShowText;
    if (!isShown(command.code) || line.isNullShow) continue;
    fillText(line);
    talk.talkData(command as TalkCommand & BaseEvent);
  }
  // For nodes A, B and C the exits of A and B are told, or their figures would still stand in the
  // final picture; that of C is told only if getIsAddtionEvent holds for it.
  if (isLast && !node.getIsAddtionEvent()) return;
  const exit = node.after?.find(({ code }) => code === ScriptCode.ROLE_FADE_OUT) as RoleFadeOut | undefined;
  if (exit) talk.fadeOutRole(exit.status);
}

function isShown(code: number): boolean {
  const { SHOW_TEXT, SHOW_CG, SHOW_ASIDE, SHOW_TEXT_DIFF } = ScriptCode;
  return ([SHOW_TEXT, SHOW_CG, SHOW_ASIDE, SHOW_TEXT_DIFF] as number[]).includes(code);
}

function startRenderView(view: TalkScene, pictures?: CommandRecord[]): void {
  const core = view.viewCore;
  view.current_cg.fadeOut();
  view.current_aside.fadeOut();
  view.talkViewMgr.renderView(undefined, true).then(() => {
    // The core may have been disposed of while the render was under way.
    if (core.isDispose) return;
    const { diff, cg, aside } = view.talkViewMgr.save();
    if (diff) view.talkViewMgr.restoreChoice(diff);
    view.current_cg.restore(cg, core);
    view.current_aside.restore(aside, core);
    if (pictures && view.partsOf) changePictures(view as PictureView, pictures);
  });
}

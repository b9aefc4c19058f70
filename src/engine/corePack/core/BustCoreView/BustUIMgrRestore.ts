import { ScriptCode } from '../../../../../codec/ScriptCode';
import { ReplayViewData } from '../../data/ReplayViewData';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { ShowText } from '../cmdEvent/ShowText';
import { fillText } from '../dispatch/storyText';
import { type PathSave, rebuildScreen } from '../rebuild/rebuildScreen';
import { type ScreenRecord, sceneCommands } from '../rebuild/rebuiltCommands';
import { recallValues } from '../rebuild/toldValues';
import { ShakeTool } from '../Shake/ShakeTool';
import type { BustUIMgr } from './BustUIMgr';
import type { BustTalkRecord } from './bustTalk';

/** What earlier versions of the view kept of their screen; the first one only the pictures. */
interface OlderScreen {
  version?: number;
  /** Addresses of the pictures on show. */
  bg?: string;
  fg?: string;
  /** The node whose line, illustration or narration was shown last. */
  lastCmd?: string | null;
  /** The nodes whose endless shakes ran. */
  shake?: string[] | null;
}

export interface BustSaveRecord extends PathSave {
  /** 1: the screen is rebuilt from the path; otherwise from `viewMgr`. */
  version?: number;
  viewMgr?: OlderScreen;
}

/** Shows the screen of a save and sets the story onto its node. The callback comes when everything stands. */
export async function restore(
  view: BustUIMgr,
  record: BustSaveRecord,
  isEnd = false,
  done?: () => void,
): Promise<boolean> {
  if (record.version === 1)
    await rebuildScreen(view, record, screen => showSaid(view, screen, !isEnd), isEnd);
  else restoreOlder(view, record);
  done?.();
  return false;
}

/** Shows a key frame without the story, for the pages on which readers go back to it. */
export function renderRestore(view: BustUIMgr, frame: ScreenRecord, done?: () => void): void {
  const core = view.viewCore;
  core.isRestoring = true;
  recallValues(core, frame.renderData);
  core.runCmdListAsync(sceneCommands(core, frame, { isRender: true }), () => {
    showSaid(view, frame).then(() => {
      core.isRestoring = false;
      done?.();
    });
  });
}

/** Puts back what was told last; the result comes when the line is there. */
async function showSaid(view: BustUIMgr, { renderData }: ScreenRecord, isInBacklog = false): Promise<void> {
  const core = view.viewCore;
  const { said, side, background } = (renderData as BustTalkRecord | undefined) ?? { said: [] };
  if (background !== undefined) view.backGround.moveBg(background);
  if (side !== undefined) view.dialogue.lastSide = side;
  for (const { code, sid } of said) {
    const place = { sid, hideMsg: !isInBacklog };
    if (code === ScriptCode.SHOW_CG) view.current_cg.restore(place, core);
    else if (code === ScriptCode.SHOW_ASIDE) view.current_aside.restore(place, core);
    else if (code === ScriptCode.SHOW_TEXT_DIFF) view.diffButtonMgr.restore(place, core, view.uiData);
    else if (code === ScriptCode.SHOW_TEXT) await sayAgain(view, core.getCmd(sid!)?.core?.[0], isInBacklog);
  }
}

async function sayAgain(
  view: BustUIMgr,
  command: BaseEvent | undefined,
  isInBacklog: boolean,
): Promise<void> {
  const line = command as ShowText | undefined;
  if (line?.code !== ScriptCode.SHOW_TEXT) return;
  fillText(line);
  if (isInBacklog) ReplayViewData.instance.addReplayItem(line.text, line);
  line.showComplete = false;
  await new Promise<void>(resolve => {
    line.addCompleteCallBack(resolve);
    view.dialogue.talk(line);
  });
}

/** A change of pictures that was under way begins again with its command. */
function restoreOlder(view: BustUIMgr, record: BustSaveRecord): void {
  const core = view.viewCore;
  const { curSid, cmdCode, viewMgr = {} } = record;
  const { bg, fg, lastCmd, shake } = viewMgr;
  if (bg && cmdCode !== ScriptCode.CHANGE_BG) view.backGround.setBg(bg);
  if (fg && cmdCode !== ScriptCode.CHANGE_FG) view.foreGround.setBg(fg);
  for (const command of core.getCmd(lastCmd ?? '')?.core ?? []) core.runEvent(command);
  const node = core.restoreSid(curSid, record);
  const main = node?.core?.[0];
  if (main && core.current_cmd === main && lastCmd !== curSid) core.runEvent(main);
  for (const sid of shake ?? [curSid]) ShakeTool.getInstance().restore(sid, core);
}

import { ScriptCode } from '../../../../../../codec/ScriptCode';
import { copyOf } from '../../../data/storyValues';
import { musicOnAir, restoreFromPath } from '../../HalfCoreView/HalfCoreViewRestore';
import type { HalfViewRecord } from '../../HalfCoreView/olderSaves';
import type { TalkViewRecord } from '../../HalfCoreView/talkRecords';
import type { PathSave } from '../../rebuild/rebuildScreen';
import { ShakeTool } from '../../Shake/ShakeTool';
import type { PhoneView } from './PhoneView';

/** What the view says of its screen. Background and foreground are told by the nodes that brought them. */
export interface PhoneViewRecord {
  version: 3;
  bg: string | null;
  fg?: string;
  bgm: HalfViewRecord['bgm'];
  /** The nodes whose endless shakes run. */
  shake: string[] | null;
  talkView: TalkViewRecord;
}

/** What the view reads of a save. */
export interface PhoneSaveRecord extends PathSave {
  /** 1: the screen is rebuilt from the path; otherwise from `viewMgr`. */
  version?: number;
  viewMgr?: PhoneViewRecord;
}

export function save({ backGround, foreGround, talkViewMgr }: PhoneView): PhoneViewRecord {
  return {
    version: 3,
    bg: backGround.curEvtSid ?? null,
    fg: foreGround.curEvtSid,
    bgm: musicOnAir(),
    shake: ShakeTool.getInstance().saveData,
    talkView: talkViewMgr.save(),
  };
}

export function restore(
  view: PhoneView,
  record: PhoneSaveRecord,
  isEnd = false,
  done?: () => void,
): Promise<boolean> {
  return new Promise(resolve => {
    view.whenShown(() => {
      const isRebuilt = record.version === 1;
      resolve(isRebuilt ? restoreFromPath(view, record, isEnd, done) : restoreOlder(view, record, done));
    });
  });
}

/** Goes by what the view itself has kept of the screen. */
function restoreOlder(
  view: PhoneView,
  { curSid, cmdCode = 0, ...record }: PhoneSaveRecord,
  done?: () => void,
): boolean {
  const core = view.viewCore;
  const { bg, fg, talkView, shake } = record.viewMgr ?? {};
  const bring = (sid: string | null | undefined, code: number) => {
    // The chapter's own background comes with its first node.
    const node = sid === 'firstId' ? core.firstId : sid;
    if (node) core.restoreBySidAndEvtCode(node, code, curSid, cmdCode);
  };
  bring(bg, ScriptCode.CHANGE_BG);
  bring(fg, ScriptCode.CHANGE_FG);
  core.restoreSid(curSid, { cmdCode, ...record });
  view.talkViewMgr.restore(copyOf(talkView)).then(() => done?.());
  for (const sid of shake ?? [curSid]) if (sid) ShakeTool.getInstance().restore(sid, core);
  return false;
}

import { ScriptCode } from '../../../../../codec/ScriptCode';
import { upper } from '../../../upper';
import type { BaseCore } from '../BaseCore';

/** The recorder has no branch left, or its segment has no branch node. */
const NONE = -1;

/** Starts a node while a recorder films the story in clips, one for each segment of its plot. */
export function startRecordedNode(core: BaseCore, sid: string): void {
  const previous = core.currentSid;
  core.afterLoops(sid, next => {
    upper.skipReadData.cheakSid(next);
    standStill(core, next, previous);
  });
}

/** Whether a clip begins with the node. */
export function clipStartsAt(
  core: BaseCore,
  sid: string,
  branchSid: string | number | null | undefined,
  startSid: string,
  endSid: string,
): boolean {
  if (sid !== branchSid || sid !== endSid) return sid === startSid;
  // A jump at the node's end is filmed, and ends the clip itself; a choice or condition isn't.
  const code = core.current_sq?.core?.[0].code;
  return code !== ScriptCode.COMPARE_IF && code !== ScriptCode.SHOW_TEXT_DIFF;
}

/** The story has left a node. If a segment ends with it, so does the clip, and the next segment is the present one. */
export function leaveNode(sid: string, goOn: () => void, atEnd: () => void): void {
  const recorder = upper.videoMgr;
  if (!recorder?.isActive || sid !== recorder.getEndSid()) {
    goOn();
    return;
  }
  recorder.recordEnd(() => {
    const branchSid = recorder.getCurNodeSid();
    const hasBranch = branchSid != null && branchSid !== '' && branchSid !== NONE;
    if (!hasBranch && recorder.getSeleceIndex({ sid: NONE, canChoose: [] }) === NONE) atEnd();
    else goOn();
  });
}

/** The story has come back to a chapter, and its node is on show: it stands still until the recorder is ready for it. */
export function filmRebuiltNode(core: BaseCore): void {
  const recorder = upper.videoMgr;
  if (!recorder?.isActive) return;
  core.stopUpdateSq();
  startWithClip(core, core.currentSid, () => {
    core.startUpdateSq();
    recorder.takeUp(core);
  });
}

/** The node is the current one, but stands still until the recorder is ready for it. */
function standStill(core: BaseCore, sid: string, previous: string): void {
  core.standOn(sid);
  core.stopUpdateSq();
  const begin = () => start(core);
  if (!upper.videoMgr?.isActive) begin();
  else {
    leaveNode(
      previous,
      () => startWithClip(core, sid, begin),
      () => core.chapterFinish(),
    );
  }
}

function startWithClip(core: BaseCore, sid: string, begin: () => void): void {
  const recorder = upper.videoMgr!;
  const [branchSid, startSid, endSid] = [
    recorder.getCurNodeSid(),
    recorder.getStartSid(),
    recorder.getEndSid(),
  ];
  if (core.checkVideoIsNeedRecode(sid, branchSid, startSid, endSid)) recorder.recordStart(begin);
  else begin();
}

function start(core: BaseCore): void {
  const node = core.current_sq;
  if (!node) return;
  core.startUpdateSq();
  core.startNode(node);
}

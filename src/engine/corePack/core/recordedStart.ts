import { upper } from '../../upper';
import { ScriptCode } from '../createScript/ScriptCode';
import type { BaseCore } from './BaseCore';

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

/** The node is the current one, but stands still until the recorder is ready for it. */
function standStill(core: BaseCore, sid: string, previous: string): void {
  core.standOn(sid);
  core.stopUpdateSq();
  const recorder = upper.videoMgr;
  if (!recorder?.isActive) {
    start(core);
    return;
  }
  if (previous !== recorder.getEndSid()) {
    startWithClip(core, sid);
    return;
  }
  recorder.recordEnd(() => {
    const branchSid = recorder.getCurNodeSid();
    const hasBranch = branchSid != null && branchSid !== '' && branchSid !== NONE;
    if (!hasBranch && recorder.getSeleceIndex({ sid: NONE, canChoose: [] }) === NONE) core.chapterFinish();
    else startWithClip(core, sid);
  });
}

function startWithClip(core: BaseCore, sid: string): void {
  const recorder = upper.videoMgr!;
  const [branchSid, startSid, endSid] = [
    recorder.getCurNodeSid(),
    recorder.getStartSid(),
    recorder.getEndSid(),
  ];
  if (core.checkVideoIsNeedRecode(sid, branchSid, startSid, endSid)) recorder.recordStart(() => start(core));
  else start(core);
}

function start(core: BaseCore): void {
  const node = core.current_sq;
  if (!node) return;
  core.startUpdateSq();
  core.startNode(node);
}

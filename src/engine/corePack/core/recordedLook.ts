import { NqCommon } from '../../sal/NqCommon';
import { SALInterface } from '../../sal/SALInterface';
import { upper } from '../../upper';

/**
 * Nobody closes anything in a recording: what waits for that is left after some milliseconds, unless it's over by then.
 */
export function leaveInRecording(look: number, isOver: () => boolean, leave: () => void): void {
  if (!upper.videoMgr?.isActive) return;
  SALInterface.SAL_setTimeout(() => {
    if (isOver()) return;
    if (NqCommon.recordMode) leave();
    else leaveInRecording(look, isOver, leave);
  }, look);
}

import { HalfCoreStatic, type Pose } from './HalfCoreStatic';

/** How a figure stands on its side of the stage, from its entry on. */
export interface Poses {
  start: Pose;
  listen: Pose;
  ready: Pose;
  talk: Pose;
}

/** From the scale of a pose to that of a picture. */
export const PICTURE_SCALE = 1.333;

/** The poses of a side: 0 left, 1 centre, 2 right. The records are shared with all who stand there. */
export function posesOf(position: number | null | undefined): Poses {
  const stage = HalfCoreStatic;
  if (position === stage.TALK_STATUS.LEFT) {
    return {
      start: stage.DATA_TALK_LEFT_START,
      listen: stage.DATA_TALK_LEFT_LISTEN,
      ready: stage.DATA_TALK_LEFT_READY,
      talk: stage.DATA_TALK_LEFT_TALKING,
    };
  }
  if (position === stage.TALK_STATUS.CENTER) {
    return {
      start: stage.DATA_TALK_CENTER_START,
      listen: stage.DATA_TALK_CENTER_LISTEN,
      ready: stage.DATA_TALK_CENTER_READY,
      talk: stage.DATA_TALK_CENTER_TALKING,
    };
  }
  return {
    start: stage.DATA_TALK_RIGHT_START,
    listen: stage.DATA_TALK_RIGHT_LISTEN,
    ready: stage.DATA_TALK_RIGHT_READY,
    talk: stage.DATA_TALK_RIGHT_TALKING,
  };
}

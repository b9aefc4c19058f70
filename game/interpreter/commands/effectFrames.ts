import { rt } from '../../runtime/globals';

/** Works count the time of shakes and flashes in half frames, except where their authors try them from a folder. */
export function effectFrames(time: number): number {
  return rt.localProjectPath ? time : time / 2;
}
